/*
 * Checks drawing in two stages: Painter collects, clips and sorts vertices without a graphics
 * context, and Renderer draws them into an image whose pixels are compared. Pictures stands
 * between them, reading images in the background and placing them in a shared atlas. A picture
 * therefore needs FinishBackgroundWork before it shows, and a painter needs Sort before its order
 * counts. Pictures, atlas and frame counter are static, so the tests add pictures under names of
 * their own.
 */
#include "engine/base/Background.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Time.h"
#include "engine/text/TextLayout.h"

#include <SDL2/SDL.h>
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {
// The orders in which boxes are drawn, told apart by their opacity in hundredths.
std::vector<int> Drawn(const Painter& painter) {
    std::vector<int> found;
    // Turns a colour byte back into hundredths: 0.29 is stored as 74, and (7400 + 127) / 255 gives
    // 29. A box has several indices, so repeats in a row count once; neighbouring boxes need
    // different marks.
    for (uint32_t index : painter.Indices())
        if (int mark = (painter.Vertices()[index].color[3] * 100 + 127) / 255; found.empty() || found.back() != mark)
            found.push_back(mark);
    return found;
}

void Mark(Painter& painter, int mark, int layer, int order) {
    painter.state.layer = layer, painter.state.order = order;
    const Color color{1, 1, 1, float(mark) / 100};
    painter.DrawBox({{0, 0}, {10, 10}}, {.top = color, .bottom = color});
}

constexpr Color red{1, 0, 0}, blue{0, 0, 1};

// One colour, that much of the red, all over.
Pixels Plain(int width, int height, int shade = 255) {
    Pixels pixels(width, height);
    for (size_t i = 0; i < pixels.pixels.size(); i += 4) pixels.pixels[i] = uint8_t(shade), pixels.pixels[i + 3] = 255;
    return pixels;
}

// An OpenGL context without a window on any desktop. It lives on, as the renderer asks for.
bool OpenScreen() {
    // Runs once in the process; later calls get the same answer, also when it failed.
    static const bool open = [] {
        // A hint of lower priority would lose to the SDL_VIDEODRIVER variable, which AppTest sets.
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_Window* window = SDL_CreateWindow("", 0, 0, 64, 64, SDL_WINDOW_OPENGL);
        return window && SDL_GL_CreateContext(window);
    }();
    return open;
}

std::array<int, 4> At(const Pixels& image, int x, int y) {
    // The rows of a captured image start at the bottom, while the tests count y from the top: in a
    // height of 40, y = 38 is row 1.
    const uint8_t* pixel = image.At(x, image.height - 1 - y);
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}
} // namespace

TEST(PainterTest, SortsByLayerThenOrderAndGroupsAsOne) {
    Painter painter;
    Mark(painter, 50, 1, 0);
    Mark(painter, 10, 0, 5);
    painter.BeginGroup(0, 2);
    // Layer and order count only inside the group here, so even layer 9 doesn't rise above what is
    // drawn over the group.
    Mark(painter, 31, 9, 9);
    Mark(painter, 30, 0, -1);
    painter.BeginGroup(0, 0);
    Mark(painter, 29, 7, 7);
    painter.EndGroup();
    painter.EndGroup();
    Mark(painter, 5, 0, 2); // the same place as the group, so what was drawn first stays below
    painter.Sort();
    // The group stands at layer 0, order 2. Inside it 30 has order -1, the inner group with 29 has
    // order 0, and 31 is in layer 9. Then come 5 in the same place, 10 with order 5, and 50 in
    // layer 1.
    EXPECT_THAT(Drawn(painter), ElementsAre(30, 29, 31, 5, 10, 50));
}

TEST(PainterTest, ClipsWithoutStretching) {
    Painter painter;
    painter.Clear({100, 100});
    painter.state.clip = {{20, 0}, {40, 100}};
    const Picture* picture = Pictures::Add("Plain", Plain(98, 48));
    FinishBackgroundWork();
    painter.DrawPicture(*picture, {{1, 1}, {99, 49}}); // and a pixel more on each side for a smooth edge
    ASSERT_EQ(painter.Vertices().size(), 4u);
    // The edge starts at x = 0, so this is the texture coordinate there.
    const float left = picture->layers[0].image->place.uv.min.x;
    for (const auto& vertex : painter.Vertices()) {
        EXPECT_TRUE(vertex.at.x == 20 || vertex.at.x == 40) << vertex.at.x;
        // One pixel of the image falls on one unit, and the atlas is 2048 wide: at x = 20 the
        // coordinate must have moved by 20 / 2048. Moving only the corners would squeeze the whole
        // picture into the clip.
        EXPECT_NEAR(vertex.uv.x, left + vertex.at.x / 2048, 1e-5);
    }
    painter.DrawBox({{50, 0}, {90, 50}}, {});
    // Even with a clip this wide, the size given to Clear still limits what is collected, and 110
    // is beyond 100.
    painter.state.clip = {{-1e9f, -1e9f}, {1e9f, 1e9f}};
    painter.DrawBox({{110, 0}, {190, 50}}, {});
    EXPECT_EQ(painter.Vertices().size(), 4u) << "what can't be seen is not collected";
}

TEST(PicturesTest, ShowOnceTheirImagesAreRead) {
    const Picture* fox = Pictures::Find("1f98a");
    auto width = [&] {
        Painter painter;
        painter.DrawPicture(*fox, {{10, 10}, {110, 110}});
        return painter.Vertices().empty() ? 0 : painter.Vertices()[1].at.x - painter.Vertices()[0].at.x;
    };
    // Drawing before the image has been read gives no vertices and no error.
    EXPECT_EQ(width(), 0);
    EXPECT_FALSE(Pictures::AllRead());
    FinishBackgroundWork();
    EXPECT_GT(width(), 80);
    EXPECT_TRUE(Pictures::AllRead());
    EXPECT_EQ(Pictures::Find("no such picture")->layers.size(), 1) << "one that nobody overlooks";
}

TEST(PicturesTest, TakeMoreMemoryOnlyWhereTheyAreShownLarge) {
    const Picture* cat = Pictures::Find("1f408");
    FinishBackgroundWork();
    auto pixels = [&](float size) {
        Painter painter;
        painter.DrawPicture(*cat, {{0, 0}, {size, size}});
        const auto& corners = painter.Vertices();
        // The width in the atlas, in pixels, of the image that was chosen, and whether everything
        // was drawn as sharp as it should be.
        return std::pair((corners[1].uv.x - corners[0].uv.x) * 2048, painter.Finished());
    };
    const auto [small, isSmallDone] = pixels(120);
    EXPECT_TRUE(isSmallDone);
    // This drawing is also what asks for the larger image, so it has to come before the background
    // work is finished.
    EXPECT_EQ(pixels(250), std::pair(small, false)) << "soft until the larger one has come";
    FinishBackgroundWork();
    const auto [large, isLargeDone] = pixels(250);
    EXPECT_TRUE(isLargeDone);
    EXPECT_NEAR(large, 2 * small, 2);
    // The small image is kept beside the large one and still serves small sizes.
    EXPECT_EQ(pixels(120).first, small);
}

TEST(RendererTest, DrawsBoxesPicturesAndGrowingAtlases) {
    ASSERT_TRUE(OpenScreen()) << SDL_GetError();
    // Far more than one layer holds.
    std::vector<const Picture*> pictures;
    for (int i = 0; i < 12; ++i) {
        // Each picture has its own shade of red, 0 to 220 in steps of 20, so that a mix-up in the
        // atlas shows in the pixels.
        pictures.push_back(Pictures::Add("Plain" + std::to_string(i), Plain(1000, 1000, i * 20)));
        FinishBackgroundWork();
        if (i == 0) Pictures::Images().Texture(); // so that the rest makes it grow
    }
    Painter painter;
    painter.Clear({240, 40});
    for (int i = 0; i < 12; ++i) {
        const float x = float(i * 20);
        painter.DrawPicture(*pictures[size_t(i)], {{x, 0}, {x + 20, 20}});
    }
    painter.DrawBox({{0, 20}, {40, 40}}, {.top = red, .bottom = red, .radius = 10, .border = 4, .borderColor = blue});
    // A full flash puts the tint in place of the picture's colour. If they were multiplied, red
    // and blue would give black. The fill leaves only x from 40 to 50.
    painter.DrawPicture(*pictures[11], {{40, 20}, {60, 40}}, {.tint = blue, .flash = 1}, {Fill::Kind::Left, 0.5f});
    painter.Sort();
    const Pixels image = Renderer::Capture(painter, 240, 40);
    EXPECT_EQ(Renderer::DrawCalls(), 2) << "the many plain pictures, then all the rest";
    for (int i = 0; i < 12; ++i) EXPECT_THAT(At(image, i * 20 + 10, 10), ElementsAre(i * 20, 0, 0, 255));
    EXPECT_THAT(At(image, 20, 30), ElementsAre(255, 0, 0, 255)) << "the fill";
    // The border takes the lowest 4 units, from 36 to 40.
    EXPECT_THAT(At(image, 20, 38), ElementsAre(0, 0, 255, 255)) << "the border";
    EXPECT_THAT(At(image, 0, 39), ElementsAre(0, 0, 0, 0)) << "outside the round corner";
    EXPECT_THAT(At(image, 45, 30), ElementsAre(0, 0, 255, 255)) << "the filled half";
    EXPECT_THAT(At(image, 55, 30), ElementsAre(0, 0, 0, 0)) << "the empty half";
}

TEST(RendererTest, WhatIsSolidHidesOnlyWhatLiesBelow) {
    ASSERT_TRUE(OpenScreen()) << SDL_GetError();
    Painter painter;
    painter.Clear({200, 100});
    auto draw = [&](const Rect& area, const Color& color) { painter.DrawBox(area, {.top = color, .bottom = color}); };
    draw({{0, 0}, {200, 100}}, blue);
    draw({{100, 0}, {200, 100}}, red);
    draw({{120, 20}, {140, 40}}, blue);
    painter.state.alpha = 0.5f;
    // At half opacity, so the blue below has to be drawn as well: half of each gives 128 and 127.
    draw({{0, 0}, {100, 100}}, red);
    painter.state.alpha = 1;
    painter.state.order = -1;
    // Added last but sorted to the bottom, so no green may be left in any of the pixels below.
    draw({{0, 0}, {200, 100}}, {0, 1, 0});
    painter.Sort();
    const Pixels image = Renderer::Capture(painter, 200, 100);
    EXPECT_THAT(At(image, 150, 80), ElementsAre(255, 0, 0, 255));
    EXPECT_THAT(At(image, 130, 30), ElementsAre(0, 0, 255, 255)) << "what lies on it";
    EXPECT_THAT(At(image, 50, 50), ElementsAre(128, 0, 127, 255)) << "what is fading hides nothing";
}

TEST(RendererTest, ACoverFarLargerThanTheScreenHasARoundHole) {
    ASSERT_TRUE(OpenScreen()) << SDL_GetError();
    Painter painter;
    painter.Clear({100, 100});
    const Rect hole{{10, 10}, {90, 90}};
    // The ring is 6000 wide, so the hole's radius is 6040 - 6000 = 40, half of its 80 units, which
    // makes it a circle around (50, 50).
    painter.DrawBox(hole.Grown(6000), {.top = red, .bottom = red, .radius = 6040, .ring = 6000});
    painter.Sort();
    const Pixels image = Renderer::Capture(painter, 100, 100);
    // Pixel 12 has its centre 37.5 from the middle, inside the radius of 40; pixel 7 is 42.5 away.
    // The one at (15, 15) is nearly 49 away and so covered, though it is within the hole's square.
    for (int x : {12, 50, 87}) EXPECT_THAT(At(image, x, 50), ElementsAre(0, 0, 0, 0)) << x;
    for (int x : {7, 92}) EXPECT_THAT(At(image, x, 50), ElementsAre(255, 0, 0, 255)) << x;
    EXPECT_THAT(At(image, 15, 15), ElementsAre(255, 0, 0, 255)) << "its corner";
}

TEST(RendererTest, PicturesComeBackAfterTheGraphicsContextIsLost) {
    ASSERT_TRUE(OpenScreen()) << SDL_GetError();
    const Picture* picture = Pictures::Add("Kept", Plain(100, 100));
    auto shown = [&] {
        Painter painter;
        painter.Clear({40, 40});
        painter.DrawPicture(*picture, {{0, 0}, {40, 40}});
        painter.Sort();
        return At(Renderer::Capture(painter, 40, 40), 20, 20);
    };
    shown();
    FinishBackgroundWork();
    EXPECT_THAT(shown(), ElementsAre(255, 0, 0, 255));
    SDL_GLContext lost = SDL_GL_GetCurrentContext();
    // The new context becomes the current one as it is created, so deleting the old one takes the
    // textures along without leaving the renderer without a context.
    SDL_GL_CreateContext(SDL_GL_GetCurrentWindow());
    SDL_GL_DeleteContext(lost);
    // Nobody tells the engine about the loss; it has to notice while drawing, so frames are drawn
    // before the background work is waited for.
    shown(), shown();
    FinishBackgroundWork();
    EXPECT_THAT(shown(), ElementsAre(255, 0, 0, 255));
}

TEST(PicturesTest, GiveWayOnceNobodyShowsThem) {
    auto add = [](int i) {
        // Two pictures 1300 wide can't lie side by side in an atlas of 2048, so room is soon
        // short.
        const Picture* picture = Pictures::Add("Passing" + std::to_string(i), Plain(1300, 2000));
        FinishBackgroundWork();
        return picture->layers[0].image;
    };
    float layers = 0;
    for (int i = 0; i < 6; ++i) {
        // Ages what was added before by 1000 frames, long enough to give up its place to the next
        // picture.
        Time::frame += 1000;
        layers = std::max(layers, add(i)->place.layer);
    }
    Atlas::Item* large = add(100);
    for (int i = 0; i < 5; ++i) {
        Time::frame += 200;
        // Asking whether it is ready is what counts as showing it here. The steps add up to 1000
        // frames, but no more than 200 pass between two questions.
        EXPECT_TRUE(large->Ready()) << "what is shown stays";
        add(200 + i);
    }
    Time::frame += 1000;
    // Some layers more are allowed for the large picture and the five that came in quick
    // succession; unlimited growth is not.
    EXPECT_LE(add(300)->place.layer, layers + 4);
    Pictures::Images().Tidy(Time::frame + 1);
    EXPECT_EQ(add(301)->place.layer, 0) << "all has gone";
}

TEST(PicturesTest, MayBeLargerThanTheAtlasTakes) {
    const Picture* picture = Pictures::Add("Painting", Plain(3000, 1500));
    FinishBackgroundWork();
    Painter painter;
    painter.DrawPicture(*picture, {{0, 0}, {300, 150}});
    // 3000 is wider than the atlas, so the image can't be kept in full size. That must not change
    // the area it covers on the screen.
    EXPECT_NEAR(painter.Bounds().Width(), 300, 1);
    EXPECT_NEAR(painter.Bounds().Height(), 150, 1);
}

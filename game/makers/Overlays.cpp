/*
 * Writes marks over a scene: tags on the things and figures of the town, and marks where fingers
 * touch. Both components place their marks anew in each LateUpdate through Marks, which uses the
 * children of the component's own object again and hides those the frame has no need of. Static
 * switches, set by the commands at the end, decide whether anything is shown, so they hold for
 * whichever scene has such a component.
 */
#include "game/makers/Overlays.h"

#include "engine/animation/Skeleton.h"
#include "engine/animation/TimeLine.h"
#include "engine/input/Input.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "game/makers/Words.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/TownLand.h"
#include "game/town/films/FilmStage.h"
#include "game/ui/UIManager.h"

REGISTER(UIDebugCharacterInfo)
REGISTER(MutiTouchTester)

namespace {

// The marks of a frame: children of one layout, which are made once and used again.
class Marks {
public:
    Marks(SceneObject& parent, const char* layout) : parent(parent), layout(layout) {}
    // Hides the children that this frame didn't use. With 5 children and 3 marks put, those at 2
    // places, 3 and 4, go dark; with none put, all do.
    ~Marks() {
        for (; used < parent.ChildCount(); ++used) parent.Child(used)->SetActive(false);
    }
    SceneObject& Put(Vec2 at) {
        // A layout is made only when the children run out, and is then taken as the last child.
        // The parent must have no children of another sort, or they would be used as marks.
        if (used == parent.ChildCount()) Layouts::Create(layout, &parent);
        SceneObject& mark = *parent.Child(used++);
        mark.position = at;
        mark.SetActive(true);
        return mark;
    }

private:
    SceneObject& parent;
    const char* layout;
    int used = 0;
};

// Places are those of the land, as films name them.
std::string StateOf(const Skeleton& figure) {
    const SceneObject& its = *figure.object;
    const Vec2 at = FilmStage::Ground().WorldPlace().Inverse() * its.WorldPosition();
    std::string text = fmt::format("{:.0f} {:.0f}  x {:.2f} {:.2f}", at.x, at.y, its.scale.x, its.scale.y);
    if (auto group = its.GetAbove<SortingGroup>()) text += fmt::format("  {}({})", group->layer, group->order);
    if (auto playing = figure.Current()) text += "\n" + playing->animation;
    return text;
}

} // namespace

void UIDebugCharacterInfo::LateUpdate() {
    // Made before the checks below, since its end is what hides the old tags once they are
    // switched off.
    Marks marks(*object, "NameTag");
    auto town = TownLand::Instance();
    // Without a town nothing is written, not even the name of a film.
    if (!isShown || !town) return;
    auto write = [&](SceneObject& thing, const std::string& text) {
        // Both the rectangle and the marks reckon in this object's own coordinates, so the world
        // position is turned into those first. What lies outside gets no tag.
        const Vec2 at = object->WorldPlace().Inverse() * thing.WorldPosition();
        if (object->LocalRect().Contains(at)) marks.Put(at).Get<Label>()->text = text;
    };
    // Things with a Skeleton below them are passed over, as the next loop writes fuller tags for
    // the town's figures.
    for (OutGameObject* thing : OutGameObjectRegistry::Instance().GetActiveObjects())
        if (!thing->object->GetBelow<Skeleton>()) write(*thing->object, thing->OutGameObjectID());
    for (auto figure : town->object->AllBelow<Skeleton>())
        write(*figure->object, figure->figure + "\n" + StateOf(*figure));
    auto stage = World::Current().root.GetBelow<FilmStage>();
    auto film = stage ? stage->object->GetBelow<TimeLine>() : nullptr;
    // This tag follows nothing: with max.y at 540 it stands at 0, 450.
    if (film && film->IsPlaying()) marks.Put({0, object->LocalRect().max.y - 90}).Get<Label>()->text = film->cutscene;
}

void MutiTouchTester::LateUpdate() {
    Marks marks(*object, "TouchMark");
    if (mode == TouchMode::None) return;
    for (auto [finger, at] : Input::Fingers()) {
        // On a screen 1000 wide, a finger at x 200 is marked at 800. ReverseXY passes both tests
        // and is mirrored both ways, Follow passes neither. It has to happen before
        // Camera::Inside, as the sum is in screen units.
        if (mode == TouchMode::ReverseX || mode == TouchMode::ReverseXY) at.x = Screen::size.x - at.x;
        if (mode == TouchMode::ReverseY || mode == TouchMode::ReverseXY) at.y = Screen::size.y - at.y;
        marks.Put(Camera::Inside(*object, at));
    }
}

static const Choices modes("touchmode", [] {
    std::vector<Choice> choices;
    // The names come from the enum, so a new TouchMode is offered without a change here.
    for (TouchMode mode : EnumValues<TouchMode>()) choices.push_back({std::string(NameOf(mode)), ""});
    return choices;
});

static const Cheat words[]{
    {"tags", [](Words&) { UIDebugCharacterInfo::isShown = !UIDebugCharacterInfo::isShown; }},
    // Where fingers are: "touches Follow". "touches ReverseX" shows them mirrored, "touches None" not at all.
    {"touches",
     [](Words& words) {
         auto mode = ParseEnum<TouchMode>(Next<std::string>(words));
         if (!mode) throw PlayError("touches can't be shown like that");
         MutiTouchTester::mode = *mode;
     }},
    // The counters and buttons of this scene go, or come back.
    {"hud",
     [](Words&) {
         auto ui = UIManager::Instance();
         ui->SetSafeAreaActive(!ui->GetSafeArea()->Active());
     }},
};

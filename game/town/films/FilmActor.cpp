/*
 * Carries out the directions of a film for one actor. `Do` takes the first word as a verb and
 * hands the rest to the method that reads it; a word that isn't in the table is played as an
 * animation. The object itself carries place and size, while `body` below it carries facing,
 * ducking and hops, so that both can move at the same time. What he holds is a child of `front` or
 * `back`, and bubbles and eyes are laid over him by the stage.
 */
#include "game/town/films/FilmActor.h"

#include "engine/animation/Tween.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/town/films/FilmStage.h"
#include "game/ui/Effect.h"

REGISTER(FilmActor, body, front, back, says, eyes, shines, turns)

const std::map<std::string, void (FilmActor::*)(std::istringstream&), std::less<>> FilmActor::verbs{
    {"walk", &FilmActor::Walk},   {"run", &FilmActor::Run},     {"creep", &FilmActor::Creep},
    {"at", &FilmActor::At},       {"pop", &FilmActor::Pop},     {"leap", &FilmActor::Leap},
    {"leave", &FilmActor::Leave}, {"duck", &FilmActor::Duck},   {"rise", &FilmActor::Rise},
    {"face", &FilmActor::Face},   {"turn", &FilmActor::Turn},   {"size", &FilmActor::Size},
    {"say", &FilmActor::Say},     {"quiet", &FilmActor::Quiet}, {"hold", &FilmActor::Hold},
    {"hide", &FilmActor::Hide},   {"show", &FilmActor::Show},   {"drop", &FilmActor::Drop},
    {"throw", &FilmActor::Throw}, {"eat", &FilmActor::Eat},     {"wear", &FilmActor::Wear},
    {"keep", &FilmActor::Keep},   {"glow", &FilmActor::Glow},   {"dim", &FilmActor::Dim},
    {"shine", &FilmActor::Shine},
};

void FilmActor::Do(const std::string& direction) {
    Words words(direction);
    std::string verb;
    words >> verb;
    Changed(); // mere things are kept as they were drawn
    // A known verb doesn't end a walk unless its method does so itself, so he can say something on
    // the way. An animation by name ends it.
    if (auto known = verbs.find(verb); known != verbs.end()) return (this->*known->second)(words);
    going.Stop();
    Play(verb);
}

// The old eyes go in either case, so that asking for the dark twice doesn't leave two pairs. An
// actor without eyes shows nothing.
void FilmActor::InTheDark(bool dark) {
    if (shownEyes) shownEyes->Destroy();
    if (dark && eyes) shownEyes = &stage->ShowOver(*eyes, shines);
}

void FilmActor::Shine(Words& from) {
    if (!eyes) throw std::runtime_error(object->name + " can't shine");
    from >> eyes->position.x >> eyes->position.y;
    // Kept in the same place as the eyes, so the next change of light takes the lamp away too.
    shownEyes = &stage->ShowOver(*eyes, "films/Lamplight");
}

void FilmActor::Play(const std::string& animation) {
    auto figure = body->GetBelow<Skeleton>();
    if (!figure) return;
    const auto& clips = Figure::Find(figure->figure).clips;
    const auto clip = clips.find(animation);
    // `Do` sends every unknown verb here, so a misspelt direction for a figure ends in this error.
    // Mere things have returned above.
    if (clip == clips.end()) throw std::runtime_error(fmt::format("{} can't {}", object->name, animation));
    const bool loops = Clip::Find(clip->second).mode != ClipMode::Once;
    figure->Play(animation, loops ? Skeleton::Loop : Skeleton::Once);
    // A clip that plays once would leave him in its last pose; one that loops goes on until
    // something else is played.
    if (!loops) figure->Queue("idle", Skeleton::Loop);
}

// Reads all places at once, as the words don't outlive `Do`: "20 -40, 80 0" gives two. A place
// given as a name is where that one stands now; he doesn't follow if it moves on.
void FilmActor::Go(Words& words, float speed, const std::string& gait) {
    std::vector<Vec2> path;
    do path.push_back(stage->ReadPlace(words));
    while ((words >> std::ws).peek() == ',' && words.get());
    // Two routines would pull the same position to different sides.
    going.Stop();
    going = StartRoutine(GoRoutine(std::move(path), speed, gait));
}

Routine FilmActor::GoRoutine(std::vector<Vec2> path, float speed, std::string gait) {
    Play(gait);
    for (Vec2 next : path) {
        // A scale of 1 looks left and -1 right. Straight up or down he keeps the side he had.
        if (turns && next.x != object->position.x) body->scale.x = next.x < object->position.x ? 1 : -1;
        while (object->position != next) {
            const Vec2 way = next - object->position;
            const float step = speed * Time::delta;
            // The last step lands exactly on the place, or the loop would never end: at speed 75 a
            // frame of 0.02 seconds is worth 1.5, so with 1 left he is put there. The length can't
            // be zero here, as the loop has just found the two places different.
            object->position = way.Length() <= step ? next : object->position + way * (step / way.Length());
            Changed();
            co_await NextFrame();
        }
    }
    Play("idle");
}

void FilmActor::At(Words& place) {
    going.Stop();
    object->position = stage->ReadPlace(place);
}

void FilmActor::Pop(Words& place) {
    At(place);
    ShowEffect("fx_TownDust", object->WorldPosition());
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    // `Leave` may have shrunk the whole object to nothing, so it gets its size back before the
    // body grows.
    object->scale = {1, 1};
    body->scale = {0, 0};
    Tween::Scale(*body, 1, 0.3f).With(Ease::OutBack);
}

void FilmActor::Leap(Words& place) {
    going.Stop();
    const Vec2 to = stage->ReadPlace(place);
    if (turns) body->scale.x = to.x < object->position.x ? 1 : -1;
    SoundManager::PlayEffect(SoundId::EFFECT_throw);
    // Two movements make the arc: the object goes straight across in 0.6 seconds, while the body
    // goes up and down again in two halves of 0.3.
    Tween::Move(*object, to, 0.6f).With(Ease::Linear);
    Tween::Move(*body, {0, 70}, 0.3f).With(Ease::OutQuad).Yoyo(2);
}

// He is only too small to be seen and still belongs to the film; `Pop` or `Size` brings him back.
void FilmActor::Leave(Words&) { Tween::Scale(*object, 0, 0.2f); }

// Only the height changes, as the sign of the width says where he looks.
void FilmActor::Duck(Words&) { Tween::To(*body, body->scale.y, 0.35f, 0.12f); }

void FilmActor::Rise(Words&) { Tween::To(*body, body->scale.y, 1, 0.25f).With(Ease::OutBack); }

void FilmActor::Face(Words& words) {
    std::string side;
    words >> side;
    body->scale.x = side == "left" ? 1 : -1;
}

void FilmActor::Turn(Words& words) {
    float degrees = 0;
    words >> degrees;
    Tween::Turn(*body, degrees, 0.25f);
}

void FilmActor::Size(Words& words) {
    float size = 1;
    // With no number after the verb, the 1 stays and he gets his usual size back.
    words >> size;
    Tween::Scale(*object, size, 0.3f);
}

void FilmActor::Put(SceneObject& hand, const std::string& picture, Vec2 beside) {
    // A hand holds one thing: whatever was there goes at once.
    hand.DestroyChildren();
    SceneObject& thing = Layouts::Create("films/Held", &hand, {{"picture", picture}});
    thing.position = beside;
    thing.scale = {0, 0};
    Tween::Scale(thing, 1, 0.25f).With(Ease::OutBack);
}

static const std::map<std::string, SoundId> voices{
    {"film_goat", SoundId::EFFECT_goat},   {"film_big_goat", SoundId::EFFECT_big_goat},
    {"film_goose", SoundId::EFFECT_goose}, {"film_cow", SoundId::EFFECT_cow},
    {"zzz", SoundId::EFFECT_snore},
};

void FilmActor::Say(Words& words) {
    std::string what;
    std::getline(words >> std::ws, what);
    // Looked up before the key is exchanged for its text, since the voices are listed by key.
    const auto voice = voices.find(what);
    if (what.starts_with("film_")) what = TextHelper::GetText(what); // a real word
    Quiet(words);
    thought = &stage->ShowOver(*says, "films/Says", {{Pictures::Has(what) ? "picture" : "text", what}});
    SceneObject& bubble = *thought->Child(0);
    // The layout's own size is what the bubble has to grow to, so it's read before it is set to
    // zero.
    const float size = bubble.scale.x;
    bubble.scale = {0, 0};
    Tween::Scale(bubble, size, 0.25f).With(Ease::OutBack);
    // The function holds this very bubble: by the time it runs, `thought` may be a later one.
    Tween::Scale(bubble, 0, 0.15f).Delay(1.8f).Then([shown = thought] { shown->Destroy(); });
    SoundManager::PlayEffect(voice == voices.end() ? SoundId::EFFECT_dialog : voice->second);
}

void FilmActor::Hold(Words& words) {
    std::string what;
    Vec2 beside;
    words >> what >> beside.x >> beside.y;
    Put(*front, what, beside);
}

void FilmActor::Hide(Words& words) {
    std::string what;
    words >> what;
    front->DestroyChildren();
    Put(*back, what);
}

void FilmActor::Keep(Words&) {
    for (SceneObject* thing : front->Children()) Tween::Scale(*thing, 0, 0.2f).Then([thing] { thing->Destroy(); });
}

void FilmActor::Show(Words&) {
    if (back->ChildCount()) back->Child(0)->SetParent(front);
}

void FilmActor::Drop(Words&) {
    for (SceneObject* thing : front->Children())
        Tween::Move(*thing, {0, -front->position.y - 6}, 0.3f).With(Ease::InQuad);
}

void FilmActor::Throw(Words& words) {
    std::string name;
    words >> name;
    // The catcher is made here if the film hasn't used him yet.
    SceneObject& hand = *stage->Actor(name).front;
    if (!front->ChildCount()) return;
    SceneObject& thing = *front->Child(0);
    SoundManager::PlayEffect(SoundId::EFFECT_throw);
    const Vec2 from = thing.WorldPosition(), to = hand.WorldPosition();
    // It belongs to the catcher from the start, so his next direction can already use it. Keeping
    // its place in the world stops it from jumping to his hand before it flies.
    thing.SetParent(&hand, SceneObject::Keep::World);
    // By way of a point 1 above the middle: from 0, 0 to 4, 0 it passes 2, 1.
    Tween::Fly(thing, {(from + to) * 0.5f + Vec2{0, 1}, to}, 0.6f);
}

void FilmActor::Eat(Words&) { StartRoutine(EatRoutine()); }

Routine FilmActor::EatRoutine() {
    for (float left : {0.7f, 0.4f, 0.f}) {
        // Asked before each bite, as another direction may have taken the thing away since the
        // last one.
        if (!front->ChildCount()) co_return;
        SoundManager::PlayEffect(SoundId::EFFECT_deco_01_break);
        ShowEffect("fx_Crumbs", front->WorldPosition());
        Tween::Move(*body, {0, -5}, 0.08f).Yoyo(2);
        Tween::Scale(*front->Child(0), left, 0.08f);
        co_await Seconds(0.35);
    }
    front->DestroyChildren();
}

void FilmActor::Wear(Words& words) {
    std::string skin;
    words >> skin;
    body->GetBelow<Skeleton>()->SetSkin(skin);
}

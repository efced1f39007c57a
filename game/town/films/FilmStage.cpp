/*
 * Plays the films of the town in the town itself. `Play` sets up a camera of its own and starts
 * `line`, which sends its directions to `Direct`; there the word before the colon decides whether
 * camera, light, sound or actors are meant. Actors are made when first called and kept in
 * `actors`, while what they stand in for is hidden and noted in `atHome`. `Play` comes back when
 * the line stops but leaves the stage as it is: `Clear` has to be called to give the town back.
 */
#include "game/town/films/FilmStage.h"

#include "engine/animation/Tween.h"
#include "engine/base/Content.h"
#include "engine/base/Json.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Camera.h"
#include "engine/text/Characters.h"
#include "game/core/GameManager.h"
#include "game/platform/SoundManager.h"
#include "game/town/CameraController.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/TownLand.h"
#include "game/ui/TargetAndUIPositionSync.h"
#include "game/ui/UIDialog.h"

REGISTER(FilmStage, line, eye, lights, thoughts, square)

static bool Exists(const char* folder, const std::string& name) {
    return std::filesystem::exists(Content::Path(folder, name + ".json"));
}

// Neighbours are called by their own names: "Reed" is CHAR_REED.
static std::string FullName(const std::string& name) {
    const std::string person = "CHAR_" + InCapitals(name);
    return Exists("figures", person) ? person : name;
}

// The next word is a number, so that a place begins there.
static bool IsNumber(std::istringstream& words) {
    // At the end of the words `peek` gives neither a digit nor a minus, so an empty rest is no
    // number.
    const int next = (words >> std::ws).peek();
    return std::isdigit(next) || next == '-';
}

void FilmStage::Created() { line->told.Add(this, &FilmStage::Direct); }

bool FilmStage::HasFilm(const std::string& name) { return !name.empty() && Exists("cutscenes", name); }

SceneObject& FilmStage::Ground() { return *TownLand::Instance()->object->Find("Standing"); }

SceneObject& FilmStage::ShowOver(SceneObject& place, const std::string& layout, const LayoutParameters& values) {
    // Everything shown over the actors is a child of `thoughts`, so that `Clear` can remove it all
    // together.
    SceneObject& made = Layouts::Create(layout, thoughts, values);
    made.GetOrAdd<TargetAndUIPositionSync>().PositionSyncStart(place, made);
    return made;
}

Routine FilmStage::Play(std::string film) {
    auto player = CameraController::Instance();
    eye->halfHeight = Camera::Main()->halfHeight;
    // What matters is in the middle of a wide window.
    const float closer = std::clamp(Screen::size.x / Screen::size.y / 0.6f, 1.f, 1.3f);
    // A window of 1200 by 1600 has a ratio of 0.75, so `closer` is 1.25, and a half height of 5 at
    // zoom 1 becomes 4. At 0.6 or narrower nothing changes, and wide windows stop at 1.3.
    usualHeight = eye->halfHeight * player->CurrentZoom() / closer;
    eye->follow = nullptr;
    eye->object->SetWorldPosition(player->Position());
    eye->object->SetActive(true);
    StartRoutine(Cut());
    Away("Samples, ToyMice"); // nobody can take now what isn't part of the story
    line->cutscene = film;
    line->Play();
    co_await Until([this] { return !line->IsPlaying(); });
}

// Between the player's eye and the film's: other views glide.
Routine FilmStage::Cut() {
    CameraRig& rig = *Camera::Main()->object->Get<CameraRig>();
    // With no blend the change of view happens at once; a frame later the old value is back for
    // the film's own views.
    const float usual = std::exchange(rig.blend, 0.f);
    co_await NextFrame();
    rig.blend = usual;
}

void FilmStage::Clear() {
    // Stopped before anything is taken down, so that no direction can call an actor back.
    line->Stop();
    // Emptied before the light changes below, which would otherwise reach for actors that are
    // gone.
    for (auto& [name, actor] : std::exchange(actors, {}))
        if (actor) actor->object->DestroyNow();
    thoughts->DestroyChildren();
    // Only after the actors have gone, or a neighbour would stand there twice.
    for (auto& home : std::exchange(atHome, {})) home->SetActive(true);
    eye->object->SetActive(false);
    StartRoutine(Cut());
    Light("day");
    if (auto dialogue = UIDialog::Current()) dialogue->object->Destroy();
    // The town's music starts again only if the film had put its own in its place.
    if (std::exchange(hasMusic, false)) GameManager::GetManager()->PlayBGM();
}

void FilmStage::Direct(const std::string& direction) {
    // "Reed: walk 20 -40" is split into "Reed" and "walk 20 -40". The space belongs to the mark,
    // so a colon alone doesn't count.
    const size_t colon = direction.find(": ");
    if (colon == direction.npos) throw std::runtime_error(fmt::format("nobody is told to \"{}\"", direction));
    const std::string who = direction.substr(0, colon), what = direction.substr(colon + 2);
    std::istringstream words(what);
    if (who == "camera" || who == "cut")
        CameraTo(words, who == "cut" || Begins());
    else if (who == "away")
        Away(what);
    else if (who == "grow")
        Grow(words);
    else if (who == "dialog")
        StartRoutine(Talk(what));
    else if (who == "light")
        Light(what);
    else if (who == "sound")
        SoundManager::PlayEffect(ParseEnum<SoundId>(what).value());
    else if (who == "music") {
        // A name that isn't in the enum throws here, as it does for sounds.
        SoundManager::PlayBgm(ParseEnum<BgmId>(what).value());
        hasMusic = true;
    } else if (what.starts_with("gather "))
        Gather(Cast(who), words);
    else
        for (FilmActor* actor : Cast(who)) actor->Do(what);
}

// Sets a group up in rows of four around the given place, 74 apart and 66 from row to row. Six
// people stand at -111, -37, 37 and 111 in front; the two behind are moved by half a place to 0
// and 74, into gaps. Three behind need no shift: their -74, 0 and 74 are gaps already.
void FilmStage::Gather(const std::vector<FilmActor*>& group, std::istringstream& words) {
    std::string verb;
    words >> verb;
    const Vec2 front = ReadPlace(words);
    constexpr int inRow = 4;
    for (int i = 0; i < int(group.size()); ++i) {
        const int row = i / inRow, rowSize = std::min(inRow, int(group.size()) - row * inRow);
        const bool hidden = row % 2 && rowSize % 2 == inRow % 2; // they look through the gaps
        const float across = float(i % inRow) - float(rowSize - 1) / 2 + (hidden ? 0.5f : 0);
        const Vec2 place = front + Vec2{across * 74, float(row) * 66};
        // Each one gets a direction of his own in numbers, so walking and stopping work as if the
        // film had written it.
        group[size_t(i)]->Do(fmt::format("{} {} {}", Begins() ? "at" : "run", place.x, place.y));
    }
}

std::vector<FilmActor*> FilmStage::Cast(const std::string& names) {
    std::vector<FilmActor*> cast;
    if (!names.starts_with("all")) {
        for (auto& name : SplitNames(names)) cast.push_back(&Actor(name));
        return cast;
    }
    // All people who live there by now, perhaps "all but Thistle, Wren".
    for (Skeleton* neighbour : Ground().AllBelow<Skeleton>())
        if (neighbour->figure.starts_with("CHAR_")) Actor(neighbour->figure);
    std::set<std::string> others;
    if (names.starts_with("all but "))
        for (auto& name : SplitNames(names.substr(8))) others.insert(FullName(name));
    for (auto& [name, actor] : actors)
        if (actor && name.starts_with("CHAR_") && !others.contains(name)) cast.push_back(actor);
    return cast;
}

// Gives the actor of this name and makes him on the first call, or again if the earlier one has
// been destroyed.
FilmActor& FilmStage::Actor(const std::string& called) {
    const std::string name = FullName(called);
    Ref<FilmActor>& actor = actors[name];
    if (actor) return *actor;
    SceneObject* home = Ground().FindActive(name);
    SceneObject* figure = home ? home->FindActive("spine") : nullptr; // none if he hasn't shown himself yet
    const bool isThere = home && home->GetBelow<Graphic>();           // what the story hasn't brought yet shows nothing
    const std::string one = name.substr(0, name.find_last_not_of("0123456789") + 1); // "Coin2" is one more coin
    // A picture of the whole name comes first; only without one is the number at the end dropped.
    const std::string picture = Pictures::Has(name) ? name : one;
    // The order decides: a layout of its own beats everything, and people come before beasts
    // because they have figures too. What already stands in the town gets only a voice, or it
    // would be seen twice.
    const std::string kind = Layouts::Exists("films/" + name)     ? name
                             : name.starts_with("CHAR_")          ? "Person"
                             : Exists("figures", name)            ? "Beast"
                             : isThere || !Pictures::Has(picture) ? "Voice"
                                                                  : "Thing";
    SceneObject& made = Layouts::Create("films/" + kind, &Ground(), {{"who", kind == "Thing" ? picture : name}});
    if (home) made.SetWorldPosition((figure ? figure : home)->WorldPosition());
    // The neighbour in the town makes room for his actor until `Clear`. A thing without a figure
    // stays visible.
    if (figure) {
        home->SetActive(false);
        atHome.push_back(home);
    }
    actor = made.Get<FilmActor>();
    actor->stage = this;
    return *actor;
}

SceneObject& FilmStage::Find(const std::string& name) {
    // People and beasts are found as actors, since their originals may be hidden; other names mean
    // the thing in the town, and only what isn't there becomes an actor.
    if (actors.contains(name) || Exists("figures", FullName(name))) return *Actor(name).object;
    SceneObject* thing = TownLand::Instance()->object->FindActive(name);
    return thing ? *thing : *Actor(name).object;
}

// Both ways give a place measured from the ground: numbers are taken as they are, and a name's
// place in the world is turned back into it. Reading a name stops at the comma, which
// `FilmActor::Go` needs to find the next place.
Vec2 FilmStage::ReadPlace(std::istringstream& words) {
    Vec2 place;
    if (IsNumber(words)) {
        words >> place.x >> place.y;
        return place;
    }
    std::string name; // up to a comma, perhaps
    while (words && std::isalnum(words.peek())) name += char(words.get());
    return Ground().WorldPlace().Inverse() * Find(name).WorldPosition();
}

void FilmStage::CameraTo(std::istringstream& words, bool cuts) {
    if (IsNumber(words)) {
        eye->follow = nullptr;
        // The eye is set in the world, so the place on the ground has to be turned into it.
        eye->object->SetWorldPosition(Ground().WorldPlace() * ReadPlace(words));
    } else {
        std::string name;
        words >> name;
        eye->follow = &Find(name);
    }
    // Stays 1 if the direction ends here. With a usual height of 4, a 2 shows a half height of 2,
    // twice as near.
    float near = 1;
    words >> near;
    Tween::To(*eye, eye->halfHeight, usualHeight / near, cuts ? 0 : 0.9f).With(Ease::InOutSine);
    if (!cuts) return;
    eye->object->SetActive(false); // from there on it is there
    eye->object->SetActive(true);
}

void FilmStage::Away(const std::string& names) {
    for (auto& name : SplitNames(names)) {
        if (name == "Square") {
            // "Square" stands for a whole list of names, which must not contain "Square" itself,
            // or this would never end.
            Away(square);
            continue;
        }
        // Only what is active is found, so a thing sent away twice is noted once.
        SceneObject* thing = TownLand::Instance()->object->FindActive(name);
        if (!thing) continue; // the story hasn't brought it yet
        thing->SetActive(false);
        atHome.push_back(thing);
    }
}

void FilmStage::Grow(std::istringstream& words) {
    std::string name;
    int step = 0;
    words >> name >> step;
    // Runs on the thing itself and not on the stage; `Clear` doesn't take the growth back.
    if (auto thing = OutGameObjectRegistry::Instance().Find(name)) thing->StartRoutine(thing->Grow(step));
}

Routine FilmStage::Talk(std::string dialogue) {
    // The line would otherwise go on giving directions while the player is still reading.
    line->Pause();
    co_await UIDialog::Play(dialogue);
    line->Resume();
}

void FilmStage::Light(const std::string& light) {
    // Checked before any shade changes. "day" is no shade but the lack of them all, so it needs
    // none of that name.
    if (light != "day" && !lights->Find(light))
        throw std::runtime_error(fmt::format("there is no light \"{}\"", light));
    for (SceneObject* shade : lights->Children()) {
        Graphic& graphic = *shade->Get<Graphic>();
        // The comparison is the target: 1 for the chosen shade and 0 for the others, so the old
        // light fades while the new one comes.
        Tween::To(graphic, graphic.color.a, shade->name == light, Begins() ? 0 : 0.8f);
    }
    for (auto& [name, actor] : actors)
        if (actor) actor->InTheDark(light == "out");
}

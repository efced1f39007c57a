/*
 * Shows the land beyond the fence as ExploreInfoManager reports it. Refresh sets mist, signs and
 * lit ways when something has changed, while Update reads the seconds left in every frame and
 * moves the walkers, so no course of a trip is stored here. ComeTo and ShowAll remember where the
 * map lay and glide it elsewhere, with the scroll view off; GoBack glides it back and lets the
 * player pull again. Clicks go up to UIPopupExplore, which must stand above this object.
 */
#include "game/explore/ExploreMap.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Steps.h"
#include "game/explore/UIExploreCharacter.h"
#include "game/explore/UIPopupExplore.h"
#include "game/platform/SoundManager.h"
#include "game/ui/ScrollHelpers.h"

REGISTER(ExploreWay, points, from)
REGISTER(UIExploreArea, id, OnClick)
REGISTER(ExploreMap, view, map, land, ways, places, walkers, signs)

namespace {
constexpr float glideSeconds = 0.35f, nearScale = 1.8f;
constexpr Vec2 middleOfPlace{0, 75};

auto& Explore() { return ExploreInfoManager::Instance(); }
} // namespace

// Refresh calls this for each way whatever its state, so only a real change applies the style and
// asks for a new painting.
void ExploreWay::SetLit(bool lit) {
    if (isLit == lit) return;
    isLit = lit;
    Styles::Apply(*this, lit ? "SteppingStone/lit" : "SteppingStone");
    object->Changed();
}

// The stones from the fence on, through the ways that this one leaves. The other way is cut behind
// the stone nearest to our first: with its stones at 0, 10, 20, 30 and ours beginning at 21, we
// get 0, 10, 20, 21 and so on. A way that leaves another needs at least one stone of its own.
std::vector<Vec2> ExploreWay::All() const {
    std::vector<Vec2> all = from ? from->All() : std::vector<Vec2>();
    auto distance = [this](Vec2 stone) { return (stone - points.front()).Length(); };
    if (!all.empty()) all.erase(std::ranges::min_element(all, {}, distance) + 1, all.end());
    all.insert(all.end(), points.begin(), points.end());
    return all;
}

// Each gap between stones takes an equal share, however wide it is. With 5 stones, 0.6 gives 2.4,
// which is 0.4 of the way from stone 2 to stone 3, counted from 0. The way needs at least two
// stones.
Vec2 ExploreWay::At(float share) const {
    const auto stones = All();
    const float at = std::clamp(share, 0.f, 1.f) * float(stones.size() - 1);
    // At share 1 there is no stone after the last, so the last gap is taken with a full mix
    // instead.
    const size_t stone = std::min(size_t(at), stones.size() - 2);
    return Mix(stones[stone], stones[stone + 1], at - float(stone));
}

void ExploreWay::Paint(Painter& painter) {
    const Matrix place = painter.state.place;
    // A lit way also paints the stretch that it shares with others, so the light reaches back to
    // the fence.
    for (Vec2 stone : isLit ? All() : points) {
        // Starts from the saved place for each stone, or the offsets would add up.
        painter.state.place = place * Matrix::Place(stone, 0, {1, 1});
        painter.DrawBox(object->LocalRect(), *this);
    }
    painter.state.place = place;
}

// Moves the place on to step 1, but keeps the parts that go for 0.8 seconds to fade them, and
// destroys them then. Clouds drift 220 to the side on which they lie; one exactly in the middle
// has no side and stays.
Routine UIExploreArea::PartMist() {
    constexpr float seconds = 0.8f;
    Steps::Change change;
    object->Get<Steps>()->Set(1, &change);
    for (SceneObject* part : change.going) {
        Tween::Fade(*part, 0, seconds).With(Ease::InQuad).Then([part] { part->Destroy(); });
        for (SceneObject* cloud : part->Children())
            if (cloud->position.x != 0)
                Tween::Move(*cloud, cloud->position + Vec2{std::copysign(220.f, cloud->position.x), 0}, seconds);
    }
    co_await Seconds(seconds);
}

void UIExploreArea::Breathe() {
    // A second breath on top of the first would start from a half-grown size, so the one under way
    // may end first.
    if (breath && !breath->Done()) return;
    for (auto steam : object->AllBelow<AnimationPlayer>()) steam->Play();
    breath = Tween::Scale(*object, 1.04f, 0.7f).Yoyo(2).Then([this] {
        for (auto steam : object->AllBelow<AnimationPlayer>()) steam->Rewind();
    });
}

void UIExploreArea::OnClick() {
    if (auto area = Info()) object->GetAbove<UIPopupExplore>()->OnClickAreaItem(area);
}

SceneObject* ExploreMap::PlaceOf(const CAreaInfo& area) const {
    if (!area.IsFindNew()) return places->Find(area.id);
    for (auto& other : Explore().GetAreaInfos()) // the mist that is nearest
        if (!Explore().IsOpen(other)) return PlaceOf(other);
    // Nothing is left in the mist. ComeTo, ShowFound and Update check for this before they use the
    // place.
    return nullptr;
}

void ExploreMap::Started() {
    // On a wide screen there is more of the sea.
    const Vec2 window = map->Parent()->RectSize();
    // Taken before anything glides, since GoBack returns to it.
    usualScale = map->scale.x;
    // The size is in the map's own units, hence the division: a window of 1200 at scale 0.5 needs
    // a map of 2400.
    map->size = {std::max(map->size.x, window.x / usualScale), std::max(map->size.y, window.y / usualScale)};
    Centre(*Explore().GetAreaByID(CAreaInfo::MainCamp));
    StartRoutine(Appear());
}

// Two in each frame, or the map would open with a jerk.
Routine ExploreMap::Appear() {
    int count = 0;
    for (auto place : places->AllBelow<UIExploreArea>(true)) {
        if (count++ % 2) co_await NextFrame();
        place->object->SetActive(true);
        // Done after each place, so that it gets its mist, sign and way in the same frame in which
        // it appears.
        Refresh();
    }
    StartRoutine(BreatheInTurn());
}

void ExploreMap::Refresh() {
    const auto unseen = Explore().GetUnseenAreas();
    for (auto place : places->AllBelow<UIExploreArea>()) {
        auto area = place->Info();
        // Compares addresses, as both sides point to rows of the manager's table.
        if (area && Explore().IsOpen(*area) && !std::ranges::count(unseen, area)) {
            place->object->Get<Steps>()->Set(1);
            ShowSign(*area);
        }
        // Without an area there is no way either, so the next line may follow the pointer.
        if (auto way = area ? ways->Find(area->id) : nullptr)
            way->Get<ExploreWay>()->SetLit(Explore().GetStatus(*area) == ExploreStatus::EXPLORING);
    }
    if (!Explore().CanFindNewArea() && unseen.empty()) places->Find("Far")->SetActive(true);
}

void ExploreMap::ShowSign(const CAreaInfo& area) {
    SceneObject* sign = signs->Find(area.id);
    if (!sign) {
        sign = &Layouts::Create("explore/PlaceSign", signs, {{"key", area.id + "_title_map"}});
        // Named after the area, so that the next Refresh finds this sign instead of making
        // another, and ShowFound can fetch it.
        sign->name = area.id;
        sign->position = PlaceOf(area)->position;
    }
    sign->Find("Mark")->SetActive(Explore().GetStatus(area) == ExploreStatus::COMPLETE);
}

Routine ExploreMap::BreatheInTurn() {
    for (;; co_await Seconds(1)) // they may all be busy
        for (auto place : places->AllBelow<UIExploreArea>()) {
            auto area = place->Info();
            if (!area || !Explore().IsOpen(*area) || Explore().GetStatus(*area) != ExploreStatus::READY) continue;
            place->Breathe();
            // Places that are skipped don't wait. If all were, only the second in the outer loop
            // would let other work go on.
            co_await Seconds(1.8);
        }
}

void ExploreMap::Update() {
    for (auto& area : Explore().GetAreaInfos()) {
        const double left = Explore().GetSecondsLeft(area);
        if (left == 0) {
            // Taking the entry out with its figure lets the next trip begin with a blank Walker.
            if (auto walker = out.extract(&area); walker && walker.mapped().figure) walker.mapped().figure->Destroy();
            continue;
        }
        // Half the time is for each direction. Of 3600 seconds with 900 left, the share is 0.75:
        // he is on the way home, and 2 * 0.25 puts him at the middle of the way.
        const float share = float(1 - left / area.time);
        Walker& walker = out[&area];
        if (!walker.figure || walker.isBack != (share > 0.5f)) {
            if (walker.figure) walker.figure->Destroy();
            walker.isBack = share > 0.5f;
            const char* layout = area.IsFindNew() ? "Searching" : walker.isBack ? "ComingHome" : "GoingOut";
            walker.figure = &UIExploreCharacter::CreateFigure(fmt::format("explore/{}", layout),
                                                              *Explore().GetExplorer(area), *walkers);
            if (!area.IsFindNew()) walker.figure->scale = {0.22f, 0.22f};
        }
        if (auto way = ways->Find(area.id))
            walker.figure->position = way->Get<ExploreWay>()->At(2 * std::min(share, 1 - share));
        else if (auto place = PlaceOf(area)) // a search is somewhere in there
            walker.figure->position = place->position + Vec2{-52, -44};
    }
}

void ExploreMap::PointerClick(Pointer&) { object->GetAbove<UIPopupExplore>()->OnClickAreaItem(nullptr); }

// Earlier tweens stop first, or two would pull at the same map. The scroll view stays off after
// the glide; GoBack turns it on again.
void ExploreMap::Glide(float scale, Vec2 to, float seconds) {
    for (auto& tween : gliding) tween.Stop();
    view->SetEnabled(false);
    gliding = {Tween::Scale(*map, scale, seconds), Tween::Move(*map, to, seconds)};
    for (auto& tween : gliding) tween.With(Ease::InOutQuad);
}

// Puts the new scale on for a moment to measure where the point would lie, then shifts the map by
// what is missing. If the map is at 100 and the point would lie at 300 but belongs at 50, the map
// goes to -150. The old scale is back before anything is drawn, so the glide starts from it.
Vec2 ExploreMap::PositionWith(float scale, Vec2 point, Vec2 onScreen) const {
    const Vec2 now = std::exchange(map->scale, {scale, scale});
    const Matrix window = map->Parent()->WorldPlace().Inverse();
    const Vec2 lies = window * (land->WorldPlace() * point);
    map->scale = now;
    return map->position + window * (object->WorldPlace() * onScreen) - lies;
}

void ExploreMap::Centre(const CAreaInfo& area) { view->SetPosition(view->PositionOf(*PlaceOf(area))); }

Routine ExploreMap::ShowFound(const CAreaInfo& area) {
    SceneObject* place = PlaceOf(area);
    if (!place) co_return;
    object->Get<MagicScrollView>()->MovementScroll(view->PositionOf(*place), glideSeconds);
    // The scrolling isn't awaited itself, so this waits just as long before the mist parts.
    co_await Seconds(glideSeconds);
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    co_await place->Get<UIExploreArea>()->PartMist();
    ShowSign(area);
    SceneObject& name = *signs->Find(area.id);
    name.scale = {0, 0};
    co_await Tween::Scale(name, 1, 0.3f).With(Ease::OutBack);
}

void ExploreMap::ShowAll() {
    constexpr float seconds = 2.5f, scale = 0.575f;
    before = map->position;
    signs->SetActive(false);
    places->Find("Far")->SetActive(true);
    Glide(scale, PositionWith(scale, {}, {64, 14}), seconds);
    Tween::Fade(Layouts::Create("explore/WholeKettle", land), 1, 0.8f).Delay(seconds);
}

void ExploreMap::ComeTo(const CAreaInfo& area, float height) {
    SceneObject* place = PlaceOf(area);
    if (!place) return;
    // When he goes from one place straight to another, or turns round during GoBack, the first
    // position still counts.
    if (!before) before = map->position;
    place->Get<UIExploreArea>()->Breathe();
    signs->SetActive(false);
    Glide(nearScale, PositionWith(nearScale, place->position + middleOfPlace, {0, height}), glideSeconds);
}

void ExploreMap::GoBack() {
    if (!before) return;
    if (SceneObject* whole = land->Find("WholeKettle")) whole->Destroy();
    Glide(usualScale, *before, glideSeconds);
    // The last tween is the move, which ends with the scaling. Until then `before` stays set and
    // the player can't pull the map.
    gliding.back().Then([this] {
        before.reset();
        view->SetEnabled(true);
        signs->SetActive(true);
    });
}

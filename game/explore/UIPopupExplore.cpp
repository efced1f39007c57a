/*
 * Runs the map popup around one piece of state, the chosen place, which Choose alone changes. A
 * tap on the map picks a place, its card appears and those who can't go there duck; a click on a
 * slot leads to Send, and a finished trip to Unpack and Welcome. Watch refreshes everything each
 * half second, so times and returns show up by themselves. The handle showing lets just one of
 * Welcome and the first ShowNews run at a time, and taps on places are ignored meanwhile.
 */
#include "game/explore/UIPopupExplore.h"

#include "engine/animation/Skeleton.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Steps.h"
#include "engine/ui/Button.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/explore/ExplorePopups.h"
#include "game/platform/SoundId.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupExplore, map, above, top, card, people, nobody, post, out, OnClickMist, OnClickMap)

namespace {

constexpr float slotWidth = 208;

auto& Explore() { return ExploreInfoManager::Instance(); }
// The search for new places is an area like the others, with an ID of its own, so the same calls
// for status, explorer and time serve it.
const CAreaInfo* Search() { return Explore().GetAreaByID(CAreaInfo::FindNew); }

} // namespace

void UIPopupExplore::Initialization() { SetCloseSoundEffect(SoundId::EFFECT_popup_explore_close); }

void UIPopupExplore::Started() {
    for (auto& character : Explore().GetCharacterList())
        if (Explore().GetStatus(character) != ExploreStatus::NOT_OWN)
            slots.push_back(&UIExploreCharacter::Create(character, *people));
    // The slots are made before this, because Watch compares arrived with their number.
    StartRoutine(Watch());
    showing = StartRoutine(ShowNews());
}

// The way back from a place is the map, unless all popups close.
void UIPopupExplore::Close() {
    if (chosen && UIManager::Instance()->GetTopPopup() == this) return Choose(nullptr);
    UIPopupBase::Close();
}

// With 7 slots, four show at once and the other three in the next three frames. With four or fewer
// the loop is skipped.
Routine UIPopupExplore::Watch() {
    arrived = 4; // those in sight; the others come one by one, or the map would open with a jerk
    Refresh();
    while (arrived < slots.size()) {
        co_await NextFrame();
        ++arrived;
        RefreshPeople();
    }
    for (;; Refresh()) co_await Seconds(0.5);
}

void UIPopupExplore::OnClickAreaItem(const CAreaInfo* area) {
    if (!showing.Done()) return;
    // A place that isn't open counts as a tap beside all places and leads back to the whole map.
    if (area && !Explore().IsOpen(*area)) area = nullptr;
    if (area && Explore().GetStatus(*area) == ExploreStatus::COMPLETE) return Unpack(*area);
    Choose(area == chosen ? nullptr : area);
}

void UIPopupExplore::OnClickMist() { OnClickAreaItem(Search()); }

void UIPopupExplore::Choose(const CAreaInfo* area) {
    // Without this, a tap on the empty map would rebuild everything though nothing changed.
    if (area == chosen) return;
    chosen = area;
    UiEvents::ExpectPause(); // or a second tap would leave the place at once
    top->SetActive(!area);
    card->DestroyChildren();
    if (area)
        ShowCard();
    else
        map->GoBack();
    Refresh();
}

void UIPopupExplore::Refresh() {
    // Choose clears chosen before it calls Refresh again, so the inner call gets past this line
    // and does the rest of the work.
    if (chosen && Explore().GetStatus(*chosen) == ExploreStatus::COMPLETE) return Choose(nullptr); // he's back
    map->Refresh();
    RefreshPeople();
    RefreshPost();
    if (chosen) RefreshCard();
    out->text = fmt::format("{}/{}", Explore().TotalCurrentExploringCount(), ExploreInfoManager::MaxExpeditionCount);
}

void UIPopupExplore::RefreshPeople() {
    // With no place chosen everybody shows. Otherwise it's whoever is out there already and those
    // who can go.
    auto isShown = [this](auto& slot) {
        auto& who = slot->Info();
        return !chosen || Explore().GetExplorer(*chosen) == &who || Explore().CanGo(who, *chosen);
    };
    // Has to come before the sorting, since Order reads what Ask works out.
    for (auto& slot : slots) slot->Ask(chosen);
    std::ranges::stable_sort(slots, {}, [](auto& slot) { return slot->Order(); });
    const float window = people->Parent()->RectSize().x;
    // Counts those who haven't arrived yet as well, so the row doesn't shift as they come in.
    const float width = slotWidth * float(std::ranges::count_if(slots, isShown));
    people->size.x = std::max(width, window);
    // A short row is centred, a long one starts at the left edge. In a window of 1080, three slots
    // take 624, so the first stands at 228 + 104 = 332 and the next at 540. Seven take 1456, and
    // the first stands at 104.
    float x = std::max(0.f, (window - width) / 2) + slotWidth / 2, delay = 0;
    for (size_t i = 0; i < slots.size(); ++i) {
        auto& slot = *slots[i];
        if (i >= arrived) {
            slot.object->SetActive(false);
            continue;
        }
        slot.Show();
        // People glide along the fence just while a place is chosen. The hidden ones duck in turn,
        // 0.04 seconds apart, so the third waits 0.08.
        if (isShown(slots[i]))
            slot.StandAt(x, chosen), x += slotWidth;
        else
            slot.Duck(delay), delay += 0.04f;
    }
    nobody->SetActive(width == 0);
}

void UIPopupExplore::RefreshPost() {
    auto search = Search();
    const ExploreStatus status = Explore().GetStatus(*search);
    // A search under way or waiting to be unpacked keeps the post in sight, even if no further
    // area can be found.
    post->SetActive(Explore().CanFindNewArea() || status != ExploreStatus::READY);
    auto who = Explore().GetExplorer(*search);
    post->Find("Sign/Picture")->SetActive(!who);
    post->Find("Face")->SetActive(who);
    auto text = post->Find("Sign/Text")->Get<Label>();
    if (who) {
        auto face = post->Find("Face/Figure")->Get<Skeleton>();
        // This runs with each refresh, so the figure is set just when somebody else is on the
        // search.
        if (face->figure != who->characterID) face->SetFigure(who->characterID);
        text->text = status == ExploreStatus::COMPLETE ? TextHelper::GetText("explore_unpack")
                                                       : TimeFormatter::ToShortText(Explore().GetSecondsLeft(*search));
    } else {
        text->text = search->Name();
    }
}

// How it stands there, as the steps of its layout.
enum CardKind { Free, Visited, Searched, Misty };

void UIPopupExplore::ShowCard() {
    const bool isOut = Explore().GetStatus(*chosen) == ExploreStatus::EXPLORING;
    SceneObject& shown = Layouts::Create("explore/Card", card);
    // Read as pairs: the search is Searched while somebody is out and Misty otherwise; a common
    // place is Visited or Free.
    Steps::Set(shown, chosen->IsFindNew() ? isOut ? Searched : Misty : isOut ? Visited : Free);
    ExploreFacts::Show(shown, *chosen);
    if (chosen->IsFindNew()) ExploreFacts::ShowTries(shown);
    if (auto who = Explore().GetExplorer(*chosen); who && !chosen->IsFindNew()) {
        shown.Find("Text")->Get<Label>()->text = TextHelper::GetText(who->characterID + "_info");
        const bool isBack = Explore().GetSecondsLeft(*chosen) < chosen->time / 2;
        UIExploreCharacter::CreateFigure(isBack ? "explore/ComingHome" : "explore/GoingOut", *who,
                                         *shown.Find("Trip/Who"));
    }
    World::Current().Arrange(shown); // its height says how much of the map is left
    const float below = 396 + shown.RectSize().y + 40, above = 110;
    // Moves the place to the middle of the strip left between card and top. For a card 300 high,
    // below is 736, so the middle lies (736 - 110) / 2 = 313 off the screen's own.
    map->ComeTo(*chosen, (below - above) / 2);
    shown.position.y = -40;
    Tween::To(shown, shown.position.y, 0, 0.3f).With(Ease::OutBack);
}

void UIPopupExplore::RefreshCard() {
    SceneObject* shown = card->ChildCount() ? card->Child(0) : nullptr;
    const double left = Explore().GetSecondsLeft(*chosen);
    // Beyond this line left isn't 0, so somebody is still under way and there is time to count
    // down.
    if (!shown || left == 0) return;
    if (auto time = shown->Find("Left/Text")) time->Get<Label>()->text = TimeFormatter::ToShortText(left);
    if (auto trip = shown->Find("Trip")) {
        SceneObject& stones = *trip->Find("Gone");
        // Turns the part of the time gone by into a stone. With 11 stones, a time of 600 and 420
        // left, it is 10 * 0.3 = 3: stones 0 to 3 show and the walker stands on the last of them.
        // The - 1 keeps the index within the children.
        const int gone = int(std::round(double(stones.ChildCount() - 1) * (1 - left / chosen->time)));
        for (int i = 0; i < stones.ChildCount(); ++i) stones.Child(i)->SetActive(i <= gone);
        trip->Find("Who")->position.x = stones.Child(gone)->position.x;
    }
}

void UIPopupExplore::Send(const CCharacterInfo& character) {
    // Needs a chosen place, as it is dereferenced below; the slots call this just when they have
    // been given one.
    if (!Explore().CanExploreStart()) return ShortMessage::Refuse("exceed_explore_limit");
    auto popup = UIManager::Instance()->OpenPopup<UIPopupExploreGo>(
        [&](auto& popup) { popup.InitExploreInfo(*chosen, character); });
    if (!popup) return;
    // The area is copied because chosen may change while the other popup is open. If nobody was
    // sent, the status is still READY and the card stays.
    popup->destroyEvent.Add(this, [this, area = chosen](auto&) { // the map shows him on his way
        if (chosen == area && Explore().GetStatus(*area) != ExploreStatus::READY) Choose(nullptr);
    });
}

void UIPopupExplore::Unpack(const CAreaInfo& area) {
    if (showing.Done()) showing = StartRoutine(Welcome(area));
}

Routine UIPopupExplore::Welcome(const CAreaInfo& area) {
    const auto home = Explore().CompleteExplore(area);
    if (!home.won) co_return;
    // Lasts to the end of the routine, so it covers the reward popup and the news after it.
    const CloseBan ban(*this);
    Choose(nullptr);
    // Choose returns early if no place was chosen, and then this is what updates the map and the
    // people.
    Refresh();
    Ref<UIPopupBase> popup;
    if (area.IsFindNew())
        popup = UIManager::Instance()->OpenPopup<UIPopupFindNewArea>([&](auto& popup) { popup.SetResult(home); },
                                                                     SoundId::EFFECT_reward);
    else
        popup = UIManager::Instance()->OpenPopup<UIPopupExploreBack>([&](auto& popup) { popup.Show(home); },
                                                                     SoundId::EFFECT_reward);
    co_await WaitForPopupClose(popup);
    // Awaited, not started apart, so showing isn't done until the news is over.
    co_await ShowNews();
}

// What was found since he last looked. Only when he has seen it is it noted, so that no kill hides it from him.
Routine UIPopupExplore::ShowNews() {
    const auto news = Explore().GetUnseenAreas();
    if (news.empty()) co_return;
    const CloseBan ban(*this);
    co_await Seconds(0.3); // first he sees how it was
    for (auto area : news) co_await map->ShowFound(*area);
    // Comes just after fresh finds, as an empty list has returned above, and before they are
    // marked as seen.
    if (!Explore().CanFindNewArea()) co_await ShowAll();
    for (auto area : news) Explore().SetSeen(*area);
    Refresh();
}

// A tap brings Mr Thistle at once, the next one ends it.
Routine UIPopupExplore::ShowAll() {
    bool isTapped = false;
    SceneObject& stage = Layouts::Create("explore/TheBigOne", object);
    // The handler writes to a local of this routine, so the stage has to be destroyed before the
    // routine ends.
    stage.Get<Button>()->click.Add(this, [&isTapped] { isTapped = true; });
    auto tapped = [&isTapped] { return isTapped; };
    counters.reset();
    for (auto& part : {above, top, people}) part->SetActive(false);
    map->ShowAll();
    // Waits up to 4.8 seconds in tenths, so that a tap can cut it short.
    for (int tenths = 0; tenths < 48 && !isTapped; ++tenths) co_await Seconds(0.1);
    stage.Find("Thistle")->SetActive(true);
    // Forgets the first tap, or it would end the scene as well.
    isTapped = false;
    co_await Until(tapped);
    stage.Destroy();
    counters.emplace();
    for (auto& part : {above, top, people}) part->SetActive(true);
    map->GoBack();
}

// Gives the first active button on the board of somebody who stands. Whoever has ducked or has no
// slot gives null.
SceneObject* UIPopupExplore::ButtonOf(const std::string& characterID) const {
    for (auto& slot : slots)
        if (slot->Info().characterID == characterID && slot->IsStanding())
            for (SceneObject* part : slot->object->Find("Board/What")->Children())
                if (part->Active() && part->Get<Button>()) return part;
    return nullptr;
}

// The ID has to belong to a known area, for the result is dereferenced at once.
SceneObject* UIPopupExplore::PlaceOf(const std::string& areaID) const {
    return map->PlaceOf(*Explore().GetAreaByID(areaID))->Find("Touch");
}

/*
 * Shows how long something still takes and offers two ways to shorten it: a film worth ten
 * minutes, or a payment for all that is left. The opener hands over a Work whose callbacks tell
 * the time left and shorten it, so the popup needs no knowledge of the queue behind them. Show
 * starts Watch, which asks for the time four times a second, redraws, and closes once nothing is
 * left.
 */
#include "game/town/workshops/UIPopupBlockWait.h"

#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/platform/RewardVideo.h"
#include "game/town/workshops/WorkshopInfo.h"

REGISTER(UIPopupBlockWait, roof, tail, making, picture, left, info, filmWay, film, filmFact, now, nowFact, OnClickFilm,
         OnClickNow)

static constexpr double filmSeconds = 10 * 60; // that a film is worth

void UIPopupBlockWait::Show(Work shown) {
    work = std::move(shown);
    SetTitle(work.title);
    info->text = work.info;
    picture->SetPicture(BlockResourceResolver::GetResourceID(work.blockID));
    StartRoutine(Watch());
}

std::string UIPopupBlockWait::Info(const std::string& fact, const std::string& workshopID) {
    return fmt::format("{}<br><size=90%><color=softInk>{}</color></size>", fact,
                       TextHelper::GetText(workshopID + "_wait_text"));
}

void UIPopupBlockWait::SetRoof(const std::string& face, const std::string& style) {
    SceneObject& gable = Layouts::Create("workshop/Gable", roof, {{"face", face}, {"roof", style}});
    gable.Find("Chimney/Smoke")->SetActive(true);
}

void UIPopupBlockWait::PointAt(SceneObject& slot) {
    object->Get<UIPopupController>()->dim = nullptr; // the workshop's own stays
    place = &Layouts::Copy(slot, object);
    place->SetSiblingIndex(1); // before the dim
    place->SetWorldPosition(slot.WorldPosition());

    SceneObject& panel = *tail->Parent();
    // This is the point 4 units above the slot's top edge, converted from the slot's space into
    // the popup's.
    const Vec2 to = object->WorldPlace().Inverse() * (slot.WorldPlace() * Vec2{0, slot.LocalRect().max.y + 4});
    constexpr float tip = 46; // how far it hangs down
    tail->position.x = to.x;
    // The pivot lies on the tail's tip, below the panel, so that placing the panel at the point
    // puts the tip there. With a width of 600 and to.x of 60, the pivot is 0.6 and the left edge
    // lies at 60 - 360 = -300: the panel stays centred while only the tail moves.
    panel.pivot = {0.5f + to.x / panel.size.x, -tip / panel.size.y};
    panel.position = to;
}

Routine UIPopupBlockWait::Watch() {
    for (;; co_await Seconds(0.25)) {
        // The loop goes on after Close, so a close held back by WatchFilm's ban is tried again on
        // the next pass.
        const double seconds = work.left();
        if (seconds > 0)
            Refresh(seconds);
        else
            Close();
    }
}

void UIPopupBlockWait::Refresh(double seconds) {
    // This also reaches the ring in the slot copied by PointAt.
    for (auto ring : object->AllBelow<MakingRing>()) ring->Show(float(1 - seconds / work.seconds));
    left->text = TimeFormatter::ToClockText(seconds);
    if (place) place->Find("Button/Text")->Get<Label>()->text = TimeFormatter::ToShortText(seconds);

    // With 900 seconds left a film leaves 300; with 600 or less it finishes the work.
    const bool isEnough = seconds <= filmSeconds;
    filmWay->SetActive(seconds >= 60 && RewardVideo::canHurry(work.workshopID));
    film->text = RewardVideo::Offer(TextHelper::GetText(isEnough ? "workshop_film_now" : "workshop_film"));
    filmFact->text =
        isEnough ? TextHelper::GetText("workshop_at_once")
                 : TextHelper::GetFormatText("workshop_then_left", TimeFormatter::ToClockText(seconds - filmSeconds));
    // The price is kept, so OnClickNow charges what was last shown.
    price = GetCompletePrice(seconds, work.pricePerMinute);
    now->text = TextHelper::GetFormatText("workshop_now", price.ToText());
    nowFact->text = TextHelper::GetFormatText("workshop_saves", TimeFormatter::ToShortText(seconds));
}

void UIPopupBlockWait::OnClickFilm() {
    // Only one film runs at a time.
    if (!IsClosing() && watching.Done()) watching = StartRoutine(WatchFilm());
}

Routine UIPopupBlockWait::WatchFilm() {
    std::optional<CloseBan> ban(*this); // it may be done before the film is over
    auto watched = co_await RewardVideo::show(work.placement);
    // The ban must be lifted before Finish, which closes the popup.
    ban.reset();
    if (!*watched) co_return;
    AppEventLog::SendEventAction(work.filmEvent, work.workshopID);
    bool isHurried = false;
    // The film's use and the time it removes go into one save.
    SaveDataManager::Instance().SaveTogether([&] {
        RewardVideo::hasHurried(work.workshopID);
        isHurried = work.reduceTime(filmSeconds);
    });
    if (isHurried && work.left() <= 0) Finish();
}

void UIPopupBlockWait::OnClickNow() {
    if (IsCloseBanned() || IsClosing()) return;
    // Rounding up leaves no fraction: with 12.3 seconds left, 13 are removed.
    if (!Pay(price, work.item, [this] { return work.reduceTime(std::ceil(work.left())); })) return;
    AppEventLog::SendEventAction(work.nowEvent, work.workshopID, price.amount);
    Finish();
}

void UIPopupBlockWait::Finish() {
    work.hurried();
    Close();
}

/*
 * Shows how far a piece of work in a workshop has come and offers two ways to shorten it. `Show`
 * keeps the caller's `Work` and starts `Watch`, which asks for the timer four times a second and
 * redraws ring, texts and price from it. The buttons act only through `work.reduceTime`, so their
 * effect shows at the next look, and the popup closes when there is no timer or it has finished.
 */
#include "game/town/UIPopupBlockWait.h"

#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/platform/RewardVideo.h"
#include "game/town/WorkshopInfo.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupBlockWait, roof, picture, ring, left, info, film, filmFact, now, nowFact, OnClickFilm, OnClickNow)

static constexpr double filmSeconds = 10 * 60; // that a film is worth

void UIPopupBlockWait::Show(Work shown) {
    work = std::move(shown);
    SetTitle(work.title);
    info->text = work.info;
    info->object->SetActive(!work.info.empty());
    picture->SetPicture(BlockResourceResolver::GetResourceID(work.blockID));
    StartRoutine(Watch());
}

void UIPopupBlockWait::SetRoof(const std::string& face, const std::string& style) {
    SceneObject& gable = Layouts::Create("workshop/Gable", roof, {{"face", face}, {"roof", style}});
    gable.position = {0, -12};
    gable.Find("Chimney/Smoke")->SetActive(true);
}

Routine UIPopupBlockWait::Watch() {
    for (;; co_await Seconds(0.25)) {
        auto timer = work.timer();
        if (!timer || timer->IsFinished()) {
            Close();
            // No return here: while `WatchFilm` holds its ban the popup may have to stay, so
            // closing is tried again at the next look.
            continue;
        }
        const double seconds = timer->GetLeft().TotalSeconds();
        ring->fillAmount = float(timer->GetElapsed().TotalSeconds() / timer->GetDuration().TotalSeconds());
        left->text = TimeFormatter::ToClockText(seconds);
        price = GetCompletePrice(*timer, work.pricePerMinute);
        const bool isEnough = seconds <= filmSeconds;
        film->text = TextHelper::GetText(isEnough ? "workshop_film_now" : "workshop_film");
        // With 900 seconds left the film takes 600 and the text names the other 300; with 540 left
        // it says "at once".
        filmFact->text = isEnough ? TextHelper::GetText("workshop_at_once")
                                  : TextHelper::GetFormatText("workshop_then_left",
                                                              TimeFormatter::ToClockText(seconds - filmSeconds));
        now->text = TextHelper::GetFormatText("workshop_now", price.ToText());
        nowFact->text = TextHelper::GetFormatText("workshop_saves", TimeFormatter::ToShortText(seconds));
    }
}

void UIPopupBlockWait::OnClickFilm() {
    if (!RewardVideo::isReady()) {
        UIManager::Instance()->ShowMessage(TextHelper::GetText("ads_not_ready"));
    } else if (watching.Done()) {
        watching = StartRoutine(WatchFilm());
    }
}

Routine UIPopupBlockWait::WatchFilm() {
    CloseBan ban(*this); // it may be done before the film is over
    auto watched = co_await RewardVideo::show(work.placement);
    if (watched && *watched) work.reduceTime(filmSeconds);
}

void UIPopupBlockWait::OnClickNow() {
    if (IsCloseBanned() || IsClosing()) return;
    // The time is read again when this runs, and rounded up so that the last fraction is covered
    // too: with 12.3 seconds left, 13 are taken off.
    Pay(price, work.item, [this] {
        auto timer = work.timer();
        return timer && work.reduceTime(std::ceil(timer->GetLeft().TotalSeconds()));
    });
}

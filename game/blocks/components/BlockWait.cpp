/*
 * Runs a wait on a block: a timer, a bar that a routine updates once a second, and a callback at
 * the end. Begin starts it at once, whereas Load only sets the timer and needs Continue after it.
 * Run calls End when the time is up and a payment calls it early, so both finish the same way.
 * While the bar is there, it stands for one count in the block's waitState.
 */
#include "game/blocks/components/BlockWait.h"

#include "engine/ui/ProgressBar.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/core/UITimeText.h"
#include "game/economy/GoodsManager.h"
#include "game/ui/UIManager.h"

void BlockWait::Begin(double seconds) {
    timer = CountdownTimer(seconds);
    Continue();
    owner.RefreshInspector();
}

void BlockWait::Load(std::optional<CountdownTimer> saved, double wholeSeconds) {
    timer = saved;
    if (timer) timer->LimitTo(wholeSeconds);
}

void BlockWait::Continue() {
    // The bar also guards the count: Continue may be called again and again, but waitState goes up
    // only when a bar is made.
    if (!bar && IsRunning()) {
        bar = &owner.GetBlock().UIRoot().MakeBlockUI(barName);
        bar->On();
        owner.GetBlock().waitState.Add(1);
    }
    // This doesn't ask IsRunning. If the time is already up, Run skips its loop and goes straight
    // to End, so the owner still gets its callback.
    if (timer && running.Done()) running = owner.StartRoutine(Run());
}

Routine BlockWait::Run() {
    while (IsRunning()) {
        // After 15 of 60 seconds the bar stands at 0.25.
        bar->object->GetBelow<ProgressBar>()->SetValue(
            float(timer->GetElapsed().TotalSeconds() / timer->GetDuration().TotalSeconds()));
        co_await Seconds(1);
    }
    End();
}

void BlockWait::End() {
    // End may come from a button while Run still sleeps, which would otherwise wake and end the
    // wait a second time.
    running.Stop();
    timer->Finish();
    // There is no bar if the time was up before Continue; waitState wasn't raised then and must
    // not be lowered.
    if (bar) {
        owner.GetBlock().waitState.Subtract(1);
        owner.GetBlock().UIRoot().RemoveBlockUI(bar);
        bar = nullptr;
        owner.GetBlock().Bounce(); // so that the player, who has waited for it, sees it
    }
    // The owner may reset the timer in here, so nothing after this may read it.
    ended();
    owner.RefreshInspector();
}

// It doesn't end meanwhile either, if its time was up just before.
void BlockWait::Pause() {
    if (IsRunning()) timer->Pause();
    running.Stop();
}

void BlockWait::Resume() {
    if (!timer) return;
    timer->Resume();
    if (bar) Continue();
}

std::optional<double> BlockWait::GetWaitSeconds() const {
    // A paused wait has no value either, so RemoveWaitSeconds leaves it alone.
    if (!IsRunning() || timer->IsPaused()) return {};
    return timer->GetLeft().TotalSeconds();
}

void BlockWait::RemoveWaitSeconds(double seconds) {
    if (!GetWaitSeconds()) return;
    timer->AddRemovedSeconds(seconds);
    running.Stop(); // so that it shows at once
    Continue();
}

void BlockWait::ShowTime(int priority, const std::string& textKey) const {
    if (auto inspector = BoardScene::inspector.Get())
        inspector->SetExpiryTime(priority, *timer, TextHelper::GetText(textKey));
}

void BlockWait::OfferEnd(int priority, const std::string& textKey, float pricePerMinute, std::optional<SpendItem> item,
                         const std::string& event) {
    if (!BoardScene::inspector) return;
    // The wait can run out while the question is open; false says that there was nothing left to
    // end.
    auto hurry = [this] {
        if (!IsRunning()) return false;
        End();
        return true;
    };
    // Worked out anew at each call, so it falls with the time left: 90 seconds at 0.5 a minute are
    // 0.75, rounded up to 1 jewel.
    auto price = [=, this] {
        return Price{UserGoodsKind::Jewel, IsRunning() ? Jewels(timer->GetLeft().TotalSeconds(), pricePerMinute) : 0};
    };
    auto pay = [=] {
        if (Pay(price(), item, hurry) && !event.empty())
            AppEventLog::SendEventAction(AppEventName::INGAME_COMPLETE_IMMEDIATELY, event);
    };
    // The button stands where the one to begin with was, so a second tap may not have been meant.
    auto ask = [=, this] {
        if (!GoodsManager::Instance().CanUseGoods(price().kind, price().amount)) return;
        const std::string& blockID = owner.GetBlock().ID();
        Question question(TextHelper::GetText("hurry_ask"), textKey);
        question.no = "not_now";
        question.title = "block_name_" + blockID;
        question.picture = BlockResourceResolver::GetResourceID(blockID);
        question.priceNow = [=, this] { return IsRunning() ? price().ToText() : ""; };
        UIManager::Instance()->Ask(question, {&owner, pay});
    };
    auto& button = owner.AddButton(priority, "Hurry Button", ButtonColor::Blue, "", ask);
    auto showPrice = [=, &button, text = TextHelper::GetText(textKey)](double) {
        button.SetText(text + " " + price().ToText());
    };
    button.object->Add<UITimeText_PauseTimer>().Initialization(&owner, *timer, showPrice);
}

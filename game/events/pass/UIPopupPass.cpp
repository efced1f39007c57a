/*
 * Runs the pass popup and the three small ones round it. Show fills the steps as the player last
 * saw them and starts two routines: LetMiceRun shows the missions done since and rolls the ball
 * on, while Watch polls for a new end, a bought cushion and further mice. The member mice is the
 * shown count and trails the real one in Progress until Roll catches up. busy holds the rolling
 * routine, so that a second one doesn't start beside it.
 */
#include "game/events/pass/UIPopupPass.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/events/pass/UIPopupPassShop.h"
#include "game/platform/SoundManager.h"
#include "game/town/homes/AnimalObject.h"
#include "game/ui/Effect.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupPass, stage, time, steps, buy, yours, closed, all, merge, price, missions, OnClickBtnPass, OnClickAll)
REGISTER(UIPopupPassMissionComplete, totalCountText, miceText, ball, runners, panel, scrollRect, hint, OnclickBG)
REGISTER(UIPopupPassLastItemOpen, rewardIcon, descText, countText)
REGISTER(UIPopupPassStart, stage, about, OnClickStart)

static PassEventManager& Pass() { return PassEventManager::Instance(); }

void UIPopupPass::Show() {
    mice = Pass().MiceSeen();
    // The rows are built at the count last seen, index 0 being step 1. fill and wasValid have to
    // be there before Refresh, which sets the row count and shows the missions.
    steps->fill = [this](SceneObject& row, int index) { row.Get<CPassRewardItem>()->Init(index + 1, mice); };
    wasValid = Pass().IsValidEvent();
    Refresh();
    World::Current().Arrange(*object);
    steps->object->GetAbove<ScrollView>()->SetPosition(steps->PositionOf(Pass().WayOf(mice).reached));
    busy = StartRoutine(LetMiceRun());
    StartRoutine(Watch());
}

Routine UIPopupPass::LetMiceRun() {
    const int before = mice;
    const auto done = Pass().TakeMice(); // whatever happens now
    if (!done.empty()) {
        co_await Seconds(0.5);
        co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupPassMissionComplete>(
            [&](auto& popup) { popup.Init(done, before); }, SoundId::EFFECT_clear_light));
    }
    co_await Roll();
}

// The ball rolls on to where the mice have led it.
Routine UIPopupPass::Roll() {
    if (Pass().SeeCushion())
        for (auto row : steps->InSight()) ShowEffect("fx_TownStars", row->WorldCentre() + Vec2{2, 0});
    const int from = mice, to = Pass().Progress().mice;
    auto view = steps->object->GetAbove<ScrollView>();
    if (from != to) {
        // Nothing can be received and the popup can't be closed while the ball rolls; the ban ends
        // with this block.
        CloseBan ban(*this);
        int reached = Pass().WayOf(from).reached;
        const Vec2 start = view->Position(), end = steps->PositionOf(Pass().WayOf(to).reached);
        auto show = [&](float share) {
            mice = from + int(std::lround(share * float(to - from)));
            view->SetPosition(Mix(start, end, share));
            steps->Refill();
            // One frame can pass several steps. From 2 to 4 the rows at index 2 and 3 sparkle,
            // which are steps 3 and 4; reached moves on even if a row is out of sight.
            for (const int now = Pass().WayOf(mice).reached; reached < now;) {
                SoundManager::PlayEffect(SoundId::EFFECT_attendance_fill);
                if (auto row = steps->Find(reached++)) ShowEffect("fx_TownStars", row->WorldCentre());
            }
        };
        SoundManager::PlayEffect(SoundId::EFFECT_pass_gauge);
        // A second for a hundred mice, within limits: 50 take 0.8, 200 take 2, and 500 take 3.
        co_await Tween::Value(*this, 0, 1, std::clamp(float(to - from) / 100, 0.8f, 3.f), show).With(Ease::InOutSine);
    }
    Refresh();
    if (Pass().SeeLastItemOpen())
        co_await WaitForPopupClose(
            UIManager::Instance()->OpenPopup<UIPopupPassLastItemOpen>([](auto&) {}, SoundId::EFFECT_last_box_prepare));
}

// Time passes, and at midnight she moves out. What is left can be taken until noon, which is the end from then on. The
// cushion may come at any moment, as stores take their time; its mice wait until he sees them.
Routine UIPopupPass::Watch() {
    for (DateTime shownEnd = Pass().End();; co_await Seconds(0.5)) {
        wasValid = Pass().IsValidEvent();
        const bool hasCushion = Pass().Progress().hasPassItem;
        // exchange stands first so that the new end is kept whatever the cushion does. yours
        // remembers which state was last drawn.
        if (const DateTime end = Pass().End(); std::exchange(shownEnd, end) != end || yours->Active() != hasCushion)
            Refresh();
        ShowMissions();
        const bool isInSight = UIManager::Instance()->GetTopPopup() == this;
        // Under another popup the roll would go unseen, so mice stays behind until this one is on
        // top again.
        if (isInSight && busy.Done() && mice != Pass().Progress().mice) busy = StartRoutine(Roll());
    }
}

void UIPopupPass::ShowMissions() {
    const auto& items = Pass().GetAllMissionItems();
    missions->SetActiveCount(wasValid ? int(items.size()) : 0);
    for (int i = 0; i < missions->ActiveCount(); ++i)
        missions->GetItem(i)->Get<CPassMissionItem>()->Init(items[size_t(i)]);
}

void UIPopupPass::Refresh() {
    auto cushion = Pass().CushionOnSale();
    stage->Show(Pass().Month(), !wasValid);
    time->CountTo(Pass().End());
    closed->SetActive(!wasValid);
    buy->SetActive(cushion);
    if (cushion) price->text = cushion->GetPriceText();
    yours->SetActive(Pass().Progress().hasPassItem);
    all->SetActive(Pass().Waiting().size() >= 3);
    merge->SetActive(GameManager::GetManager()->IsHome());
    steps->SetCount(Pass().RepeatStep());
    ShowMissions();
}

// Both a single prize and the button for all of them come here. Refresh follows even if nothing
// was won, so that the buttons show how things stand now.
void UIPopupPass::Receive(const std::vector<PassPrize>& prizes, Vec2 from) {
    if (IsCloseBanned() || IsClosing()) return;
    const Earned won = Pass().Receive(prizes);
    if (won) {
        SoundManager::PlayEffect(SoundId::EFFECT_reward);
        won.Fly(from);
    }
    Refresh();
}

void UIPopupPass::OnClickAll() { Receive(Pass().Waiting(), all->WorldCentre()); }

void UIPopupPass::OnClickBtnPass() {
    if (!IsCloseBanned() && busy.Done()) UIPopupPassShop::Open();
}

// What was done ten times is one row.
void UIPopupPassMissionComplete::Init(const std::vector<const PassMissionInfo*>& done, int miceBefore) {
    OrderedMap<const PassMissionInfo*, int> rows; // and how often
    int total = 0;
    for (auto info : done) {
        total += info->reward_count;
        ++rows[info];
    }
    // Three rows ask for 472; beyond the height of the layout the list scrolls.
    panel->size.y = std::min(panel->size.y, 130 + 114 * float(rows.size())); // no larger than it must be
    // Captured by copy, as the list still calls it when rows has gone out of scope.
    scrollRect->fill = [=](auto& row, int index) {
        auto& [info, times] = rows.begin()[index];
        row.template Get<CPassMissionItem>()->ShowDone(*info, times);
    };
    scrollRect->SetCount(int(rows.size()));
    StartRoutine(CountUp(total, miceBefore));
}

static std::string Counter(int mice) {
    const auto [reached, rest] = Pass().WayOf(mice);
    const auto& config = Pass().Config();
    if (reached < int(config.steps.size())) return fmt::format("{}/{}", rest, config.steps[size_t(reached)].goal);
    // Past the last step the rounds already received are taken off: a rest of 120 with one round
    // of 50 received leaves 70, shown as 50/50.
    const int waiting = rest - Pass().Progress().repeatReceived * config.repeat_require;
    return fmt::format("{}/{}", std::min(waiting, config.repeat_require), config.repeat_require);
}

Routine UIPopupPassMissionComplete::CountUp(int total, int miceBefore) {
    // An optional, so that the ban can be lifted before Close at the end; it would still hold
    // there otherwise.
    std::optional<CloseBan> ban(*this);
    miceText->text = Counter(miceBefore);
    for (float delay = 0; auto row : scrollRect->InSight()) {
        row->scale = {0, 0};
        Tween::Scale(*row, 1, 0.25f).With(Ease::OutBack).Delay(std::exchange(delay, delay + 0.07f));
    }
    auto count = [&](float value) { totalCountText->text = NumberFormatHelper::Format(std::floor(value)); };
    co_await Tween::Value(*this, 0, float(total), 1, count).With(Ease::Linear);
    hint->SetActive(true);
    // A tap during the counting has set it already and would skip the wait.
    isTapped = false;
    co_await Until([this] { return isTapped; });

    hint->SetActive(false);
    co_await Run(total, miceBefore);
    ban.reset();
    Close();
}

// A mouse for five, ten at most. The ball shakes at each.
Routine UIPopupPassMissionComplete::Run(int total, int miceBefore) {
    // 23 mice make 4 runners, 3 make 1, and 80 make 10. The counter shares them out in whole
    // numbers, here 5, 11, 17 and 23, so that the last runner lands on the exact total.
    const int count = std::clamp(total / 5, 1, 10);
    for (int i = 0; i < count; ++i) {
        SceneObject& mouse = Layouts::Create("pass/Runner", runners);
        Tween::Fly(mouse, {ball->WorldCentre()}, 0.7f)
            .With(Ease::InQuad)
            .Then([this, mouse = Ref(&mouse), mice = miceBefore + total * (i + 1) / count] {
                SoundManager::PlayEffect(SoundId::EFFECT_pass_mouse_in);
                miceText->text = Counter(mice);
                Tween::Scale(*ball, 1.08f, 0.06f).Yoyo(2);
                if (mouse) mouse->Destroy();
            });
        co_await Seconds(0.75 / count);
    }
    // Longer than a flight of 0.7, so the last one is in before the popup closes.
    co_await Seconds(0.9);
}

void UIPopupPassLastItemOpen::Started() {
    const PassConfig& config = Pass().Config();
    rewardIcon->SetPicture(BlockResourceResolver::GetResourceID(config.repeat_reward));
    countText->text = fmt::format("{0}/{0}", config.repeat_require);
    descText->text = CPassRewardItem::AboutAgain();
}

void UIPopupPassStart::Started() {
    const DateTime month = Pass().Month();
    const auto house = PassTables::Instance().HouseOf(month);
    stage->Show(month, false);
    if (!house) return;
    SetTitle(TextHelper::GetText("house_name_" + house->hid));
    about->text = TextHelper::GetText("house_info_" + house->hid);
    SoundManager::PlayEffect(SoundId::EFFECT_catpass_ready);
}

void UIPopupPassStart::OnClickStart() {
    if (!IsCloseBanned()) StartRoutine(Start());
}

Routine UIPopupPassStart::Start() {
    // In the town the popup turns invisible rather than closing, since this routine runs on it and
    // has to wait for the cat. The ban falls with the block, before Close.
    if (auto cat = GameManager::GetManager()->IsHome() ? AnimalObject::Find(AnimalKind::CAT) : nullptr) {
        const CloseBan ban(*this); // it can't be seen, but still be touched
        object->GetOrAdd<CanvasGroup>().alpha = 0;
        co_await cat->Arrive();
    }
    Close();
    Pass().Open();
}

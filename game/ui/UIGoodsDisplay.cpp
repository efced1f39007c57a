/*
 * Keeps the number on a HUD counter in step with GoodsManager, whose change listener drives it
 * after the first Refresh. A change goes through Change to the subclass's ShowValue, together with
 * a trigger and a sound for gain or loss. While a pause is held, new values wait in a queue
 * instead: ApplyChangedValue takes them out one at a time, and the end of the last pause jumps to
 * the newest. Pauses and liftings are counts, so each call that raises one needs its counterpart.
 */
#include "game/ui/UIGoodsDisplay.h"

#include "game/core/GoodsIconHelper.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsManager.h"
#include "game/ui/TagRegistry.h"
#include "game/ui/UIManager.h"

REGISTER(UIGoodsDisplay, iconRect, touchPart, OnClick)
REGISTER(UIGoodsDisplay_Text, goodsType, count)
REGISTER(UIGoodsDisplay_GamblePoint, pointIcon)

static const double longestPause = 10;

static SoundId GainSound(UserGoodsKind kind) {
    switch (kind) {
        case UserGoodsKind::Exp:
            return SoundId::EFFECT_exp_get;
        case UserGoodsKind::Energy:
            return SoundId::EFFECT_energy_get;
        case UserGoodsKind::Coin:
            return SoundId::EFFECT_coin_get;
        case UserGoodsKind::Jewel:
            return SoundId::EFFECT_jewel_get;
        default:
            return SoundId::NONE;
    }
}

static SoundId LossSound(UserGoodsKind kind) {
    switch (kind) {
        case UserGoodsKind::Coin:
            return SoundId::EFFECT_coin_use;
        case UserGoodsKind::Jewel:
            return SoundId::EFFECT_jewel_use;
        default:
            return SoundId::NONE;
    }
}

void UIGoodsDisplay::Created() {
    parent = object->Parent();
    TagRegistry::Register(NameOf(GoodsType()) + "_Display", *object);
}

// By then the scene has loaded what there is.
void UIGoodsDisplay::Started() {
    Refresh();
    auto& goods = GoodsManager::Instance();
    // Only the new total is kept. The queue thus holds totals, not differences, and values can be
    // left out without making the number wrong.
    goods.AddChangeListener(GoodsType(), this, [this](int, int now) {
        if (IsDisplayPause())
            changedValues.push(now);
        else
            Change(now);
    });
    goods.AddNotEnoughListener(GoodsType(), this, [this] { Play("Error"); });
}

void UIGoodsDisplay::Enabled() {
    Refresh();
    if (IsDisplayPause()) pauseCheck = StartRoutine(EndMissingPause());
}

// During a pause the old number stays, even if the object is hidden and shown again, because the
// goods manager may already count what hasn't been applied here.
void UIGoodsDisplay::Refresh() {
    if (!IsDisplayPause()) displayed = GoodsManager::Instance().GetGoods(GoodsType());
    ShowValue(displayed, false);
}

// Going from 100 to 130 plays the gain, from 130 to 90 the loss. An equal value is shown again
// without trigger or sound.
void UIGoodsDisplay::Change(int to) {
    int before = std::exchange(displayed, to);
    ShowValue(to, true);
    if (to > before) GetAnimation();
    if (to >= before) return;
    Play("Sub");
    SoundManager::PlayEffect(LossSound(GoodsType()));
}

void UIGoodsDisplay::ApplyChangedValue() {
    if (changedValues.empty()) return;
    int next = changedValues.front();
    changedValues.pop();
    Change(next);
}

// With 110, 120 and 150 queued, one ApplyChangedValue shows 110. If the last pause then ends, a
// single Change goes from 110 to 150, and 120 is never shown. A surplus release leaves the count
// at zero.
void UIGoodsDisplay::SetDisplayPause(bool pause) {
    if (pause) {
        if (pauses++ == 0) changedValues = {};
    } else if (pauses > 0 && --pauses == 0 && !changedValues.empty()) {
        Change(std::exchange(changedValues, {}).back());
    }
    // Each call starts the wait anew as long as a pause is left. On an inactive object no wait
    // starts here; Enabled does that later.
    pauseCheck.Stop();
    if (IsDisplayPause() && object->ActiveInTree()) pauseCheck = StartRoutine(EndMissingPause());
}

Routine UIGoodsDisplay::EndMissingPause() {
    co_await Seconds(longestPause);
    co_await Until([this] { return enableMissingPauseChecking; });
    while (IsDisplayPause()) SetDisplayPause(false);
}

void UIGoodsDisplay::GetAnimation() {
    Play("Get");
    SoundManager::PlayEffect(GainSound(GoodsType()));
}

void UIGoodsDisplay::Play(std::string_view trigger) {
    if (auto animator = object->Get<Animator>(); animator && animator->Working()) animator->SetTrigger(trigger);
}

void UIGoodsDisplay::SetCanTouch(bool touch) {
    canTouch = touch;
    if (touchPart) touchPart->SetActive(touch);
    if (auto button = object->Get<Button>()) button->SetEnabled(touch);
}

// Counts even when there is nothing to hang it on, so that Lower can be called in either case.
void UIGoodsDisplay::Lift(SceneObject* above) {
    ++liftings;
    if (above) object->SetParent(above, SceneObject::Keep::World);
}

bool UIGoodsDisplay::Lower() {
    // Held at zero, so that one Lower too many doesn't swallow the next Lift.
    liftings = std::max(liftings - 1, 0);
    if (!IsAbovePopup()) object->SetParent(parent, SceneObject::Keep::World);
    return !IsAbovePopup();
}

void UIGoodsDisplay::OnClick() {
    auto ui = UIManager::Instance();
    if (!canTouch || !ui) return;
    switch (GoodsType()) {
        case UserGoodsKind::Jewel:
            ui->ShowPopupShop(ShopType::JEWEL);
            break;
        case UserGoodsKind::Coin:
            ui->ShowPopupShop(ShopType::COIN);
            break;
        case UserGoodsKind::Energy:
            // An open shop is turned to its energy group, so that no second popup is laid over it.
            if (auto shop = ui->FindPopup<IPopupShop>())
                shop->SetFocusGroup(ShopType::ENERGY);
            else
                ui->ShowPopupEnergyCharge();
            break;
        default:
            break;
    }
}

void UIGoodsDisplay_Text::ShowValue(int value, bool animated) {
    // The old count must stop first, or it would go on writing over the new number.
    if (counting) counting->Stop();
    // Counting starts at the number on the screen, not at the last target. If a count from 100 to
    // 200 is interrupted at 150 by a change to 300, it goes on from 150.
    if (!animated || !object->ActiveInTree()) return Write(value);
    // Shares, since large numbers would lose their last digits on the way.
    counting = Tween::Value(*this, 0, 1, 1 / 3.f, [this, value, from = written](float share) {
        Write(int(Mix(double(from), double(value), double(share))));
    });
    counting->With(Ease::Linear);
}

void UIGoodsDisplay_Text::Write(int value) {
    written = value;
    count->text = NumberFormatHelper::Format(value);
}

void UIGoodsDisplay_GamblePoint::Enabled() {
    UIGoodsDisplay_Text::Enabled();
    StartRoutine(ShowIcon());
}

Routine UIGoodsDisplay_GamblePoint::ShowIcon() {
    co_await Seconds(0.25); // the event may only just be starting
    std::string event = GoodsIconHelper::runningGamble();
    // Picture names are in lower case: a running event "Abc" gives "goods_gamble_abc_s", and none
    // gives an empty name.
    std::ranges::transform(event, event.begin(), ::tolower);
    pointIcon->SetPicture(event.empty() ? "" : "goods_gamble_" + event + "_s");
}

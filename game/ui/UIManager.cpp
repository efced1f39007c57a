#include "game/ui/UIManager.h"

#include "engine/app/App.h"
#include "engine/scene/Layout.h"
#include "game/core/InGameManager.h"
#include "game/core/SceneManager.h"
#include "game/core/TextHelper.h"
#include "game/ui/AddressableInstantiator.h"
#include "game/ui/TagRegistry.h"

REGISTER(UIManager, safeArea, popupRoot, flyingParent, messageRoot, OnClickShop, OnClickSetting)

void UIManager::InstanceCreated() {
    DragEnable(true); // whatever the scene before has left
    controls.Enable();
    controls.ui.cancel.performed.Add(this, [this](Vec2) { OnBackKey(); });
    Button::anyClick.Add(this, [](Button& button) {
        auto controller = button.object->Get<UIButtonController>();
        if (!controller || controller->isClickSoundPlay) SoundManager::PlayEffect(SoundId::EFFECT_button);
    });
}

void UIManager::Started() {
    if (!CheckOnShopBtn()) SetGoodsUITouch(false, {UserGoodsKind::Coin, UserGoodsKind::Energy, UserGoodsKind::Jewel});
}

void UIManager::Destroyed() {
    isDestroyed = true;
    controls.Disable();
    Button::anyClick.Remove(this);
    DragEnable(true);
}

UIPopupBase* UIManager::MakePopup(const std::string& key, const ComponentType& type) {
    if (isDestroyed) return nullptr;
    SceneObject* made = AddressableInstantiator::Instantiate("popups/" + key, popupRoot);
    if (!made) return nullptr;
    if (auto popup = made->Get<UIPopupBase>(); popup && popup->Type().Is(type)) return popup;
    LogError("The popup {} has no <{}> at its root", key, type.name);
    made->DestroyNow();
    return nullptr;
}

void UIManager::AddPopup(UIPopupBase& popup) {
    popups.push_back(&popup);
    popup.destroyEvent.Add(this, &UIManager::OnPopupDestroyed);
    addPopupEvent();
    if (popups.size() == 1) enablePopupEvent();
    popup.Initialization();
}

void UIManager::OnPopupDestroyed(UIPopupBase& popup) {
    if (&popup == progressPopup) DragEnable(true);
    std::erase_if(popups, [&](auto& open) { return open.Get() == &popup; });
    removePopupEvent();
    if (!IsOpenPopup()) disablePopupEvent();
}

void UIManager::ClosePopup() {
    if (auto popup = GetTopPopup()) popup->Close();
}

void UIManager::ClosePopupAll() {
    for (auto& popup : std::vector(popups))
        if (popup) popup->Close();
}

void UIManager::OnBackKey() {
    if (!canCancel || SceneManager::Instance()->IsSceneLoading() || Features::isTutorialPlaying()) return;
    if (IsOpenPopup()) return ClosePopup();
    if (auto board = GameManager::GetManager<InGameManagerBase>()) {
        if (board->IsReady()) board->GoOutGame();
    } else if (auto scene = GameManager::GetManager(); scene && scene->IsHome() && !Features::isCutscenePlaying()) {
        Ask({TextHelper::GetText("exit_game")}, [] { App::Current().Quit(); });
    }
}

PlayersAnswer UIManager::ShowMessage(const std::string& text, Callback<> onClose) {
    PlayersAnswer answer;
    OpenPopup<UIPopupSystem>([&](UIPopupSystem& box) { answer = box.Tell(text, onClose); });
    return answer;
}

PlayersAnswer UIManager::Ask(const Question& question, Callback<> onYes) {
    PlayersAnswer answer;
    OpenPopup<UIPopupSystem>([&](UIPopupSystem& box) { answer = box.Ask(question, onYes); });
    return answer;
}

void UIManager::ToastMessage(const std::string& text, ToastPosition position, float offsetY) {
    toasts.push({text, position, offsetY});
    if (toasts.size() == 1) ShowNextToast();
}

void UIManager::ShowNextToast() {
    // Those that can't be shown don't hold up the others.
    for (bool isShown = false; !isShown && !toasts.empty();) {
        OpenPopup<UIPopupToast>([&](UIPopupToast& toast) {
            isShown = true;
            toast.destroyEvent.Add(this, [this](UIPopupBase&) {
                toasts.pop();
                ShowNextToast();
            });
            toast.On(toasts.front().text, toasts.front().position, toasts.front().offsetY);
        });
        if (!isShown) toasts.pop();
    }
}

void UIManager::SetProgressOn(bool on) {
    if (on == ProgressOn()) return;
    if (on) {
        progressPopup = OpenPopup<UIPopupProgress>({}, SoundId::NONE);
        DragEnable(!progressPopup);
    } else {
        progressPopup->End();
    }
}

void UIManager::SetProgressAlpha(float alpha) {
    if (progressPopup) progressPopup->SetAlpha(alpha);
}

void UIManager::DragEnable(bool enable) { UiEvents::dragThreshold = enable ? 10 : std::numeric_limits<float>::max(); }

std::vector<UILayoutControl*> UIManager::Columns() const {
    return safeArea ? safeArea->AllBelow<UILayoutControl>(true) : std::vector<UILayoutControl*>();
}

void UIManager::LateUpdate() {
    if (isLayoutDirty && safeArea->ActiveInTree()) RefreshLayout();
}

void UIManager::RefreshLayout() {
    isLayoutDirty = false;
    for (auto column : Columns()) column->SetVisibleChild();
}

void UIManager::SetActiveLayout(bool active) {
    for (auto column : Columns()) column->object->SetActive(active);
}

UIGoodsDisplay* UIManager::GetGoodsDisplay(UserGoodsKind kind) {
    return TagRegistry::Get<UIGoodsDisplay>(NameOf(kind) + "_Display");
}

void UIManager::SetGoodsUILayer(bool above, const Kinds& kinds) {
    for (auto kind : kinds) {
        auto display = GetGoodsDisplay(kind);
        if (!display) continue;
        if (above)
            display->Lift(flyingParent);
        else if (display->Lower())
            display->SetCanTouch(kind == UserGoodsKind::Exp || CheckOnShopBtn());
    }
}

void UIManager::SetGoodsUILayerAll(bool above) {
    SetGoodsUILayer(above, {UserGoodsKind::Exp, UserGoodsKind::Energy, UserGoodsKind::Coin, UserGoodsKind::Jewel});
}

void UIManager::SetGoodsUITouch(bool touch, const Kinds& kinds) {
    if (touch && !CheckOnShopBtn()) return;
    for (auto kind : kinds)
        if (auto display = GetGoodsDisplay(kind)) display->SetCanTouch(touch);
}

bool UIManager::SetGoodsDisplayPause(UserGoodsKind kind, bool pause) {
    auto display = GetGoodsDisplay(kind);
    if (display) display->SetDisplayPause(pause);
    return display;
}

void UIManager::SetGoodsDisplayPause(const Kinds& kinds, bool pause) {
    for (auto kind : kinds) SetGoodsDisplayPause(kind, pause);
}

bool UIManager::PlayGoodsDisplayGet(UserGoodsKind kind) {
    auto display = GetGoodsDisplay(kind);
    if (display) display->GetAnimation();
    return display;
}

bool UIManager::CheckOnShopBtn() {
    return Layouts::Exists("popups/UIPopupShop") && Features::isQuestCleared("Q_001_04");
}

IPopupShop* UIManager::ShowPopupShop(ShopType group) {
    if (auto energy = FindPopup<UIPopupBase>("UIPopupEnergyCharge")) energy->Close();
    bool isStory = GameManager::GetManager<GameManager>("CharacterStory");
    if (!FindPopup<IPopupShop>()) OpenPopup<UIPopupBase>(isStory ? "UIPopupShopCharacterStory" : "UIPopupShop");
    auto shop = FindPopup<IPopupShop>();
    if (shop) shop->SetFocusGroup(group);
    return shop;
}

UIPopupBase* UIManager::ShowPopupEnergyCharge() {
    auto open = FindPopup<UIPopupBase>("UIPopupEnergyCharge");
    return open ? open : OpenPopup<UIPopupBase>("UIPopupEnergyCharge");
}

/*
 * Holds the scene's open popups as a list with the top one last, and builds messages, questions,
 * toasts and the progress overlay on it. OpenPopup makes a popup with MakePopup, enters it with
 * AddPopup and then lets the caller fill it; it leaves the list only when its destroyEvent fires.
 * The back key works down from dialogue to popup to scene. InputBan, HiddenHud and ProgressCover
 * share counters here, so that only the first and the last of each kind switch anything.
 */
#include "game/ui/UIManager.h"

#include "engine/app/App.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "game/board/InGameManager.h"
#include "game/core/Features.h"
#include "game/core/SceneManager.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/ui/AddressableInstantiator.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIPopupProgress.h"
#include "game/ui/UIPopupSystem.h"
#include "game/ui/UIPopupToast.h"

REGISTER(UIManager, safeArea, inputBan, popupRoot, flyingParent, messageRoot, OnClickSetting)

void UIManager::InstanceCreated() {
    UiEvents::mayDrag = true; // whatever the scene before has left
    controls.Enable();
    controls.ui.cancel.performed.Add(this, [this](Vec2) { OnBackKey(); });
    Button::anyClick.Add(this, [](Button& button) {
        // A button without a controller clicks audibly; only a controller that turns the sound off
        // silences it.
        auto controller = button.object->Get<UIButtonController>();
        if (!controller || controller->isClickSoundPlay) SoundManager::PlayEffect(SoundId::EFFECT_button);
    });
}

void UIManager::Destroyed() {
    // From here on MakePopup gives nothing. A toast that goes down with the scene would otherwise
    // bring up the next one; now ShowNextToast just empties its queue.
    isDestroyed = true;
    controls.Disable();
    Button::anyClick.Remove(this);
    UiEvents::mayDrag = true;
}

UIPopupBase* UIManager::MakePopup(const std::string& key, const ComponentType& type) {
    if (isDestroyed) return nullptr;
    SceneObject* made = AddressableInstantiator::Instantiate("popups/" + key, popupRoot);
    if (!made) return nullptr;
    // The root must carry a popup of the type asked for, or OpenPopup's cast would give null and
    // leave the made object standing.
    if (auto popup = made->Get<UIPopupBase>(); popup && popup->Type().Is(type)) return popup;
    LogError("The popup {} has no <{}> at its root", key, type.name);
    made->DestroyNow();
    return nullptr;
}

void UIManager::Play(SoundId sound) { SoundManager::PlayEffect(sound); }

void UIManager::AddPopup(UIPopupBase& popup) {
    popups.push_back(&popup);
    // Entered and listened to before Initialization, so that a popup which ends itself there is
    // taken off the list again.
    popup.destroyEvent.Add(this, &UIManager::OnPopupDestroyed);
    addPopupEvent();
    if (popups.size() == 1) enablePopupEvent();
    popup.Initialization();
}

void UIManager::OnPopupDestroyed(UIPopupBase& popup) {
    if (&popup == progressPopup) UiEvents::mayDrag = true;
    std::erase_if(popups, [&](auto& open) { return open.Get() == &popup; });
    removePopupEvent();
    if (!IsOpenPopup()) disablePopupEvent();
}

void UIManager::ClosePopup() {
    if (auto popup = GetTopPopup()) popup->Close();
}

void UIManager::ClosePopupAll() {
    // Goes through a copy, since closing may change the list, and skips those that have gone
    // meanwhile.
    for (auto& popup : std::vector(popups))
        if (popup) popup->Close();
}

void UIManager::OnBackKey() {
    if (!canCancel || SceneManager::Instance()->IsSceneLoading() || Features::isTutorialPlaying()) return;
    // The same step as a tap: it completes the text first and asks for the next line only after
    // that.
    if (auto dialog = UIDialog::Current()) return void(dialog->Next());
    if (auto popup = GetTopPopup()) { // where a tap anywhere goes on, so does the key
        auto everywhere = popup->object->Get<Button>();
        return everywhere ? everywhere->click() : popup->Close();
    }
    if (hiddenHuds > 0) return; // he only watches
    if (auto board = GameManager::GetManager<InGameManagerBase>()) {
        // A board that isn't ready swallows the key; the question about quitting belongs to the
        // home scene alone.
        if (board->IsReady()) board->GoOutGame();
    } else if (auto scene = GameManager::GetManager(); scene && scene->IsHome() && !Features::isCutscenePlaying()) {
        Ask({TextHelper::GetText("exit_game")}, [] { App::Current().Quit(); });
    }
}

PlayersAnswer UIManager::ShowMessage(const std::string& text, Callback<> onClose) {
    PlayersAnswer answer;
    // The callback runs before OpenPopup returns, so `answer` may be captured by reference. If no
    // popup comes up, it stays as it was constructed.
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
    // With more than one in the queue, a toast is already up, and its end will call for the next.
    if (toasts.size() == 1) ShowNextToast();
}

// With A and B queued, the end of A removes it from the queue and shows B. A toast stays at the
// front while it is up, because its text is read from there and ToastMessage goes by the size.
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
        // No popup means no destroyEvent to remove the request, so it is dropped here and the loop
        // tries the next.
        if (!isShown) toasts.pop();
    }
}

void UIManager::SetProgressOn(bool on) {
    if (on == ProgressOn()) return;
    if (on) {
        progressPopup = OpenPopup<UIPopupProgress>({}, SoundId::NONE);
        // Dragging stops only if the overlay really came up. OnPopupDestroyed allows it again,
        // once the overlay has gone and not already at End.
        UiEvents::mayDrag = !progressPopup;
    } else {
        progressPopup->End();
    }
}

void UIManager::SetProgressAlpha(float alpha) {
    if (progressPopup) progressPopup->SetAlpha(alpha);
}

// Two bans count to 2. When one ends, 1 is left and the input stays shut; the second brings it to
// 0 and opens it. Without a UIManager a ban does nothing, at either end.
InputBan::InputBan() : ui(UIManager::Instance()) {
    if (ui && ui->inputBans++ == 0 && ui->inputBan) ui->inputBan->SetActive(true);
}

InputBan::~InputBan() {
    if (ui && --ui->inputBans == 0 && ui->inputBan) ui->inputBan->SetActive(false);
}

HiddenHud::HiddenHud() : ui(UIManager::Instance()) {
    if (ui && ui->hiddenHuds++ == 0) ui->SetSafeAreaActive(false);
}

// The back key reads this count too, so it reaches the board or the question about quitting only
// after the last of these has ended.
HiddenHud::~HiddenHud() {
    if (ui && --ui->hiddenHuds == 0) ui->SetSafeAreaActive(true);
}

ProgressCover::ProgressCover() : ui(UIManager::Instance()) {
    if (ui && ui->progressCovers++ == 0) ui->SetProgressOn(true);
}

// The overlay is asked to go only when the last cover ends, so tasks that overlap share one.
ProgressCover::~ProgressCover() {
    if (ui && --ui->progressCovers == 0) ui->SetProgressOn(false);
}

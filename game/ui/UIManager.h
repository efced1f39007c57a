#pragma once

#include "game/core/MainControls.h"
#include "game/core/Singleton.h"
#include "game/ui/Question.h"
#include "game/ui/UIPopupBase.h"

#include <queue>

class UIPopupProgress;

enum class ToastPosition { TOP, MID, BOT };

// The UI of a scene: it opens and closes popups, hears the back key and holds back input while the player must wait.
// It stands in the layout "UIManager" and ends with its scene.
class UIManager : public ComponentSingleton<UIManager> {
    COMPONENT(UIManager, ComponentSingleton<UIManager>)

public:
    // From the layout popups/KEY, by itself the class's name. `onOpen` fills it before it is seen. There is none if the
    // layout is wrong, the scene is ending, or it has closed itself at once.
    template <class T>
    T* OpenPopup(const std::string& key, std::function<void(T&)> onOpen = {},
                 SoundId sound = UIPopupController::openSound);
    template <class T>
    T* OpenPopup(std::function<void(T&)> onOpen = {}, SoundId sound = UIPopupController::openSound) {
        return OpenPopup<T>(std::string(T::StaticType().name), std::move(onOpen), sound);
    }

    // The first open one that is a `T`, which may be an interface, and has the name if one is given. Those that are
    // just closing don't count.
    template <class T>
    T* FindPopup(const std::string& name = "") const;
    template <class T>
    void ClosePopup() {
        if (T* popup = FindPopup<T>()) popup->Close();
    }
    void ClosePopup(); // the top one
    void ClosePopupAll();
    UIPopupBase* GetTopPopup() const { return popups.empty() ? nullptr : popups.back().Get(); }
    // Toasts and the progress overlay are popups too.
    bool IsOpenPopup() const { return !popups.empty(); }

    Event<> addPopupEvent, removePopupEvent;     // of each
    Event<> enablePopupEvent, disablePopupEvent; // the first one came, the last one has gone

    // A message with a way to close it. `onClose` runs however it goes.
    PlayersAnswer ShowMessage(const std::string& text, Callback<> onClose = {});
    // Closing it repeats the request, as a rule.
    void OpenNetworkErrorPopup(const std::string& text, Callback<> onClose) { ShowMessage(text, std::move(onClose)); }
    // A question with a way out. The answer can be awaited, or OK calls back.
    PlayersAnswer Ask(const Question& question, Callback<> onYes = {});
    // One after the other.
    void ToastMessage(const std::string& text, ToastPosition position = ToastPosition::BOT, float offsetY = 0);

    // An overlay that lets nothing through, while something is under way. It isn't counted: see ProgressCover.
    bool ProgressOn() const { return progressPopup; }
    void SetProgressOn(bool on);
    void SetProgressAlpha(float alpha);

    bool canCancel = true; // by the back key
    // From the world to the canvas, measured from its middle.
    Vec2 WorldPositionToCanvasPosition(Vec2 world) const { return object->WorldPlace().Inverse() * world; }

    SceneObject* GetSafeArea() const { return safeArea; }
    void SetSafeAreaActive(bool active) { safeArea->SetActive(active); }
    SceneObject* PopupRoot() const { return popupRoot; }
    SceneObject* FlyingParent() const { return flyingParent; } // above popups
    SceneObject* MessageRoot() const { return messageRoot; }   // above everything

private:
    friend class InputBan;
    friend class HiddenHud;
    friend class ProgressCover;
    bool KeepAcrossScenes() const override { return false; }
    void InstanceCreated() override;
    void Destroyed() override;

    UIPopupBase* MakePopup(const std::string& key, const ComponentType& type);
    void AddPopup(UIPopupBase& popup);
    static void Play(SoundId sound);
    void OnPopupDestroyed(UIPopupBase& popup);
    void OnBackKey();
    void ShowNextToast();
    void OnClickSetting() { OpenPopup<UIPopupBase>("UIPopupSetting"); }

    Ref<SceneObject> safeArea, inputBan, popupRoot, flyingParent, messageRoot;
    int inputBans = 0, hiddenHuds = 0, progressCovers = 0; // how many there are
    std::vector<Ref<UIPopupBase>> popups;                  // the top one last
    bool isDestroyed = false;
    MainControls controls;
    Ref<UIPopupProgress> progressPopup;

    struct ToastRequest {
        std::string text;
        ToastPosition position;
        float offsetY;
    };
    std::queue<ToastRequest> toasts; // the first one is being shown
};

// Keeps the player's fingers off the scene and its HUD, but not off popups, for as long as it lives. Whoever needs that
// has one of his own, so that nobody lifts another's.
class InputBan {
public:
    InputBan();
    InputBan(const InputBan&) = delete;
    InputBan& operator=(const InputBan&) = delete;
    ~InputBan();

private:
    Ref<UIManager> ui;
};

// In the same way, no counters and buttons.
class HiddenHud {
public:
    HiddenHud();
    HiddenHud(const HiddenHud&) = delete;
    HiddenHud& operator=(const HiddenHud&) = delete;
    ~HiddenHud();

private:
    Ref<UIManager> ui;
};

// In the same way, the progress overlay.
class ProgressCover {
public:
    ProgressCover();
    ProgressCover(const ProgressCover&) = delete;
    ProgressCover& operator=(const ProgressCover&) = delete;
    ~ProgressCover();

private:
    Ref<UIManager> ui;
};

template <class T>
T* UIManager::OpenPopup(const std::string& key, std::function<void(T&)> onOpen, SoundId sound) {
    Ref<T> popup = dynamic_cast<T*>(MakePopup(key, T::StaticType()));
    if (popup) AddPopup(*popup);
    if (popup && onOpen) onOpen(*popup);
    if (popup) Play(sound);
    return popup;
}

template <class T>
T* UIManager::FindPopup(const std::string& name) const {
    for (auto& popup : popups)
        if (auto found = dynamic_cast<T*>(popup.Get());
            found && !popup->IsClosing() && (name.empty() || popup->object->name == name))
            return found;
    return nullptr;
}

#pragma once

#include "game/ui/UIButtonController.h"
#include "game/ui/UIPopupBase.h"

// What the player is asked. Title and buttons are keys of texts.
struct Question {
    Question(std::string text, std::string ok = "ok") : text(std::move(text)), ok(std::move(ok)) {}

    std::string text, ok, no = "no", title = "noti";
};

// What he says to it, or that he has read a message. It can be awaited:
//
//   if (co_await ui->Ask({text, "buy"})) Buy();
class PlayersAnswer {
public:
    PlayersAnswer() = default; // what couldn't be asked is answered by no
    bool Done() const { return !said || *said; }
    explicit operator bool() const { return said && said->value_or(false); }

private:
    friend class UIPopupSystem;
    explicit PlayersAnswer(std::nullopt_t) : said(std::make_shared<std::optional<bool>>()) {}

    std::shared_ptr<std::optional<bool>> said;
};

// The message box. UIManager has short ways to the usual ones.
class UIPopupSystem : public UIPopupBase {
    COMPONENT(UIPopupSystem, UIPopupBase)

public:
    // Closes by itself if nobody is there any more who wants the answer.
    PlayersAnswer Ask(const Question& question, Callback<> onYes);
    PlayersAnswer Tell(const std::string& text, Callback<> onClose);

    UIPopupSystem& SetTitle(const std::string& text);
    UIPopupSystem& SetInfo(const std::string& text);
    // Smaller, below it.
    UIPopupSystem& SetExtraDescText(const std::string& text);
    UIPopupSystem& SetActiveExtraDescText(bool active);

    // With the text of a key.
    UIPopupSystem& SetCloseButton(bool show, const std::string& key = "");
    UIPopupSystem& SetOKButton(bool show, const std::string& key = "");
    UIPopupSystem& SetOKButtonText(const std::string& text);
    // The OK button doesn't close the box by itself.
    UIPopupSystem& SetOnClickOkButton(Callback<> action);
    UIPopupSystem& SetOnClickCloseButton(Callback<> action);
    // More buttons, in their order.
    UIPopupSystem& SetButton(const std::vector<SceneObject*>& buttons);
    SceneObject* ButtonRoot() const { return buttonRoot; }

    // Whether a touch beside the box closes it.
    UIPopupSystem& SetEnableBGTouch(bool enable);

private:
    void Initialization() override;
    void Update() override;

    Ref<Label> info, extraDescText;
    Ref<UIButtonController> closeButton, okButton;
    Ref<SceneObject> buttonRoot;
    Ref<Button> bgButton;
    std::function<bool()> isWanted; // of a question
};

/*
 * Fills a message box through chained setters and turns what becomes of it into an answer. Ask and
 * Tell return a PlayersAnswer whose said is shared with the box's callbacks: it starts empty and
 * is filled by the OK button of a question, or at the latest when the popup is destroyed.
 * Initialization has to come before them, since it hides parts that Ask shows again. While a
 * question is open, Update calls isWanted and closes the box as soon as that says no.
 */
#include "game/ui/UIPopupSystem.h"

#include "game/core/TextHelper.h"

REGISTER(UIPopupSystem, picture, info, extraDescText, closeButton, okButton, buttonRoot, bgButton)

static std::string Text(const std::string& key) { return key.empty() ? "" : TextHelper::GetText(key); }

static void Show(UIButtonController& button, bool show, const std::string& key) {
    button.object->SetActive(show);
    if (show) button.SetText(Text(key));
}

void UIPopupSystem::Initialization() {
    SetActiveExtraDescText(false);
    SetOKButton(false);
    SetOnClickCloseButton({this, [this] { Close(); }});
}

void UIPopupSystem::Update() {
    if (isWanted && !IsClosing() && !isWanted()) Close();
}

PlayersAnswer UIPopupSystem::Ask(const Question& question, Callback<> onYes) {
    PlayersAnswer answer(std::nullopt);
    // Holds the answer weakly, so that the box's own callbacks don't count as somebody who waits
    // for it. Only the first answer counts: after a yes, the no from destroyEvent finds it filled
    // and changes nothing.
    auto say = [said = std::weak_ptr(answer.said)](bool yes) {
        if (auto open = said.lock(); open && !*open) *open = yes;
    };
    auto showPrice = [this, ok = Text(question.ok)](const std::string& price) {
        // With "Buy" and "50" the button says "Buy  50"; with an empty price it says "Buy" and the
        // result is false.
        SetOKButtonText(price.empty() ? ok : ok + "  " + price);
        return !price.empty();
    };
    isWanted = [said = std::weak_ptr(answer.said), onYes, showPrice, priceNow = question.priceNow] {
        // An expired answer matters only without onYes, which is reason enough to stay open.
        // showPrice is called for its effect too: the button follows the current price, and an
        // empty one closes the box.
        return (onYes || !said.expired()) && (!priceNow || showPrice(priceNow()));
    };
    SetTitle(Text(question.title)).SetInfo(question.text).SetPicture(question.picture);
    SetCloseButton(true, question.no).SetOKButton(true);
    SetExtraDescText(question.note).SetActiveExtraDescText(!question.note.empty());
    // Has to follow SetOKButton(true), which empties the button's text for want of a key.
    showPrice(question.priceNow ? question.priceNow() : question.price);
    // The yes comes before Close, which can destroy the popup at once and would then let
    // destroyEvent say no first.
    SetOnClickOkButton({this, [this, say, onYes] {
                            say(true);
                            Close();
                            onYes();
                        }});
    destroyEvent.Add([say](UIPopupBase&) { say(false); });
    return answer;
}

PlayersAnswer UIPopupSystem::Tell(const std::string& text, Callback<> onClose) {
    PlayersAnswer answer(std::nullopt);
    SetTitle(Text("noti")).SetInfo(text).SetCloseButton(true, "confirm");
    closeButton->SetColor(ButtonColor::Green); // the only one
    // Holds the answer itself, so it can be filled even if the caller has dropped his. Whatever
    // closes the box counts as confirmed.
    destroyEvent.Add([said = answer.said, onClose](UIPopupBase&) {
        *said = true;
        onClose();
    });
    return answer;
}

UIPopupSystem& UIPopupSystem::SetTitle(const std::string& text) {
    UIPopupBase::SetTitle(text);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetInfo(const std::string& text) {
    info->text = text;
    return *this;
}

UIPopupSystem& UIPopupSystem::SetPicture(const std::string& name) {
    picture->SetPicture(name);
    picture->object->SetActive(picture->picture);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetExtraDescText(const std::string& text) {
    extraDescText->text = text;
    return *this;
}

UIPopupSystem& UIPopupSystem::SetActiveExtraDescText(bool active) {
    extraDescText->object->SetActive(active);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetCloseButton(bool show, const std::string& key) {
    Show(*closeButton, show, key);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetOKButton(bool show, const std::string& key) {
    Show(*okButton, show, key);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetOKButtonText(const std::string& text) {
    okButton->SetText(text);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetOnClickOkButton(Callback<> action) {
    okButton->SetOnClickAction(std::move(action));
    return *this;
}

UIPopupSystem& UIPopupSystem::SetOnClickCloseButton(Callback<> action) {
    closeButton->SetOnClickAction(std::move(action));
    return *this;
}

UIPopupSystem& UIPopupSystem::SetButton(const std::vector<SceneObject*>& buttons) {
    for (SceneObject* button : buttons) button->SetParent(buttonRoot);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetEnableBGTouch(bool enable) {
    bgButton->SetEnabled(enable);
    return *this;
}

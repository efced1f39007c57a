/*
 * Makes a popup into an answer that can be awaited: Ask returns it and shares it with the popup,
 * where a click, the countdown or the closing settles it.
 */
#include "game/stories/album/UIPopupNextLog.h"

#include "game/core/TextHelper.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupNextLog, text, nextInfo, nextButton, OnClickNext, OnClickAgain)

Answer<UIPopupNextLog::Choice> UIPopupNextLog::Ask(const std::string& title, const std::string& text, bool hasNext) {
    Answer<Choice> answer;
    auto popup = UIManager::Instance()->OpenPopup<UIPopupNextLog>([&](auto& popup) {
        popup.answer = answer;
        popup.SetTitle(title);
        popup.text->text = text;
        popup.nextButton->SetActive(hasNext);
        if (hasNext) popup.StartRoutine(popup.CountDown());
    });
    if (!popup) answer.Fail("it can't be shown");
    return answer;
}

Routine UIPopupNextLog::CountDown() {
    // Shows 5, 4, 3, 2, 1 for a second each, then goes the way of a click on the next button.
    for (int left = 5; left > 0; --left) {
        nextInfo->text = TextHelper::GetFormatText("auto_play", left);
        co_await Seconds(1);
    }
    OnClickNext();
}

void UIPopupNextLog::Choose(Choice choice) {
    // Comes before Close, since Destroyed fails an answer that hasn't been given.
    answer.Give(choice);
    Close();
}

void UIPopupNextLog::Destroyed() {
    answer.Fail("closed"); // unless he has chosen
    UIPopupBase::Destroyed();
}

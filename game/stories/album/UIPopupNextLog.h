#pragma once

#include "engine/scene/Answer.h"
#include "engine/ui/Label.h"
#include "game/ui/UIPopupBase.h"

// Between two things that the player sees again: once more, or the next one, which comes by itself after some seconds.
class UIPopupNextLog : public UIPopupBase {
    COMPONENT(UIPopupNextLog, UIPopupBase)

public:
    enum Choice { Again, Next };
    // There is no answer if he has seen enough and closes it.
    static Answer<Choice> Ask(const std::string& title, const std::string& text, bool hasNext);

private:
    void Destroyed() override;
    Routine CountDown();
    void Choose(Choice choice);
    void OnClickNext() { Choose(Next); }
    void OnClickAgain() { Choose(Again); }

    Ref<Label> text, nextInfo;
    Ref<SceneObject> nextButton;
    Answer<Choice> answer;
};

#pragma once

#include "engine/ui/InputField.h"
#include "game/events/race/UIPopupRanking.h"

// Who wants to join tells Reed a name for his list, and chooses who runs for him.
class UIPopupRankingNickname : public UIPopupBase {
    COMPONENT(UIPopupRankingNickname, UIPopupBase)

public:
    void Init();

private:
    void Choose(int who);
    void OnValueChange();
    void OnClickOK();
    Routine Join();

    Ref<Label> words;
    Ref<UIChip> time;
    Ref<InputField> name;
    Ref<SceneObject> six, free;
    Ref<UIRaceRunner> chosen;

    int character = -1;
    Vec2 start; // his place at the line
};

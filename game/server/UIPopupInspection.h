#pragma once

#include "engine/scene/Answer.h"
#include "engine/ui/Label.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

struct MaintenanceData;

// The server is away for a while. The player reads why and until when, and may look whether it is back already.
class UIPopupInspection : public UIPopupBase {
    COMPONENT(UIPopupInspection, UIPopupBase)

public:
    // Whether he wants to, which nobody asks him if he can't.
    static Answer<bool> Show(const MaintenanceData& maintenance, bool canRepeat);
    void Init(const MaintenanceData& maintenance);

private:
    void OnClickRepeat();
    void Destroyed() override;

    Ref<ObjectGroupActivate> scene;
    Ref<Label> description, time;
    Ref<SceneObject> repeat;
    Answer<bool> wantsToRepeat;
};

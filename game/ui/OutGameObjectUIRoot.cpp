#include "game/ui/OutGameObjectUIRoot.h"

#include "game/ui/AddressableInstantiator.h"
#include "game/ui/TargetAndUIPositionSync.h"

REGISTER(OutGameObjectUIRoot)
REGISTER(UIOutGameObjectQuestMark, questNewIcon, questProceedingIcon, questCompletedIcon)

SceneObject* OutGameObjectUIRoot::MakeUIObject(SceneObject& target, const std::string& key) {
    SceneObject* made = AddressableInstantiator::Instantiate(key, object);
    if (made) made->GetOrAdd<TargetAndUIPositionSync>().PositionSyncStart(target, *made);
    return made;
}

void OutGameObjectUIRoot::RemoveAllUIObject() { object->DestroyChildren(); }

void UIOutGameObjectQuestMark::Created() {
    static Ref<UIOutGameObjectQuestMark> current;
    if (current) current->object->Destroy();
    current = this;
}

void UIOutGameObjectQuestMark::SetMissionState(int missionCount, int clearedCount) {
    questNewIcon->SetActive(clearedCount == 0);
    questCompletedIcon->SetActive(clearedCount > 0 && clearedCount == missionCount);
    questProceedingIcon->SetActive(clearedCount > 0 && clearedCount != missionCount);
}

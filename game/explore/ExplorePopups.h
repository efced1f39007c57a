#pragma once

#include "game/economy/UIPopupExploreDirection.h"
#include "game/explore/ExploreInfoManager.h"

// The gate stands open: the player has the last word, and then sees somebody off.
class UIPopupExploreGo : public UIPopupBase {
    COMPONENT(UIPopupExploreGo, UIPopupBase)

public:
    void InitExploreInfo(const CAreaInfo& area, const CCharacterInfo& character);
    SceneObject* SendButton() const { return send; }

private:
    void OnClickSend();
    Routine SeeOff();

    const CAreaInfo* area = nullptr;
    const CCharacterInfo* character = nullptr;
    Ref<SceneObject> gate, send;
    Ref<Label> time, back;
};

// Who somebody is, and where he likes to go.
class UIPopupExploreCharacterInfo : public UIPopupBase {
    COMPONENT(UIPopupExploreCharacterInfo, UIPopupBase)

public:
    void Show(const CCharacterInfo& character);

private:
    Ref<Skeleton> figure;
    Ref<Label> says;
    Ref<SceneObject> places;
};

// Somebody is home again, and unpacks.
class UIPopupExploreBack : public UIPopupExploreDirection {
    COMPONENT(UIPopupExploreBack, UIPopupExploreDirection)

public:
    void Show(const ExploreInfoManager::Homecoming& home);

private:
    Ref<SceneObject> place; // where he was
};

// What a search has found, be it nothing but mist.
class UIPopupFindNewArea : public UIPopupExploreDirection {
    COMPONENT(UIPopupFindNewArea, UIPopupExploreDirection)

public:
    void SetResult(const ExploreInfoManager::Homecoming& home);

private:
    Ref<SceneObject> scenery, card;
};

// The lines that tell of a place wherever it is shown.
struct ExploreFacts {
    static void Show(SceneObject& card, const CAreaInfo& area); // those of them that it has
    static void ShowTries(SceneObject& card);
};

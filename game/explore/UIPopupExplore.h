#pragma once

#include "game/economy/UIGoodsDisplay.h"
#include "game/explore/ExploreMap.h"
#include "game/explore/UIExploreCharacter.h"
#include "game/ui/UIPopupBase.h"

// The map, and the fence with those who may go out. Whoever chooses a place sees what is there and who can go.
class UIPopupExplore : public UIPopupBase {
    COMPONENT(UIPopupExplore, UIPopupBase)

public:
    // None to look at all of the map again. So does a second tap on the same place.
    void OnClickAreaItem(const CAreaInfo* area);
    const CAreaInfo* CurrentSelectArea() const { return chosen; }

    void Send(const CCharacterInfo& character); // to the chosen place
    void Unpack(const CAreaInfo& area);         // somebody is back from there

    // What lessons point to. There may be none.
    SceneObject* ButtonOf(const std::string& characterID) const;
    SceneObject* PlaceOf(const std::string& areaID) const;
    SceneObject* MistButton() const { return post->FindActive("Sign"); }
    SceneObject* CardClose() const { return card->FindActive("Close"); }

private:
    void Initialization() override;
    void Started() override;
    void Close() override;
    void OnClickMist();
    void OnClickMap() { OnClickAreaItem(nullptr); }

    void Choose(const CAreaInfo* area);
    void Refresh();
    void RefreshPeople();
    void RefreshCard();
    void RefreshPost();
    void ShowCard();
    Routine Watch();
    Routine Welcome(const CAreaInfo& area);
    Routine ShowNews();
    Routine ShowAll();

    Ref<ExploreMap> map;
    Ref<SceneObject> above, top, card, people, nobody, post;
    Ref<Label> out;
    std::vector<Ref<UIExploreCharacter>> slots;
    size_t arrived = 0; // of them
    const CAreaInfo* chosen = nullptr;
    RoutineHandle showing; // who has come home, and what he has found
    std::optional<GoodsDisplaysAbovePopups> counters{std::in_place};
};

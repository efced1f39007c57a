#pragma once

#include "engine/animation/Tween.h"
#include "game/explore/ExploreInfoManager.h"

// Somebody at the fence who may go out. What he does there says how he is, and the button below what comes next.
class UIExploreCharacter : public Component {
    COMPONENT(UIExploreCharacter, Component)

public:
    static UIExploreCharacter& Create(const CCharacterInfo& character, SceneObject& parent);
    // Somebody as a layout shows him: about to go, on his way there, or back.
    static SceneObject& CreateFigure(const std::string& layout, const CCharacterInfo& character, SceneObject& parent);

    const CCharacterInfo& Info() const { return *character; }
    // How he is, while the player has chosen a place or none.
    void Ask(const CAreaInfo* chosen);
    void Show();
    // Who has something for the player stands first.
    auto Order() const { return std::tuple(order, seconds, character); }

    bool IsStanding() const { return isStanding; }
    // Whoever had ducked jumps up behind the pickets. Others may glide there.
    void StandAt(float x, bool glides);
    void Duck(float delay);

private:
    void OnClickButton();
    Routine FetchHome(const CAreaInfo& area);
    void OnClickBG();

    const CCharacterInfo* character = nullptr;
    const CAreaInfo* chosen = nullptr;
    int look = 0, order = 0;
    double seconds = 0; // until he is back or awake
    bool isStanding = true;
    float standsAt = 0;
    std::vector<Tween> moving;
};

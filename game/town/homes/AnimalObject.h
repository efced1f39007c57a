#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/base/Random.h"
#include "game/core/Hook.h"
#include "game/town/homes/AnimalInfoManager.h"
#include "game/town/homes/ChoiceObject.h"

// What the cat has got out of her month: toy mice, a cushion, or all that there is.
enum class PassCatStatus { IDLE, JOIN_PASS, PURCHASE_PASS, COMPLETE_50 };

// An animal of the town that looks as the player likes it. The cat has a place on each of her houses, and thoughts.
class AnimalObject : public ChoiceObject {
    COMPONENT(AnimalObject, ChoiceObject)

public:
    AnimalKind animalKind = AnimalKind::CAT;
    std::vector<std::string> thoughts; // pictures
    Vec2 aside;                        // where it waits while its house is being changed

    static AnimalObject* Find(AnimalKind kind);

    inline static Hook<PassCatStatus()> passStatus; // the season pass answers

    // Where there is a place for her on the house that stands there.
    void SetRandomPos();
    // Walks off, out of everybody's way.
    Routine Out();
    // Comes back with a leap, to one of the places that her house has.
    Routine In();
    // The player sees her come.
    Routine Arrive();
    Routine Change() override;
    // Of the house that she would rather have.
    void ThinkOfHouses();

private:
    void Enabled() override { living = StartRoutine(Live()); }
    void Started() override;
    UIPopupBase* OpenPopup() override;

    Routine Live();
    Routine Think(std::string picture, double seconds);

    Ref<Skeleton> skeleton;
    Random random{1}; // the shared one belongs to the rules
    Vec2 home;        // as long as she has no house
    RoutineHandle living;
    Ref<SceneObject> thought;
};

// How she can look.
class UIPopupAnimalChange : public UIPopupChange {
    COMPONENT(UIPopupAnimalChange, UIPopupChange)

public:
    void Init(AnimalKind kind);
    void ShowInfo(const std::string& animalID) override;

private:
    void SetCurrent(const std::string& animalID) override;

    AnimalKind kind = AnimalKind::CAT;
};

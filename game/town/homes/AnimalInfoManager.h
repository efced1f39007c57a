#pragma once

#include "game/core/Saved.h"
#include "game/core/Singleton.h"

// The animals of whom the player chooses how they look.
ENUM(AnimalKind, CAT)

struct AnimalInfo {
    RECORD(AnimalInfo, category, index, aid, isbase)
    AnimalKind category = AnimalKind::CAT;
    int index = 0; // among those of its kind
    std::string aid;
    bool isbase = false; // how it comes
};

// Their kinds are numbers, as those of houses are.
struct OwnedAnimalInfo {
    RECORD(OwnedAnimalInfo, animalKind, animalID)
    int animalKind = 0;
    std::string animalID;
};
struct CurrentAnimalInfo {
    RECORD(CurrentAnimalInfo, animalKind, currentAnimalID)
    int animalKind = 0;
    std::string currentAnimalID;
};
struct UserAnimalData {
    RECORD(UserAnimalData, animals, currentAnimalInfos)
    std::vector<OwnedAnimalInfo> animals;
    std::vector<CurrentAnimalInfo> currentAnimalInfos;
};

// Which looks the player has, and which of them is to be seen in the town. Whoever changes that saves it.
class AnimalInfoManager : public Singleton<AnimalInfoManager>, public ISaveLoad {
public:
    const AnimalInfo* GetAnimalInfo(const std::string& aid) const;
    bool IsOwnedAnimal(const std::string& aid) const;
    void AddOwnedAnimal(const std::string& aid);
    // In the order of their table.
    std::vector<std::string> GetOwnedAnimals(AnimalKind kind) const;
    std::string GetCurrentAnimalID(AnimalKind kind) const;
    void SetCurrentAnimal(AnimalKind kind, const std::string& aid);

private:
    void Init() override;
    void Loaded() override;

    Saved<UserAnimalData> userData{*this, "AnimalInfo"};
    std::vector<AnimalInfo> rows;
};

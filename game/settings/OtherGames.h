#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Json.h"
#include "engine/ui/Image.h"
#include "game/ui/UIPopupBase.h"

// Each has its name among the texts.
ENUM(OtherGameKind, SNAIL_POST, TEAPOT_HARBOUR)

// What else there is to play, and where the town tells of it from which quest on.
struct OtherGames {
    struct Game {
        RECORD(Game, gameType, gameURL, gameImage)
        OtherGameKind gameType = OtherGameKind::SNAIL_POST;
        std::string gameURL, gameImage;
    };
    RECORD(OtherGames, outGameObjectID, unlockID, games)
    std::string outGameObjectID, unlockID;
    std::vector<Game> games;
};

class UIPopupOtherGame : public UIPopupBase {
    COMPONENT(UIPopupOtherGame, UIPopupBase)

public:
    void Initialization() override;

private:
    Ref<SceneObject> items;
};

// Leads to one of them.
class OtherGameItem : public Component {
    COMPONENT(OtherGameItem, Component)

public:
    virtual void Init(const OtherGames::Game& game);

protected:
    virtual void OnClick();

    OtherGames::Game game;

private:
    Ref<Image> image;
    Ref<Label> title;
};

// Whoever has a look at it here gets some coins, once, where that is allowed.
class OurGameItem : public OtherGameItem {
    COMPONENT(OurGameItem, OtherGameItem)

public:
    void Init(const OtherGames::Game& game) override;

private:
    void OnClick() override;
    std::string RewardKey() const { return "OTHER_GAME_REWARD_" + std::string(NameOf(game.gameType)); }

    Ref<SceneObject> reward;
};

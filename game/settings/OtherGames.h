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

// One of them. Whoever has a look at it gets some coins, once.
class OurGameItem : public Component {
    COMPONENT(OurGameItem, Component)

public:
    void Init(const OtherGames::Game& game);

private:
    void OnClick();
    std::string RewardKey() const { return "OTHER_GAME_REWARD_" + std::string(NameOf(game.gameType)); }

    Ref<Image> image;
    Ref<Label> title;
    Ref<SceneObject> reward;
    OtherGames::Game game;
};

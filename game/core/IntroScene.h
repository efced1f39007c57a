#pragma once

#include "game/core/GameManager.h"

// The title, where everything is made ready before the town opens.
class IntroScene : public Component {
    COMPONENT(IntroScene, Component)

private:
    void Started() override;
    Routine StartUp();
    Routine ShowFilm();

    Ref<SceneObject> film; // how it all began; it goes by itself
};

class IntroGameManager : public GameManager {
    COMPONENT(IntroGameManager, GameManager)

public:
    bool PlayBGM() override { return false; }
};

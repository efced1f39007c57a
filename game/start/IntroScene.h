#pragma once

#include "engine/ui/Label.h"
#include "game/start/TitleName.h"

// The title, where everything is made ready before the town opens. Each thing that is gives the cat a letter to paint.
class IntroScene : public Component {
    COMPONENT(IntroScene, Component)

private:
    void Started() override;
    Routine ShowLogo();
    Routine StartUp();
    // Says what is being done until it is, or until the player would rather go on without it. That gives a letter.
    template <class Work>
    Routine Step(std::string what, Work work);

    Routine GetAccount();
    Routine OpenShop();
    Routine FindFriends();
    Routine LogIn();
    Routine LogInToPlatform();
    void ForgetAccount();
    Routine ShowFilm();
    void ShowAccount();

    Ref<TitleName> name;
    Ref<Label> doing, gameIdText;
    Ref<SceneObject> logoBG, VelmothlogoImage;
    Ref<SceneObject> titleLogoActivate; // how the name is read where there are other letters, by language
    Ref<SceneObject> film;              // how it all began; it goes by itself
    bool logoFinished = false;
    RoutineHandle startUp;
};

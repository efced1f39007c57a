#pragma once

#include "engine/ui/Label.h"
#include "game/start/TitleName.h"

// The title, where everything is made ready before the town opens. Each thing that is gives the cat a letter to paint.
class IntroScene : public Component {
    COMPONENT(IntroScene, Component)

private:
    // Something that has to be ready, with what the player reads meanwhile.
    struct Task {
        const char* text;
        Routine (IntroScene::*work)();
        RoutineHandle running;
        bool IsDone() const { return running.Done(); }
    };

    void Started() override;
    void Update() override;
    Routine ShowLogo();
    Routine StartUp();
    Routine Begin(const char* text, Routine (IntroScene::*work)());
    Routine WaitForAll();
    std::string Missing() const;

    Routine ReadNews();
    Routine GetAccount();
    Routine OpenCinema();
    Routine OpenShop();
    Routine FindFriends();
    Routine LogIn();
    Routine OpenTown();
    Routine Knock();
    Routine LogInToPlatform(bool& isKnown);
    Routine ShowFilm();
    void ShowAccount();

    Ref<TitleName> name;
    Ref<Label> doing, gameIdText;
    Ref<SceneObject> logoBG, VelmothlogoImage;
    Ref<SceneObject> titleLogoActivate; // how the name is read where there are other letters, by language
    Ref<SceneObject> film;              // how it all began; it goes by itself
    bool hasTown = false;               // from an earlier start
    bool logoFinished = false;
    RoutineHandle startUp;
    std::vector<Task> tasks;
    float silence = 0;         // seconds since anything has been heard of them
    bool isRefused = false;    // nobody lets him in, but he may try again
    bool isTurnedAway = false; // he gets no account now, and has heard why
};

#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Label.h"
#include "game/core/Singleton.h"

class TutorialPlayer;

// A lesson: it stands on the stage and tells it what to show. It asks each frame what comes next instead of keeping to
// an order, so nothing that the player does can leave it waiting. Its name is kept in saves.
class TutorialDataBase : public Component {
    COMPONENT(TutorialDataBase, Component)

public:
    virtual Routine Play() = 0;

protected:
    TutorialPlayer& Player() const { return *object->Get<TutorialPlayer>(); }
};

// The stage of a lesson: all is dim but a hole, through which the player sees and touches what matters. A neighbour
// says what to do, and a hand shows it. It ends with the lesson, with a tap on "Skip", or with its scene.
class TutorialPlayer : public ComponentSingleton<TutorialPlayer> {
    COMPONENT(TutorialPlayer, ComponentSingleton<TutorialPlayer>)

public:
    // False if the player has had it, another one is under way, or there is no stage.
    template <class Lesson>
    static bool Launch() {
        return Launch(Lesson::StaticType());
    }
    static bool IsPlaying() { return Instance(); }
    void Skip() { End(); }

    // These may be called in each frame; only what is new moves. Places are the world's.
    void Open(const SceneObject& area, float margin); // the hole
    void Say(const std::string& key);
    void ShowTap(Vec2 at);
    void ShowPull(Vec2 from, Vec2 to);
    void HandOff() { pointer->SetActive(false); }

private:
    static bool Launch(const ComponentType& lesson);
    bool KeepAcrossScenes() const override { return false; }
    void LateUpdate() override;
    Routine Run(Ref<TutorialDataBase> lesson);
    void End();
    void Point(Vec2 from, Vec2 to);

    Ref<SceneObject> hole, speech, sill, bubble, pointer, hand, frame, goal, arrow;
    Ref<Skeleton> speaker;
    Ref<Label> text;
    RoutineHandle running;

    Rect opening = Rect::None(); // where the hole goes
    std::string said;
    Vec2 standsAt;          // the speaker, once she has come up
    Vec2 from, to;          // the hand's way
    double pointsSince = 0; // then it began
};

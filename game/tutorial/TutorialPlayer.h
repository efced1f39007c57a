#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Label.h"
#include "game/core/AppEventLog.h"
#include "game/core/Singleton.h"

class CanvasGroup;
class SortingGroup;
class UIPopupBase;
class TutorialPlayer;

// Something that the player is taught. Its routine asks in each frame what there is to do now, instead of keeping to an
// order, and shows that: so nothing that the player does can leave it waiting.
struct Lesson {
    std::string id; // kept in saves; without one it may come again and again
    std::function<Routine(TutorialPlayer& stage)> play;
    bool canSkip = true;
};

// LESSON(TutorialDataBubble) { co_await stage.Talk("Bubble_01"); }
// LESSON(TutorialDataGoInGame, .canSkip = false) { ... }
#define LESSON(Name, ...)                                              \
    static Routine Play##Name(TutorialPlayer& stage);                  \
    extern const Lesson Name;                                          \
    const Lesson Name{.id = #Name, .play = Play##Name, ##__VA_ARGS__}; \
    static Routine Play##Name([[maybe_unused]] TutorialPlayer& stage)

// The stage of a lesson: all is dim but a hole, through which the player sees and touches what matters. A neighbour
// says what to do, and a hand shows it. It ends with the lesson, with a tap on "Skip", or with its scene.
class TutorialPlayer : public ComponentSingleton<TutorialPlayer> {
    COMPONENT(TutorialPlayer, ComponentSingleton<TutorialPlayer>)

public:
    // False if the player has had it, another one is under way, he is leaving, or there is no stage.
    static bool Launch(const Lesson& lesson);
    // The same, for those who wait until it is over.
    static Routine Play(Lesson lesson);
    static bool IsPlaying() { return Instance(); }
    // What it is about has gone before the player has seen anything of it: it comes another time.
    void Postpone() {
        if (steps == 0) id.clear();
    }
    // Whoever doesn't want it is back where he was.
    void Skip();
    void CanSkip(bool can);

    // These may be called in each frame; only what is new moves. Places are the world's.
    void Open(const SceneObject& area, float margin = 8, const SceneObject* andThis = nullptr); // the hole
    void OpenPanel(const UIPopupBase& popup); // with the title that stands out of it
    void Dim();                               // all of it
    // Without a text only the hand shows what to do, and nothing is dim. So it is from the third time on that he would
    // hear the same, and where he has found out by himself. Who speaks comes up by the hole, unless it shows him
    // already.
    void Say(const std::string& key, bool speakerShown = false);
    void ShowTap(Vec2 at);
    void ShowTap(const SceneObject& thing) { ShowTap(thing.WorldCentre()); }
    void ShowPull(Vec2 from, Vec2 to);
    // Who says that: at first whoever has the current wish, and then whoever has spoken last in a dialogue.
    void SetSpeaker(const std::string& figure) { speaks = figure; }
    void LetWisherSpeak();
    // All three for something to tap. False if it isn't there.
    bool ShowButton(const SceneObject* button, const std::string& text, float margin = 8);
    void HandOff() { pointer->SetActive(false); }
    // The way that the hand goes, which is none for a tap. None while nobody sees it.
    std::optional<std::pair<Vec2, Vec2>> HandsWay() const;

    // Shows what there is to do for as long as `show` finds something.
    Routine GuideWhile(std::function<bool()> show) { return Guide(std::move(show), 0); }
    // The same where things move, so that there may be nothing for a moment.
    Routine Guide(std::function<bool()> show, double patience = 0.5);
    // Neighbours talk: a sheet of DialogExcel.Tutorial_Normal. What the hole shows stays bright.
    Routine Talk(std::string sheet);
    // Leaves the screen to the player until something is to be shown again.
    void Rest() { isShown = false; }

private:
    bool KeepAcrossScenes() const override { return false; }
    void LateUpdate() override;
    void Destroyed() override;
    Routine Run(Lesson lesson);
    Routine Leave();
    void End();
    void CountStep();
    bool IsSeen() const;
    void PlaceSpeech();
    void PlaceDialogue();
    void Remember();
    void Point(Vec2 from, Vec2 to);
    void MoveHand();

    static constexpr float fadeSeconds = 0.25f;

    Ref<SceneObject> hole, speech, sill, bubble, pointer, hand, finger, touch, frame, goal, arrow;
    Ref<CanvasGroup> skip;    // the way out
    Ref<CanvasGroup> scenery; // all else
    Ref<CanvasGroup> veil;    // around the hole
    Ref<Skeleton> speaker;
    std::string speaks; // a figure
    Ref<Label> text;
    RoutineHandle running;

    std::string id;
    int steps = 0; // that the player has seen
    bool isShown = false, isBright = false, isSpeakerShown = false;
    double showsFrom = 0;
    Rect opening = Rect::None(); // where the hole goes
    Ref<UIPopupBase> leadsInto;  // what is shown is in there, and any other popup covers it
    std::optional<std::string> said;
    Vec2 standsAt;          // the speaker, once she has come up
    Vec2 from, to;          // the hand's way
    float turnThere = 0;    // how it lies at its end
    double pointsSince = 0; // then it began
};

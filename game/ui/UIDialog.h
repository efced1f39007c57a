#pragma once

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/scene/Callback.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiEvents.h"
#include "game/core/MainControls.h"

#include <functional>
#include <string>
#include <vector>

// A step of a dialogue, as it stands in content/tables. Empty names change nothing.
struct DialogLine {
    RECORD(DialogLine)
    std::string nameKey, mainTextKey; // of the speaker and of what he says
    std::string spineName;            // who speaks: one of content/figures
    std::string spineDirection;       // "left"; all others come in from the right
    int spineOffset = 0;              // how much further in than usual
    std::string spineAnimation;
    bool spineAnimationLoop = false;
    std::string backgroundName; // a picture, laid over earlier ones
    bool isClear = false;       // all leave the stage, and nothing is said
    std::string bgmName;        // music, until the dialogue ends
};

// Lets neighbours talk to each other and to the player, who taps for the next line. The stage comes with a dialogue and
// goes with its end.
//
//   co_await UIDialog::Play("DialogExcel.Tutorial_Normal, Shop_02"); // a table and its sheet
class UIDialog : public Component, public IPointerClick {
    COMPONENT(UIDialog, Component)

public:
    // `onEnd` runs after the last line, or at once if there is nothing to play, but not for a dialogue that is skipped.
    // One that is asked for during another is dropped.
    static RoutineHandle Play(const std::string& key, Callback<> onEnd = {}) { return Play(Read(key), onEnd); }
    static RoutineHandle Play(std::vector<DialogLine> lines, Callback<> onEnd = {});
    // The one that is being played, or none.
    static UIDialog* Current();
    // Until the last line has been read; the stage needs a moment more to empty.
    static bool IsTalking() { return Current() && Current()->inputBan->Active(); }
    // Leaves more of the screen to what it is about: the speakers are smaller, and all stands so much higher.
    void StandBack(float up);
    void Skip() { object->Destroy(); }
    // Completes the text that is being written, or else, once he can have seen it whole, asks for the next line and
    // returns true.
    bool Next();

    static std::vector<DialogLine> Read(const std::string& key);

private:
    void Created() override;
    void Destroyed() override;
    void PointerClick(Pointer&) override {} // it hears of taps by `controls`, wherever another thumb rests

    Routine PlayLines(std::vector<DialogLine> lines, Callback<> onEnd);
    Routine ShowBackground(std::string picture);
    Routine OpenBox();
    Routine CloseBox();
    Routine Write();
    Routine Finish();
    Skeleton* Speaker(const std::string& figure);
    void Stage(const DialogLine& line);
    void PlaceName(bool left);
    void ClearStage();
    void HideUnwritten(TextLayout& text);
    void RestoreMusic();
    void StopTypingSound();

    Ref<SceneObject> root, shade, leftBox, rightBox, inputBan, arrow, background;
    Ref<Animator> animator;
    Ref<Label> nameText, mainText;
    Color disableColor; // of those who listen

    MainControls controls;
    std::function<void()> stopTypingSound;
    std::map<std::string, Ref<Skeleton>> speakers; // all who have spoken
    std::vector<Ref<Skeleton>> onStage;
    bool isTyping = false, isBoxOpen = false, isMusicChanged = false;
    bool isNextRequested = false, isSkipRequested = false;
    int written = 0;       // characters of the text that can be seen
    double wholeSince = 0; // when that was all of them
};

// What a character of a dialogue hangs on. It grows while he speaks.
class DialogCharacterRoot : public Component {
    COMPONENT(DialogCharacterRoot, Component)

public:
    void SetTargetScale(float scale);
    void Off() { SetTargetScale(0.8f); }

private:
    void Update() override;

    float target = 1;
};

class UIDialogBackground : public Component {
    COMPONENT(UIDialogBackground, Component)

public:
    Routine SetImage(std::string picture);
};

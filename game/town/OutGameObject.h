#pragma once

#include "engine/base/Json.h"
#include "engine/scene/SceneObject.h"

#include <optional>

class Animator;
class Graphic;
class Skeleton;

// Whatever changes in the town as the story goes on. Step 0 is how it was when the player came; the story names the
// others. Steps aren't saved: the town is built again from the story's history.
class OutGameObject : public Component {
    COMPONENT(OutGameObject, Component)

public:
    // Its object's name, unless the layout gives it another one.
    const std::string& OutGameObjectID() const { return outGameObjectID.empty() ? object->name : outGameObjectID; }
    virtual void SetStep(int step) = 0;
    // The same before the player's eyes.
    virtual Routine Grow(int step);

    // Where marks float and the camera looks: the object "UI Root" below.
    SceneObject& UIRoot();

protected:
    void Created() override;
    void Destroyed() override;

private:
    std::string outGameObjectID;
    Ref<SceneObject> uiRoot;
};

// Has parts that stand there in some steps only, as its layout says (see Steps). Nearly everything is one of these.
class OutGameObjectWithTargets : public OutGameObject {
    COMPONENT(OutGameObjectWithTargets, OutGameObject)

public:
    void SetStep(int step) override;
    // Dust; the old parts sink away, the new ones pop up from the ground one after another; stars.
    Routine Grow(int step) override;
};

// Where somebody is in a step, and how he looks. What isn't said stays as it was.
struct CharacterStepInfo {
    RECORD(CharacterStepInfo)
    int step = 0;
    std::optional<float> positionX, positionY, scaleX, scaleY;
    std::optional<int> layerOrder;
    std::string animationName, skinName;
};

// Somebody who gets about in the town. His child "spine" is the one that moves; a table has his steps.
class OutGameObjectWithCharacter : public OutGameObject {
    COMPONENT(OutGameObjectWithCharacter, OutGameObject)

public:
    std::string characterStepInfosKey;

    void SetStep(int step) override;
    // He is gone in a cloud of dust, and hops where he turns up.
    Routine Grow(int step) override;

private:
    std::vector<CharacterStepInfo> characterStepInfos;
};

// Plays a state machine's answer to the trigger named like the step, and freezes what has come of it after half a
// second.
class OutGameObjectWithAnimator : public OutGameObject {
    COMPONENT(OutGameObjectWithAnimator, OutGameObject)

public:
    void SetStep(int step) override;

private:
    void Created() override;
    Routine SwitchOff();

    Ref<Animator> animator;
    RoutineHandle switchingOff;
};

// Shines in another colour with each step, from the first one on. Its opacity is how bright it is.
class OutGameObjectWithLight : public OutGameObject {
    COMPONENT(OutGameObjectWithLight, OutGameObject)

public:
    void SetStep(int step) override;

private:
    void Created() override;

    Ref<Graphic> light;
    std::vector<Color> lightSteps;
    Color originColor;
};

// Wears the figure's skin of that number, the first one from the start.
class OutGameObjectWithSkeleton : public OutGameObject {
    COMPONENT(OutGameObjectWithSkeleton, OutGameObject)

public:
    void SetStep(int step) override;

private:
    Ref<Skeleton> skeleton;
};

#pragma once

#include "engine/animation/Clip.h"
#include "engine/scene/SceneObject.h"

#include <deque>
#include <map>
#include <vector>

// The fields that clips move on and below an object, and what they are without them.
class Pose {
public:
    // Looks up a clip's fields below an object, always the same one. What they are now is what `+` and `*` build on,
    // and what `Reset` goes back to, but for what somebody else has changed since.
    void Begin(SceneObject& root, const Clip& clip);
    void Apply(const Clip& clip, float time, float weight = 1);
    void Reset();

    // Whole poses, for those who mix them: a value for each field that has been looked up.
    std::vector<float> Resting() const;
    void Sample(const Clip& clip, float time, std::vector<float>& pose) const;
    void Write(const std::vector<float>& pose);

private:
    struct Field {
        Ref<Object> owner;
        Number number;     // none stands for whether the object is active
        float resting = 0; // without clips
        float written = 0; // by a clip; anything else there now comes from somebody else

        float Read() const;
        void Write(float value);
    };
    struct Binding {
        size_t field;
        const Curve* curve;
        char how; // '+', '*' or neither
        float At(float time, float resting) const;
    };

    void Bind(SceneObject& root, const Clip::Track& track, std::vector<Binding>& to);
    size_t FieldFor(Object& owner, Number number);

    std::deque<Field> fields; // writing one may make others
    std::map<const Clip*, std::vector<Binding>> bindings;
};

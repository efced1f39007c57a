#pragma once

#include "engine/scene/Layout.h"

// Something that changes in steps, from 0 on. Its parts say in the layout in which of them they stand there:
//
//   <object steps="0" use="Weeds"/>
//   <object steps="2-3" use="Scaffold"/>
//   <object steps="2-" use="House"/>
//
// Parts may have steps in themselves. What has never been seen isn't made.
class Steps : public Component {
    COMPONENT(Steps, Component)

public:
    int step = 0;

    // What a step brings and what it ends. The latter stays until whoever asked for it switches it off.
    struct Change {
        std::vector<SceneObject*> coming, going;
    };
    void Set(int step, Change* change = nullptr);
    // Sets all steps that an object has, whether on itself or below.
    static void Set(SceneObject& object, int step, Change* change = nullptr);

    // For the layout's builder.
    void Add(std::string_view steps, const LayoutSource& part);

private:
    struct Part {
        int first, last;
        LayoutSource source;
        Ref<SceneObject> object; // until it is made, an empty one that keeps its place
        bool made = false;
    };
    void Started() override;
    void Make(Part& part);

    std::vector<Part> parts;
    bool set = false;
};

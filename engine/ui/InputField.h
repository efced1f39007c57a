#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/UiEvents.h"

// A line of text that the player writes. A touch begins it; Return or a touch elsewhere ends it.
class InputField : public Component, public IPointerClick {
    COMPONENT(InputField, Component)

public:
    Ref<Label> label;
    Ref<SceneObject> placeholder; // there while nothing is written
    int limit = 0;                // of characters; 0 is none

    Event<> changed, done;

    const std::string& Text() const { return text; }
    void SetText(std::string_view text);

    bool Writing() const { return writing; }
    void Begin();
    void End();

    void PointerClick(Pointer&) override { Begin(); }

protected:
    void Created() override { SetText(label ? label->text : ""); }
    void Update() override;
    void Disabled() override { End(); }

private:
    void Press(const std::string& key);
    void Insert(std::string_view typed);
    void Show();

    std::string text;
    size_t caret = 0; // the byte before which the next letter goes
    bool writing = false;
    double since = 0; // the caret blinks from here on
};

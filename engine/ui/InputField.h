#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/UiEvents.h"

// A line of text that the player writes. A touch begins it and puts the caret where it falls; Return or a touch
// elsewhere ends it.
class InputField : public Component, public IPointerClick {
    COMPONENT(InputField, Component)

public:
    Ref<Label> label;             // as wide as what is seen of it; a longer text moves along with the caret
    Ref<SceneObject> placeholder; // there while nothing is written
    int limit = 0;                // of characters; 0 is none

    Event<> changed, done;

    const std::string& Text() const { return text; }
    void SetText(std::string_view text);

    void Begin();
    void End();

    void PointerClick(Pointer& pointer) override;

protected:
    void Created() override {
        TakeTouches(*object);
        SetText(label ? label->text : "");
    }
    void Update() override;
    void Disabled() override { End(); }

private:
    void Press(const std::string& key);
    void Insert(std::string typed);
    void Erase(size_t from, size_t to);
    size_t CaretAt(float x) const;
    void Show();
    void ShowCaret();

    std::string text;
    size_t caret = 0; // the byte before which the next letter goes
    bool writing = false;
    double since = 0; // the caret blinks from here on
};

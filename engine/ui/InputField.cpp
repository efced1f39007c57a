#include "engine/ui/InputField.h"

#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"

#include <SDL.h>

REGISTER(InputField, label, placeholder, limit, changed, done)

namespace {
bool InsideCharacter(std::string_view text, size_t byte) { return byte < text.size() && (text[byte] & 0xC0) == 0x80; }

size_t Before(std::string_view text, size_t byte) {
    while (byte > 0 && InsideCharacter(text, --byte)) {
    }
    return byte;
}

size_t After(std::string_view text, size_t byte) {
    while (byte < text.size() && InsideCharacter(text, ++byte)) {
    }
    return byte;
}

int CountCharacters(std::string_view text) {
    int count = 0;
    for (size_t at = 0; at < text.size(); at = After(text, at)) ++count;
    return count;
}
} // namespace

void InputField::SetText(std::string_view to) {
    text = to;
    caret = text.size();
    Show();
}

void InputField::Begin() {
    if (writing) return;
    writing = true;
    since = Time::realNow;
    SDL_StartTextInput();
    Show();
}

void InputField::End() {
    if (!std::exchange(writing, false)) return;
    SDL_StopTextInput();
    Show();
    done();
}

void InputField::Update() {
    if (!writing) return;
    if (!Input::New().text.empty()) Insert(Input::New().text);
    for (const Input::Key& key : Input::New().keys)
        if (key.down && writing) Press(key.name);
    for (const Input::Touch& touch : Input::New().touches)
        if (touch.phase == Input::Touch::Phase::Down &&
            !object->LocalRect().Contains(Camera::Inside(*object, touch.at)))
            End();
    Show();
}

void InputField::Press(const std::string& key) {
    since = Time::realNow;
    const size_t before = Before(text, caret);
    if (key == "Return" || key == "Escape" || key == "Keypad Enter") return End();
    if (key == "Left") caret = before;
    if (key == "Right") caret = After(text, caret);
    if (key == "Home") caret = 0;
    if (key == "End") caret = text.size();
    if (key == "Backspace" && caret > 0) {
        text.erase(before, caret - before);
        caret = before;
        changed();
    }
}

void InputField::Insert(std::string_view typed) {
    since = Time::realNow;
    for (size_t at = 0; at < typed.size();) {
        if (limit > 0 && CountCharacters(text) >= limit) break;
        size_t next = After(typed, at);
        text.insert(caret, typed, at, next - at);
        caret += next - at;
        at = next;
    }
    changed();
}

// The caret is a letter of the label, so it is always in the right place.
void InputField::Show() {
    if (placeholder) placeholder->SetActive(text.empty() && !writing);
    if (!label) return;
    label->text = text;
    bool dark = std::fmod(Time::realNow - since, 1) < 0.5;
    if (writing) label->text.insert(caret, dark ? "|" : "<alpha=#00>|</alpha>");
}

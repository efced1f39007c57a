/*
 * Edits one line of text and shows it in a label with a blinking caret. Update passes typed text
 * to Insert and keys to Press, a click sets the caret through CaretAt, and Show rebuilds the label
 * from the text, the caret and whether writing is on. The caret is a byte offset that must stay on
 * a character bound, which is why moves and deletions go through Before and After.
 */
#include "engine/ui/InputField.h"

#include "engine/base/Device.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"
#include "engine/text/Characters.h"
#include "engine/text/RichText.h"

#include <SDL2/SDL.h>

REGISTER(InputField, label, placeholder, limit, changed, done)

namespace {
// Finds the last bound strictly below the byte: with bounds 0, 1 and 3, byte 3 gives 1. At the
// start it stays 0.
size_t Before(std::string_view text, size_t byte) {
    const auto bounds = CharacterBounds(text);
    const auto here = std::ranges::lower_bound(bounds, byte);
    return here == bounds.begin() ? 0 : *std::prev(here);
}

size_t After(std::string_view text, size_t byte) {
    const auto bounds = CharacterBounds(text);
    const auto next = std::ranges::upper_bound(bounds, byte);
    return next == bounds.end() ? text.size() : *next;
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
    // Clears the flag before anyone hears of it, so a second End, from another touch or from
    // Disabled, does nothing and done is sent once.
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

void InputField::PointerClick(Pointer& pointer) {
    if (label) caret = CaretAt(Camera::Inside(*label->object, pointer.at).x - label->object->LocalRect().min.x);
    Begin();
    // Begin leaves the blink alone if writing is on already, so it restarts here and the caret
    // shows at once.
    since = Time::realNow;
    Show();
}

// Before the first letter whose middle lies to the right of the finger.
size_t InputField::CaretAt(float x) const {
    const auto& glyphs = label->Letters().glyphs;
    const auto next = std::ranges::find_if(
        glyphs, [&](const TextGlyph& glyph) { return (glyph.corners[0].x + glyph.corners[1].x) / 2 > x; });
    if (next == glyphs.end()) return text.size();
    // While writing, the label holds the caret as one more letter, so glyphs behind it count one
    // too many: with the caret after 2 letters, glyph 4 is letter 3 of the text.
    const bool behindCaret = writing && next->character > CountCharacters(std::string_view(text).substr(0, caret));
    return CharacterBounds(text)[size_t(next->character - behindCaret)];
}

void InputField::Press(const std::string& key) {
    since = Time::realNow;
    if (key == "Return" || key == "Escape" || key == "Keypad Enter") return End();
    if (key == "Left") caret = Before(text, caret);
    if (key == "Right") caret = After(text, caret);
    if (key == "Home") caret = 0;
    if (key == "End") caret = text.size();
    if (key == "Backspace") Erase(Before(text, caret), caret);
    if (key == "Delete") Erase(caret, After(text, caret));
    if (key == "V" && SDL_GetModState() & (KMOD_CTRL | KMOD_GUI)) Insert(Device::Clipboard());
}

void InputField::Erase(size_t from, size_t to) {
    if (from == to) return;
    text.erase(from, to - from);
    caret = from;
    changed();
}

void InputField::Insert(std::string typed) {
    since = Time::realNow;
    // Drops line breaks, tabs and other control characters. The cast keeps bytes from 128 up,
    // which would be negative where char is signed.
    std::erase_if(typed, [](char c) { return uint8_t(c) < ' '; });
    // A long paste is first cut to the limit by itself, so that the loop, which joins and counts
    // the whole text each time, has few characters to take off.
    auto longer = [&] { return std::string(text).insert(caret, typed); };
    // As much of it as there is room for. An accent may join the letter before it.
    if (const auto bounds = CharacterBounds(typed); limit > 0 && int(bounds.size()) > limit)
        typed.resize(bounds[size_t(limit)]);
    while (limit > 0 && !typed.empty() && CountCharacters(longer()) > limit) typed.resize(Before(typed, typed.size()));
    if (typed.empty()) return;
    text = longer();
    caret += typed.size();
    changed();
}

void InputField::Show() {
    if (placeholder) placeholder->SetActive(text.empty() && !writing);
    if (!label) return;
    label->object->position.x = 0;
    label->text = AsWritten(text);
    if (writing) ShowCaret();
}

// It is a letter of the label, so it is always in the right place.
void InputField::ShowCaret() {
    const std::string before = text.substr(0, caret);
    const bool dark = std::fmod(Time::realNow - since, 1) < 0.5;
    // The clear bar keeps its width, so the letters don't move as it blinks.
    label->text = AsWritten(before) + (dark ? "|" : "<alpha=#00>|</alpha>") + AsWritten(text.substr(caret));
    const auto& glyphs = label->Letters().glyphs;
    const auto bar = std::ranges::find(glyphs, CountCharacters(before), &TextGlyph::character);
    // Moves the label left just far enough to show the bar: one that ends at 230 in a width of 200
    // gives -30, one at 150 gives 0.
    if (bar != glyphs.end()) label->object->position.x = std::min(label->object->RectSize().x - bar->corners[1].x, 0.f);
}

#include "engine/input/Input.h"

// Stands in until the input is there.
[[gnu::weak]] void Input::Add(const Touch&) {}
[[gnu::weak]] void Input::Add(const Key&) {}
[[gnu::weak]] void Input::AddText(const std::string&) {}
[[gnu::weak]] void Input::AddWheel(Vec2, float) {}

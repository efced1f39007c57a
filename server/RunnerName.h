#pragma once

#include <string>

// Whether strangers and children can read it, and what stands around it: what a runner calls himself is shown to all
// who run with him.
bool IsFitForAll(const std::string& name);

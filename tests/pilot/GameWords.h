#pragma once

#include <map>
#include <string>

// Saves texts by key, as the game does, before it starts.
void Store(const std::map<std::string, std::string>& texts);

#pragma once

#include <string>

// Who the player is, for pages that have to know it. The server seals it.
std::string AppTokenPayload(const std::string& gameId);

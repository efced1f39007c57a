#pragma once

#include <string>

// What is read again and again has several texts: "key", "key_2", "key_3"... Each turn brings the next one.
std::string GetTextInTurn(const std::string& key, int64_t turn);

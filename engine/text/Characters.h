#pragma once

#include <unicode/brkiter.h>

#include <string>
#include <string_view>
#include <vector>

// Where a text may be parted, in bytes: from 0 to its end.
std::vector<size_t> Bounds(icu::BreakIterator& iterator, std::string_view text);

// Between the characters that readers count: an accent or a joined emoji is none of its own.
std::vector<size_t> CharacterBounds(std::string_view text);
inline int CountCharacters(std::string_view text) { return int(CharacterBounds(text).size()) - 1; }

std::string InCapitals(std::string_view text);
std::string InSmallLetters(std::string_view text);

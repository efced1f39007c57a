/*
 * Splits a text at its semicolons and does the parts in order; one that throws ends it, and the
 * later ones aren't done.
 */
#include "game/makers/Words.h"

void DoCheats(const std::string& lines) {
    std::istringstream all(lines);
    for (std::string line; std::getline(all, line, ';');) {
        Words words(line);
        Cheat::Get(Next<std::string>(words))(words);
    }
}

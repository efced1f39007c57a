/*
 * Gathers a key's numbered texts until one is missing, then picks by remainder: with three texts,
 * turn 4 gives the second.
 */
#include "game/core/TextsInTurn.h"

#include "game/core/LocalizationManager.h"

std::string GetTextInTurn(const std::string& key, int64_t turn) {
    auto& all = LocalizationManager::Instance();
    std::vector texts{all.GetText(key)};
    for (;;) {
        auto [found, next] = all.TryGetText(fmt::format("{}_{}", key, texts.size() + 1));
        if (!found) return texts[size_t(turn) % texts.size()];
        texts.push_back(std::move(next));
    }
}

/*
 * Fills the label when it starts, and again at each change of language for as long as the key
 * isn't found.
 */
#include "game/ui/TextSetter.h"

#include "engine/ui/Label.h"
#include "game/core/LocalizationManager.h"

REGISTER(TextSetter, key)

void TextSetter::Started() {
    if (key.empty()) return;
    if (!object->Get<Label>()) throw ContentError(object->Path(), "", "a TextSetter needs a Label beside it");
    Refresh();
}

void TextSetter::Refresh() {
    auto& localization = LocalizationManager::Instance();
    auto [found, text] = localization.TryGetText(key);
    object->Get<Label>()->text = text;
    // Its table may come later.
    localization.languageChanged.Remove(this);
    // Having been removed first, it is listed once at most, however often the key is missing.
    if (!found) localization.languageChanged.Add(this, &TextSetter::Refresh);
}

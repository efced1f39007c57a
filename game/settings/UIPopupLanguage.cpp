/*
 * Builds an item for each language and marks the picked one. A click on an item merely moves the
 * mark; OnClickOk hands the pick to the language manager and, if that returns true, goes to the
 * intro.
 */
#include "game/settings/UIPopupLanguage.h"

#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/core/GameManager.h"
#include "game/ui/Widgets.h"

REGISTER(UIPopupLanguage, list, OnClickOk)

void UIPopupLanguage::Initialization() {
    for (auto language : LanguageManager::GetLanguages()) {
        auto& item = Layouts::Create("settings/LanguageItem", list);
        item.name = NameOf(language);
        item.Find("Text")->Get<Label>()->text = LanguageFontHelper::GetLanguageNameText(language);
        item.Get<Button>()->click.Add(this, [this, language] { Pick(language); });
    }
    Pick(LanguageManager::Instance().GetLanguage());
}

void UIPopupLanguage::Pick(LanguageType language) {
    picked = language;
    const auto languages = LanguageManager::GetLanguages();
    // Child i belongs to language i, since Initialization made the items in this same order.
    for (int i = 0; i < int(languages.size()); ++i)
        list->Child(i)->Get<ObjectGroupActivate>()->SetActive(languages[i] == picked);
}

void UIPopupLanguage::OnClickOk() {
    if (LanguageManager::Instance().SetLanguage(picked)) GameManager::GetManager()->GoIntro(true);
    Close();
}

/*
 * Checks how the language is chosen, how texts are found by key and how labels come by them. A
 * language chosen by the player is saved with his progress; without one the device's locale
 * decides. Texts come from tables that have to be loaded by name, and a change of language shows
 * only when tables are loaded again.
 */
#include "engine/ui/Label.h"
#include "game/core/LocalizationManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextsInTurn.h"
#include "game/ui/TextSetter.h"
#include "tests/game/core/GameTest.h"

namespace {

class TextsTest : public GameTest {
protected:
    LanguageType Language() { return LanguageManager::Instance().GetLanguage(); }
};

TEST_F(TextsTest, TheLanguageIsTheChosenOneOrSuitsTheDevice) {
    EXPECT_EQ(Language(), LanguageType::English);
    // Returns whether the language changed: false for the one in use and for one that isn't
    // supported.
    EXPECT_FALSE(LanguageManager::Instance().SetLanguage(LanguageType::English));
    EXPECT_FALSE(LanguageManager::Instance().SetLanguage(LanguageType::Polish));
    EXPECT_TRUE(LanguageManager::Instance().SetLanguage(LanguageType::German));
    SaveDataManager::Instance().SaveAll();
    Restart();
    EXPECT_EQ(Language(), LanguageType::German);

    // Removes the saved German, which would otherwise win over the locales below.
    SaveDataManager::Instance().DeleteAll();
    for (auto [locale, language] : {std::pair("ko_KR.UTF-8", LanguageType::Korean),
                                    {"zh_TW.UTF-8", LanguageType::ChineseTraditional},
                                    {"pl_PL.UTF-8", LanguageType::English}, // not supported
                                    {"mt_KR.UTF-8", LanguageType::Korean},  // by the country
                                    {"mt_BR.UTF-8", LanguageType::English}}) {
        Restart();
        // Has to come after the restart and before the first question for the language in this
        // run, when the locale is looked at.
        setenv("LANG", locale, true);
        EXPECT_EQ(Language(), language) << locale;
    }
}

TEST_F(TextsTest, TextsAreFoundByKeyOnceTheirTableIsThere) {
    auto& texts = LocalizationManager::Instance();
    EXPECT_EQ(texts.GetText("repair"), "[repair] key does not exist.");
    EXPECT_EQ(texts.GetText(""), "key is null");
    int loads = 0;
    texts.languageChanged.Add([&] { loads++; });
    // A table named twice, or loaded already, is neither loaded nor announced again: loads stays
    // at 1.
    texts.LoadTextTables({"Board", "Board"});
    texts.LoadTextTables({"Board"});
    EXPECT_EQ(loads, 1);
    EXPECT_EQ(texts.GetText("repair"), "Repair");
    EXPECT_EQ(texts.GetFormatText("select_box_popup_info_01", 1, 3), "Pick what you like: 1 of 3");
    // A placeholder without an argument stays as it is.
    EXPECT_EQ(texts.GetFormatText("select_box_popup_info_01", 1), "Pick what you like: 1 of {1}");
    EXPECT_EQ(texts.GetFormatText("lacks {0}", 1), "[lacks {0}] key does not exist.");
    EXPECT_THROW(texts.LoadTextTables({"Bored"}), ContentError);
}

TEST_F(TextsTest, WhatIsReadAgainAndAgainHasTurns) {
    auto& texts = LocalizationManager::Instance();
    texts.LoadTextTables({"Event"});
    std::set<std::string> read;
    int turn = 0;
    while (read.insert(GetTextInTurn("race_bye", turn)).second) ++turn;
    // The loop has stopped at the first text read before, so turn is now the number of different
    // texts. That repeated text must be the first one, not one from the middle.
    EXPECT_GT(turn, 1);
    EXPECT_EQ(GetTextInTurn("race_bye", turn), texts.GetText("race_bye")) << "from the first one again";
    EXPECT_EQ(GetTextInTurn("race_join", 7), texts.GetText("race_join")) << "there is but one";
}

TEST_F(TextsTest, TheOldTextsServeUntilTheNextSceneLoadsNewOnes) {
    auto& texts = LocalizationManager::Instance();
    texts.LoadTextTables({"Board"});
    // Changes nothing in the texts already loaded; the same table has to be asked for again, and
    // isn't skipped then, as its language differs.
    LanguageManager::Instance().SetLanguage(LanguageType::German);
    EXPECT_EQ(texts.GetText("repair"), "Repair");
    texts.LoadTextTables({"Board"});
    EXPECT_EQ(texts.GetText("repair"), "Reparieren");
}

TEST_F(TextsTest, LabelsWaitForTheirTexts) {
    SceneObject& object = world->root.AddChild("Label");
    auto& label = object.Add<Label>();
    object.Add<TextSetter>().key = "repair";
    Frames(0.1);
    EXPECT_EQ(label.text, "[repair] key does not exist.");
    LocalizationManager::Instance().LoadTextTables({"Board"});
    // Loading the table is enough to fill the label, without another frame.
    EXPECT_EQ(label.text, "Repair");
    label.text = "Repaired"; // from then on it is free
    // Announces new texts once more, which mustn't write "Repair" over the label's own text.
    LocalizationManager::Instance().LoadTextTables({"Block"});
    EXPECT_EQ(label.text, "Repaired");
}

} // namespace

/*
 * Sets tutorial texts in each language into the labels of their own layouts and fails on those
 * that need more than two lines. For each language the tables are loaded anew, then the board's
 * lessons are measured in the speech bubble and the dialog lines in the dialog box.
 */
#include "engine/base/Content.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Label.h"
#include "game/core/LanguageManager.h"
#include "game/core/LocalizationManager.h"
#include "game/ui/UIDialog.h"
#include "tests/game/core/GameTest.h"

namespace {

class LessonTextsTest : public GameTest {};

// Nobody reads more than that while a hand shows him what to do.
TEST_F(LessonTextsTest, TakeTwoLinesAtMost) {
    auto& bubble = *Layouts::Create("TutorialPlayer").Find("Scenery/Speech/Bubble/Text")->Get<Label>();
    auto& box = *Layouts::Create("Dialog").Find("Root/Panel/Text")->Get<Label>();
    auto expectShort = [](Label& label, const std::string& key) {
        label.text = LocalizationManager::Instance().GetText(key);
        EXPECT_LE(label.Letters().lines, 2) << key << ": " << label.text;
    };
    for (auto language : LanguageManager::GetLanguages()) {
        SCOPED_TRACE(NameOf(language));
        LanguageManager::Instance().SetLanguage(language);
        LocalizationManager::Instance().LoadTextTables({"Board", "Dialog"});
        // English only supplies the keys here; the text that is measured comes from GetText in the
        // current language.
        for (auto& [key, text] :
             Content::Read<std::map<std::string, std::string>>(Content::Path("texts/Board/English.json")))
            if (key.starts_with("lesson_")) expectShort(bubble, key);
        // The folder is listed, so a new dialog is measured without a change here.
        for (auto& file : std::filesystem::directory_iterator(Content::Path("tables/DialogExcel.Tutorial_Normal")))
            for (auto& line : UIDialog::Read("DialogExcel.Tutorial_Normal, " + file.path().stem().string()))
                expectShort(box, line.mainTextKey);
    }
}

} // namespace

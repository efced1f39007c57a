/*
 * Measures texts as they are laid out on real screens. Fits checks that a text has room in its own
 * rectangle, Seen tells which area its letters cover, and ExpectReadable applies both to the shown
 * labels of a screen. The tests bring the board, the town and the popups into states with much to
 * read and pass them to it. Texts with too many variants for that are put one by one into the
 * label that shows them, and only Fits is asked.
 */
#include "engine/scene/Layout.h"
#include "engine/text/Characters.h"
#include "game/blocks/components/GiftBlockComponents.h"
#include "game/board/InGameInspector.h"
#include "game/core/LanguageManager.h"
#include "game/events/LiveEvent.h"
#include "game/makers/PassTime.h"
#include "game/makers/Words.h"
#include "game/server/Protocol.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

// With sanitizers the compiler sees faults in there that are none.
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"
#include <regex>

// Opens all that there is, in each language, and finds texts that are cut off or lie on something else.

namespace {

UIManager& Ui() { return *UIManager::Instance(); }

// These need the board around them, all others the town.
const std::set<std::string> ofTheBoard{"UIPopupInventory", "UIPopupSelectBoxBlock"};

bool IsShown(const SceneObject* object) {
    // A group with alpha 0 anywhere above hides the object, whatever the groups nearer to it say.
    for (; object; object = object->Parent())
        if (auto group = object->Get<CanvasGroup>(); group && group->alpha == 0) return false;
    return true;
}

Rect InWorld(const SceneObject& object, const Rect& area) {
    // Taking in both corners one by one gives a proper rectangle even where a scale mirrors the
    // object and swaps them.
    const Matrix place = object.WorldPlace();
    return Rect::None().With(place * area.min).With(place * area.max);
}

// Other scripts than these may break their lines anywhere.
bool IsOfWord(char32_t letter) {
    // Below 0x590 lie Latin, Greek, Cyrillic and Armenian, from 0x1E00 on further Latin and Greek
    // letters with accents, as Vietnamese needs them. Thai or Chinese letters give false.
    return u_isalpha(letter) && (letter < 0x590 || (letter >= 0x1E00 && letter < 0x2000));
}

// Whether a text has room in its rectangle, with all words whole.
bool Fits(Label& label) {
    const Vec2 box = label.object->RectSize();
    auto& layout = label.Letters();
    const float line = layout.size.y / float(layout.lines);
    // A third of a line may stick out in height: two lines of 30 still fit into 50, as 60 - 10
    // isn't more than 50. A label whose rectangle has no area passes, since it gives nothing to
    // measure against.
    if (layout.size.x > box.x + 1 || layout.size.y - line / 3 > box.y) return box.x * box.y <= 0;
    // The glyphs' character numbers are used as indices into this text, so a sprite or line break
    // has to stay as one character while other tags vanish: "<b>Go</b><br>on" becomes "Go*on".
    const std::string plain = std::regex_replace(std::regex_replace(label.text, std::regex("<(sprite|br)[^>]*>"), "*"),
                                                 std::regex("<[^>]*>"), "");
    const auto letters = icu::UnicodeString::fromUTF8(plain);
    for (size_t i = 1; i < layout.glyphs.size(); ++i) {
        const int last = layout.glyphs[i - 1].character, next = layout.glyphs[i].character;
        // A word is torn when two letters that follow each other directly stand on different
        // lines. With a space between them the numbers differ by two, and a hyphen is no letter,
        // so such breaks are fine. Half a line as the limit keeps small shifts of the baseline
        // from counting.
        const bool isTorn = next == last + 1 && layout.glyphs[i].baseline < layout.glyphs[i - 1].baseline - line / 2 &&
                            IsOfWord(letters.char32At(last)) && IsOfWord(letters.char32At(next));
        if (isTorn) return false;
    }
    return true;
}

// What of a text's letters can be seen. Accents may come close to those of the next text.
Rect Seen(Label& label) {
    Rect letters = Rect::None();
    for (auto& glyph : label.Letters().glyphs) {
        const Rect ink = Rect{glyph.corners[0], glyph.corners[2]}.Grown(-glyph.unitsPerStep / 2 - label.size / 6);
        letters = letters.With(ink.min).With(ink.max);
    }
    // Glyphs count from the label's lower left corner. Masks belong to other objects, so all is
    // brought into the world before they cut it.
    letters = InWorld(*label.object, letters.Moved(label.object->LocalRect().min));
    for (auto above = label.object; above; above = above->Parent())
        if (above->Get<Mask>()) letters = letters.Within(InWorld(*above, above->LocalRect()));
    return letters;
}

void ExpectReadable(SceneObject& screen) {
    std::vector<std::pair<Label*, Rect>> texts;
    for (auto label : screen.AllBelow<Label>()) {
        if (label->text.empty() || !IsShown(label->object)) continue;
        const std::string where = label->object->Path() + ": " + label->text;
        EXPECT_TRUE(Fits(*label)) << where;
        const Rect seen = Seen(*label);
        // What masks hide completely can't lie on anything, but its text still had to fit.
        if (seen.Empty()) continue;
        // Comparing with the earlier texts alone reports each pair once.
        for (auto& [other, area] : texts)
            EXPECT_FALSE(area.Overlaps(seen))
                << where << "\n  lies on " << other->object->Path() << ": " << other->text;
        texts.emplace_back(label, seen);
    }
}

class ReadableTest : public BoardTest, public testing::WithParamInterface<LanguageType> {
protected:
    ReadableTest() {
        // The language is set before a test builds its first screen.
        LanguageManager::Instance().SetLanguage(GetParam());
        // Time that the game lets pass is just added to the test's own clock.
        passTime.SetForThisRun([this](TimeSpan span) { now += span; });
    }

    void ExpectPopupsReadable(bool onBoard) {
        for (auto& layout : Layouts::Keys()) {
            if (!layout.starts_with("popups/UIPopup")) continue;
            // Cuts off "popups/", which leaves the name that the cheat and the set above use.
            const std::string name = layout.substr(7);
            if (ofTheBoard.contains(name) != onBoard) continue;
            SCOPED_TRACE(name);
            DoCheats("open " + name);
            for (int i = 0; i < 3; ++i) world->Frame(1);
            auto popup = Ui().GetTopPopup();
            EXPECT_TRUE(popup) << "it has closed itself";
            EXPECT_THAT(log.errors, testing::IsEmpty()) << "game/makers/PopupWords.cpp says what belongs into it";
            // Errors of one popup mustn't be counted against the next.
            log.errors.clear();
            if (!popup) continue;
            ExpectReadable(*popup->object);
            while (auto open = Ui().GetTopPopup()) open->object->DestroyNow();
        }
    }
};

TEST_P(ReadableTest, TheBoardAndItsBlocks) {
    const int64_t race = (now + TimeSpan::FromHours(43)).ticks;
    SaveDataManager::Instance().SetString(
        "RankingBoardInfo", ToText(ApiRankBoardInfoNotify{.Round = 2, .StartDate = race, .EndDate = race + 1}));
    Start(Saved({}));
    ExpectReadable(*Ui().GetSafeArea());
    QuestManager::Instance().JumpTo("the end");
    LiveEvent::changed(); // somebody sleeps on the washing line until the next race
    Steps(5);
    ExpectReadable(*Ui().GetSafeArea());
    ExpectPopupsReadable(true);
    auto& card = *InGameInspector::Instance()->object;
    // Shows one block in the card, measures it and removes it at once, as the next one is created
    // at the same place. Covers are tried on a single flower and the other blocks without one,
    // which spares all the combinations.
    auto select = [&](const std::string& blockID, DecoType cover) {
        SCOPED_TRACE(blockID);
        Block& block = *BlockFactory::CreateBlock(blockID, {0, 0}, BlockAddCause::None, {cover});
        if (auto gift = block.object->Get<GiftDecoBlockComponent>())
            gift->SetGiftDecoInfo({CountdownTimer(20 * 60 - 1), 12, true});
        Grid().Select(&block);
        world->Arrange(card);
        ExpectReadable(card);
        block.object->DestroyNow();
    };
    for (auto cover : EnumValues<DecoType>()) select("FLOWER_05", cover);
    for (auto& info : BlockInfoManager::Instance().GetBlockInfos()) select(info.blockID, DecoType::None);
}

TEST_P(ReadableTest, TheTownAndAllPopups) {
    QuestManager::Instance().Load();
    QuestManager::Instance().JumpTo("Q_010_04");
    // Saved before the town is loaded, so that it can start from this quest.
    QuestManager::Instance().Save();
    SceneManager::Instance()->SceneLoad("OutGame");
    Steps(60);
    Ui().ClosePopupAll();
    Steps(60);
    ExpectReadable(*Ui().GetSafeArea());
    QuestManager::Instance().JumpTo("Q_016_01"); // from where on there are all events
    ExpectPopupsReadable(false);
}

// Those of which there are too many to open them all, where they are shown.
TEST_P(ReadableTest, WhatNeighboursSay) {
    struct Place {
        // The pattern has to match a whole key: "event_flower_text_0[23]" takes the keys ending in
        // 02 and 03 and no longer ones.
        std::string layout, label, keys;
    };
    std::vector<Place> places{
        {"popups/UIPopupQuestInfo", "Panel/Body/Quest/Head/Says/Title", "Q_.*_title"},
        {"popups/UIPopupQuestInfo", "Panel/Body/Quest/Head/Says/Info", "Q_.*_info"},
        {"popups/UIPopupQuestClear", "Stage/Praise", "questClear_Text_.*"},
        {"popups/UIPopupQuestClear", "Says/Text", "Q_.*_thanks"},
        {"popups/UIPopupDayComplete", "Leaf/Text", "D_.*_leaf"},
        {"popups/UIPopupBlockInfo", "Panel/Body/Head/Description", "block_concept_.*"},
        {"popups/UIPopupAttendanceMission", "Scene/Sign/Board/Text", "event_flower_sign_.*"},
        {"popups/UIPopupAttendanceMission", "Scene/Card/Merge/Text", "event_flower_button_.*"},
        {"popups/UIPopupAttendanceMission", "Scene/Card/Text", "event_flower_text_0[23]"},
        {"flowers/Opened", "Scene/Sign/Board/Text", "event_flower_sign_.*"},
        {"UIMissionItem_InGame", "Note/Card/Title", "M_.*_title"},
        {"UIMissionItem_OutGame", "Row/Things/Title", "M_.*_title"},
        {"popups/UIPopupExploreCharacterInfo", "Panel/Body/Meadow/Says/Text", "CHAR_.*_info"},
        {"notices/Line", "Things/Title", "[A-Z]{3}_\\d_B\\d|DAILY_[A-Z]+"},
        {"notices/Line", "Things/Text", "DAILY_.*_desc"},
        {"popups/UIPopupAnniversary", "Panel/Roof/Words/Text", "dinner_(hello|plate|coins|course_.)"},
        {"popups/UIPopupAnniversaryEnd", "Panel/Body/Olive/Bubble/Text", "dinner_bye.*"},
        {"popups/UIPopupDailyMission", "Scene/Words/Text", "daily_note_.*"},
        {"popups/UIPopupDailyReward", "Scene/Sign/Text", "sample_(hello|sign.*)"},
        {"popups/UIPopupRankingNickname", "Panel/Roof/Words/Text", "race_hello.*"},
        {"race/Photo", "Under/Text", "race_bye.*"},
        {"popups/UIPopupPolarBearEnd", "Panel/Roof/Below/Says", "polarbear_event_end_desc|office_ice_waits"},
        {"popups/UIPopupSurvival", "Scene/Head/Title/Text", "(YEAR_\\d|BACK)_title"},
        {"popups/UIPopupSurvival", "Scene/Parcel/Label/Text", "survival_\\d+|(YEAR_\\d|BACK)_info"},
        {"popups/UIPopupWeekendEvent", "Panel/Roof/Words/Text", "hotel_(hello|floor)|weekend_.*\\d"},
        {"hotel/Review", "Text", "hotel_review_\\d"},
        {"apprentice/List", "Sheet/Title", "training_\\d+"},
        {"apprentice/List", "Strip/Title", "training_\\d+"},
        {"apprentice/OnLine", "Card/Title", "TEACHER_.*_title"},
        {"race/Me", "Sign/Place", "race_(open|next)"},
        {"popups/UIPopupTraining", "Panel/Title/Text", "TEACHER_.*_title"},
        {"popups/UIPopupTraining", "Panel/Roof/Letter/Says", "apprentice_bye_.*"},
        {"Dialog", "Root/Panel/Text", "dialog_.*"}};
    std::map<std::string, std::string> texts;
    for (auto& table : std::filesystem::directory_iterator(Content::Path("texts")))
        texts.merge(Content::Read<std::map<std::string, std::string>>(table.path() / (NameOf(GetParam()) + ".json")));
    SceneObject& asleep = world->root.AddChild("Asleep");
    asleep.SetActive(false);
    // These are added before the loop below begins, as growing the vector inside it would
    // invalidate its references.
    for (auto& layout : Layouts::Keys())
        if (layout.starts_with("apprentice/TEACHER_"))
            places.push_back({layout, "Scene/Words/Text", "training_desc_.*"});
    for (auto& [layout, path, keys] : places) {
        Label& label = *Layouts::Create(layout, &asleep).Find(path)->Get<Label>();
        const std::regex fitting(keys);
        int count = 0;
        for (auto& [key, text] : texts) {
            if (!std::regex_match(key, fitting)) continue;
            ++count;
            // Layouts with this ending are measured with capitals, which mostly need more width.
            label.text = layout.ends_with("KELP") ? InCapitals(text) : text;
            EXPECT_TRUE(Fits(label)) << layout << ", " << key << ": " << text;
        }
        // Finds patterns that match nothing, for instance after keys were renamed. Other languages
        // may lack such texts, so this is asked of English alone.
        EXPECT_TRUE(count > 0 || GetParam() != LanguageType::English) << "no text is called " << keys;
    }
}

// Runs each of these tests once per language and names the run after it.
INSTANTIATE_TEST_SUITE_P(, ReadableTest, testing::ValuesIn(LanguageManager::GetLanguages()),
                         [](auto& info) { return std::string(NameOf(info.param)); });

} // namespace

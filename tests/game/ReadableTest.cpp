#include "engine/app/Window.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Layout.h"
#include "engine/text/Characters.h"
#include "game/blocks/BlockGuides.h"
#include "game/blocks/UIPopupSelectBoxBlock.h"
#include "game/blocks/components/GiftBlockComponents.h"
#include "game/board/InGameInspector.h"
#include "game/board/UIPopupBlockInfo.h"
#include "game/core/LanguageManager.h"
#include "game/core/SceneManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/economy/StampPopups.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/LiveEvent.h"
#include "game/events/UIPopupShare.h"
#include "game/events/dinner/UIPopupAnniversaryEnd.h"
#include "game/events/flowers/UIPopupAttendanceMission.h"
#include "game/events/gifts/SurvivalRewardManager.h"
#include "game/events/notices/DailyMissionManager.h"
#include "game/events/pass/UIPopupPass.h"
#include "game/events/race/UIPopupRankingAsk.h"
#include "game/explore/ExplorePopups.h"
#include "game/server/Protocol.h"
#include "game/shop/PackPopups.h"
#include "game/shop/ShopInfoManager.h"
#include "game/town/SpotRewardPoint.h"
#include "game/town/homes/AnimalObject.h"
#include "game/town/homes/HouseObject.h"
#include "game/town/post/UIPopupPostBox.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/quests/UIPopupQuestClear.h"
#include "game/town/workshops/UIPopupBlockChanger.h"
#include "game/town/workshops/UIPopupBlockWait.h"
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

// How popups are filled that don't do so themselves, by the names of their layouts.
using Open = std::function<void(const std::string& layout)>;
template <class T>
Open With(std::function<void(T&)> fill) {
    return [fill](const std::string& layout) { Ui().OpenPopup<T>(layout, fill); };
}
const auto Text = TextHelper::GetText;
const UIPopupBlockWait::Work anHour{
    .workshopID = "Bakery", .blockID = "BREAD_03", .seconds = 3600, .left = [] { return 3000.; }};
void useItem(UIPopupTargetingGuide& popup) {
    popup.SetPopup(Text("block_name_SCISSORS_01"), Text("item_use_scissors"), "TOOL_03", "SCISSORS_01", "TOOL_02", {});
}
ExploreInfoManager::Homecoming GoTo(const char* areaID) {
    auto& explore = ExploreInfoManager::Instance();
    auto& area = *explore.GetAreaByID(areaID);
    for (auto& who : explore.GetCharacterList()) explore.StartExplore(area, who);
    explore.NowComplete(area, {});
    return explore.CompleteExplore(area);
}
// An event on a day and in a story in which it is on.
Open On(DateTime day, const std::string& quest, const std::string& event) {
    return [=](auto&) {
        DateTime::SetClock([day] { return day; });
        QuestManager::Instance().JumpTo(quest);
        LiveEvent::LookAtAll();
        LiveEvent::Find(event)->Open();
    };
}
const DateTime aSaturday = DateTime::Of(2026, 5, 16, 9, 0, 0, DateTime::Kind::Utc);
const std::map<std::string, Open> filled{
    {"UIPopupAnimalChange", With<UIPopupAnimalChange>([](auto& popup) { popup.Init(AnimalKind::CAT); })},
    {"UIPopupAnimalInfo", With<UIPopupAnimalInfo>([](auto& popup) { popup.SetAnimalID("CAT_SOOT"); })},
    {"UIPopupAnniversary", On(aSaturday, "Q_016_01", "AnniversaryEventManager")},
    {"UIPopupAnniversaryEnd", With<UIPopupAnniversaryEnd>([](auto& popup) {
         popup.Init(false, Earned::Before({.goods = {{UserGoodsKind::Coin, 5}}}));
     })},
    {"UIPopupAttendanceMission", With<UIPopupAttendanceMission>([](auto& popup) { popup.Show(false); })},
    {"UIPopupBlockChanger", With<UIPopupBlockChanger>([](auto& popup) {
         popup.SetPopup(*BlockChangerManager::Instance().GetOpenChangers()[0]);
     })},
    {"UIPopupBlockChanging", With<UIPopupBlockWait>([](auto& popup) { popup.Show(anHour); })},
    {"UIPopupBlockInfo", With<UIPopupBlockInfo>([](auto& popup) { popup.SetBlockID("TOOL_05"); })},
    {"UIPopupBlockWait", With<UIPopupBlockWait>([](auto& popup) { popup.Show(anHour); })},
    {"UIPopupBoxOpenGuide", With<UIPopupBoxOpenGuide>([](auto& popup) {
         popup.SetTitle(Text("cant_open_box_title"));
         popup.SetPopup(Text("cant_open_box_info_inven"), "SUITCASE_01");
     })},
    {"UIPopupCreateBlockHelp", With<UIPopupCreateBlockHelp>([](auto& popup) { popup.Init("BLACK_FRIDAY_BOX_01"); })},
    {"UIPopupExploreBack", With<UIPopupExploreBack>([](auto& popup) { popup.Show(GoTo(CAreaInfo::MainCamp)); })},
    {"UIPopupExploreCharacterInfo", With<UIPopupExploreCharacterInfo>([](auto& popup) {
         popup.Show(ExploreInfoManager::Instance().GetCharacterList()[0]);
     })},
    {"UIPopupDailyMission", [](auto&) { DailyMissionManager::Instance().Open(); }},
    {"UIPopupExploreDirection",
     [](auto&) {
         const Earned won = Earn({.goods = {{UserGoodsKind::Coin, 5}}}, EarnPlacement::POSTBOX, [] { return true; });
         UIPopupExploreDirection::Open(ExploreDirectionType::REWARD_POSTBOX, won);
     }},
    {"UIPopupExploreGo", With<UIPopupExploreGo>([](auto& popup) {
         auto& explore = ExploreInfoManager::Instance();
         popup.InitExploreInfo(explore.GetAreaInfos()[0], explore.GetCharacterList()[0]);
     })},
    {"UIPopupFindNewArea", With<UIPopupFindNewArea>([](auto& popup) { popup.SetResult(GoTo(CAreaInfo::FindNew)); })},
    {"UIPopupHouseChange", With<UIPopupHouseChange>([](auto& popup) { popup.Init(HouseKind::CAT); })},
    {"UIPopupHouseInfo", With<UIPopupHouseInfo>([](auto& popup) { popup.SetHouseID("CAT_BOX"); })},
    {"UIPopupNotice", With<UIPopupNotice>([](auto& popup) {
         popup.Show(PostBoxInfo::Present("1", "house_name_CAT_BOX", {.houseIds = {"CAT_BOX"}}, 30));
     })},
    {"UIPopupPackCommon", [](auto&) { UIPopupPackBase::OpenSupport(); }},
    {"UIPopupPass", With<UIPopupPass>([](auto& popup) { popup.Show(); })},
    {"UIPopupPassMissionComplete", With<UIPopupPassMissionComplete>([](auto& popup) {
         std::vector<const PassMissionInfo*> all;
         for (auto& info : PassTables::Instance().missions) all.push_back(&info);
         popup.Init(all, 0);
     })},
    {"UIPopupPostInfo", With<UIPopupPostInfo>([](auto& popup) { popup.SetPostType(PostInfoType::REWARD_POST); })},
    {"UIPopupQuestClear",
     With<UIPopupQuestClear>([](auto& popup) { popup.Show(*QuestManager::Instance().GetQuestInfo("Q_001_05"), {}); })},
    {"UIPopupRankingAsk", [](auto&) { UIPopupRankingAsk::WantsOtherWishes(); }},
    {"UIPopupRewardHelp",
     [](auto&) {
         TellAbout({.goods = {{UserGoodsKind::Coin, 30}}});
     }},
    {"UIPopupSpecialSpotReward", With<UIPopupSpecialSpotReward>([](auto& popup) {
         popup.SetPopup({.goods = {{UserGoodsKind::Coin, 5}}}, {});
     })},
    {"UIPopupSurvival", [](auto&) { SurvivalRewardManager::Instance().Open(); }},
    {"UIPopupSystem",
     [](auto&) {
         Ui().Ask({Text("sell_ask"), "sell"}, {&Ui(), [] {}});
     }},
    {"UIPopupTargetingGuide", With<UIPopupTargetingGuide>(useItem)},
    {"UIPopupTargetingGuide_LevelDown", With<UIPopupTargetingGuide>(useItem)},
    {"UIPopupTargetingGuide_WaitTimeRemover", With<UIPopupTargetingGuide_WaitTimeRemover>([](auto& popup) {
         popup.SetPopup(Text("block_name_SCISSORS_01"), Text("item_use_scissors"), "BASKET_03", "FLOWER_01", 30, 60,
                        {});
     })},
    {"UIPopupToast", [](auto&) { Ui().ToastMessage(Text("not_enough_ruby")); }},
    {"UIPopupWeekendEvent", On(aSaturday, "Q_016_01", "WeekendEventManager")},
    {"UIPopupWeekendShare",
     [](auto& layout) {
         UIPopupShare::Open(layout, {.prize = {.goods = {{UserGoodsKind::Coin, 10}}}});
     }},
};

// These need the board around them, all others the town.
const std::set<std::string> ofTheBoard{"UIPopupInventory", "UIPopupSelectBoxBlock"};

bool IsShown(const SceneObject* object) {
    for (; object; object = object->Parent())
        if (auto group = object->Get<CanvasGroup>(); group && group->alpha == 0) return false;
    return true;
}

Rect InWorld(const SceneObject& object, const Rect& area) {
    const Matrix place = object.WorldPlace();
    return Rect::None().With(place * area.min).With(place * area.max);
}

// Other scripts than these may break their lines anywhere.
bool IsOfWord(char32_t letter) {
    return u_isalpha(letter) && (letter < 0x590 || (letter >= 0x1E00 && letter < 0x2000));
}

// Whether a text has room in its rectangle, with all words whole.
bool Fits(Label& label) {
    const Vec2 box = label.object->RectSize();
    auto& layout = label.Letters();
    const float line = layout.size.y / float(layout.lines);
    if (layout.size.x > box.x + 1 || layout.size.y - line / 3 > box.y) return box.x * box.y <= 0;
    const std::string plain = std::regex_replace(std::regex_replace(label.text, std::regex("<(sprite|br)[^>]*>"), "*"),
                                                 std::regex("<[^>]*>"), "");
    const auto letters = icu::UnicodeString::fromUTF8(plain);
    for (size_t i = 1; i < layout.glyphs.size(); ++i) {
        const int last = layout.glyphs[i - 1].character, next = layout.glyphs[i].character;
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
        if (seen.Empty()) continue;
        for (auto& [other, area] : texts)
            EXPECT_FALSE(area.Overlaps(seen))
                << where << "\n  lies on " << other->object->Path() << ": " << other->text;
        texts.emplace_back(label, seen);
    }
}

class ReadableTest : public BoardTest, public testing::WithParamInterface<LanguageType> {
protected:
    ReadableTest() {
        LanguageManager::Instance().SetLanguage(GetParam());
        Vec2 size;
        if (auto wished = std::getenv("SIZE"); wished && std::sscanf(wished, "%fx%f", &size.x, &size.y) == 2)
            Screen::SetSize(size);
    }

    // For tools/screens, which names a folder for them.
    void TakePicture(const std::string& name) {
        const char* folder = std::getenv("PICTURES");
        if (!folder) return;
        static Window window;
        Steps(60);
        Renderer::Capture(painter, int(Screen::size.x), int(Screen::size.y), {0, 0, 0, 1})
            .Save(fmt::format("{}/{}-{}x{}.png", folder, name, Screen::size.x, Screen::size.y));
    }

    void ExpectPopupsReadable(bool onBoard) {
        for (auto& layout : Layouts::Keys()) {
            if (!layout.starts_with("popups/UIPopup")) continue;
            const std::string name = layout.substr(7);
            if (ofTheBoard.contains(name) != onBoard) continue;
            SCOPED_TRACE(name);
            auto fill = filled.find(name);
            fill == filled.end() ? void(Ui().OpenPopup<UIPopupBase>(name)) : fill->second(name);
            for (int i = 0; i < 3; ++i) world->Frame(1);
            auto popup = Ui().GetTopPopup();
            EXPECT_TRUE(popup) << "Say in `filled` how it is opened";
            EXPECT_THAT(log.errors, testing::IsEmpty()) << "Say in `filled` what belongs into it";
            log.errors.clear();
            if (!popup) continue;
            ExpectReadable(*popup->object);
            TakePicture(name);
            popup->object->DestroyNow();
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
    QuestManager::Instance().Save();
    SceneManager::Instance()->SceneLoad("OutGame");
    Steps(60);
    Ui().ClosePopupAll();
    Steps(60);
    ExpectReadable(*Ui().GetSafeArea());
    ExpectPopupsReadable(false);
}

// Those of which there are too many to open them all, where they are shown.
TEST_P(ReadableTest, WhatNeighboursSay) {
    struct Place {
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
    for (auto& layout : Layouts::Keys())
        if (layout.starts_with("apprentice/TEACHER_"))
            places.push_back({layout, "Scene/Words/Text", "training_desc_.*"});
    for (auto& [layout, path, keys] : places) {
        Label& label = *Layouts::Create(layout, &asleep).Find(path)->Get<Label>();
        const std::regex fitting(keys);
        for (auto& [key, text] : texts) {
            if (!std::regex_match(key, fitting)) continue;
            label.text = layout.ends_with("KELP") ? InCapitals(text) : text;
            EXPECT_TRUE(Fits(label)) << layout << ", " << key << ": " << text;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, ReadableTest, testing::ValuesIn(LanguageManager::GetLanguages()),
                         [](auto& info) { return std::string(NameOf(info.param)); });

} // namespace

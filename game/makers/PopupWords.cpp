/*
 * Opens popups by name and fills them with samples, so that they can be looked at without playing
 * up to them. A map leads from each name to a function: some fill the popup as it is opened, some
 * call the code that opens it by itself, and some run the "event" command. A name that isn't in
 * the map is tried as a plain UIPopupBase. Not all of this is mere show: some entries earn goods,
 * send characters exploring or move the clocks of the running game.
 */
#include "game/blocks/BlockGuides.h"
#include "game/board/UIPopupBlockInfo.h"
#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/economy/StampPopups.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/UIPopupShare.h"
#include "game/events/dinner/UIPopupAnniversaryEnd.h"
#include "game/events/doors/GambleEventManager.h"
#include "game/events/flowers/UIPopupAttendanceMission.h"
#include "game/events/gifts/SurvivalRewardManager.h"
#include "game/events/notices/DailyMissionManager.h"
#include "game/events/pass/UIPopupPass.h"
#include "game/events/race/UIPopupRankingAsk.h"
#include "game/explore/ExplorePopups.h"
#include "game/makers/Words.h"
#include "game/shop/PackPopups.h"
#include "game/town/SpotRewardPoint.h"
#include "game/town/homes/AnimalObject.h"
#include "game/town/homes/HouseObject.h"
#include "game/town/post/UIPopupPostBox.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/quests/UIPopupQuestClear.h"
#include "game/town/workshops/UIPopupBlockChanger.h"
#include "game/town/workshops/UIPopupBlockWait.h"
#include "game/ui/UIManager.h"

namespace {

// Callers get a reference and needn't test for null: without a manager the command ends here in a
// PlayError.
UIManager& Ui() {
    if (auto manager = UIManager::Instance()) return *manager;
    throw PlayError("the scene has no UIManager");
}

// How those are filled that don't do so themselves, by the names of their layouts.
using Open = std::function<void(const std::string& layout)>;
// Binds a popup's class to the function that fills it and leaves the layout open until the call.
// One class can so serve several layouts, as UIPopupBlockWait does for UIPopupBlockChanging and
// UIPopupBlockWait. The function is captured by value, because the map keeps it long after this
// call has returned.
template <class T>
Open With(std::function<void(T&)> fill) {
    return [fill](const std::string& layout) { Ui().OpenPopup<T>(layout, fill); };
}
std::string Text(const std::string& key) { return TextHelper::GetText(key); }
// A wait that stands still: of 3600 seconds 3000 are left whenever it is asked, so a sixth is
// over. Its reduceTime agrees to everything and shortens nothing.
const UIPopupBlockWait::Work anHour{.workshopID = "Bakery",
                                    .blockID = "BREAD_03",
                                    .seconds = 3600,
                                    .left = [] { return 3000.; },
                                    .reduceTime = [](double) { return true; }};
void UseItem(UIPopupTargetingGuide& popup) {
    popup.SetPopup(Text("block_name_SCISSORS_01"), Text("item_use_scissors"), "TOOL_03", "SCISSORS_01", "TOOL_02", {});
}
// Brings about a real homecoming, as the popups need one to show. Whoever can go is sent to the
// area, the exploration is ended at once, and its result is collected, in this order. StartExplore
// may refuse somebody, which is passed over here. The areaID must be one that GetAreaByID knows,
// since the area is used without a test.
ExploreInfoManager::Homecoming GoTo(const char* areaID) {
    auto& explore = ExploreInfoManager::Instance();
    auto& area = *explore.GetAreaByID(areaID);
    for (auto& who : explore.GetCharacterList()) explore.StartExplore(area, who);
    explore.NowComplete(area, {});
    return explore.CompleteExplore(area);
}
// Those of events, once time has passed until they are on.
Open At(const std::string& event) {
    // The name of the layout goes unused, as the "event" command calls the event's own Open. The
    // days it lets pass stay passed after the popup is closed, and an event that doesn't come
    // within a year ends in a PlayError.
    return [event](auto&) { DoCheats("event " + event); };
}
// The map is filled during static initialization, when no manager has been set up by the game yet.
// An entry must therefore ask for managers, texts and tables inside its function, never while the
// map is being made. The key of an entry made by With is also the layout that is opened, so the
// two must be spelled alike.
const std::map<std::string, Open> filled{
    {"UIPopupAnimalChange", With<UIPopupAnimalChange>([](auto& popup) { popup.Init(AnimalKind::CAT); })},
    {"UIPopupAnimalInfo", With<UIPopupAnimalInfo>([](auto& popup) { popup.SetAnimalID("CAT_SOOT"); })},
    {"UIPopupAnniversary", At("AnniversaryEventManager")},
    {"UIPopupAnniversaryEnd", With<UIPopupAnniversaryEnd>([](auto& popup) {
         // The popup takes an Earned, which is made here straight from the rewards, with no call
         // of Earn in this entry.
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
         // Here Earn is really called, so each opening earns another 5 Coin by way of the POSTBOX.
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
         // The present is only handed to the popup. The "post" command gives its own to
         // AddLocalPost as well, which doesn't happen here.
         popup.Show(PostBoxInfo::Present("1", "house_name_CAT_BOX", {.houseIds = {"CAT_BOX"}}, 30));
     })},
    {"UIPopupPackCommon", [](auto&) { UIPopupPackBase::OpenSupport(); }},
    {"UIPopupPackGamble",
     [](auto& layout) {
         // Time passes only if the event isn't on yet. In that case the command has already called
         // the event's own Open, and this layout is opened after it.
         if (!GambleEventManager::Instance().IsOn()) DoCheats("event GambleEventManager");
         Ui().OpenPopup<UIPopupBase>(layout);
     }},
    {"UIPopupPass", With<UIPopupPass>([](auto& popup) { popup.Show(); })},
    {"UIPopupPassMissionComplete", With<UIPopupPassMissionComplete>([](auto& popup) {
         std::vector<const PassMissionInfo*> all;
         // The popup gets pointers into the tables. The loop must go by reference, or they would
         // point to a copy that is gone after each round.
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
         // The function given along with the question is empty, so nothing is sold here whatever
         // the answer.
         Ui().Ask({Text("sell_ask"), "sell"}, {&Ui(), [] {}});
     }},
    {"UIPopupTargetingGuide", With<UIPopupTargetingGuide>(UseItem)},
    {"UIPopupTargetingGuide_LevelDown", With<UIPopupTargetingGuide>(UseItem)},
    {"UIPopupTargetingGuide_WaitTimeRemover", With<UIPopupTargetingGuide_WaitTimeRemover>([](auto& popup) {
         popup.SetPopup(Text("block_name_SCISSORS_01"), Text("item_use_scissors"), "BASKET_03", "FLOWER_01", 30, 60,
                        {});
     })},
    {"UIPopupToast", [](auto&) { Ui().ToastMessage(Text("not_enough_ruby")); }},
    {"UIPopupWeekendEvent", At("WeekendEventManager")},
    {"UIPopupWeekendShare",
     [](auto& layout) {
         // Other than in the "share" command, .shared is left out, so the default of that field
         // applies.
         UIPopupShare::Open(layout, {.prize = {.goods = {{UserGoodsKind::Coin, 10}}}});
     }},
};

// A popup with something in it: "open UIPopupHouseInfo".
const Cheat commands[]{
    {"open",
     [](Words& words) {
         const auto key = Next<std::string>(words);
         // What the map knows goes first, and its function gets the key as the layout's name. For
         // other names an empty result of OpenPopup is the sign that there is no such popup, and
         // it becomes a PlayError.
         const auto fill = filled.find(key);
         if (fill != filled.end())
             fill->second(key);
         else if (!Ui().OpenPopup<UIPopupBase>(key))
             throw PlayError("no popup can be made of it");
     }},
    {"close", [](Words&) { Ui().ClosePopupAll(); }},
};

} // namespace

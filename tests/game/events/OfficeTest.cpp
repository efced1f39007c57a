/*
 * Plays the bear's June event on the board: ice is earned, spent on notes, and what is left is
 * paid when June is over. The tests drive the one shared manager, move the clock and compare its
 * points, notes and places with the player's goods. Some checks follow a restart, so they look at
 * what was saved. Ice and coins carry over from line to line, so the order of the calls matters.
 */
#include "game/core/TextHelper.h"
#include "game/events/office/PolarbearEventManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"
#include "game/ui/Unasked.h"
#include "tests/game/board/BoardTest.h"

namespace {

// A morning in June on the board, on the day after the bear has moved in.
class OfficeTest : public BoardTest {
protected:
    OfficeTest() {
        now = DateTime::Of(2026, 6, 20, 9, 0, 0, DateTime::Kind::Utc);
        Begin("Q_018_05");
    }
    static PolarbearEventManager& Office() { return PolarbearEventManager::Instance(); }
    // Adds exactly the price of a note before turning it, so the ice ends where it was and the
    // tests can count on with plain numbers.
    static void ReadAll(const std::string& category) {
        auto& prices = Office().GetBoardInfo(category).require_scores;
        for (int i = 0; i < int(prices.size()); ++i) {
            Office().AddPoint(prices[i]);
            EXPECT_TRUE(Office().SetTip(category, i));
        }
    }
    static std::vector<std::pair<int, int>> Places() {
        std::vector<std::pair<int, int>> places;
        for (auto& subject : Office().AllBoardInfo())
            for (auto& at : Office().GetTipData(subject.category).displayDatas)
                places.emplace_back(at.vertical, at.horizontal);
        return places;
    }
};

TEST_F(OfficeTest, WishesBringIceAndIceTurnsNotes) {
    const MissionInfo& wish = *QuestManager::Instance().GetOpenMissions().front();
    const auto points = MissionGiver::points(wish);
    ASSERT_EQ(points.size(), 1u);
    points[0].give();
    EXPECT_EQ(Office().MyPoint(), 5);
    EXPECT_EQ(Office().GetMissionPoint("another's"), 3);

    // The wish has brought 5, so 7 more make the 12 that the note costs, and buying it leaves 0.
    EXPECT_FALSE(Office().SetTip("0", 1)) << "it costs 12";
    Office().AddPoint(7);
    EXPECT_EQ(Office().News(), 1);
    const int energy = Goods(UserGoodsKind::Energy);
    EXPECT_TRUE(Office().SetTip("0", 1));
    EXPECT_EQ(Office().News(), 0);
    const auto places = Places();
    StartAgain();
    EXPECT_EQ(Office().MyPoint(), 0);
    EXPECT_EQ(Goods(UserGoodsKind::Energy), energy + 10) << "it was stuck to the note";
    // 50 would be enough for the note, so the refusal can only come from its having been read, and
    // it must not cost any ice.
    Office().AddPoint(50);
    EXPECT_FALSE(Office().SetTip("0", 1)) << "he has read it";
    EXPECT_EQ(Office().MyPoint(), 50);
    EXPECT_EQ(Places(), places);
    EXPECT_EQ(std::set(places.begin(), places.end()).size(), 25u);
}

TEST_F(OfficeTest, TheEndPaysWhatIsLeft) {
    ReadAll("1");
    Office().AddPoint(7);
    const int coins = Goods(UserGoodsKind::Coin);
    Unasked::isWanted.SetForThisRun([] { return true; });
    Office().TakeFirstHelp();
    Office().Open();
    PassDays(13);
    EXPECT_FALSE(Office().IsOn());
    // Ice that is left becomes coins one for one, here 7. The 100 come on top without being asked
    // for, and the reward of category 1 is refused afterwards.
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 100 + 7);
    auto goodbye = UIManager::Instance()->FindPopup<UIPopupBase>("UIPopupPolarBearEnd");
    ASSERT_TRUE(goodbye);
    EXPECT_EQ(goodbye->object->Find("Panel/Roof/Below/Swap/Cubes/Count")->Get<Label>()->text, "7");
    EXPECT_TRUE(MissionGiver::points(*QuestManager::Instance().GetOpenMissions().front()).empty());

    // He goes on where he was, a year later as well as with a clock that is turned back.
    for (int days : {365, -365}) {
        PassDays(days - 10);
        EXPECT_EQ(Office().OwnTipCount(), 5);
        EXPECT_FALSE(Office().ReceiveCategoryReward("1"));
        Office().AddPoint(2); // later it waits for the next June
        PassDays(10);
        EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 107);
    }
    EXPECT_EQ(Office().MyPoint(), 4);
}

// Ice comes with each wish.
TEST_F(OfficeTest, NobodyIsThankedForWhatHeNeverSaw) {
    Office().AddPoint(23);
    const int coins = Goods(UserGoodsKind::Coin);
    Unasked::isWanted.SetForThisRun([] { return true; });
    PassDays(13);
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 23);
    EXPECT_FALSE(UIManager::Instance()->FindPopup<UIPopupBase>("UIPopupPolarBearEnd"));
    auto box = UIManager::Instance()->FindPopup<UIPopupSystem>();
    ASSERT_TRUE(box);
    EXPECT_EQ(box->object->Find("Panel/Body/Text/Info")->Get<Label>()->text, TextHelper::GetText("office_ice_melted"));
}

TEST_F(OfficeTest, AnEndThatNobodySawPaysWithTheNextStart) {
    for (auto& subject : Office().AllBoardInfo()) ReadAll(subject.category);
    EXPECT_TRUE(Office().Share("Twitter"));
    EXPECT_FALSE(Office().Share("Twitter"));
    EXPECT_TRUE(Office().ReceiveCompleteReward());
    EXPECT_FALSE(Office().ReceiveCompleteReward());
    const int jewels = Goods(UserGoodsKind::Jewel);
    // The clock jumps to 20 July while nothing looks at the event, so its end is noticed only
    // after the restart.
    now += TimeSpan::FromDays(30);
    StartAgain();
    PassDays(0);
    EXPECT_EQ(Goods(UserGoodsKind::Jewel), jewels + 8);
    PassDays(335);
    EXPECT_TRUE(Office().IsOn());
    EXPECT_FALSE(Office().WantsToOpen()) << "next June there is nothing left to read";
}

TEST_F(OfficeTest, ADamagedWallIsHungAnew) {
    ReadAll("2");
    auto text = *SaveDataManager::Instance().GetString("Polarbear_Event");
    // The old number slides under another key and "vertical" becomes a text: the save still
    // parses, but one place can't be read.
    text.replace(text.find("\"vertical\":"), 11, "\"vertical\":\"?\",\"\":");
    SaveDataManager::Instance().SetString("Polarbear_Event", text);
    Office().Load();
    log.errors.clear();
    const auto places = Places();
    EXPECT_EQ(std::set(places.begin(), places.end()).size(), 25u);
    EXPECT_EQ(Office().OwnTipCount(), 5);
}

} // namespace

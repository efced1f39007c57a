/*
 * Opens the popups of the economy in a scene and reads back what their icons and labels show. The
 * fixture lays out the popup manager and loads texts and block tables first, since the popups are
 * filled from them. Most tests then go one way: open a popup through UIManager, hand it rewards or
 * a block ID, and collect the texts below it. The choice of a quest's closing line is checked
 * without a scene, and the level popup is led through clicks and frames to its end.
 */
#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/LocalizationManager.h"
#include "game/economy/CQuestClearText.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/economy/RewardIcons.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/economy/UIPopupUserLevel.h"
#include "game/ui/UIManager.h"
#include "tests/game/economy/EconomyTest.h"

namespace {

using testing::ElementsAre;
using enum UserGoodsKind;

// The counts that a popup's icons show, and "" for those that show none.
std::vector<std::string> Counts(UIPopupBase& popup) {
    std::vector<std::string> counts;
    for (auto icon : popup.object->AllBelow<UIRewardIcon>()) {
        auto label = icon->object->GetBelow<Label>();
        counts.push_back(label ? label->text : "");
    }
    return counts;
}

class EconomyPopupTest : public EconomyTest {
protected:
    EconomyPopupTest() {
        Layouts::Create("UIManager", scene);
        LocalizationManager::Instance().LoadTextTables({"Common", "Block", "Economy"});
        BlockInfoManager::Instance().LoadTables({"BlockInfoExcel.Main"});
    }
};

TEST_F(EconomyPopupTest, RewardHelpShowsOneKindOfEach) {
    auto popup = UIManager::Instance()->OpenPopup<UIPopupRewardHelp>();
    popup->SetRewards({{.blockIDs = {"OWL_01"}, .goods = {{Coin, 5}, {Jewel, 2}}},
                       {.infiniteEnergy = {60}, .stampBoxes = {"1"}},
                       {.blockIDs = {"OWL_01", "OWL_01", "COIN_01"}}});
    // The three rewards name eight things, but five icons are expected: 5 and 2 for the goods, 60
    // seconds as 1m, and two without a count, which the four blocks and the stamp box share.
    EXPECT_THAT(Counts(*popup), ElementsAre("5", "2", "1m", "", ""));
}

TEST_F(EconomyPopupTest, GoodsTellWhatTheyAreFor) {
    for (const Rewards& reward :
         {Rewards{.goods = {{Energy, 20}}}, Rewards{.goods = {{Coin, 20}}}, Rewards{.goods = {{Jewel, 20}}},
          Rewards{.goods = {{Exp, 20}}}, Rewards{.infiniteEnergy = {300}}}) {
        TellAbout(reward);
        auto popup = UIManager::Instance()->FindPopup<UIPopupRewardHelp>();
        EXPECT_EQ(Counts(*popup).size(), 1u);
        // The full stop tells a sentence from an empty label or a bare name, either of which would
        // fail here.
        EXPECT_THAT(popup->object->Find("Panel/Body/Desc")->Get<Label>()->text, testing::EndsWith("."));
        popup->Close();
    }
}

TEST_F(EconomyPopupTest, BlockHelpShowsWhatABoxOpensInto) {
    auto popup = UIManager::Instance()->OpenPopup<UIPopupCreateBlockHelp>();
    popup->Init("BLACK_FRIDAY_BOX_01");
    int sum = 0;
    // stoi takes the number at the front and ignores what follows it. It throws on an empty text,
    // so an icon without a chance fails the test as well.
    for (auto& chance : Counts(*popup)) sum += std::stoi(chance);
    EXPECT_EQ(sum, 100) << "percent";
    popup->Init("NOTHING_01");
    // The popup still exists at this point, so its being on the way out has to be asked of the
    // popup itself.
    EXPECT_TRUE(popup->IsClosing());
}

TEST(QuestClearTextTest, OnlyAllowedLinesArePicked) {
    CQuestClearText lines{"Farmer", 3, "2, 7,, 1"};
    EXPECT_FALSE(lines.IsAllowedNumber(2));
    EXPECT_EQ(lines.PickNumber(), 3);
    lines.ignoreNumber += ",3";
    EXPECT_EQ(lines.PickNumber(), 0);
    EXPECT_TRUE((CQuestClearText{"Farmer", 3, ""}.IsAllowedNumber(1)));
}

TEST_F(EconomyPopupTest, TheLevelPopupWaitsForTheReceipt) {
    Goods().AddGoods(Exp, 7);
    // A Ref turns false when its popup is gone, which the last check relies on. The reference to
    // the button has no such protection and is used only while the popup is open.
    const Ref popup = UIManager::Instance()->OpenPopup<UIPopupUserLevel>();
    auto level = [&] { return popup->object->Find("Panel/Body/Level/Badge/Text")->Get<Label>()->text; };
    auto exp = [&] { return popup->object->Find("Panel/Body/Exp/Bar/Text")->Get<Label>()->text; };
    auto& button = *popup->object->Find("Panel/Body/Next/Buttons/LevelUp")->Get<Button>();
    EXPECT_TRUE(button.usable);
    button.click();
    // Neither a second click nor the eighth point of experience may change what is shown. It stays
    // at level 1 with 5/5 until the receipt has been clicked away.
    button.click();
    Goods().AddGoods(Exp, 1);
    Frames(1);
    EXPECT_EQ(level() + " " + exp(), "1 5/5");
    auto receipt = UIManager::Instance()->FindPopup<UIPopupExploreDirection>();
    Frames(3);
    receipt->object->Get<Button>()->click();
    Frames(6);
    EXPECT_EQ(UserLevelManager::Instance().Level(), 2);
    EXPECT_FALSE(popup) << "there is no other level to be had";
}

} // namespace

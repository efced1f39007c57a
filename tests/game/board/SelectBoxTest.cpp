#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "game/blocks/UIPopupSelectBoxBlock.h"
#include "game/economy/RewardBlockBox.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

namespace {

class SelectBoxTest : public BoardTest {
protected:
    SelectBoxTest() {
        Start(Saved({{"SELECT_BOX_01", {2, 2}}}));
        box = Map().TryGetBlock({2, 2});
    }
    static UIPopupSelectBoxBlock* Popup() { return UIManager::Instance()->FindPopup<UIPopupSelectBoxBlock>(); }
    static SceneObject& Part(const std::string& path) { return *Popup()->object->Find("Panel/Body/" + path); }
    static void Click(const std::string& list, size_t index) { Part(list).AllBelow<Button>()[index]->click(); }
    static std::string Info() { return Part("Info").Get<Label>()->text; }
    static bool CanTake() { return Part("OK/Button").Get<Button>()->usable; }

    Ref<Block> box;
    const std::vector<std::string>& rewards = RewardBlockBox::GetInstance("Main").GetBlockIDs();
};

TEST_F(SelectBoxTest, GivesExactlyWhatIsPicked) {
    UIManager::Instance()->OpenPopup<UIPopupSelectBoxBlock>([&](auto& popup) {
        popup.SetPopup(*box, 2, {"FLOWER_04", "TOOL_04", "BREAD_04"});
    });
    EXPECT_FALSE(CanTake());
    Click("Targets", 0);
    Click("Targets", 2);
    EXPECT_TRUE(CanTake());
    Click("Targets", 1); // there is no room for it
    EXPECT_EQ(Info(), "Pick what you like: 2 of 2");
    Click("Selected", 0);
    EXPECT_FALSE(CanTake());
    Click("Targets", 1);
    auto& take = *Part("OK/Button").Get<Button>();
    take.click();
    take.click();
    SaveDataManager::Instance().SaveAll(); // a box that could be opened again would give everything twice
    EXPECT_EQ(SaveDataManager::Instance().GetString(key), Saved({}));
    Steps(120);
    EXPECT_EQ(rewards, (std::vector<std::string>{"BREAD_04", "TOOL_04"}));
    EXPECT_EQ(At({2, 2}), "");
    EXPECT_FALSE(Popup());
}

TEST_F(SelectBoxTest, StaysOnTheBoardUntilThePlayerHasChosen) {
    box->selectBoxState.Subtract(100);
    box->OnDoubleTap();
    EXPECT_FALSE(Popup()) << "it is covered";
    box->selectBoxState.Add(100);
    box->OnDoubleTap();
    EXPECT_EQ(Part("Targets").AllBelow<Button>().size(), 6u);
    Click("Targets", 0);
    Popup()->Close();
    Steps(60);
    EXPECT_EQ(At({2, 2}), "SELECT_BOX_01");
    EXPECT_TRUE(rewards.empty());
}

TEST_F(SelectBoxTest, WhatHasNoRoomScrolls) {
    for (size_t count : {12u, 60u}) {
        auto popup = UIManager::Instance()->OpenPopup<UIPopupSelectBoxBlock>(
            [&](auto& made) { made.SetPopup(*box, 1, std::vector<std::string>(count, "FLOWER_04")); });
        Steps(2);
        auto& window = Part("Targets");
        EXPECT_EQ(window.RectSize().y < window.Get<ScrollView>()->content->RectSize().y, count == 60);
        popup->object->DestroyNow();
    }
}

} // namespace

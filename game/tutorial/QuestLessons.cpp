#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/blocks/components/DecoBlockComponents.h"
#include "game/board/InGameManager.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/board/UIPopupBlockInfo.h"
#include "game/core/AppEventName.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UIPopupUserLevel.h"
#include "game/economy/UserLevelManager.h"
#include "game/shop/PackPopups.h"
#include "game/town/quests/InGameQuestWindow.h"
#include "game/town/quests/QuestManager.h"
#include "game/tutorial/LessonBoard.h"
#include "game/tutorial/TutorialManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"

// What the first quests teach on the board: how to get what somebody wishes for.

using namespace LessonBoard;

namespace {

// A wish whose things are there, or the way home once all are fulfilled.
bool ShowWish(TutorialPlayer& stage) {
    auto& wishes = *GameManager::GetManager()->GetObject<InGameQuestWindow>();
    SceneObject* next = wishes.WaitsForTap();
    if (!next) return false;
    const bool isDone = next == &wishes.Neighbour();
    stage.Open(*next, isDone ? 0 : 8); // she stands at the edge of the screen
    stage.LetWisherSpeak();
    stage.Say(isDone ? "lesson_home" : "lesson_wish", isDone);
    stage.ShowTap(*next);
    return true;
}

// From the badge in the corner to what the new level brings.
bool ShowLevel(TutorialPlayer& stage) {
    auto& ui = *UIManager::Instance();
    const bool isReady = UserLevelManager::Instance().CanLevelUp(GoodsManager::Instance().GetGoods(UserGoodsKind::Exp));
    auto popup = ui.FindPopup<UIPopupUserLevel>();
    if (!popup) {
        SceneObject* badge = ui.GetSafeArea()->FindActive("Level");
        if (!isReady || !stage.ShowButton(badge, "lesson_level")) return false;
        stage.Open(*badge, 8, badge->FindActive("New")); // with the ribbon that hangs out of it
        return true;
    }
    if (ui.GetTopPopup() != popup)
        stage.Rest(); // he looks at what he has got
    else
        stage.ShowButton(popup->object->FindActive(isReady ? "LevelUp" : "Close"), "");
    return true;
}

// What the last quest has brought waits in the reward box.
bool ShowPresent(TutorialPlayer& stage) {
    auto& box = *GameManager::GetManager()->GetObject<InGameRewardBlockBoxDisplay>();
    if (box.RewardCount() == 0 || !HasRoom()) return false;
    stage.Open(*box.object);
    stage.Say("lesson_present");
    stage.ShowTap(*box.object);
    return true;
}

// Two of a kind.
bool ShowPair(TutorialPlayer& stage, const std::string& blockID) {
    auto [first, second] = Grid().NearestPair(blockID);
    if (!first) std::tie(first, second) = Grid().NearestPair(blockID, true);
    if (!first) return false;
    Grid().BringIntoView(*first, *second);
    OpenBoard(stage);
    stage.Say(second->moveState.IsAvailable() ? "lesson_merge" : "lesson_cobweb");
    ShowPull(stage, PlaceOf(*first), PlaceOf(*second));
    return true;
}

// Something that makes others.
bool ShowMaker(TutorialPlayer& stage, const std::string& blockID) {
    if (!HasRoom() || GoodsManager::Instance().GetGoods(UserGoodsKind::Energy) == 0) return false;
    for (Block* block : Grid().GetGridMap().GetBlocks(blockID)) {
        auto maker = block->object->Get<CreateBlockComponent>();
        if (!maker || !maker->CanCreateBlock()) continue;
        OpenBoard(stage);
        stage.Say("lesson_make");
        stage.ShowTap(PlaceOf(*block));
        return true;
    }
    return false;
}

// How to get such a block: merge those before it, or let the maker make some.
bool ShowWayTo(TutorialPlayer& stage, const std::string& blockID, const std::string& maker = "") {
    auto& chain = BlockInfoManager::Instance().GetMergeChain();
    for (auto id = chain.GetPrevBlockID(blockID); !id.empty(); id = chain.GetPrevBlockID(id))
        if (ShowPair(stage, id)) return true;
    return !maker.empty() && (ShowMaker(stage, maker) || ShowWayTo(stage, maker));
}

// All that the quest asks for.
Routine GuideThroughQuest(TutorialPlayer& stage, std::string maker) {
    auto show = [&] {
        if (ShowLevel(stage) || ShowWish(stage) || ShowPresent(stage)) return true;
        return std::ranges::any_of(QuestManager::Instance().GetOpenMissions(), [&](auto mission) {
            return ShowWayTo(stage, mission->conditionFirstBlockID, maker);
        });
    };
    co_await stage.Guide(show);
}

// From the present to what can be merged of it.
Routine GuideToMaker(TutorialPlayer& stage, std::string maker) {
    auto show = [&] { return ShowLevel(stage) || ShowPresent(stage) || ShowWayTo(stage, maker); };
    co_await stage.Guide(show);
}

// A wish that can't be fulfilled yet has a picture that tells more. That of one mission, or of any.
SceneObject* FindPicture(const std::string& missionID) {
    for (auto wish : GameManager::GetManager()->GetObject<InGameQuestWindow>()->object->AllBelow<UIMissionItem>()) {
        if ((!missionID.empty() && wish->Mission().missionID != missionID) || wish->IsClearReady()) continue;
        return wish->object->GetBelow<UIMissionTargetBlock>()->object;
    }
    return nullptr;
}

UIPopupBlockInfo* Explanation() { return UIManager::Instance()->FindPopup<UIPopupBlockInfo>(); }

bool ShowExplanation(TutorialPlayer& stage) {
    auto popup = Explanation();
    if (!popup) return false;
    stage.OpenPanel(*popup);
    stage.Say("lesson_explained");
    stage.ShowTap(*popup->object->Find("Panel/Close"));
    return true;
}

// A wish tells how to get what it asks for.
Routine GuideToExplanation(TutorialPlayer& stage, std::string missionID = "") {
    auto ask = [&] { return !Explanation() && stage.ShowButton(FindPicture(missionID), "lesson_picture"); };
    co_await stage.GuideWhile(ask);
    co_await Seconds(0.4); // it is still coming up
    const Ref<SceneObject> jewel = Explanation() ? Explanation()->object->FindActive("Jewel") : nullptr;
    auto take = [&] { return jewel && stage.ShowButton(jewel, "lesson_jewel", 20); };
    co_await stage.GuideWhile(take);
    auto read = [&] { return ShowExplanation(stage); };
    co_await stage.GuideWhile(read);
}

// For hands that may have forgotten it: to merge, and where to ask.
Routine RemindOfMerging(TutorialPlayer& stage) {
    auto [first, second] = Grid().NearestPair("");
    const Ref<Block> one = first, other = second;
    auto merge = [&] {
        if (!one || !other || !one->GetGridPoint() || !other->GetGridPoint()) return false;
        OpenBoard(stage);
        stage.Say("lesson_merge");
        ShowPull(stage, PlaceOf(*one), PlaceOf(*other));
        return true;
    };
    if (one) Grid().BringIntoView(*one, *other);
    co_await stage.GuideWhile(merge);
    co_await GuideToExplanation(stage);
}

} // namespace

LESSON(TutorialDataMerge1) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_MERGE_1);
    co_await GuideThroughQuest(stage, "");
}

LESSON(TutorialDataMerge2) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_MERGE_2);
    co_await GuideThroughQuest(stage, "GARDEN_BOX_03");
}

LESSON(TutorialDataMerge3) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_MERGE_3);
    co_await GuideToMaker(stage, "SEED_A_04");
    const std::string missionID = "M_001_03_2";
    if (auto picture = FindPicture(missionID)) stage.Open(*picture);
    co_await stage.Talk("Merge3_03");
    co_await GuideToExplanation(stage, missionID);
    OpenBoard(stage);
    co_await stage.Talk("Merge3_04");
    co_await GuideThroughQuest(stage, "SEED_A_04");
}

LESSON(TutorialDataMerge4) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_MERGE_4);
    co_await GuideToMaker(stage, "TOOL_BOX_05");
    const auto boxes = Grid().GetGridMap().GetBlocks("TOOL_BOX_05");
    if (!boxes.empty()) OpenBlock(stage, *boxes[0]);
    co_await stage.Talk("Shop_03");
}

extern const Lesson TutorialDataInventory, TutorialDataIExpandGridRow;

// It is shown once, like a lesson, but asks for money: so it waits for a visit on which nothing else has spoken up.
static Routine OfferRow() {
    if (!Grid().CanExpand() || !Unasked::May() || !UIPopupPackBase::MayOpenItself()) co_return;
    co_await Until(Unasked::IsFree);
    if (!TutorialPlayer::Launch(TutorialDataIExpandGridRow)) co_return;
    co_await Until(Unasked::IsFree); // he has looked at it
    Unasked::Rest();
}

static Routine PlayQuestTutorials(InGameManagerMain& board) {
    static const std::map<std::string, const Lesson*> lessons{{"Q_001_01", &TutorialDataMerge1},
                                                              {"Q_001_02", &TutorialDataMerge2},
                                                              {"Q_001_03", &TutorialDataMerge3},
                                                              {"Q_001_04", &TutorialDataMerge4},
                                                              {"Q_001_06", &TutorialDataInventory}};
    co_await Until([&board] { return board.IsReady(); });
    static const Lesson reminder{.id = "", .play = RemindOfMerging};
    const bool isLongAgo = TutorialManager::Instance().BackAtBoard() >= 30;
    auto quest = QuestManager::Instance().GetCurrentQuest();
    const auto found = lessons.find(quest ? quest->questID : "");
    if (auto lesson = found != lessons.end() ? found->second : isLongAgo ? &reminder : nullptr) {
        co_await Seconds(0.5); // the wishes are being hung out
        co_await TutorialPlayer::Play(*lesson);
    }
    co_await OfferRow();
}

// What he has done without a lesson none needs to tell him.
static void Knows(const char* what) {
    auto& lessons = TutorialManager::Instance();
    if (!TutorialPlayer::IsPlaying() && lessons.CanPlay(what)) lessons.MarkPlayed(what);
}

static const bool connected = [] {
    GameManager::sceneStarted.Add([](GameManager& scene) {
        if (auto board = dynamic_cast<InGameManagerMain*>(&scene))
            board->Scheduler().Enqueue([board] { return PlayQuestTutorials(*board); }, "lessons");
    });
    HindranceDecoBlockComponent::torn.Add([] { Knows("lesson_cobweb"); });
    AppEventLog::sent.Add([](auto& event, auto&, auto&) {
        if (event == NameOf(AppEventName::REWARD_BLOCK_BOX_REMOVE)) Knows("lesson_present");
        if (event == NameOf(AppEventName::LEVEL_UP)) Knows("lesson_level");
    });
    return true;
}();

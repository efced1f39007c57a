/*
 * Plays the post box against a local server and compares coins, houses and remaining letters
 * before and after presents are taken. Letters come from the server through Fetch or from the game
 * itself through AddLocalPost, and PostBoxPresents::Take empties both kinds. Begin has to run
 * first in a test, and again after Reopen or Open, because those make a new scene that the
 * managers must be registered on. Server trouble is staged with Rules and BeLate, and time passes
 * by setting now or clockAhead.
 */
#include "engine/ui/Button.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/server/PostBoxManager.h"
#include "game/settings/UIPopupDeleteAcc.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/town/post/PostBoxPresents.h"
#include "game/ui/UIPopupSystem.h"
#include "tests/game/server/ServerTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class PostBoxTest : public ServerTest {
protected:
    static PostBoxManager& Box() { return PostBoxManager::Instance(); }
    void Begin(bool isOnline = true) {
        BlockInfoManager::Instance().LoadTables({"BlockInfoExcel.Main"});
        scene->RegisterObject(&Box());
        scene->RegisterObject(&GoodsManager::Instance());
        scene->RegisterObject(&HouseInfoManager::Instance());
        scene->Load();
        if (isOnline) Login();
        scene->Load();
    }
    std::vector<std::string> Fetch() {
        Wait(Box().FetchAllAsync());
        std::vector<std::string> ids;
        for (auto& info : Box().GetAll()) ids.push_back(info.GetID());
        return ids;
    }
    // Returns a copy, so it stays usable after the box has dropped the letter. An unknown ID gives
    // a default PostBoxInfo, which the tests recognise by its empty ID.
    static PostBoxInfo Find(const std::string& id) {
        for (auto& info : Box().GetAll())
            if (info.GetID() == id) return info;
        return {};
    }
    // Hides ServerTest::Take, which changes phones. The frames let the answer arrive before it is
    // read, and a take that failed becomes empty Rewards, so HasGoods and HasHouse are simply
    // false.
    Rewards Take(const PostBoxInfo& post) {
        auto taken = PostBoxPresents::Take(post);
        Frames(0.2);
        return taken ? taken->rewards : Rewards();
    }
};

TEST_F(PostBoxTest, APresentComesOnceWhateverGetsLost) {
    Begin();
    EXPECT_THAT(Fetch(), ElementsAre("keep_0", "reed", "welcome"));
    // Kept for the whole test: the last take uses it when the box no longer lists the letter and
    // Find would come back with nothing.
    const PostBoxInfo welcome = Find("welcome");
    const int coins = Coins();
    ApiResult nothing(ErrorType::Successed);
    nothing.data = "{}";
    const std::string empty = Envelope(AssetSingleton<ServerSettings>::Instance()).SealAnswer(nothing);
    // One answer goes missing, the other is properly sealed and successful but names no reward.
    // Neither may pay out or use up the letter, as the take below still has to bring its 100
    // coins.
    for (auto& fault : {std::string(R"("lost": true)"), R"("body": ")" + empty + '"'}) {
        Rules(fmt::format(R"({{"faults": {{"AccountPostBoxReward": {{{}, "times": 1}}}}}})", fault));
        EXPECT_FALSE(Take(welcome).HasGoods());
        EXPECT_EQ(Coins(), coins);
    }

    // Twice at once, and the game is killed right after.
    const auto one = PostBoxPresents::Take(welcome), other = PostBoxPresents::Take(welcome);
    // Both start before either is answered. Unequal results mean exactly one succeeded, so the
    // coins rise by 100 and not by 200.
    EXPECT_NE(bool(Wait(one)), bool(Wait(other)));
    EXPECT_EQ(Coins(), coins + 100);
    // Nothing is saved explicitly before this, so the 100 coins must survive by what the take
    // itself has done.
    Reopen();
    Begin();
    EXPECT_EQ(Coins(), coins + 100);
    EXPECT_THAT(Fetch(), ElementsAre("keep_0", "reed"));
    EXPECT_FALSE(Take(welcome).HasGoods());
    EXPECT_EQ(Coins(), coins + 100);
}

TEST_F(PostBoxTest, ThePostmanComesEachHalfHourAndEachDay) {
    Begin();
    auto comes = [&] { return Wait(Box().RefreshAsync()); };
    EXPECT_TRUE(comes());
    now = now + TimeSpan::FromMinutes(29);
    EXPECT_FALSE(comes());
    now = now + TimeSpan::FromMinutes(1);
    // The half hour is up now (29 + 1 minutes), but this visit fails. It mustn't start a new half
    // hour, so the next call succeeds at the very same minute.
    Rules(R"({"faults": {"AccountPostBox": {"lost": true, "times": 1}}})");
    EXPECT_FALSE(comes());
    EXPECT_TRUE(comes()) << "he had lost his way";
    EXPECT_FALSE(comes());
    now = now.Date() + TimeSpan::FromMinutes(24 * 60 - 1);
    EXPECT_TRUE(comes());
    // From 23:59 to midnight is only one minute, so it is the new date that makes him come, not
    // the half hour.
    now = now + TimeSpan::FromMinutes(1);
    EXPECT_TRUE(comes());

    EXPECT_EQ(Box().CountNew(), 3);
    const std::string news = Box().GetNotices()[0].ID;
    Box().MarkNoticeChecked(news);
    // An ID that no notice has must change nothing: the count falls from 3 to 2 for the real one
    // alone.
    Box().MarkNoticeChecked("rubbish");
    EXPECT_FALSE(Box().IsNoticeUnchecked(news) || Box().IsNoticeUnchecked("rubbish"));
    EXPECT_EQ(Box().CountNew(), 2);
}

TEST_F(PostBoxTest, AClockThatWasWrongForADayCostsNoLetter) {
    Begin();
    Fetch();
    Take(Find("welcome"));
    auto win = [](const char* id) {
        Box().AddLocalPost(PostBoxInfo::Present(id, "mail", {.goods = {{UserGoodsKind::Coin, 5}}}, 30));
    };
    win("present");
    // A letter won now looks some 4000 days old once the clock is right again, and the Fetch at
    // 150 days ahead makes both letters look older still. Neither may be thrown away for that.
    clockAhead = TimeSpan::FromDays(-4000);
    win("battery was empty");
    clockAhead = TimeSpan::FromDays(150);
    Fetch();
    clockAhead = {};
    EXPECT_THAT(Fetch(), ElementsAre("keep_0", "reed", "present", "battery was empty")) << "and none comes again";
}

TEST_F(PostBoxTest, ANewTownGetsLettersOfItsOwn) {
    Begin();
    Fetch();
    // The delay belongs to requests sent while it is set. This take is still under way when the
    // account is deleted, while those after BeLate(0) are answered at once.
    BeLate(5);
    PostBoxPresents::Take(Find("welcome")); // he doesn't wait for it
    BeLate(0);
    Box().AddLocalPost(PostBoxInfo::Present("old", "mail", {.goods = {{UserGoodsKind::Coin, 5}}}, 30));
    const std::string account = Setting().GetGameId();
    UIManager::Instance()->OpenPopup<UIPopupDeleteAcc>([](auto& popup) {
        popup.object->template GetBelow<InputField>()->SetText("ok");
        popup.object->Find("Panel/Body/Buttons/Yes")->template Get<Button>()->click();
    });
    Frames(1);
    ASSERT_FALSE(scene);
    UIManager::Instance()->FindPopup<UIPopupSystem>()->Close();

    Open();
    Begin();
    // With the second before, this outlasts the five seconds of the old town's take, so its answer
    // can't slip into the new town unnoticed.
    Frames(5); // the title signs him in, too
    EXPECT_NE(Setting().GetGameId(), account);
    EXPECT_THAT(Box().GetAll(), IsEmpty());
    EXPECT_TRUE(Wait(Box().RefreshAsync())) << "the postman doesn't wait for half an hour";
    EXPECT_TRUE(Take(Find("welcome")).HasGoods());
    EXPECT_EQ(Find("old").GetID(), "");
}

TEST_F(PostBoxTest, WhatTheGameSendsWaitsWithoutTheServer) {
    Begin();
    Device::SetOffline(true);
    Rewards house{.goods = {{UserGoodsKind::Coin, 5}}, .houseIds = {"CAT_BASKET"}};
    for (std::string id : {"a", "b", "c"})
        Box().AddLocalPost(PostBoxInfo::Present(id, "house_name_CAT_BASKET", house, 30));
    Box().AddLocalPost(PostBoxInfo::Present("later", "mail", {.shopInfos = {{99999}}}, 30));
    // The phone is offline and Begin(false) doesn't log in, so the letters must be found again in
    // what is stored here.
    SaveDataManager::Instance().SaveAll();
    Reopen();
    Begin(false);
    EXPECT_TRUE(Box().HasReceivablePost());
    const int coins = Coins();
    HouseInfoManager::Instance().AddOwnedHouse("CAT_BOX"); // the story has brought its place
    // Each of these letters holds 5 coins and the same house. The first gives both, the second
    // only its coins, hence 5 + 5 = 10 below.
    EXPECT_TRUE(Take(Find("a")).HasHouse());
    EXPECT_EQ(HouseInfoManager::Instance().GetCurrentHouseID(HouseKind::CAT), "CAT_BASKET");
    EXPECT_FALSE(Take(Find("b")).HasHouse()) << "he has it already, but not the rest";
    EXPECT_EQ(Coins(), coins + 10);
    Take(Find("later"));
    EXPECT_EQ(Find("later").data.Rewards.size(), 1u) << "a later version will know what it is";
    // Two letters are left, both 400 days old by now. The one with the unknown shop item goes, the
    // one with the house stays.
    now = now.AddDays(400);
    ASSERT_EQ(Box().GetAll().size(), 1u);
    EXPECT_EQ(Box().GetAll()[0].GetID(), "c") << "a house waits, however long he is away";
}

TEST_F(PostBoxTest, WhatOnlyALaterVersionKnowsWaitsForIt) {
    Begin();
    // Each parcel holds something this game doesn't know. The last one adds ordinary coins, and
    // still the whole letter has to stay in the box.
    for (const Rewards& parcel : {Rewards{.shopInfos = {{99999}}},
                                  {.houseIds = {"CAT_ROCKET"}},
                                  {.animalIds = {"CAT_GREEN"}},
                                  {.blockIDs = {"ROCKET_01"}, .goods = {{UserGoodsKind::Coin, 5}}}}) {
        const std::string id = ToText(parcel);
        Box().AddLocalPost(PostBoxInfo::Present(id, "mail", parcel, 30));
        const auto taken = PostBoxPresents::Take(Find(id));
        Frames(0.2);
        EXPECT_EQ(taken.Error(), "postbox_unknown") << id;
        EXPECT_EQ(Find(id).GetID(), id);
    }
}

} // namespace

#include "tests/game/server/ServerTest.h"

namespace {

class TwoPhonesTest : public ServerTest {
protected:
    // Both are always written together.
    void Play(int number) {
        SaveDataManager::Instance().SaveTogether([&] {
            GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, number);
            SaveDataManager::Instance().SetString("Witness", std::to_string(number));
        });
    }
    // He hears who has come further, and goes on from there.
    void Meet(const std::string& phone) {
        Take(phone);
        Login();
        Random chance(1);
        AnswerAll(chance);
    }
    static int Witness() { return std::atoi(SaveDataManager::Instance().GetString("Witness").value_or("0").c_str()); }
};

// Both are killed, cut off and lied to at any moment. WILD=1000 build/unit --gtest_filter=TwoPhones* does it for
// longer.
TEST_F(TwoPhonesTest, TakeTurnsAndNeitherMixesWhatTheyHave) {
    Random chance{Seed()};
    std::string phone = "old";
    Take(phone);
    Login();
    SaveDataManager::Instance().SetString("Oath", "kept"); // the same on both, for ever
    Play(1);
    EXPECT_TRUE(Sync());
    BeAnna();
    EXPECT_TRUE(Wait(Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna")));
    const std::string account = Setting().GetGameId();
    Take(phone = "new");
    Login();
    BeAnna();
    auto link = Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna");
    Frames(0.3);
    UIManager::Instance()->FindPopup<UIPopupSystem>()->object->Find("Panel/Body/Buttons/OK")->Get<Button>()->click();
    Frames(1.5);
    AnswerAll(chance);
    ASSERT_EQ(Setting().GetGameId(), account);

    int number = 1;
    for (int i = Number("WILD", 30); i > 0 && !HasFailure(); i--) {
        const int what = chance.Range(0, 8);
        SCOPED_TRACE(fmt::format("{} phone does {}, {} to go", phone, what, i));
        if (what < 2) Play(++number);
        if (what == 2) {
            const Envelope envelope(AssetSingleton<ServerSettings>::Instance());
            ApiResult empty(ErrorType::Successed);
            empty.data = "{}";
            const std::string faults[] = {R"("status": 503)", R"("lost": true)", R"("body": "rubbish")",
                                          R"("code": 1003)", R"("body": ")" + envelope.SealAnswer(empty) + '"'};
            Rules(fmt::format(R"({{"faults": {{"": {{{}, "times": {}}}}}}})", faults[chance.Range(0, 5)],
                              chance.Range(1, 4)));
        }
        if (what == 3) Rules("{}");
        if (what == 4) Reopen();
        if (what == 5) Take(phone = phone == "old" ? "new" : "old");
        if (what > 5) SaveDataManager::Instance().SaveAllAndSync();
        if (chance.Range(0, 2)) Frames(0.3);
        AnswerAll(chance);
        EXPECT_EQ(Coins(), Witness());
        EXPECT_TRUE(SaveDataManager::Instance().HasKey("Oath"));
    }

    // Who has come further in the end is right.
    Rules("{}");
    Take("old");
    const int ahead = 2 * Setting().GetSaveId() + 1000;
    Setting().SetSaveId(ahead);
    Play(++number);
    for (std::string each : {"old", "new"}) {
        Meet(each);
        EXPECT_EQ(Login(), ErrorType::Successed);
        Sync();
        EXPECT_EQ(Coins(), number) << each;
        EXPECT_EQ(Witness(), number) << each;
        EXPECT_TRUE(SaveDataManager::Instance().HasKey("Oath")) << each;
    }
    // The server has all of what took over there, too.
    Play(++number);
    Sync();
    Meet("old");
    Login();
    Sync();
    EXPECT_EQ(Coins(), number);
    EXPECT_TRUE(SaveDataManager::Instance().HasKey("Oath"));
}

} // namespace

/*
 * Lets two phones share one account on one server and checks that no deed vanishes unless the
 * player gave it up. A deed is a number from a counter that both phones share, so it tells which
 * town it was done in. Play writes it, AnswerAll settles the popups and then has Keep compare the
 * phone and the server with what each had before. After random play, faults, kills and changes of
 * phone, the faults end and all three copies must be equal.
 */
#include "engine/ui/Label.h"
#include "game/core/TextHelper.h"
#include "server/Database.h"
#include "tests/game/server/ServerTest.h"

#include <sstream>

namespace {

// Of a town: all that was ever done in it.
std::set<int> DeedsIn(const std::string& text) {
    // Spaces in front don't matter, so " 1 2 5" gives {1, 2, 5}, and an empty text gives an empty
    // set.
    std::istringstream stream(text);
    return {std::istream_iterator<int>(stream), {}};
}

class TwoPhonesTest : public ServerTest {
protected:
    // Both are always written together.
    void Play() {
        Touch();
        // Together, so that a kill can't part them: the main loop expects the coins to equal the
        // highest deed. The coins come first because they raise the counter that the deed then
        // uses.
        SaveDataManager::Instance().SaveTogether([&] {
            GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, ++last);
            SaveDataManager::Instance().SetString("Deeds", Deeds() + " " + std::to_string(last));
        });
    }
    void Take(const std::string& other) {
        phone = other;
        ServerTest::Take(phone);
    }
    // He says something to whatever he is asked. He chooses between two towns only if each has something that the other
    // one lacks. What he gives up with that goes everywhere, and nothing else.
    void AnswerAll(Random& chance) {
        // The popup's text and both towns must be read before the base class clicks, since its
        // answer may replace either town.
        auto popup = UIManager::Instance() ? UIManager::Instance()->FindPopup<UIPopupSystem>() : nullptr;
        auto text = popup ? popup->object->Find("Panel/Body/Text/Info")->Get<Label>()->text : "";
        const bool chooses = text.starts_with(TextHelper::GetText("two_towns"));
        const auto before = DeedsIn(Deeds()), there = SavedDeeds();
        ServerTest::AnswerAll(chance);
        const auto here = DeedsIn(Deeds());
        if (chooses) {
            ++questions;
            // With {1, 2, 3} here and {1, 2, 4} there the question is fair, and keeping this town
            // adds 4 to givenUp. With {1, 2} and {1, 2, 3} one holds all of the other, so he
            // mustn't be asked.
            EXPECT_FALSE(std::ranges::includes(before, there) || std::ranges::includes(there, before));
            for (auto& deeds : {before, there})
                std::ranges::set_difference(deeds, here, std::inserter(givenUp, givenUp.end()));
        }
        Keep(phone, here);
        Keep("server", SavedDeeds());
    }
    std::set<int> SavedDeeds() const {
        const auto saved = Database(folder / "server.sqlite").Run("SELECT value FROM saves WHERE key = 'Deeds'");
        return saved.empty() ? std::set<int>() : DeedsIn(saved[0][0]);
    }
    // The new deeds replace the old ones, and each old one must be among them or given up. The
    // first call for a place finds an empty set and so checks nothing.
    void Keep(const std::string& where, const std::set<int>& deeds) {
        for (int deed : std::exchange(done[where], deeds))
            EXPECT_TRUE(deeds.contains(deed) || givenUp.contains(deed)) << where << " has lost " << deed;
    }
    static std::string Deeds() { return SaveDataManager::Instance().GetString("Deeds").value_or(""); }

    // The counter isn't reset when the phone changes, so no two deeds get the same number.
    int last = 0, questions = 0;
    std::string phone;
    std::map<std::string, std::set<int>> done; // on each phone, and as the server has it
    std::set<int> givenUp;
};

// Both are killed, cut off and lied to at any moment. WILD=1000 build/unit --gtest_filter=TwoPhones* does it for
// longer.
TEST_F(TwoPhonesTest, TakeTurnsAndNeitherLosesNorMixesWhatTheyHave) {
    Random chance{Seed()};
    Take("old");
    Login();
    SaveDataManager::Instance().SetString("Oath", "kept"); // the same on both, for ever
    Play();
    EXPECT_TRUE(Sync());
    BeAnna();
    EXPECT_TRUE(Wait(Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna")));
    const std::string account = Setting().GetGameId();
    Take("new");
    Login();
    BeAnna();
    // The second phone has its own account until now. Linking asks first, so OK is clicked before
    // the first phone's game ID can be expected here.
    auto link = Network().ApiAccountPlatformSync(PLATFORM_TYPE::GOOGLE, "anna");
    Frames(0.3);
    UIManager::Instance()->FindPopup<UIPopupSystem>()->object->Find("Panel/Body/Buttons/OK")->Get<Button>()->click();
    Frames(1.5);
    AnswerAll(chance);
    ASSERT_EQ(Setting().GetGameId(), account);

    for (int i = Number("WILD", 60); i > 0 && !HasFailure(); i--) {
        // The upper end is excluded, so this is 0 to 7: playing and syncing get two numbers each,
        // the other actions one.
        const int what = chance.Range(0, 8);
        SCOPED_TRACE(fmt::format("{} phone does {}, {} to go", phone, what, i));
        if (what < 2) Play();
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
        if (what == 5) Take(phone == "old" ? "new" : "old");
        if (what > 5) SaveDataManager::Instance().SaveAllAndSync();
        // Half the time no frames pass here, so the next action may strike while a sync is still
        // under way.
        if (chance.Range(0, 2)) Frames(0.3);
        AnswerAll(chance);
        const auto deeds = DeedsIn(Deeds());
        // A set is sorted, so its last deed is the highest: {1, 2, 7} needs 7 coins. Any other sum
        // means that two towns were mixed.
        EXPECT_EQ(Coins(), deeds.empty() ? 0 : *deeds.rbegin());
        EXPECT_TRUE(SaveDataManager::Instance().HasKey("Oath"));
    }

    // In the end both have the same.
    Rules("{}");
    // Four turns give each phone two, so what the second one hands over can still reach the first.
    // The faults are cleared before, which is why each Sync must succeed.
    for (int turns = 0; turns < 4; ++turns) {
        Take(phone == "old" ? "new" : "old");
        for (int logins = 0; logins < 2; ++logins) {
            Network().ApiAccountLogin();
            Frames(0.5);
            AnswerAll(chance);
        }
        EXPECT_TRUE(Sync());
    }
    EXPECT_EQ(done["old"], done["new"]);
    EXPECT_EQ(done["old"], done["server"]);
    if (std::getenv("WILD")) fmt::print("{} deeds, {} questions\n", last, questions);
}

} // namespace

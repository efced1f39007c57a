/*
 * Puts a GameServer through its requests inside one process: a test seals a request in an
 * envelope, hands the body to the server and opens the sealed answer. Logging in, saving and
 * linking all go through that one path, and a login rewrites the tokens that the phone holds, so a
 * copy made earlier grows stale. Time is `now`, which tests move by hand, and files lie in
 * `folder`. A server starts in memory; tests that look at files or restart must first change to
 * the disk, which leaves behind any account made before. The two wild tests send random requests
 * and compare what comes back with what they expect.
 */
#include "server/GameServer.h"

#include "engine/base/Crypto.h"
#include "engine/base/Random.h"
#include "game/core/Singleton.h"
#include "game/platform/StandInStore.h"
#include "game/shop/ShopCatalogue.h"
#include "game/shop/UserShopData.h"
#include "tests/game/core/GameTest.h"

#include <fstream>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::UnorderedElementsAre;

namespace {

// Phones that talk to a server without a net between them.
class GameServerTest : public GameTest {
protected:
    // One device's hold on an account. A copy stands for a second device with the same account:
    // both have the refresh token, but once the copy logs in, the access token of the first is
    // refused until it logs in again.
    struct Phone {
        std::string id, refresh, access;
    };

    template <class Request>
    std::pair<int, typename Request::Notify> Ask(const Phone& phone, const Request& request,
                                                 const std::string& address = "") {
        typename Request::Notify notify;
        auto body = envelope.SealRequest({.uid = phone.id, .token = phone.access},
                                         {.cmd = CommandOf(typeid(Request)), .data = ToText(request)});
        auto result = envelope.OpenAnswer(server->Answer(body, "", address).body,
                                          [&](auto& data) { notify = FromText<typename Request::Notify>(data); });
        // Checked with every request that comes through here: a success carries the time of the
        // test, a refusal carries none. A server whose clock doesn't follow `now` therefore fails
        // in whichever test notices it first.
        EXPECT_EQ(notify.Now, result.success ? now : DateTime());
        return {result.code, notify};
    }
    // Trades the refresh token for new tokens. On success the id is replaced as well, because the
    // server may answer with another account than the one asked for; on failure the phone stays as
    // it was.
    int Login(Phone& phone, const std::string& member = "") {
        auto [code, notify] = Ask(phone, ApiAccountLoginRequest{phone.id, member, phone.refresh});
        if (code == 0) phone = {notify.GameID, notify.TokenRefresh, notify.TokenAccess};
        return code;
    }
    // Creating an account needs no phone, hence the empty one. The access token is left empty
    // until the login fills it in.
    Phone NewPlayer() {
        auto account = Ask({}, ApiAccountCreateRequest()).second;
        Phone phone{account.GameID, account.TokenRefresh};
        EXPECT_EQ(Login(phone), 0);
        return phone;
    }
    // `sid` says how far the progress has come. The server compares it with the number it has
    // kept, and a refusal returns the kept number and data. That is why tests save with 0 when
    // they merely want to read.
    auto Save(const Phone& phone, int sid, std::map<std::string, std::string> data) {
        return Ask(phone, ApiAccountDataListUpdateRequest{phone.id, sid, std::move(data)});
    }
    // The player is that user over there, too.
    auto Link(Phone& phone, const std::string& user) {
        // The login comes first because it brings the sealed proof of who the player is; without
        // it the sync is refused with NotTargetData. It also renews the phone's tokens, so copies
        // of the phone made before can't ask any more.
        Login(phone, StandInStore::MemberFor(LoginPlatform::GOOGLE, user));
        return Ask(phone, ApiAccountPlatformSyncRequest{phone.id, PLATFORM_TYPE::GOOGLE, user}).second;
    }

    // Again on the same file.
    void StartOnDisk() {
        // The old server has to go before the new one opens the file. The assignment below alone
        // would build the new one first, and for a moment two servers would share the file.
        server.reset();
        std::filesystem::create_directories(folder);
        server = std::make_unique<GameServer>(folder / "server.sqlite");
    }
    // Plays a server that has lost its database. Other files in the folder stay, and removing one
    // that isn't there is no error.
    void LoseFile() {
        server.reset();
        // SQLite may keep recent changes in the two files beside the database, so they have to go
        // with it.
        for (auto file : {"server.sqlite", "server.sqlite-wal", "server.sqlite-shm"})
            std::filesystem::remove(folder / file);
        StartOnDisk();
    }

    // Seals and opens with the settings that every user of the singleton shares, so both ends of
    // the talk agree on them.
    Envelope envelope{AssetSingleton<ServerSettings>::Instance()};
    // This database vanishes with its server. A test that restarts the server or opens the file
    // itself calls StartOnDisk before it makes players.
    std::unique_ptr<GameServer> server = std::make_unique<GameServer>(":memory:");
};

// Follows the save number through two devices. Within one login, saves are merged key by key and a
// number may be repeated; after a new login, a save needs a higher number than the kept one and
// then replaces everything.
TEST_F(GameServerTest, TheNewerProgressWinsWhole) {
    auto phone = NewPlayer();
    EXPECT_TRUE(Save(phone, 2, {{"coins", "5"}, {"board", "x"}}).second.Apply);
    EXPECT_TRUE(Save(phone, 4, {{"coins", "6"}}).second.Apply);
    EXPECT_TRUE(Save(phone, 4, {{"coins", "6"}}).second.Apply) << "the answer got lost";

    // Both devices hold the same refresh token, but the login gives the tablet a new access token,
    // which ends the phone's.
    auto tablet = phone;
    EXPECT_EQ(Login(tablet), 0);
    EXPECT_EQ(Save(phone, 6, {{"coins", "7"}}).first, int(ErrorType::AuthenticationFail)) << "the tablet plays now";
    // The kept number is 4, so 2 is behind and 4 is level, and a device that has just logged in
    // gets neither through. The data in the answer is the merge of both saves: coins from number
    // 4, board from number 2.
    for (int sid : {2, 4}) {
        auto refused = Save(tablet, sid, {{"coins", "1"}}).second;
        EXPECT_FALSE(refused.Apply);
        EXPECT_EQ(refused.SID, 4);
        EXPECT_THAT(*refused.Data, UnorderedElementsAre(Pair("coins", "6"), Pair("board", "x")));
    }
    // 5 is higher than 4, so it is applied. As the first save since the tablet's login it replaces
    // the whole data, and the board goes.
    EXPECT_TRUE(Save(tablet, 5, {{"coins", "9"}}).second.Apply);
    EXPECT_THAT(*Save(tablet, 0, {{"coins", "1"}}).second.Data, UnorderedElementsAre(Pair("coins", "9")))
        << "the phone's board isn't part of it";

    // An empty value counts as no progress: although number 5 was saved with it, the lower number
    // 2 is still applied afterwards.
    phone = NewPlayer();
    Save(phone, 5, {{"coins", ""}});
    EXPECT_TRUE(Save(phone, 2, {{"coins", "1"}}).second.Apply) << "nothing has come further";
}

// A platform user belongs to one account. Whoever links as the same user from a second account
// gets Apply false together with the id and tokens of the first, and may then go on there.
TEST_F(GameServerTest, SigningInElsewhereLeadsToTheOldAccount) {
    auto old = NewPlayer(), fresh = NewPlayer();
    Save(old, 2, {{"coins", "5"}});
    EXPECT_TRUE(Link(old, "anna").Apply);
    EXPECT_TRUE(Link(old, "anna").Apply);
    // The answer to `fresh` names the old account. Handing out its tokens doesn't yet disturb the
    // old phone, whose next save still goes through.
    auto found = Link(fresh, "anna");
    EXPECT_FALSE(found.Apply);
    EXPECT_EQ(found.GameID, old.id);
    EXPECT_TRUE(Save(old, 2, {{"coins", "5"}}).second.Apply) << "he hasn't said yet that he'll move";
    // Asks directly instead of through Link, so no login has proved that this player is that user.
    auto thief = NewPlayer();
    EXPECT_EQ(Ask(thief, ApiAccountPlatformSyncRequest{thief.id, PLATFORM_TYPE::GOOGLE, "anna"}).first,
              int(ErrorType::NotTargetData));

    // From here on `moved` and `old` are two devices on one account. The tokens from the answer
    // work more than once, so a lost reply does no harm.
    Phone moved{found.GameID, found.TokenRefresh, found.TokenAccess};
    for (int attempt = 0; attempt < 2; attempt++) // the first answer got lost
        EXPECT_THAT(*Save(moved, 0, {}).second.Data, UnorderedElementsAre(Pair("coins", "5")));
    // Using the tokens from the answer has put the old phone out, so it logs in again. Its number
    // 3 is above the kept 2 and is applied.
    EXPECT_EQ(Login(old), 0);
    EXPECT_TRUE(Save(old, 3, {{"coins", "6"}}).second.Apply) << "he has played on there, and not yet here";
    EXPECT_EQ(Login(moved), 0);
    EXPECT_EQ(Ask(moved, ApiAccountDeleteRequest{moved.id}).first, 0);
    // Repeating the deletion gives NotExistsUser, which tells the phone that the account is gone,
    // even if the first answer never arrived.
    EXPECT_EQ(Ask(moved, ApiAccountDeleteRequest{moved.id}).first, int(ErrorType::NotExistsUser)) << "as he wished";
    EXPECT_EQ(Login(old), int(ErrorType::NotExistsUser)) << "his other phone mustn't bring it back";
    // The deletion has also freed the platform user, so the account that was turned away at first
    // can now have the link.
    EXPECT_TRUE(Link(fresh, "anna").Apply);
}

// Progress lives on the phones too, so a server that starts from nothing must let them back in and
// take their saves, without giving an account to whoever merely knows its id.
TEST_F(GameServerTest, ALostFileCostsNoProgress) {
    StartOnDisk();
    auto phone = NewPlayer();
    Save(phone, 2, {{"coins", "5"}});
    for (auto& file : std::filesystem::directory_iterator(folder))
        EXPECT_EQ(int(file.status().permissions()), 0600) << file.path() << " has players' tokens";
    // Number 1 is behind the kept 2. Had the restart forgotten the save, 1 would have been
    // applied.
    StartOnDisk();
    EXPECT_FALSE(Save(phone, 1, {}).second.Apply) << "it is still there";

    LoseFile();
    // Both know the id but not the real refresh token. The copy is made before the login, which
    // rewrites `stranger`.
    Phone stranger{phone.id, "anything"}, thief = stranger;
    EXPECT_EQ(Login(stranger), 0);
    EXPECT_NE(stranger.id, phone.id) << "who comes from another server moves into a new account";
    EXPECT_TRUE(Save(stranger, 9, {{"coins", "1"}}).second.Apply);
    // The real phone comes back with the token it was given before the loss. Its number 1 is
    // enough, since the new file knows no earlier one.
    EXPECT_EQ(Login(phone), 0);
    EXPECT_TRUE(Save(phone, 1, {{"coins", "5"}}).second.Apply);
    // The same made-up token that led `stranger` into a new account is refused now, because the id
    // is known again and has its own token.
    EXPECT_EQ(Login(thief), int(ErrorType::AuthenticationFail));
}

// A login that brings the sealed platform user restores the link as well, so a second device still
// finds the account after the file is lost.
TEST_F(GameServerTest, WhoIsSignedInElsewhereFindsHisTownThoughTheServerHasForgottenHim) {
    StartOnDisk();
    auto anna = NewPlayer();
    EXPECT_TRUE(Link(anna, "anna").Apply);
    const std::string member = StandInStore::MemberFor(LoginPlatform::GOOGLE, "anna");
    LoseFile();
    EXPECT_EQ(Login(anna, member), 0);
    auto fresh = NewPlayer();
    EXPECT_EQ(Link(fresh, "anna").GameID, anna.id);
    // A sealed user of no platform must leave no link behind; the single row below shows that it
    // doesn't.
    Login(fresh, StandInStore::MemberFor(LoginPlatform::NONE, "anna"));
    // A second connection to the file that the running server has open. Values come back as text,
    // the platform's number too.
    Database file(folder / "server.sqlite");
    EXPECT_THAT(file.Run("SELECT * FROM links"), ElementsAre(ElementsAre("4", "anna", anna.id)));

    // Without an access token in the row, the server has none to hand on when `fresh` links. It
    // must still answer with tokens that work.
    file.Run("UPDATE accounts SET access = NULL"); // a copy was put back
    const auto found = Link(fresh, "anna");
    EXPECT_EQ(Save({found.GameID, found.TokenRefresh, found.TokenAccess}, 0, {}).first, 0) << "her old phone is lost";
}

// Each way of getting a request wrong has its own code, and a refused save leaves nothing behind.
TEST_F(GameServerTest, WhatIsNoRequestIsTurnedDown) {
    auto phone = NewPlayer();
    // The version is that of a proper command unless the case sets one, so a case differs from a
    // good request in the one thing it tests.
    struct Case {
        std::string app, command, data;
        ErrorType reason;
        int version = ApiCommand().ver;
    };
    // The last five have the same command and differ in their data: broken text, a list instead of
    // an object and a number instead of a text can't be read; a missing id is a missing parameter;
    // an empty id reads well but isn't the asker's.
    for (auto& each : {Case{"Other", "GameDateTime", "{}", ErrorType::NotAllowData},
                       Case{appId, "GameDateTime", "{}", ErrorType::NotSupportVersion, 1},
                       Case{appId, "Nonsense", "{}", ErrorType::NotFoundCommand},
                       Case{appId, "AccountDelete", "{", ErrorType::DataReadError},
                       Case{appId, "AccountDelete", "[]", ErrorType::DataReadError},
                       Case{appId, "AccountDelete", R"({"GameID":5})", ErrorType::DataReadError},
                       Case{appId, "AccountDelete", "{}", ErrorType::NotExistsParameter},
                       Case{appId, "AccountDelete", R"({"GameID":""})", ErrorType::AuthenticationFail}}) {
        auto body = envelope.SealRequest({.aid = each.app, .token = phone.access},
                                         {.ver = each.version, .cmd = each.command, .data = each.data});
        EXPECT_EQ(envelope.OpenAnswer(server->Answer(body).body, {}).code, int(each.reason)) << each.data;
    }
    EXPECT_EQ(envelope.OpenAnswer(server->Answer("rubbish").body, {}).code, int(ErrorType::DataReadError));
    // Both ends of the number's range are refused. INT32_MAX would leave no higher number for a
    // later save.
    for (int sid : {-1, INT32_MAX}) EXPECT_EQ(Save(phone, sid, {}).first, int(ErrorType::NotAllowParameter));
    // One value that is 1000 characters short of maxSave is already too much.
    EXPECT_EQ(Save(phone, 1, {{"a", std::string(Envelope::maxSave - 1000, 'a')}}).first, int(ErrorType::LimitOverData));
    // The values are empty, so here it is the number of keys that goes over the limit, not their
    // length.
    std::map<std::string, std::string> many;
    for (int key = 0; key < 1000; ++key) many[std::to_string(key)] = "";
    EXPECT_EQ(Save(phone, 1, many).first, int(ErrorType::LimitOverData));
    // Number 0 would be behind if one of the refused saves with number 1 had been kept.
    EXPECT_TRUE(Save(phone, 0, {}).second.Apply) << "nothing of it was kept";
}

// Post has a first and a last day. Claiming the same reward again gives the same answer, so a lost
// reply costs the player nothing.
TEST_F(GameServerTest, PostComesWhenItIsTimeAndMayBeAskedForAgain) {
    auto phone = NewPlayer();
    // Asks in Korean and wants exactly one title for each post, which must come from another
    // language if there is no Korean one.
    auto ids = [&] {
        std::set<std::string> ids;
        for (auto& post : Ask(phone, ApiAccountPostBoxRequest{phone.id, "KO"}).second.PostBoxList) {
            EXPECT_EQ(post.Title.size(), 1u) << "in English, if there is nothing better";
            ids.insert(post.ID);
        }
        return ids;
    };
    EXPECT_THAT(ids(), UnorderedElementsAre("welcome", "reed"));
    for (int attempt = 0; attempt < 2; attempt++) // the first answer got lost
        EXPECT_EQ(Ask(phone, ApiAccountPostBoxRewardRequest{phone.id, "welcome"}).second.Rewards.size(), 3u);
    // A post that isn't out yet can't be claimed by its id either. One day later it is in the
    // list.
    EXPECT_EQ(Ask(phone, ApiAccountPostBoxRewardRequest{phone.id, "olive"}).first, int(ErrorType::NotExistsData));
    now = now.AddDays(1);
    EXPECT_TRUE(ids().contains("olive"));
    now = now.AddDays(50);
    EXPECT_THAT(ids(), IsEmpty());
}

// A payment counts with a token sealed for the same package, receipt and product, and a receipt
// belongs to the account that showed it first.
TEST_F(GameServerTest, OnlyWhatWasPaidIsTrue) {
    auto anna = NewPlayer(), thief = NewPlayer();
    ApiPayVerifyZelkRequest payment{anna.id, "jewels", "1", "receipt", "pay", "", "", ""};
    EXPECT_EQ(Ask(anna, payment).first, int(ErrorType::NotValidData));
    payment.token = StandInStore::TokenFor("pay", "receipt", "jewels");
    // The payment names Anna while the thief's phone asks, so he fails as the wrong asker before
    // the receipt matters. With his own id below, he fails because the receipt is used.
    EXPECT_EQ(Ask(thief, payment).first, int(ErrorType::AuthenticationFail));
    EXPECT_EQ(Ask(anna, payment).first, 0);
    EXPECT_EQ(Ask(anna, payment).first, 0) << "the answer got lost";
    payment.user_id = thief.id;
    EXPECT_EQ(Ask(thief, payment).first, int(ErrorType::UsedAlreadyData));
}

// Purchases that last can be shown again from another account, while those that are used up can't.
// The days count from the first payment: after 29 everything lasting still goes over, after 31
// noAds doesn't.
TEST_F(GameServerTest, WhatLastsComesAlongToANewPhone) {
    auto old = NewPlayer(), fresh = NewPlayer();
    // The product's name is also the receipt, so two phones that pay for the same product show one
    // and the same receipt, as a restored purchase does.
    auto pay = [&](const Phone& phone, const std::string& product) {
        return Ask(phone, ApiPayVerifyZelkRequest{phone.id, product, "", product, "pay", "", "",
                                                  StandInStore::TokenFor("pay", product, product)})
            .first;
    };
    const ShopCatalogue shop;
    auto productOf = [&](int shopID) { return shop.GetShopInfoByID(shopID)->IapInfoData()->ProductID(); };
    const std::string jewels = productOf(11001), pockets = productOf(91006), row = productOf(95104),
                      noAds = productOf(93001);
    for (auto& product : {jewels, pockets, row, noAds}) EXPECT_EQ(pay(old, product), 0);
    EXPECT_EQ(pay(fresh, jewels), int(ErrorType::UsedAlreadyData));
    now = now.AddDays(29);
    for (auto& product : {pockets, row, noAds}) EXPECT_EQ(pay(fresh, product), 0) << product;
    now = now.AddDays(2);
    EXPECT_EQ(pay(NewPlayer(), noAds), int(ErrorType::UsedAlreadyData)) << "its days are over";
    EXPECT_EQ(pay(NewPlayer(), row), 0);
    // The saved purchase list is what tells the server that the jewels have arrived. Without this
    // save the deletion below would free the receipt, as the next test shows.
    EXPECT_TRUE(
        Save(old, 1, {{UserShopData::saveKey, ToText(UserShopData{.purchaseList = {{"", jewels}}})}}).second.Apply);
    EXPECT_EQ(Ask(old, ApiAccountDeleteRequest{old.id}).first, 0);
    EXPECT_EQ(pay(fresh, jewels), int(ErrorType::UsedAlreadyData)) << "whoever had them";
    EXPECT_EQ(pay(fresh, pockets), 0);
}

// The answers got lost, and he has left the town that he has paid for.
TEST_F(GameServerTest, WhatHasNeverArrivedArrivesInTheNextTown) {
    // Two rounds on one server: first he leaves the old town by linking to another, then by
    // deleting it. User and receipt differ, so the rounds don't touch each other.
    for (bool isDeleted : {false, true}) {
        // The quotation mark in the receipt is escaped once the purchase list is saved as JSON, so
        // a plain search for the receipt in the saved text would miss it.
        const std::string user = isDeleted ? "otto" : "anna", receipt = user + "\"s";
        auto next = NewPlayer(), old = NewPlayer(), other = NewPlayer();
        auto pay = [&](const Phone& phone) {
            return Ask(phone, ApiPayVerifyZelkRequest{phone.id, "jewels", "", receipt, "pay", "", "",
                                                      StandInStore::TokenFor("pay", receipt, "jewels")})
                .first;
        };
        // This account gets the user first. When the old one links as the same user later, it is
        // sent here, and that counts as leaving.
        Link(next, user);
        EXPECT_EQ(pay(old), 0);
        Save(old, 1, {{"Main_Goods", "5"}});
        EXPECT_EQ(pay(next), int(ErrorType::UsedAlreadyData)) << "he may have it there, and not have saved it yet";
        // The casts are there because the two calls return different types, which a conditional
        // expression can't join.
        isDeleted ? void(Ask(old, ApiAccountDeleteRequest{old.id})) : void(Link(old, user));
        EXPECT_EQ(pay(next), 0);
        // With the receipt in the saved list the purchase has arrived, so leaving this town in
        // turn for `other` no longer frees it.
        const UserShopData shop{.purchaseList = {{"", receipt}}};
        EXPECT_TRUE(Save(next, 1, {{UserShopData::saveKey, ToText(shop)}}).second.Apply);
        EXPECT_TRUE(Link(other, user + "'s mother").Apply);
        EXPECT_FALSE(Link(next, user + "'s mother").Apply);
        EXPECT_EQ(pay(other), int(ErrorType::UsedAlreadyData)) << "it has arrived";
    }
}

// What the stand-ins seal is good for games on this machine, since every game has their key.
TEST_F(GameServerTest, TrustsOnlyWhatThePublisherSays) {
    StartOnDisk();
    const std::string outside = "203.0.113.7";
    auto anna = NewPlayer(), thief = NewPlayer();
    EXPECT_TRUE(Link(anna, "anna").Apply);
    // The login's code is dropped, and the result is that of the sync. The login itself goes
    // without the outside address.
    auto linkAs = [&](const std::string& member) {
        Login(thief, member);
        return Ask(thief, ApiAccountPlatformSyncRequest{thief.id, PLATFORM_TYPE::GOOGLE, "anna"}, outside).first;
    };
    // The thief pays with a token sealed by the given key; all else stays the same, so the key
    // alone decides.
    auto pay = [&](const std::string& key) {
        return Ask(thief,
                   ApiPayVerifyZelkRequest{thief.id, "jewels", "", "receipt", "pay", "", "",
                                           StandInStore::TokenFor("pay", "receipt", "jewels", key)},
                   outside)
            .first;
    };
    const std::string forged = StandInStore::MemberFor(LoginPlatform::GOOGLE, "anna");
    // Without the publisher's key the server can't judge what comes from outside. It answers with
    // an error of its own and not with a verdict, which would be final for the phone.
    EXPECT_EQ(linkAs(forged), int(ErrorType::DataExecuteError));
    EXPECT_EQ(pay(StandInStore::Key()), int(ErrorType::DataExecuteError)) << "his phone tries again later";
    // Two requests failed, but there is one line in the log. Taking it out lets later checks start
    // from an empty list.
    EXPECT_THAT(std::exchange(log.errors, {}), ElementsAre(HasSubstr("publisher-key is missing")));

    // An empty key file stops the server from starting. The former server is gone by then, so
    // `server` is empty until the next start succeeds.
    std::ofstream(folder / "publisher-key").flush();
    EXPECT_THROW(StartOnDisk(), std::runtime_error) << "or the stand-ins' would count";
    // The line break isn't part of the key: tokens sealed without it are accepted below.
    std::ofstream(folder / "publisher-key") << "publisher's\n";
    StartOnDisk();
    EXPECT_EQ(linkAs(forged), int(ErrorType::NotTargetData));
    EXPECT_EQ(pay(StandInStore::Key()), int(ErrorType::NotValidData));
    // Both are sealed with the right key. The first names another user, and the `exp` of the
    // second passed years before.
    for (auto other : {R"({"sub":"GOOGLE|otto"})", R"({"sub":"GOOGLE|anna","exp":1516239022})"})
        EXPECT_EQ(linkAs(SealToken(other, "publisher's")), int(ErrorType::NotTargetData)) << other;
    EXPECT_EQ(linkAs(SealToken(R"({"sub":"GOOGLE|anna"})", "publisher's")), 0) << "it is her other phone";
    EXPECT_EQ(pay("publisher's"), 0);
}

// A game may ask for a token that web pages can check. The server puts in who asks and when,
// whatever the claim says, and signs with a key kept in its folder.
TEST_F(GameServerTest, PagesHearWhoReallyAsks) {
    StartOnDisk();
    auto anna = NewPlayer(), thief = NewPlayer();
    auto& settings = AssetSingleton<ServerSettings>::Instance();
    // The thief will send this with Anna's id in both places.
    const Json claim{{"access_key", settings.accessKey}, {"gameId", anna.id}, {"sub", anna.id}, {"version", "1.2"}};
    auto tokenFor = [&](const Json& payload) {
        return Ask(thief, ApiAppTokenGenerateRequest{settings.requestKey, DumpJson(payload)});
    };
    const std::string token = tokenFor(claim).second.token;
    std::string key;
    std::ifstream(folder / "server-key") >> key;
    const Json payload = ParseJson(OpenToken(token, key).value());
    for (auto name : {"gameId", "sub"}) EXPECT_EQ(payload[name], thief.id);
    EXPECT_EQ(payload["version"], "1.2");
    EXPECT_EQ(payload["iat"], (now - DateTime::Of(1970, 1, 1)).TotalSeconds());
    EXPECT_EQ(int(std::filesystem::status(folder / "server-key").permissions()), 0600);
    // The same claim at the same time gives the same token after a restart, which holds as long as
    // the key is read from the file again and nothing random goes into the token.
    StartOnDisk();
    EXPECT_EQ(tokenFor(claim).second.token, token) << "the pages know the key";
    EXPECT_EQ(tokenFor("me").first, int(ErrorType::NotAllowParameter));
    EXPECT_EQ(tokenFor({{"version", std::string(5000, '1')}}).first, int(ErrorType::NotAllowParameter));
}

// Leaves Anna's id in saves, links, rankings, payments and other people's logs, deletes her, and
// then looks through every value of every table.
TEST_F(GameServerTest, NothingTellsWhoADeletedPlayerWas) {
    StartOnDisk();
    auto anna = NewPlayer(), otto = NewPlayer();
    const int round = Ask(anna, ApiRankBoardInfoRequest{"B"}).second.Round;
    now = now + TimeSpan::FromHours(4); // it runs
    // Otto reports one event that names Anna and one that names himself. It runs before and after
    // the deletion, so old lines must be removed and late ones not kept.
    auto tell = [&] {
        Ask(otto, ApiAccountEventLogRequest{{{.gameId = anna.id, .eventName = "a"}}});
        Ask(otto, ApiAccountEventLogRequest{{{.gameId = otto.id, .eventName = "o"}}});
    };
    tell();
    Save(anna, 1, {{"name", anna.id}});
    Link(anna, "anna");
    Ask(anna, ApiRankBoardSetUserRequest{"B", round, anna.id, "Anna", 1});
    Ask(anna, ApiRankBoardSetPointListRequest{"B", round, anna.id, {5}});
    Ask(anna, ApiPayVerifyZelkRequest{anna.id, "jewels", "", "receipt", "pay", "", "",
                                      StandInStore::TokenFor("pay", "receipt", "jewels")});
    EXPECT_EQ(Ask(anna, ApiAccountDeleteRequest{anna.id}).first, 0);
    tell(); // some phone did so late
    Database file(folder / "server.sqlite");
    // The table of deleted ids is left out because it has to remember her, or her other phone
    // could bring the account back. Table names can't be bound as parameters, so they are joined
    // into the text.
    for (auto& table : file.Run("SELECT name FROM sqlite_master WHERE type = 'table' AND name != 'deleted'"))
        for (auto& row : file.Run("SELECT * FROM " + table[0]))
            for (auto& value : row) EXPECT_EQ(value.find(anna.id), value.npos) << table[0] << ": " << value;
    EXPECT_EQ(file.Run("SELECT * FROM logs WHERE instr(log, ?)", {otto.id}).size(), 2u) << "others' stay";
}

// The error is the oldest of 1101 lines. The everyday ones are cut to the newest 1000 on their
// own, so they can't push it out.
TEST_F(GameServerTest, WhatGoesWrongOutlastsWhatHappensEveryDay) {
    StartOnDisk();
    Ask({}, ApiAccountEventLogRequest{{{.eventName = "ERROR"}}});
    for (int i = 0; i < 1100; ++i) Ask({}, ApiAccountEventLogRequest{{{.eventName = "SCENE_LOAD"}}});
    const auto kept = Database(folder / "server.sqlite").Run("SELECT command, COUNT(*) FROM logs GROUP BY command");
    EXPECT_THAT(kept, ElementsAre(ElementsAre("AccountEventLog", "1000"), ElementsAre("Error", "1")));
}

// Running servers have such files, so what stands here never changes.
TEST_F(GameServerTest, AnOlderServersFileIsReadOn) {
    // The server isn't there yet to make the folder, and the database must be closed again before
    // the server opens it, hence the block.
    std::filesystem::create_directories(folder);
    {
        Database old(folder / "server.sqlite");
        for (std::string table :
             {"accounts (id TEXT PRIMARY KEY, refresh TEXT, access TEXT, created TEXT, sid INTEGER)",
              "saves (account TEXT, key TEXT, value TEXT, PRIMARY KEY (account, key))",
              "newcomers (account TEXT PRIMARY KEY)", "deleted (account TEXT PRIMARY KEY)",
              "members (account TEXT PRIMARY KEY, member TEXT)",
              "links (platform INTEGER, user TEXT, account TEXT, PRIMARY KEY (platform, user))",
              "payments (receipt TEXT PRIMARY KEY, account TEXT)", "logs (time TEXT, command TEXT, log TEXT)",
              "racers (board TEXT, round INTEGER, account TEXT, team INTEGER, name TEXT, kind INTEGER, point1 INTEGER "
              "DEFAULT 0, point2 INTEGER DEFAULT 0, state INTEGER DEFAULT 0, custom TEXT DEFAULT '', PRIMARY KEY "
              "(board, round, account))",
              "counted_points (round INTEGER, account TEXT, name TEXT, PRIMARY KEY (round, account, name))"})
            old.Run("CREATE TABLE " + table);
        old.Run("INSERT INTO accounts VALUES ('2345-6789', 'r', 'a', '2026-01-01T00:00:00Z', 7)");
        old.Run("INSERT INTO saves VALUES ('2345-6789', 'coins', '5')");
        old.Run("INSERT INTO payments VALUES ('receipt', '2345-6789')");
    }
    StartOnDisk();
    // Has the refresh token from the row above and no access token, as a phone would after a long
    // time.
    Phone phone{"2345-6789", "r"};
    EXPECT_EQ(Login(phone), 0);
    ApiPayVerifyZelkRequest payment{phone.id, "jewels", "", "receipt", "pay"};
    payment.token = StandInStore::TokenFor("pay", "receipt", "jewels");
    // The receipt already belongs to this account, so showing it again succeeds instead of
    // counting as used.
    EXPECT_EQ(Ask(phone, payment).first, 0);
    // 6 is behind the 7 in the old file, so the old data comes back.
    EXPECT_THAT(*Save(phone, 6, {}).second.Data, ElementsAre(Pair("coins", "5")));
    // Lists every column with its table and position. A file that has grown from the old one must
    // look exactly like a new one; a column put in the middle of a table would get another
    // position in each.
    auto columns = [&] {
        return Database(folder / "server.sqlite")
            .Run(
                "SELECT m.name, c.cid, c.name FROM sqlite_master m, pragma_table_info(m.name) c WHERE m.type = 'table' "
                "ORDER BY m.name, c.cid");
    };
    const auto grown = columns();
    LoseFile();
    EXPECT_EQ(grown, columns()) << "a new column belongs at the end of its table";
    // The login further up replaced the old "r", so the phone now brings a token that even a
    // server with an empty file accepts.
    EXPECT_EQ(Login(phone), 0) << "he has been given a token of today";
}

#ifdef __SANITIZE_ADDRESS__
constexpr double quick = 0.02; // seconds; the sanitizers take four times as long
#else
constexpr double quick = 0.005; // seconds
#endif

// What one of them asks costs hardly more than if he were alone.
TEST_F(GameServerTest, AHundredThousandRunInOneWeek) {
    StartOnDisk();
    auto anna = NewPlayer();
    const auto info = Ask(anna, ApiRankBoardInfoRequest{"B"}).second;
    now = {info.StartDate, DateTime::Kind::Utc};
    const int round = info.Round;
    Database database(folder / "server.sqlite");
    const std::string others = "WITH RECURSIVE other(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM other WHERE i < 1e5) ";
    // Every line has one question mark, since all get the same single parameter. Where it isn't a
    // round, as in accounts and links, the number is mere filling. i / 16 puts sixteen racers into
    // a team: 16 to 31 make team 1.
    for (std::string each : {"racers (board, round, account, team, name, kind) SELECT 'B', ?, i, i / 16, 'Otto', 1",
                             "counted_points SELECT ?, i, 'notes'", "accounts (id, refresh, access) SELECT i, ?, ''",
                             "links SELECT ?, i, i"})
        database.Run(others + "INSERT INTO " + each + " FROM other", {std::to_string(round)});

    // Takes the quickest of twenty runs, so a hiccup doesn't fail the test. The time covers
    // sealing and opening too, since all of it happens in this process.
    auto expectQuick = [&](auto ask) {
        double quickest = 1;
        for (int i = 0; i < 20; ++i) {
            const auto start = std::clock(); // which doesn't count what others do on this machine
            ask();
            quickest = std::min(quickest, double(std::clock() - start) / CLOCKS_PER_SEC);
        }
        EXPECT_LT(quickest, quick);
        return quickest;
    };
    auto expectAnswer = [&](const auto& request) {
        SCOPED_TRACE(CommandOf(typeid(request)));
        const double time = expectQuick([&] { EXPECT_EQ(Ask(anna, request).first, 0); });
        if (std::getenv("WILD")) fmt::print("{} {:.2f} ms\n", CommandOf(typeid(request)), time * 1000);
    };
    // The order matters: points, group and leaving need a racer who has joined. The login comes
    // last of Anna's requests, because it renews her access token on the server while `anna` keeps
    // the old one.
    expectAnswer(ApiRankBoardSetUserRequest{"B", round, anna.id, "Anna", 1});
    expectAnswer(ApiRankBoardSetPointListRequest{"B", round, anna.id, {3}});
    expectAnswer(ApiRankBoardGroupRequest{"B", round, anna.id});
    expectAnswer(ApiRankBoardSetLeaveRequest{"B", round, anna.id});
    expectAnswer(ApiAccountLoginRequest{anna.id, "", anna.refresh});
    expectQuick([&] {
        const auto phone = NewPlayer();
        EXPECT_EQ(Ask(phone, ApiAccountDeleteRequest{phone.id}).first, 0);
    });
    const std::function<DateTime()> clock = [this] { return now; };
    // Racer 1 was entered above with "notes" already counted. All the traffic since must not have
    // cleared that away, or his points would count twice.
    EXPECT_FALSE(RankBoards(database, clock).IsNew(round, "1", "notes")) << "his phone has slept since";
}

// Follows one round from before its start until after its end: joining, names, points, groups and
// what others get to see.
TEST_F(GameServerTest, RankingsGoFromWeekToWeek) {
    auto anna = NewPlayer();
    const auto info = Ask(anna, ApiRankBoardInfoRequest{"B"}).second;
    const int round = info.Round;
    auto group = [&] { return Ask(anna, ApiRankBoardGroupRequest{"B", round, anna.id}).second; };
    auto join = [&](const char* name) {
        return Ask(anna, ApiRankBoardSetUserRequest{"B", round, anna.id, name, 1}).first;
    };
    auto earn = [&](std::vector<int> points) {
        return Ask(anna, ApiRankBoardSetPointListRequest{"B", round, anna.id, std::move(points)}).first;
    };
    EXPECT_FALSE(group().UserRank);
    // Neither the next round nor impossible numbers have a group to show.
    for (int other : {INT32_MIN, 0, round + 1, INT32_MAX})
        EXPECT_EQ(Ask(anna, ApiRankBoardGroupRequest{"B", other, anna.id}).first, int(ErrorType::NotExistsData));
    EXPECT_EQ(earn({5}), int(ErrorType::NotExistsData));
    // Joining too early has the same code as joining too late.
    EXPECT_EQ(join("Ännchen"), int(ErrorType::ExpiredData)) << "it hasn't begun";
    now = {info.StartDate, DateTime::Kind::Utc};
    // One letter is too short and nine are too long.
    for (auto name : {"A", "Annabella"}) EXPECT_EQ(join(name), int(ErrorType::OutOfRangeData));
    // Refused are markup, blanks at the front, line breaks, signs that turn the writing direction,
    // letters that can't be seen, and piles of accents, even when an invisible sign stands between
    // them.
    for (auto name : {"<b>Anna", "   ", " Anna", "An\u202ena", "\u200b\u200b", "\u3164\u3164", "An\nna",
                      "A\u0301\u0302\u0303nna", "A\u0301\u0302\u200c\u0303\u0304nna", "\u200c \u200c", "\u2800\u2800"})
        EXPECT_EQ(join(name), int(ErrorType::UnavailableData)) << name;
    EXPECT_EQ(Ask(anna, ApiRankBoardSetUserRequest{"B", round, anna.id, "Anna", 99}).first,
              int(ErrorType::NotAllowParameter));
    EXPECT_EQ(join("Ännchen"), 0);
    EXPECT_EQ(earn({5, 95}), 0);
    EXPECT_EQ(group().UserRank->No, 1);
    EXPECT_EQ(group().UserRank->Total, 100);
    // The two numbers together overflow an int. The server accepts the request, so the phone stops
    // sending it, but the total is held at what can be earned by this time.
    for (int attempt = 0; attempt < 3; ++attempt)
        EXPECT_EQ(earn({INT32_MAX, INT32_MAX}), 0) << "or it would come again and again";
    EXPECT_EQ(Ask(anna, ApiRankBoardSetPointRequest{"B", round, anna.id, INT32_MAX, INT32_MAX}).first, 0);
    EXPECT_EQ(group().UserRank->Total, 500) << "nobody could have more by now";
    EXPECT_EQ(Ask(anna, ApiRankBoardSetStateRequest{"B", round, anna.id, 1, "secret"}).first, 0);
    // Anna is the one player so far; the other 29 are made up by the server.
    EXPECT_EQ(group().RankList.size(), 30u);
    // Anna and the first fifteen of these share a group. The sixteenth, `other` == 16, finds it
    // full and gets a new one without her.
    for (int other = 1; other < 17; other++) {
        auto phone = NewPlayer();
        EXPECT_EQ(Ask(phone, ApiRankBoardSetUserRequest{"B", round, phone.id, "Otto", 1}).first, 0);
        const auto list = Ask(phone, ApiRankBoardGroupRequest{"B", round, phone.id}).second.RankList;
        EXPECT_EQ(list.size(), 30u);
        EXPECT_EQ(std::ranges::count(list, "Ännchen", &RankBoardData::Name), other < 16) << "they have their own group";
        for (auto& each : list) {
            // Other real players appear without their ids, and what Anna stored as custom text
            // isn't passed on.
            EXPECT_TRUE(each.GameID.empty() || each.GameID == phone.id || each.GameID.starts_with("neighbour_"));
            EXPECT_EQ(each.Custom, "");
        }
    }
    now = now.AddDays(4);
    EXPECT_EQ(earn({INT32_MAX}), 0);
    EXPECT_GT(group().UserRank->Total, 3500) << "by now somebody could";
    // 365 days are 52 weeks and a day, so Otto joins round + 52. That must not sweep away Anna's
    // round, as the clock may have been wrong.
    now = now.AddDays(365); // for a moment
    auto otto = NewPlayer();
    EXPECT_EQ(Ask(otto, ApiRankBoardSetUserRequest{"B", round + 52, otto.id, "Otto", 1}).first, 0);
    now = now.AddDays(-365);
    EXPECT_TRUE(group().UserRank) << "she still runs";
    // The end doesn't belong to the round: at that very moment joining is over and the next round
    // is the current one.
    now = {info.EndDate, DateTime::Kind::Utc};
    EXPECT_EQ(join("Anna"), int(ErrorType::ExpiredData));
    EXPECT_EQ(Ask(anna, ApiRankBoardInfoRequest{"B"}).second.Round, round + 1);
    EXPECT_EQ(group().RankList[0].Name, "Ännchen") << "it can still be looked at";
}

// The rules file is looked at while the server runs, so a change holds from the next request on. A
// file that can't be read leaves the last rules in force.
TEST_F(GameServerTest, ItsRulesMayChangeWhileItRuns) {
    StartOnDisk();
    // The clock belongs to this one server, so it has to be set after the start on the disk.
    server->clock = [this] { return now; };
    auto phone = NewPlayer();
    // Seals by hand because the request needs an app version, 1.2. The stream is closed at the end
    // of its statement, so the rules are complete before the server answers.
    auto ask = [&](const std::string& rules) {
        std::ofstream(folder / "server-rules.json") << rules;
        auto body = envelope.SealRequest(
            {.uid = phone.id, .token = phone.access},
            {.cmd = "AccountPostBox", .aver = "1.2", .data = ToText(ApiAccountPostBoxRequest{phone.id, "EN"})});
        return envelope.OpenAnswer(server->Answer(body).body, [](auto&) {});
    };
    // 1.2 is older than 1.10 when the parts are compared as numbers. Compared as text it would be
    // newer and get through.
    EXPECT_EQ(ask(R"({"minimumVersion": "1.10"})").code, int(ErrorType::NotSupportVersion));
    EXPECT_EQ(ask(fmt::format(R"({{"blocked": ["{}"]}})", phone.id)).code, int(ErrorType::AuthenticationLocked));
    auto away =
        ask(R"({"maintenance": {"Type": 1, "StartDate": "2026-03-02T08:00:00Z", "EndDate": "2026-03-02T10:00:00Z"}})");
    EXPECT_EQ(away.code, int(ErrorType::Maintenance));
    EXPECT_EQ(FromText<MaintenanceData>(away.data).Type, MAINTENANCE_TYPE::EMERGENCY);
    std::filesystem::remove(folder / "server-rules.json");
    // With a folder of that name, writing in `ask` fails silently and the server can't read rules
    // either. Two requests follow, yet the log gets one line.
    std::filesystem::create_directory(folder / "server-rules.json"); // which can't be read
    EXPECT_EQ(ask("").code, int(ErrorType::Maintenance)) << "the last rules hold";
    EXPECT_EQ(ask("").code, int(ErrorType::Maintenance));
    EXPECT_EQ(std::exchange(log.errors, {}).size(), 1u) << "the log says so";
    std::filesystem::remove(folder / "server-rules.json");
    // The fault holds for one request. Writing the same rules again doesn't start the count anew,
    // so the second one succeeds.
    const char* once = R"({"faults": {"AccountPostBox": {"code": 1003, "times": 1}}})";
    EXPECT_EQ(ask(once).code, int(ErrorType::DataExecuteError));
    EXPECT_EQ(ask(once).code, 0);
    // An unknown name doesn't stop the running server, but the log suggests the name it resembles.
    // At a start the same file is an error.
    EXPECT_EQ(ask(R"({"block": []})").code, 0);
    EXPECT_THAT(std::exchange(log.errors, {}), ElementsAre(HasSubstr("blocked"))) << "what it may have meant";
    EXPECT_THROW(StartOnDisk(), std::runtime_error) << "there are no last ones";
    EXPECT_EQ(std::exchange(log.errors, {}).size(), 1u);
}

// The phone sends the number it knows for each switch. Changed ones come back with data, vanished
// ones with empty data, and unchanged ones not at all.
TEST_F(GameServerTest, PhonesHearOfSwitchesThatHaveChangedOrGone) {
    auto ask = [&](std::map<std::string, int> known) { return Ask({}, ApiAppConfigRequest{known}).second.Config; };
    auto fresh = ask({{"COMMON", 0}, {"GONE", 5}});
    EXPECT_FALSE(fresh["COMMON"].Data.empty());
    EXPECT_TRUE(fresh.contains("GONE") && fresh["GONE"].Data.empty());
    // The vanished switch has a number as well, so a phone that sends it back isn't told again.
    EXPECT_THAT(ask({{"COMMON", fresh["COMMON"].SID}, {"GONE", fresh["GONE"].SID}}), IsEmpty());
}

// The notice depends on the rules and the time: two days before there is none, one day before
// there is, and taking the file away withdraws it.
TEST_F(GameServerTest, AMaintenanceIsAnnouncedTheDayBefore) {
    StartOnDisk();
    auto phone = NewPlayer();
    std::ofstream(folder / "server-rules.json")
        << R"({"maintenance": {"StartDate": "2026-03-04T08:00:00Z", "EndDate": "2026-03-04T09:00:00Z"}})";
    auto isAnnounced = [&] {
        return std::ranges::any_of(
            Ask(phone, ApiAppNoticeRequest{phone.id, "EN"}).second.NoticeList, [&](auto& notice) {
                return notice.ID.starts_with("maintenance") && notice.StartDate <= now && now < notice.EndDate;
            });
    };
    EXPECT_FALSE(isAnnounced());
    now = now.AddDays(1);
    EXPECT_TRUE(isAnnounced());
    std::filesystem::remove(folder / "server-rules.json");
    EXPECT_FALSE(isAnnounced()) << "it won't take place";
}

// They know each other's names, and send whatever comes to mind in whatever they can send. What Anna has stays hers.
TEST_F(GameServerTest, WildRequestsOfAllKindsAreAnsweredAndHarmNobodyElse) {
    const Phone anna = NewPlayer();
    const int round = Ask(anna, ApiRankBoardInfoRequest{"B"}).second.Round;
    now = now + TimeSpan::FromHours(4); // it runs
    Save(anna, 5, {{"coins", "7"}});
    Ask(anna, ApiRankBoardSetUserRequest{"B", round, anna.id, "Anna", 1});

    // A command, its request with every field at its default, and a reader for its answer, so that
    // requests can be varied without knowing their types.
    struct Kind {
        std::string command;
        Json blank;
        std::function<void(const std::string&)> read;
    };
    std::vector<Kind> kinds;
    // Adds one entry for each type in the list. A new request has to be added to the call below to
    // be tried here.
    auto add = [&]<class... Requests>() {
        (kinds.push_back({CommandOf(typeid(Requests)), WriteValue(Requests()),
                          [](auto& data) { FromText<typename Requests::Notify>(data); }}),
         ...);
    };
    add.
    operator()<ApiAccountCreateRequest, ApiAccountLoginRequest, ApiAccountDeleteRequest, ApiAccountPlatformSyncRequest,
               ApiAccountDataListUpdateRequest, ApiGameDateTimeRequest, ApiAppTokenGenerateRequest, ApiAppConfigRequest,
               ApiAccountPostBoxRequest, ApiAccountPostBoxRewardRequest, ApiAppNoticeRequest, ApiGoodsOrderRequest,
               ApiPayVerifyZelkRequest, ApiRankBoardInfoRequest, ApiRankBoardGroupRequest, ApiRankBoardSetUserRequest,
               ApiRankBoardSetPointRequest, ApiRankBoardSetPointListRequest, ApiRankBoardSetStateRequest,
               ApiRankBoardSetLeaveRequest, ApiAccountEventLogRequest, ApiAppSystemLogRequest, ApiLogMessageRequest>();

    Random chance{Seed()};
    auto any = [&](const auto& list) -> auto& { return list[chance.Range(0, int(std::size(list)))]; };
    const std::vector<Json> numbers{0, 1, 2, 3, 5, round, -1, INT32_MAX, INT32_MIN, 1e99};
    const std::vector<Json> texts{"",
                                  "B",
                                  "EN",
                                  "welcome",
                                  anna.id,
                                  std::string(1, 0),
                                  "' OR 1=1 --",
                                  "<b>x",
                                  "Otto",
                                  "\u202e",
                                  std::string(5000, 'x')};
    // Picks a wild value of the same JSON type, so the request can still be read and reaches the
    // code behind the parser.
    auto something = [&](const Json& like) -> Json {
        if (like.is_number()) return any(numbers);
        if (like.is_array()) return {any(numbers), any(numbers)};
        if (like.is_object()) return {{any(texts).get<std::string>(), any(chance.Range(0, 2) ? texts : numbers)}};
        return any(texts);
    };
    const Json rubbish[] = {nullptr, true, -1.5, "?", Json::array({Json::array()}), {{"GameID", {}}}};

    std::vector<Phone> phones;
    int successes = 0;
    // Stops at the first failure, whose trace then shows the request that caused it. Phones are
    // filled up to four.
    for (int i = Number("WILD", 1000); i > 0 && !HasFailure(); i--) {
        while (phones.size() < 4) phones.push_back(NewPlayer());
        Phone& phone = phones[chance.Range(0, 4)];
        const Kind& kind = any(kinds);
        Json request = kind.blank;
        // Ids, tokens, board and round are right at first, or nearly everything would be turned
        // down at the door. Then one field in twenty gets another value of its type, and one in
        // forty something of any type.
        for (auto& [name, value] : request.items()) {
            value = name == "GameID" || name == "user_id" ? Json(phone.id)
                    : name == "TokenRefresh"              ? Json(phone.refresh)
                    : name == "BID"                       ? Json("B")
                    : name == "Round"                     ? Json(round)
                                                          : something(value);
            if (chance.Range(0, 20) == 0) value = something(value);
            if (chance.Range(0, 40) == 0) value = any(rubbish);
        }
        if (!request.empty() && chance.Range(0, 40) == 0) request.erase(request.begin());
        const std::string text = DumpJson(request);
        SCOPED_TRACE(kind.command + " " + text.substr(0, 500));

        std::string data;
        const auto body =
            envelope.SealRequest({.uid = phone.id, .token = phone.access}, {.cmd = kind.command, .data = text});
        const auto result = envelope.OpenAnswer(server->Answer(body).body, [&](auto& read) { kind.read(data = read); });
        // Refusals are fine here; these two codes would mean that the server stumbled over the
        // request.
        EXPECT_FALSE(result.Is(ErrorType::UnknownError) || result.Is(ErrorType::DataExecuteError)) << result.message;
        successes += result.success;
        // A phone whose account was deleted starts over, and one whose access token was replaced
        // logs in. Otherwise all four would soon be refused for good.
        if (result.Is(ErrorType::NotExistsUser)) phone = NewPlayer();
        if (result.Is(ErrorType::AuthenticationFail)) Login(phone);
        // A login sent as a wild request has renewed the tokens as well, so the phone must take
        // them from the answer.
        if (kind.command == "AccountLogin" && result.success) {
            const auto login = FromText<ApiAccountLoginNotify>(data);
            phone = {login.GameID, login.TokenRefresh, login.TokenAccess};
        }
    }
    // Without this the test would also pass if the server refused everything.
    EXPECT_GT(successes, 300);
    // Number 0 is behind her 5, so this reads without changing anything. Her token still working
    // shows that nobody has logged in as her.
    EXPECT_THAT(*Save(anna, 0, {}).second.Data, UnorderedElementsAre(Pair("coins", "7")));
    const auto rank = Ask(anna, ApiRankBoardGroupRequest{"B", round, anna.id}).second.UserRank;
    EXPECT_EQ(rank->Name, "Anna");
    EXPECT_EQ(rank->Total, 0);
}

// Phones do whatever comes to mind, and strangers send rubbish in between. WILD=100000 build/unit
// --gtest_filter=GameServer*Wild* has them ask so many times instead of a few.
TEST_F(GameServerTest, WildPhonesFindWhatWasSavedLast) {
    // What the test expects the server to hold: the access token given out last, the kept number
    // (-1 before the first save), the data, and whether there was a login since the last applied
    // save.
    struct Account {
        std::string access;
        int sid = -1;
        std::map<std::string, std::string> data;
        bool isNewcomer = true;
    };
    std::map<std::string, Account> accounts; // as the server should have them
    std::set<std::string> deleted;
    std::vector<Phone> phones;
    Random chance{Seed()};
    auto any = [&](auto& list) -> auto& { return list[chance.Range(0, int(std::size(list)))]; };
    auto letter = [&] { return std::string(1, char('a' + chance.Range(0, 5))); };

    for (int i = Number("WILD", 1000); i > 0 && !HasFailure(); i--) {
        // Linking can put several of the ten phones on one account, where they take the access
        // token from each other.
        if (phones.size() < 10) {
            phones.push_back(NewPlayer());
            accounts[phones.back().id].access = phones.back().access;
        }
        Phone& phone = any(phones);
        auto known = accounts.find(phone.id);
        // The phone may ask if its account exists and it holds the newest access token.
        bool mayAsk = known != accounts.end() && known->second.access == phone.access;
        // Eight equal chances: one each for login, link, deletion and rubbish, and four for a
        // save.
        switch (chance.Range(0, 8)) {
            case 0:
                EXPECT_EQ(Login(phone), deleted.contains(phone.id) ? int(ErrorType::NotExistsUser) : 0);
                if (deleted.contains(phone.id)) break;
                accounts[phone.id].access = phone.access;
                accounts[phone.id].isNewcomer = true;
                break;
            case 1: {
                if (!mayAsk) break;
                auto found = Link(phone, letter());
                // Link logs in before it syncs, so the token of the account he comes from has
                // changed, even if he now moves to another.
                known->second.access = phone.access;
                known->second.isNewcomer = true;
                EXPECT_EQ(found.Apply, found.GameID == phone.id);
                phone = {found.GameID, found.TokenRefresh, found.TokenAccess};
                EXPECT_EQ(phone.access, accounts.at(phone.id).access) << "whoever plays there isn't disturbed";
                break;
            }
            case 2:
                // Goes on in one case out of ten, so deletions stay rare and accounts live long
                // enough to gather saves.
                if (chance.Range(0, 10)) break;
                EXPECT_EQ(Ask(phone, ApiAccountDeleteRequest{phone.id}).first == 0, mayAsk);
                if (!mayAsk) break;
                accounts.erase(known);
                deleted.insert(phone.id);
                break;
            case 3: {
                const std::string rubbish[] = {"",
                                               "{",
                                               "[]",
                                               "null",
                                               "\xff",
                                               std::string(500, '['),
                                               "{\"GameID\":{}}",
                                               R"({"GameID":"\u0000","SID":1e99,"Data":{"":null}})"};
                const char* names[] = {"AccountLogin", "AccountDataListUpdate", "AccountPlatformSync", "GameDateTime"};
                auto body = envelope.SealRequest({.uid = letter()}, {.cmd = any(names), .data = any(rubbish)});
                // The order matters: cutting may leave an empty body, from which no byte could be
                // picked.
                if (chance.Range(0, 2)) any(body) = char(chance.Range(0, 256));
                if (chance.Range(0, 2)) body.resize(chance.Range(0, int(body.size())));
                auto result = envelope.OpenAnswer(server->Answer(body).body, [](auto&) {});
                EXPECT_FALSE(result.Is(ErrorType::UnknownError) || result.Is(ErrorType::DataExecuteError));
                break;
            }
            default: {
                // From 0 to 3 above the kept number, so a repeat of the same number comes up as
                // well. Before the first save that can give -1, which is skipped.
                int sid = (mayAsk ? known->second.sid : 0) + chance.Range(0, 4);
                if (sid < 0) break;
                std::map<std::string, std::string> data{{letter(), letter()}, {letter(), letter()}};
                auto [code, answer] = Save(phone, sid, data);
                const auto refusal =
                    deleted.contains(phone.id) ? ErrorType::NotExistsUser : ErrorType::AuthenticationFail;
                EXPECT_EQ(code, mayAsk ? 0 : int(refusal));
                if (!mayAsk) break;
                Account& account = known->second;
                if (answer.Apply) {
                    account.sid = sid;
                    // The first applied save after a login replaces the data; later ones are
                    // merged key by key.
                    if (std::exchange(account.isNewcomer, false)) account.data.clear();
                    for (auto& [key, value] : data) account.data[key] = value;
                } else {
                    EXPECT_EQ(answer.SID, account.sid);
                    EXPECT_EQ(answer.Data, account.data);
                }
                // A higher number must be applied, so a refusal is right just when the number
                // equals the kept one.
                EXPECT_TRUE(answer.Apply || sid == account.sid);
            }
        }
    }
}

} // namespace

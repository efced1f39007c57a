#pragma once

#include "game/board/InGameAutoSaver.h"
#include "game/core/SecurePreferences.h"
#include "game/core/SystemUserSetting.h"
#include "game/events/doors/GambleEventManager.h"
#include "game/events/race/RankingManager.h"
#include "game/explore/ExploreInfoManager.h"
#include "game/server/AppConfig.h"
#include "game/server/NetworkManager.h"
#include "game/server/PostBoxManager.h"
#include "game/town/SpotRewardPoint.h"
#include "game/town/films/TimelinePlayer.h"
#include "game/town/post/PostBoxPresents.h"
#include "server/LocalServer.h"
#include "tests/game/stories/StoryPlayer.h"
#include "tests/game/year/Habits.h"

// Somebody who lives in the town: he plays the story and whatever else there is, and buys nothing with money.
class Resident : public StoryPlayer {
protected:
    Resident() {
        std::filesystem::create_directories(folder);
        if (auto from = std::getenv("FROM")) copy(std::filesystem::path(from), folder);
        server = LocalServer::BringAlong();
        step = 1;
        isRegular = true;
    }
    ~Resident() override { Run::End(); }

    // The game starts, for the first time or again.
    void Open() {
        AssetSingleton<ServerSettings>::Instance().address = server->Address();
        Features::isQuestCleared.SetForThisRun([](auto& id) { return QuestManager::Instance().IsQuestCleared(id); });
        SecurePreferences::Register(SystemUserSetting::Instance());
        events.emplace(*world);
        GoTo("InGame");
        NetworkManager::Instance()->ApiAccountLogin();
        Pass(2);
        AppConfig::Instance().RequestAppConfigAsync();
        Pass(2);
    }
    void Close() {
        SaveDataManager::Instance().SaveAll();
        events.reset();
        Restart();
    }

    void GoTo(const std::string& scene) {
        SaveDataManager::Instance().SaveAll();
        auto& scenes = *SceneManager::Instance();
        scenes.SceneLoad(scene);
        auto isThere = [&] {
            auto board = GameManager::GetManager<InGameManagerBase>();
            return scenes.CurrentScene() == scene && !scenes.IsSceneLoading() && (!board || board->IsReady());
        };
        for (int left = 300; left > 0 && !isThere(); --left) Frame(0.1);
        ASSERT_TRUE(isThere()) << scene;
        if (auto saver = InGameAutoSaver::Instance()) saver->Destroy(); // it would take most of the time
    }

    // First he looks what there is in the town, then somebody may have a story for him, and then he merges.
    void Visit(int minutes) {
        GoTo("OutGame");
        for (int left = 10; left > 0; --left) {
            TimelinePlayer::Instance()->Skip(); // a film, and what follows it
            UIManager::Instance()->ClosePopupAll();
            Frame(0.5);
        }
        SaveDataManager::Instance().SaveTogether([&] { // each save would take longer than all else
            while (TakePart(true) || RunErrand()) Frame(0.1);
        });
        LookAround();
        if (Goods(UserGoodsKind::Energy) > 50) HearStory();
        GoTo("InGame");
        if (HasFatalFailure()) return;
        int idle = 0;
        for (; minutes > 0 && idle < 20; --minutes) idle = PlayMinute();
        if (idle >= 20 && Act() == "idle") LookWhyIdle();
        LookAround();
    }

    std::vector<std::string> Wishes() override {
        auto all = Player::Wishes();
        if (!IsInStory())
            for (LiveEvent* event : LiveEvent::All())
                if (event->IsOn()) std::ranges::copy(event->WantedBlocks(), std::back_inserter(all));
        return all;
    }
    bool Wish() override {
        if (IsInStory()) return StoryPlayer::Wish();
        auto& giver = MissionGiver::Current();
        if (&giver == &QuestManager::Instance()) return Player::Wish();
        return std::ranges::any_of(giver.GetOpenMissions(),
                                   [&](auto mission) { return bool(giver.ClearMission(mission->missionID)); });
    }

    virtual void LookAround() {}  // at what there is
    virtual void LookWhyIdle() {} // he has had nothing to do for a while
    // So much has come of it.
    virtual void Note(const std::string& what, UserGoodsKind kind, int count) = 0;

private:
    void Frame(double seconds) {
        now += TimeSpan::FromSeconds(seconds);
        FinishBackgroundWork();
        world->Frame(seconds);
    }

    // One thing each second. Returns for how many he found nothing.
    int PlayMinute() {
        int idle = 0;
        SaveDataManager::Instance().SaveTogether([&] {
            for (int second = 0; second < 60; ++second) {
                if (!TakePart(second == 0)) idle += Noted([this] { return Act(); }) == "idle";
                Pass(1);
            }
        });
        return idle;
    }

    // In whatever shows a mark, and now and then he looks at the others as well.
    bool TakePart(bool inAll) {
        for (LiveEvent* event : LiveEvent::All()) {
            if (!event->IsShown() || (!inAll && event->News() == 0)) continue;
            const std::string name = ClassName(typeid(*event));
            const auto& act = HabitOf(name).act;
            if (!Noted([&] { return act() ? name : ""; }).empty()) return true;
        }
        return false;
    }
    std::string Noted(const std::function<std::string()>& act) {
        using enum UserGoodsKind;
        std::map<UserGoodsKind, int> before;
        for (auto kind : {Energy, Coin, Jewel, Exp}) before[kind] = Goods(kind);
        const std::string what = act();
        for (auto [kind, count] : before)
            if (Goods(kind) != count) Note(what, kind, Goods(kind) - count);
        return what;
    }

    // Letters, what lies about, and those beyond the fence.
    bool RunErrand() {
        for (auto& letter : PostBoxManager::Instance().GetAll()) {
            if (!letter.IsPresent()) continue;
            const auto taken = PostBoxPresents::Take(letter);
            for (int left = 50; left > 0 && !taken.Done(); --left) Frame(0.1);
            if (taken.Done() && taken && *taken) return true;
        }
        auto& spots = SpotRewardInfoManager::Instance();
        for (SpotRewardPoint* point : world->root.AllBelow<SpotRewardPoint>())
            if (auto spot = spots.Find(point->object->name)) {
                if (spot->isSpecial) return spots.GiveAway(point->object->name), true; // he watches no films
                return Noted([&] { return spots.Receive(point->object->name) ? "spots" : ""; }) != "";
            }
        return ExploreInfoManager::Instance().IsOpenExploreMenu() && SendSomebody();
    }
    static bool SendSomebody() {
        auto& trips = ExploreInfoManager::Instance();
        for (auto area : trips.GetUnseenAreas()) trips.SetSeen(*area);
        auto visit = [&trips](auto& area) {
            return trips.CompleteExplore(area).won ||
                   std::ranges::any_of(trips.GetCharacterList(),
                                       [&](auto& character) { return trips.StartExplore(area, character); });
        };
        // New places first, or nobody would be left to look for them.
        return visit(*trips.GetAreaByID(CAreaInfo::FindNew)) || std::ranges::any_of(trips.GetAreaInfos(), visit);
    }

    // A part of a neighbour's own story, as far as his energy goes.
    void HearStory() {
        auto& stories = Stories();
        if (!stories.GetReceivedQuest())
            for (auto& quest : stories.GetQuestInfos())
                if (!stories.IsQuestCleared(quest.id) && quest.IsOpen() && stories.ReceiveQuest(quest.id)) break;
        if (!stories.GetReceivedQuest()) return;
        const std::string id = stories.GetReceivedQuest()->id;
        GoTo("InGameCharacterStory");
        SaveDataManager::Instance().SaveTogether([&] {
            for (int idle = 0, left = 1200; left > 0 && idle < 20 && !stories.IsQuestCleared(id); --left) {
                if (!GoOn()) idle += Act() == "idle";
                Pass(1);
            }
        });
    }

    std::unique_ptr<LocalServer> server;
};

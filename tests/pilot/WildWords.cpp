#include "engine/base/Device.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"
#include "engine/ui/Label.h"
#include "game/board/InGameGrid.h"
#include "game/board/SavedBoard.h"
#include "game/core/GameManager.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/events/LiveEvent.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/town/quests/MissionGiver.h"
#include "game/tutorial/TutorialPlayer.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "tests/Rubbish.h"
#include "tests/pilot/Newcomer.h"
#include "tests/pilot/Pilot.h"
#include "tests/pilot/Words.h"

#include <malloc.h>
#include <sys/time.h>

namespace {

std::vector<std::string> SavedList(const std::string& key) {
    return FromText<std::vector<std::string>>(Preferences(Device::DataFolder()).GetString(key, "[]"));
}

// There while the start may have lost something.
const std::string damaged = "IsDamaged";

// What the player has of coins and jewels must be what the statistics have heard of, what a kill would leave, and what
// the counters show.
class Accounts {
public:
    Accounts() : known(Saved()), seen(known) {
        AppEventLog::sent.Add(&World::Current().root, [this](auto& event, auto& action, auto& parameters) {
            auto text = [&](const char* name) { return parameters.at(name).template get<std::string>(); };
            if (event == "EARN_GOODS") known[text("goods")] += parameters.at("val").template get<int>();
            if (event == "SELL_BLOCK" || event == "SELL_BLOCK_CANCEL") known[text("goods")] += std::stoi(text("add"));
            if (event == "EARN_GOODS" || event == "INAPP_PURCHASE") hasEarned = true;
            if (event == "INAPP_PURCHASE") NotePurchase(action);
        });
    }
    ~Accounts() { AppEventLog::sent.Remove(&World::Current().root); }

    void Check() {
        if (SceneManager::Instance()->CurrentScene() == SceneManager::title) return; // which doesn't know them yet
        if (const auto latest = LatestReplacement(); std::exchange(replaced, latest) != latest) {
            known = seen = Saved();
            boxed = SavedList("Main_RewardBlockBox");
        }
        const bool isDamaged = isFresh && LocalPreferences::Instance().Has(damaged);
        for (UserGoodsKind kind : {UserGoodsKind::Coin, UserGoodsKind::Jewel}) {
            const std::string name = NameOf(kind);
            const int count = GoodsManager::Instance().GetGoods(kind), most = std::exchange(known[name], count);
            const bool hasChanged = std::exchange(seen[name], count) != count;
            if (isDamaged) continue;
            if (isFresh && count != most) throw PlayError(fmt::format("the start made {} {} of {}", count, name, most));
            if (count > most) throw PlayError(fmt::format("there are {} {} for no reason", count - most, name));
            if (hasChanged && Saved()[name] != count)
                throw PlayError(fmt::format("of {} {} a kill would leave {}", count, name, Saved()[name]));
        }
        const auto& box = RewardBlockBox::GetInstance("Main").GetBlockIDs();
        if (std::exchange(boxed, box) != box && !isFresh && SavedList("Main_RewardBlockBox") != box)
            throw PlayError("a kill would change the box of rewards");
        isFresh = false;
    }

    // Once nothing flies any more.
    static void CheckCounters(Pilot& pilot) {
        for (auto counter : World::Current().root.AllBelow<UIGoodsDisplay_Text>()) {
            const std::string path = counter->object->Path();
            if (counter->IsDisplayPause()) throw PlayError(path + " waits for something that has gone");
            const SceneObject& text = *counter->object->Find("Text");
            auto isRight = [&] {
                const int has = GoodsManager::Instance().GetGoods(counter->GoodsType());
                return !text.Active() || text.Get<Label>()->text == NumberFormatHelper::Format(has);
            };
            if (isRight()) continue;
            Idle(pilot, 1); // energy may just have come
            if (!isRight()) throw PlayError(fmt::format("{} shows {}", path, text.Get<Label>()->text));
        }
    }

    bool hasEarned = false;

private:
    static std::map<std::string, int> Saved() {
        const std::string text = Preferences(Device::DataFolder()).GetString("Main_Goods", "{}");
        std::map<std::string, int> saved;
        ReadWhatFits([&] { ReadValue(ParseJson(text), saved); }); // it may be damaged
        for (const char* kind : {"Coin", "Jewel", "Energy"})
            saved.try_emplace(kind, 100); // new players begin with that
        return saved;
    }

    // When another phone's progress has taken the place of this one's.
    static std::filesystem::file_time_type LatestReplacement() {
        std::error_code never;
        return std::filesystem::last_write_time(Device::DataFolder() / "replaced.json", never);
    }

    // However often the game is killed, he gets only once what he has paid for.
    static void NotePurchase(const std::string& transaction) {
        const auto file = Device::DataFolder() / "wild-purchases" / transaction;
        if (!std::filesystem::create_directories(file)) LogError("{} is given once more", transaction);
    }

    std::map<std::string, int> known, seen; // the most that there can be of each kind, and what there was last
    std::vector<std::string> boxed;
    std::filesystem::file_time_type replaced = LatestReplacement();
    bool isFresh = SceneManager::Instance()->CurrentScene() == SceneManager::title;
};

// On the board, in the bag, and in the box of rewards. Presents that burst by themselves don't count.
std::map<std::string, int> SavedBlocks() {
    const Preferences device(Device::DataFolder());
    std::map<std::string, int> blocks;
    for (auto& block : SavedBoard::Read(device.GetString("Main_Grid_MainInGame")).blocks)
        if (!block.Components.Data.contains("GiftDecoBlockComponent")) ++blocks[block.BlockID];
    for (auto& block : FromText<std::vector<BlockSaveData>>(device.GetString("Main_InventorySaveData", "[]")))
        ++blocks[block.BlockID];
    for (auto& id : SavedList("Main_RewardBlockBox")) ++blocks[id];
    return blocks;
}

// One that nobody can read stays as it is. When somebody can read it again, he goes on with it.
struct BrokenBoard {
    inline static const std::string key = "Main_Grid_MainInGame", whole = "WholeBoard", broken = "BrokenBoard";

    static bool IsThere() { return LocalPreferences::Instance().Has(broken); }
    static void Note(const std::string& before, const std::string& now) {
        try {
            SavedBoard::Read(now);
        } catch (const std::exception&) {
            LocalPreferences::Instance().SetString(whole, before);
            LocalPreferences::Instance().SetString(broken, now);
        }
    }
    static void Mend() {
        auto& device = LocalPreferences::Instance();
        if (!IsThere()) return;
        if (device.GetString(key) != device.GetString(broken)) throw PlayError("the broken board has changed");
        device.SetString(key, device.GetString(whole));
        device.Delete(broken);
        device.Commit();
    }
};

// Somebody who touches whatever he sees, while clocks, calls, the store and the server have their moods. He prints what
// he does as lines of a play. Now and then he wants to go home, and to the board from there, which must always be
// possible.
class WildPlayer {
public:
    WildPlayer(Pilot& pilot, int seed, std::string favourite)
        : pilot(pilot), chance(uint64_t(seed)), favourite(std::move(favourite)) {
        pilot.app.world.readActions.Add(&pilot.app.world.root, [] { EndWhatHangs(10); });
    }
    ~WildPlayer() {
        pilot.app.world.readActions.Remove(&pilot.app.world.root);
        EndWhatHangs(0);
    }

    void Play(int moves) {
        if (SceneManager::Instance()->CurrentScene() == SceneManager::title && chance.Range(0, 3) == 0) LookForBlocks();
        for (int move = 1; move <= moves && !pilot.app.Quits(); ++move) {
            Move();
            accounts.Check();
            if (std::exchange(accounts.hasEarned, false) && chance.Range(0, 20) == 0) return;
            Idle(pilot, chance.Range(0, 4) ? chance.Range(0.f, 0.5f) : chance.Range(0.f, 3.f));
            accounts.Check();
            if (move % 50 == 0) GoHome();
        }
    }

private:
    // A frame that works for so long. Those of others, who may want this machine too, don't count.
    static void EndWhatHangs(int seconds) {
        const itimerval time{{}, {seconds, 0}};
        setitimer(ITIMER_VIRTUAL, &time, nullptr);
    }

    template <class... Args>
    void Do(fmt::format_string<Args...> format, Args&&... args) {
        const std::string line = fmt::format(format, std::forward<Args>(args)...);
        if (screen != Where()) fmt::print("# {}\n", screen = Where());
        fmt::print("{}\n", line);
        std::fflush(stdout); // the game may crash
        pilot.Do(line);
    }

    // A popup or a scene.
    static std::string Where() {
        auto ui = UIManager::Instance();
        return ui && ui->IsOpenPopup() ? ui->GetTopPopup()->object->name : SceneManager::Instance()->CurrentScene();
    }

    std::string Anywhere() {
        return fmt::format("at {} {}", chance.Range(0, int(Screen::size.x)), chance.Range(0, int(Screen::size.y)));
    }

    // Where a finger reaches it, mostly its middle.
    std::optional<Vec2> Reach(const SceneObject& thing) {
        const Rect rect = thing.LocalRect();
        for (Vec2 share : {Vec2{0.5f, 0.5f}, Vec2{chance.Share(), chance.Share()}, Vec2{chance.Share(), 0.1f}}) {
            const Vec2 at = Camera::MainView() * (thing.WorldPlace() * rect.At(share));
            const auto touched = Rect{{}, Screen::size}.Contains(at) ? UiEvents::At(at) : std::vector<Graphic*>();
            for (auto part = touched.empty() ? nullptr : touched[0]->object; part; part = part->Parent()) {
                if (part == &thing) return at;
                if (part->Get<IPointerClick>()) break;
            }
        }
        return {};
    }

    // Of three things that he can touch, the one that he has touched least.
    std::string Something() {
        pilot.Look();
        std::vector<std::pair<std::string, Vec2>> things;
        for (auto clickable : World::Current().root.AllBelow<IPointerClick>()) {
            const SceneObject& thing = *dynamic_cast<Component*>(clickable)->object;
            if (auto at = Reach(thing)) things.emplace_back(thing.Path(), *at);
        }
        if (auto grid = InGameGrid::Instance(); grid && !UIManager::Instance()->IsOpenPopup())
            for (Block* block : grid->BlocksInView())
                if (chance.Range(0, 4) == 0)
                    things.emplace_back(block->ID(), Camera::MainView() * block->object->WorldPosition());
        if (things.empty()) return Anywhere();
        chance.Shuffle(things);
        if (things.size() > 3) things.resize(3);
        auto& [name, at] = *std::ranges::min_element(things, {}, [](auto& thing) { return touches[thing.first]; });
        ++touches[name];
        return fmt::format("at {:.0f} {:.0f}", at.x, Screen::size.y - at.y);
    }

    template <class... Choices>
    const char* OneOf(Choices... choices) {
        const char* all[]{choices...};
        return all[chance.Range(0, int(std::size(all)))];
    }

    void Move() {
        if (!favourite.empty() && IsIn("OutGame")) return Do("{}", favourite);
        const int mood = chance.Range(0, 100);
        if (mood < 45)
            Do("tap {}", Something());
        else if (mood < 50)
            Do("tap {}", Anywhere());
        else if (mood < 60)
            Do("drag {} to {}", Something(), chance.Range(0, 2) ? Something() : Anywhere());
        else if (mood < 64)
            Do("hold {} {}", Something(), chance.Range(1, 20) / 10.);
        else if (mood < 67)
            Do("pinch {} {} {}", Anywhere(), chance.Range(20, 600), chance.Range(20, 600));
        else if (mood < 69)
            Do("mash {}", chance.Range(1, 3));
        else if (mood < 74)
            Do("press back");
        else if (mood < 76)
            Do("wheel {} {}", Anywhere(), chance.Range(-5, 6));
        else if (mood < 77)
            Do("type {}", OneOf("Poppy", "0", "'; <b>", "ÄÖ 漢字", "a very long name that no label has room for"));
        else if (mood < 85)
            PlayWell();
        else if (mood < 91)
            JoinEvent();
        else if (mood < 94)
            GoWhereFewGo();
        else if (mood < 97)
            PassTime();
        else
            Meddle();
    }

    // So that he gets anywhere.
    void PlayWell() {
        fmt::print("# does what he is shown\n");
        for (int things = chance.Range(1, 20); things > 0 && !pilot.app.Quits(); --things) {
            Idle(pilot, 0.4);
            Follow(pilot);
        }
    }

    static bool HasRoomFor(const std::vector<std::string>& blocks) {
        auto grid = InGameGrid::Instance();
        return grid && grid->GetGridMap().FindEmptyGridPoints({0, 0}, int(blocks.size())).size() == blocks.size();
    }

    static bool Comes(const LiveEvent& event) {
        const DateTime now = TimeManager::Instance().GetNow();
        return std::ranges::any_of(std::views::iota(0, 366),
                                   [&](int days) { return event.Next(now.AddDays(days)).has_value(); });
    }

    // Opens one that is on, has what it asks for, or waits for its end.
    void JoinEvent() {
        LiveEvent::LookAtAll(); // the clock may just have been turned
        auto events = LiveEvent::All();
        const bool hasTime = chance.Range(0, 4) == 0; // to wait for one that comes once a year
        // The cat's month is still on the morning after, but has nothing more to show.
        std::erase_if(events,
                      [=](LiveEvent* event) { return event->IsOn() ? !event->IsShown() : !hasTime || !Comes(*event); });
        if (events.empty() || !IsFree() || TimeManager::Instance().IsFrozen()) return;
        const LiveEvent& event = *events[size_t(chance.Range(0, int(events.size())))];
        const double left = (event.End() - TimeManager::Instance().GetNow()).TotalSeconds();
        if (left > 0 && chance.Range(0, 6) == 0) return Do("clock +{:.0f}", left + 1);
        const bool isBrought = event.IsOn() && HasRoomFor(event.WantedBlocks()) && chance.Range(0, 2);
        Do("{} {}", isBrought ? "wanted" : "event", ClassName(typeid(event)));
    }

    // Has what the story's next page asks for.
    void TellOn() {
        auto quest = CharacterStoryManager::Instance().GetReceivedQuest();
        auto mission = quest ? quest->GetCurrentMission() : nullptr;
        if (!mission) return;
        for (auto& target : mission->targetInfosJson)
            for (GridPoint cell : InGameGrid::Instance()->GetGridMap().FindEmptyGridPoints({0, 0}, target.count))
                Do("put {} {} {}", target.targetBlockID, cell.x, cell.y);
    }

    // What a player sees once in weeks.
    void GoWhereFewGo() {
        if (IsIn("InGame") && HasRoomFor(MissionGiver::Current().GetWantedBlocks())) return Do("wanted wishes");
        if (IsIn("InGameCharacterStory")) return TellOn();
        if (!IsIn("OutGame")) return;
        static const std::pair<const char*, const char*> ways[]{
            {"tell", "story"}, {"watch", "film"}, {"parcel", "parcel"}, {"send", "house"}};
        const auto [word, kind] = ways[chance.Range(0, int(std::size(ways)))];
        const auto choices = Choices::Get(kind)();
        Do("{} {}", word, choices[size_t(chance.Range(0, int(choices.size())))].value);
    }

    void PassTime() {
        const int seconds = chance.Range(0, 3) ? chance.Range(0, 7200) : chance.Range(0, 400000);
        switch (chance.Range(0, 4)) {
            case 0:
                return Do("clock +{}", seconds);
            case 1:
                return Do("setclock {}", chance.Range(0, 2) ? seconds : -seconds);
            default:
                return Do("away {}", seconds);
        }
    }

    // What others do to him.
    void Meddle() {
        const auto quests = Choices::Get("quest")();
        switch (chance.Range(0, 7)) {
            case 0:
                return Do("late {}", OneOf("0", "0", "1", "5", "100"));
            case 1:
                return Do("server {}", OneOf("{}", "{}", R"({"faults": {"": {"status": 503, "times": 3}}})",
                                             R"({"faults": {"": {"lost": true, "times": 2}}})",
                                             R"({"faults": {"": {"body": "<html>", "times": 3}}})",
                                             R"({"faults": {"": {"code": 1, "times": 2}}})"));
            case 2:
                return Do("network {}", OneOf("on", "on", "off"));
            case 3:
                return Do("order {} {}", OneOf("Ads.load", "Ads.show", "Kestrune.purchase", "Device.share"),
                          OneOf("{}", "{}", R"({"fail": "1"})", R"({"silent": true})", R"({"after": 3})",
                                R"({"seen": true})", R"({"answer": {"x": [1]}})"));
            case 4:
                return Do(R"(reward {{"goods": [{{"goodsType": "{}", "count": {}}}]}})",
                          OneOf("Coin", "Jewel", "Energy"), chance.Range(1, 500));
            case 5:
                if (SceneManager::Instance()->CurrentScene() == SceneManager::title) return;
                return Do("takeover {}", quests[size_t(chance.Range(0, int(quests.size())))].value);
            default:
                return Do("save");
        }
    }

    static bool IsFree() {
        auto manager = GameManager::GetManager();
        auto ui = UIManager::Instance();
        return manager && ui && !SceneManager::Instance()->IsCovered() && !manager->IsSceneChanging() &&
               !ui->IsOpenPopup() && !UIDialog::IsTalking() && !TutorialPlayer::IsPlaying();
    }
    static bool IsIn(const char* scene) { return IsFree() && SceneManager::Instance()->CurrentScene() == scene; }

    void GoTo(const char* scene, const char* button) {
        const double end = Time::realNow + 300;
        for (int tries = 1; !IsIn(scene) && !pilot.app.Quits(); ++tries) {
            if (Time::realNow > end) {
                throw PlayError(fmt::format("there's no way from {} to {}, and the scene waits for {}", Where(), scene,
                                            GameManager::GetManager()->Scheduler().RunningStep()));
            }
            if (!IsFree() && tries % 4 == 0)
                Do("tap {}", Something());
            else if (!IsFree() && tries % 4 == 2)
                Follow(pilot); // a lesson may want more than taps
            else if (!IsFree())
                Do("press back");
            else if (!TapOneOf(pilot, {button}))
                Do("tap {}", Something());
            Idle(pilot, 1);
        }
    }

    // After a start there are all that were there before. From the title he goes straight to the board: in the town he
    // might hand something in.
    void LookForBlocks() {
        if (LocalPreferences::Instance().Has(damaged)) return;
        auto left = SavedBlocks();
        while (SceneManager::Instance()->CurrentScene() == SceneManager::title) {
            Do("tap {}", Something());
            Idle(pilot, 1);
        }
        Do("go InGame");
        Do("until scene InGame 30");
        Do("save");
        for (auto& [id, count] : SavedBlocks()) left[id] -= count;
        for (auto& [id, count] : left)
            if (count > 0) throw PlayError(fmt::format("the start lost {} {}", count, id));
    }

    void GoHome() {
        const auto megabytes = mallinfo2().uordblks >> 20;
        fmt::print("# goes home with {} MB\n", megabytes);
        if (megabytes > 150) throw PlayError("that is too much");
        GoTo("OutGame", "GoOutGameButton");
        if (BrokenBoard::IsThere()) return; // it leads to the title
        GoTo("InGame", "GoInGameButton");
        Idle(pilot, 5);
        if (!IsIn("InGame")) return;
        Accounts::CheckCounters(pilot);
        if (chance.Range(0, 2)) GoTo("OutGame", "GoOutGameButton");
    }

    Pilot& pilot;
    Random chance;
    std::string favourite, screen;
    Accounts accounts;
    inline static std::map<std::string, int> touches; // by name
};

// Hears what is logged as an error, beside who hears it otherwise.
struct Errors {
    std::string last;
    LogListener other;

    Errors() {
        other = SetLogListener([this](LogLevel level, std::string_view text) {
            if (other) other(level, text);
            if (level == LogLevel::Error && !IsExpected(text)) last = text;
        });
    }
    ~Errors() { SetLogListener(other); }

    // What follows from damaged saves, from a store that talks nonsense, and from another phone that takes over.
    static bool IsExpected(std::string_view text) {
        if (text.starts_with("Can't read a stored")) return LocalPreferences::Instance().Has(damaged);
        return std::ranges::any_of(
            std::array{"a copy stays in", "stays as it is", "Nobody knows what payment", "There's no story to play"},
            [&](std::string_view part) { return text.find(part) != text.npos; });
    }
};

// "wild 7 200" makes 200 moves at most, the same ones for each 7. Now and then it stops when he has just earned
// something, so that a "kill" can follow. With "wild 7 200 open UIPopupShop" he goes back there whenever he is free.
const Command wild("wild", [](Pilot& pilot, Words& words) {
    const int seed = Next<int>(words), moves = Next<int>(words);
    std::string favourite;
    std::getline(words >> std::ws, favourite);
    Errors errors;
    try {
        WildPlayer(pilot, seed, favourite).Play(moves);
    } catch (const PlayError&) {
        if (!pilot.app.Quits()) throw; // he has left the game
    }
    BrokenBoard::Mend();
    LocalPreferences::Instance().Delete(damaged);
    if (!errors.last.empty()) throw PlayError("an error was logged: " + errors.last);
});

// A value in one of the saved documents turns into rubbish, every third time on the board. Only a "kill" keeps it:
// "damage 7".
const Command damage("damage", [](Pilot&, Words& words) {
    auto& device = LocalPreferences::Instance();
    Random chance(uint64_t(Next<int>(words)));
    auto keys = device.Read<std::vector<std::string>>("SaveKeyList");
    const bool isBoard = chance.Range(0, 3) == 0 && device.Has(BrokenBoard::key),
               isTorn = isBoard && chance.Range(0, 2);
    const auto key = isBoard ? BrokenBoard::key : keys.at(size_t(chance.Range(0, int(keys.size()))));
    const std::string text = device.GetString(key);
    const size_t end = key.find("_Grid_") == key.npos ? text.npos : text.find('|'); // a board has its version there
    Json document = ParseJson(text.substr(0, end));
    Twist(document, chance);
    const std::string twisted =
        isTorn ? text.substr(0, text.size() / 2) : document.dump() + (end == text.npos ? "" : text.substr(end));
    fmt::print("# {} is {}\n", key, twisted);
    device.SetString(key, twisted);
    device.SetInt(damaged, 1);
    if (key == BrokenBoard::key) BrokenBoard::Note(text, twisted);
    device.Commit();
});

} // namespace

// Measures what players feel: a line for each case, its figure first. Each runs in a process of its own, but a single
// one in this one, for profilers.
//
//   bench [CASE]

#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/base/Crypto.h"
#include "engine/base/Device.h"
#include "engine/base/Heap.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/BoardScene.h"
#include "game/blocks/GridMap.h"
#include "game/board/SavedBoard.h"
#include "game/core/Game.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/economy/ShopShortcuts.h"
#include "game/explore/UIPopupExplore.h"
#include "game/shop/PackPopups.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/album/UIPopupCollectionBook.h"
#include "game/town/OutGameManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/tutorial/TutorialManager.h"
#include "game/ui/UIManager.h"
#include "server/LocalServer.h"

#include <httplib.h>

#include <malloc.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <latch>
#include <numeric>

namespace {

// Only the difference of two readings means anything, since the steady clock counts from an
// arbitrary point. In return no change of the system's time can make it jump.
double Milliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Of this thread alone, whatever else the machine does.
double OwnMilliseconds() {
    timespec time{};
    // Counts processor time, so a thread that sleeps or waits stands still here. Both readings of
    // a difference must come from the same thread.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// What a frame takes on average, when the first ones have filled the caches.
template <class Frame>
std::string Average(Frame frame) {
    // Both clocks are read just before frame 10, so frames 10 to 309 count and the ten before them
    // don't. The frame function gets the running number with the warming included.
    constexpr int warming = 10, measured = 300;
    double start = 0, own = 0;
    for (int i = 0; i < warming + measured; ++i) {
        if (i == warming) start = Milliseconds(), own = OwnMilliseconds();
        frame(i);
    }
    return fmt::format("{:.3f} ms a frame, {:.3f} of them the main thread's own work",
                       (Milliseconds() - start) / measured, (OwnMilliseconds() - own) / measured);
}

// 2,000 turning pictures and 200 labels that change with every frame. Other engines can be given the same work.
std::string Sprites() {
    Screen::SetSize({720, 1280});
    Window window;
    App app;
    Painter painter;
    SceneObject& canvas = app.world.root.AddChild("Canvas");
    canvas.Add<Canvas>();
    // The pointer is never read. It is there so that Part can be deduced from the argument, which
    // is why callers pass a null pointer cast to the type they want.
    auto add = [&]<class Part>(Part*, Vec2 size) -> Part& {
        SceneObject& object = canvas.AddChild("Thing");
        object.anchorMin = object.anchorMax = {0, 0};
        object.size = size;
        return object.Add<Part>();
    };
    std::vector<Image*> pictures;
    std::vector<Label*> labels;
    for (int i = 0; i < 2000; ++i) pictures.push_back(&add((Image*)nullptr, {64, 64}));
    for (Image* picture : pictures) picture->SetPicture("Coin");
    for (int i = 0; i < 200; ++i) labels.push_back(&add((Label*)nullptr, {120, 24}));
    for (Label* label : labels) label->size = 20;

    // Taken in a statement of its own, because the order in which the arguments of one call are
    // evaluated isn't fixed, and the draw calls must be read after the frames.
    const std::string time = Average([&](int frame) {
        for (int i = 0; i < int(pictures.size()); ++i) {
            SceneObject& object = *pictures[size_t(i)]->object;
            // Moves one unit to the right with every frame and starts again at 0 after 699, while
            // the height stays. Picture 20 begins at 740 % 700 = 40 and at a height of 1060.
            object.position = {float((i * 37 + frame) % 700), float(i * 53 % 1260)};
            object.turn = float(frame) * 0.57f;
        }
        for (int i = 0; i < int(labels.size()); ++i) {
            labels[size_t(i)]->object->position = {float(i * 71 % 600), float(i * 97 % 1240)};
            // Label 3 reads "Coin 21" in frame 0 and "Coin 22" in frame 1, so no label shows the
            // same text in two frames running.
            labels[size_t(i)]->text = fmt::format("Coin {}", i * 7 + frame);
        }
        app.Step(1 / 60., &painter);
        window.Show(painter);
    });
    return fmt::format("{}, {} draw calls", time, Renderer::DrawCalls());
}

// A player who has come as far as the town.
struct GameInTown {
    Window window;
    App app;
    Painter painter;

    // Folder and tutorial are settled before StartGame, and the game is stepped until the town can
    // be seen, so whoever makes this object can go on from there at once.
    GameInTown() {
        Device::SetDataFolder(std::filesystem::temp_directory_path() / "brasvelt-bench-town");
        TutorialManager::isTeaching.Set([] { return false; });
        StartGame();
        GoTo("OutGame");
    }

    // The town at its fullest, a minute after he has come home from the board: what is new has shown itself.
    void FinishStory() {
        QuestManager::Instance().JumpTo("");
        GameManager::GetManager<OutGameManager>()->GoInGame();
        GoTo("InGame");
        GameManager::GetManager()->GoOutGame();
        GoTo("OutGame");
        // 3600 steps of a sixtieth of a second are the minute, in the game's time. Nothing is
        // shown in the window meanwhile.
        for (int frame = 0; frame < 3600; ++frame) app.Step(1 / 60., &painter);
    }

    // Steps until a scene can be seen, and returns the longest frame on the way.
    double GoTo(const std::string& scene) {
        double longest = 0;
        auto manager = SceneManager::Instance();
        // The name alone isn't enough, since a scene may be the current one while it still loads.
        // If both conditions hold at the start, no frame runs and the result is 0.
        for (int frame = 0; manager->CurrentScene() != scene || manager->IsSceneLoading(); ++frame) {
            // A minute of the game's time is the limit, so that a scene that never comes ends the
            // case with an error instead of hanging it.
            if (frame == 3600) throw std::runtime_error("the game never gets to " + scene);
            // The time on the clock and not the thread's own, because a player also feels what the
            // main thread merely waits for.
            double start = Milliseconds();
            app.Step(1 / 60., &painter);
            longest = std::max(longest, Milliseconds() - start);
        }
        return longest;
    }
};

// A frame's own work in the town at its fullest, without the rasteriser's.
std::string Town() {
    GameInTown game;
    game.FinishStory();
    const std::string time = Average([&](int) { game.app.Step(1 / 60., &game.painter); });
    // The one time that it is shown lies outside the measurement; the draw calls are read after
    // it.
    game.window.Show(game.painter);
    return fmt::format("{}, {} draw calls", time, Renderer::DrawCalls());
}

// How long the first frames of a popup take, and those in which it scrolls.
std::string OpenAndScroll(const std::function<void()>& open) {
    GameInTown game;
    QuestManager::Instance().JumpTo("");
    // One frame without showing it, and the main thread's own work for it.
    auto step = [&] {
        const double start = OwnMilliseconds();
        game.app.Step(1 / 60., &game.painter);
        return OwnMilliseconds() - start;
    };
    // Ten seconds of the game's time, so that what happens on arrival in the town doesn't count as
    // the popup's work.
    for (int frame = 0; frame < 600; ++frame) step();
    const double start = OwnMilliseconds();
    open();
    // The work of open() itself belongs to the first frame: 12 ms for opening and 5 for the step
    // after it make 17. The three values are worked out from left to right, so the opening is over
    // before the first step runs.
    const double opening = OwnMilliseconds() - start, first = opening + step(), second = step();
    // Two seconds in which packs may come up over the popup. They are closed next, each with a
    // step, until none is found.
    for (int frame = 0; frame < 120; ++frame) step();
    while (auto pack = UIManager::Instance()->FindPopup<UIPopupPackBase>()) pack->Close(), step();
    for (int frame = 0; frame < 60; ++frame) step(); // until they have gone
    // Whatever is on top gets scrolled, so the packs must be gone by now. The popup that open()
    // leaves there needs a ScrollView below it.
    auto& list = *UIManager::Instance()->GetTopPopup()->object->GetBelow<ScrollView>();
    double longest = 0;
    for (int frame = 0; frame < 300; ++frame) {
        // Goes from 1 down almost to 0 in equal steps: frame 150 stands at 0.5, the last one at 1
        // - 299/300.
        list.SetPosition({0, 1 - float(frame) / 300});
        longest = std::max(longest, step());
    }
    double still = 0;
    // The average: each frame adds its three-hundredth part.
    for (int frame = 0; frame < 300; ++frame) still += step() / 300;
    game.window.Show(game.painter);
    return fmt::format(
        "{:.1f} and {:.1f} ms for the first frames, {:.1f} ms for the longest one in which it scrolls, "
        "{:.3f} ms while nothing happens",
        first, second, longest, still);
}

std::string Shop() {
    return OpenAndScroll([] { ShopShortcuts::ShowPopupShop(); });
}

// With all of its pictures.
std::string Album() {
    // All of this runs inside open(), so filling the album counts towards the first frame as well.
    // Each quest goes through its steps in order: its stamps are brought to their highest count,
    // it is received, its missions are cleared, and then the quest itself.
    return OpenAndScroll([] {
        auto& stories = CharacterStoryManager::Instance();
        for (auto& quest : stories.GetQuestInfos()) {
            for (auto& id : quest.conditionStampIDsJson) stories.AddStamp(id, stories.GetStampInfo(id)->maxCount);
            stories.ReceiveQuest(quest.id);
            for (auto& mission : quest.missionInfos) stories.ClearMission(mission.id);
            stories.ClearQuest(quest.id);
        }
        auto openAlbum = [](auto& book) { book.SetTabIndex(UIPopupCollectionBook::Album); };
        UIManager::Instance()->OpenPopup<UIPopupCollectionBook>(openAlbum);
    });
}

// With all places found, and as many out there as may be.
std::string Map() {
    return OpenAndScroll([] {
        ExploreSaveData found;
        for (auto& area : ExploreInfoManager::Instance().GetAreaInfos()) found.AreaData[area.id].isOpen = true;
        // The record must be written before Load, which is what brings it into the manager; the
        // areas would otherwise not count as open there.
        SaveDataManager::Instance().WriteRecord("Main_ExploreArea", found);
        auto& explore = ExploreInfoManager::Instance();
        explore.Load();
        // Every character is tried in every area, and StartExplore decides who goes. This too is
        // part of the opening's figure.
        for (auto& area : explore.GetAreaInfos())
            for (auto& who : explore.GetCharacterList()) explore.StartExplore(area, who);
        UIManager::Instance()->OpenPopup<UIPopupExplore>();
    });
}

// What the player would feel as a hitch.
std::string SceneChange() {
    GameInTown game;
    // Called before GoTo reads its first clock, so the figure covers the frames that follow and
    // not this call.
    GameManager::GetManager<OutGameManager>()->GoInGame();
    return fmt::format("{:.1f} ms for the longest frame between town and board", game.GoTo("InGame"));
}

// The memory that the process has resident now, from the line "VmRSS:   204800 kB", which gives
// 200. Behind the six letters of the name stod skips the blanks and stops at the unit. Without
// such a line the result is 0.
double MegabytesInUse() {
    std::ifstream file("/proc/self/status");
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("VmRSS:")) return std::stod(line.substr(6)) / 1024;
    return 0;
}

// To and fro, as players go all day.
std::string Trips() {
    GameInTown game;
    constexpr int trips = 100;
    int frames = 0, tap = 0;
    for (int i = 0; i < 2 * trips; ++i) {
        // There is a town manager only while the town is there, so its absence means the board,
        // and the loop goes to and fro by itself. 2 * 100 ways make 100 trips.
        auto town = GameManager::GetManager<OutGameManager>();
        town ? town->GoInGame() : GameManager::GetManager()->GoOutGame();
        auto isThere = [] { return !World::Current().root.FindActive("ScreenTransitionect"); };
        // At least five frames, because right after the call the transition may not have appeared
        // yet, and its absence would pass for the arrival.
        for (tap = 0; tap < 5 || !isThere(); ++tap, ++frames) game.app.Step(1 / 60., &game.painter);
    }
    // In the game's time: 60 frames a second and two ways a trip make the 120. 18,000 frames would
    // be 18000 / 120 / 100 = 1.5 s each way.
    return fmt::format("{:.2f} s each way between town and board, {:.0f} MB after {} trips", frames / 120. / trips,
                       MegabytesInUse(), trips);
}

// Never finishes by itself, so each object still has a routine under way when it is ended.
Routine WaitForEver() {
    while (true) co_await NextFrame();
}

// Many objects, each with a component and a routine, that all go at once.
std::string Ending() {
    App app;
    SceneObject& parent = app.world.root.AddChild("Parent");
    for (int i = 0; i < 30'000; ++i) parent.AddChild("Child").Add<Image>().StartRoutine(WaitForEver());
    // One step before the clock starts, so that the first frame of 30,000 new objects isn't
    // counted as hiding them.
    app.Step(1 / 60.);
    double start = Milliseconds();
    parent.SetActive(false);
    parent.SetActive(true);
    double hidden = Milliseconds();
    parent.DestroyChildren();
    // Counted too, so that whatever the call above leaves to the next frame is in the figure.
    app.Step(1 / 60.);
    return fmt::format("{:.0f} ms to hide and show 30000 objects, {:.0f} ms to end them", hidden - start,
                       Milliseconds() - hidden);
}

// The fullest board: 20 rows of everything there is, every third block under a cover.
std::string FullBoard() {
    Device::SetDataFolder(std::filesystem::temp_directory_path() / "brasvelt-bench");
    Window window;
    App app;
    Painter painter;
    auto& infos = BlockInfoManager::Instance();
    infos.LoadTables({"BlockInfoExcel.Main"});
    SavedBoard board;
    for (int i = 0; i < 140; ++i) {
        // Seven columns, so 140 blocks fill 20 rows: block 25 lies in column 4 of row 3. Each
        // block has another info, so the table must hold at least 140 of them.
        BlockOnGridSaveData block{{infos.GetBlockInfos()[size_t(i)].blockID, true, 0, {}}, {i % 7, i / 7}};
        if (i % 3 == 0) block.Components.Data["SealDecoBlockComponent"] = "SealDeco";
        board.blocks.push_back(block);
    }
    auto& saves = SaveDataManager::Instance();
    // The board has to be in the save before the scene is loaded, since the scene sets up its
    // blocks from there.
    saves.SetString("Main_Grid_MainInGame", board.Write());
    saves.SetString("Main_Grid_MainInGame_ExpandInfo", "10");
    SceneManager::Instance()->SceneLoad("InGame");
    // Two and a half seconds for loading and for the board to come to rest before the average
    // begins.
    for (int i = 0; i < 150; ++i) app.Step(1 / 60., &painter);
    const std::string time = Average([&](int) { app.Step(1 / 60., &painter); });
    window.Show(painter);
    // The number of blocks is read back from the grid and not from the loop above, so it tells how
    // many really stand there.
    return fmt::format("{} with {} blocks, {} draw calls", time, BoardScene::grid->GetGridMap().Blocks().size(),
                       Renderer::DrawCalls());
}

// Starts the game in a new process, up to its first frame. How long that takes, and what of it is the main thread's own
// work, whatever else the machine does.
std::pair<double, double> StartOnce() {
    const double start = Milliseconds();
    // The running program itself, wherever it lies and whatever folder it was called from.
    const std::string self = std::filesystem::read_symlink("/proc/self/exe");
    // With exec the shell turns into the game instead of waiting beside it, so the child that is
    // waited for is the game itself. The quoted word is the one that main looks for.
    FILE* child = popen(fmt::format("exec '{}' 'first frame'", self).c_str(), "r");
    double own = 0;
    // Waits until the child has printed its one number. A child that dies before that gives none,
    // and the case fails below, after pclose has cleared it away.
    const bool isDone = std::fscanf(child, "%lf", &own) == 1;
    pclose(child);
    if (!isDone) throw std::runtime_error("the game doesn't start");
    return {Milliseconds() - start, own};
}

// The child's side of StartOnce, which reads the number printed here. It must print nothing before
// it on the standard output.
[[noreturn]] void FirstFrame() {
    Window window;
    App app;
    Painter painter;
    StartGame();
    app.Step(1 / 60., &painter);
    window.Show(painter);
    // One reading is enough, since this clock begins with the thread: it holds all the work of the
    // main thread so far.
    fmt::print("{}\n", OwnMilliseconds());
    // _exit writes out no buffers, and into a pipe the line would still be in one. Without this
    // StartOnce would read nothing and throw.
    std::fflush(nullptr);
    _exit(0); // the end isn't measured
}

std::string Start() {
    // The best of ten, because what else the machine does can only make a start longer. Both
    // minima are taken separately and may come from different starts.
    auto [best, own] = StartOnce();
    for (int i = 0; i < 9; ++i) {
        const auto [time, its] = StartOnce();
        best = std::min(best, time), own = std::min(own, its);
    }
    return fmt::format("{:.0f} ms to the first frame, {:.0f} of them the main thread's own work", best, own);
}

// What is drawn takes textures, and here also a rasteriser that other machines have in their graphics chip.
std::string Memory() {
    // Run for its memory alone: for children, ru_maxrss is the largest size that any child waited
    // for has reached, in kilobytes. Its times are thrown away.
    StartOnce();
    rusage usage{};
    getrusage(RUSAGE_CHILDREN, &usage);
    GameInTown& game = *new GameInTown; // stays, so that heaptrack tells what it holds
    game.FinishStory();
    // Must be read before the first Show, since the difference to the later figure is what drawing
    // costs.
    const double unseen = MegabytesInUse();
    for (int frame = 0; frame < 600; ++frame) {
        game.app.Step(1 / 60., &game.painter);
        game.window.Show(game.painter);
    }
    // What malloc has given out from its arenas and what it has mapped for big blocks, both in
    // bytes, hence the division by 1 << 20.
    const auto heap = mallinfo2();
    return fmt::format(
        "{:.0f} MB at the first frame; {:.0f} MB after a minute in the town, {:.0f} MB when it is drawn, "
        "{:.0f} of them on the heap",
        double(usage.ru_maxrss) / 1024, unseen, MegabytesInUse(), double(heap.uordblks + heap.hblkhd) / (1 << 20));
}

// What the players of the race ask of the server: they join, bring notes and look at how they stand. First there are
// few of them this week, then 100,000.
std::string RaceServer() {
    constexpr int players = 100'000, measured = 1000;
    const auto folder = std::filesystem::temp_directory_path() / "brasvelt-bench-server";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    GameServer server(folder / "server.sqlite");
    // The clock stands still, so both measurements and the crowd between them fall into the same
    // round.
    server.clock = [] { return DateTime::Of(2026, 3, 2, 13, 0, 0, DateTime::Kind::Utc); }; // a Monday
    const Envelope envelope(AssetSingleton<ServerSettings>::Instance());

    std::vector<double> times; // in milliseconds
    // Plays the client: seals a request, lets the server answer it in this process, and opens the
    // answer as the request's own Notify. Only the server's part is timed; sealing and opening lie
    // outside the two readings.
    auto ask = [&]<class Request>(const std::string& id, const std::string& access, const Request& request) {
        const std::string body = envelope.SealRequest({.uid = id, .token = access},
                                                      {.cmd = CommandOf(typeid(Request)), .data = ToText(request)});
        const double start = OwnMilliseconds();
        const auto reply = server.Answer(body, RandomLetters(8));
        times.push_back(OwnMilliseconds() - start);
        typename Request::Notify notify;
        const ApiResult result =
            envelope.OpenAnswer(reply.body, [&](auto& data) { notify = FromText<typename Request::Notify>(data); });
        // A refusal is quickly given and would flatter the average, so it ends the case.
        if (!result.success) throw std::runtime_error(CommandOf(typeid(Request)) + " was refused");
        return notify;
    };
    int round = 0;
    auto measure = [&] {
        times.clear();
        // One newcomer makes nine requests: account, login, round, joining, four notes and the
        // group. A thousand of them give 9000 times. Each request needs what the ones before it
        // brought, the id, the access token and the round.
        for (int i = 0; i < measured; ++i) {
            const auto account = ask("", "", ApiAccountCreateRequest());
            const std::string& id = account.GameID;
            const std::string access = ask(id, "", ApiAccountLoginRequest{id, "", account.TokenRefresh}).TokenAccess;
            round = ask(id, access, ApiRankBoardInfoRequest{"Race"}).Round;
            ask(id, access, ApiRankBoardSetUserRequest{"Race", round, id, "Poppy", 1});
            for (int notes = 1; notes < 5; ++notes)
                ask(id, access, ApiRankBoardSetPointListRequest{"Race", round, id, {notes}});
            ask(id, access, ApiRankBoardGroupRequest{"Race", round, id});
        }
        // Sorted for the last figure: of 9000 times the one at index 8910 has 89 behind it.
        std::ranges::sort(times);
        return fmt::format("{:.2f} ms ({:.1f} in the worst of a hundred)",
                           std::accumulate(times.begin(), times.end(), 0.) / double(times.size()),
                           times[times.size() * 99 / 100]);
    };
    const std::string alone = measure();
    // A second connection to the file that the server has open; it puts in the crowd without
    // asking the server.
    Database crowd(folder / "server.sqlite");
    // Counts from 0 to 99,999. The last step is taken from 99,998, hence players - 1 as the bound.
    const std::string all =
        fmt::format("WITH RECURSIVE n(i) AS (SELECT 0 UNION ALL SELECT i + 1 FROM n WHERE i < {}) ", players - 1);
    // One transaction around all 22 inserts; without it each would be committed by itself.
    crowd.Run("BEGIN");
    crowd.Run(all + "INSERT INTO accounts (id, refresh, access, created) SELECT 'P' || i, 'r', 'a', '' FROM n");
    // Whole division puts sixteen racers into a team: 0 to 15 into 1000, 16 to 31 into 1001.
    crowd.Run(all +
                  "INSERT INTO racers (board, round, account, team, name, kind, point1) SELECT 'Race', ?, 'P' || i, "
                  "1000 + i / 16, 'Poppy', i % 6, i % 500 FROM n",
              {std::to_string(round)});
    // Twenty notes for each racer are two million rows, which the server has to cope with in the
    // second measurement.
    for (int notes = 0; notes < 20; ++notes)
        crowd.Run(all + "INSERT INTO counted_points SELECT ?, 'P' || i, 'N' || ? FROM n",
                  {std::to_string(round), std::to_string(notes)});
    crowd.Run("COMMIT");
    return fmt::format("{} a request, {} with {} players", alone, measure(), players);
}

// As long as a player's at the end of the story, and as hard to pack.
std::map<std::string, std::string> LongSave() {
    std::map<std::string, std::string> save;
    // A fixed seed, so every call gives the same save and two runs can be compared.
    Random chance(1);
    for (int key = 0; key < 66; ++key) {
        std::string& text = save[fmt::format("Main_Part{}", key)];
        // The last piece may go beyond 750, so 66 parts make a little more than 49,500 characters.
        while (text.size() < 750)
            text += fmt::format(R"({{"BlockID":"TOOL_{:02}","x":{},"y":{}}},)", chance.Range(0, 40), chance.Range(0, 7),
                                chance.Range(0, 1000));
    }
    return save;
}

// A thousand phones save at the same moment, as they do after a maintenance.
std::string SavingServer() {
    SpreadHeap(); // as the server does
    constexpr int phones = 1000;
    const auto folder = std::filesystem::temp_directory_path() / "brasvelt-bench-saves";
    const Envelope envelope(AssetSingleton<ServerSettings>::Instance());
    // One rush with an empty folder and a server of its own, which ends with the call; so the
    // second rush finds neither the first one's accounts nor its port in use. Gives the seconds
    // that the last phone waits.
    auto rush = [&] {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        LocalServer local(folder / "server.sqlite", 18461);
        // Goes to the server directly and not over HTTP. This is preparation, and none of it is
        // timed.
        auto ask = [&]<class Request>(const std::string& access, const Request& request) {
            const std::string body =
                envelope.SealRequest({.token = access}, {.cmd = CommandOf(typeid(Request)), .data = ToText(request)});
            typename Request::Notify notify;
            envelope.OpenAnswer(local.server.Answer(body).body,
                                [&](auto& data) { notify = FromText<typename Request::Notify>(data); });
            return notify;
        };
        // Sealed beforehand, so that in the rush itself the phones have little to do but send and
        // open the answer.
        std::vector<std::string> bodies;
        for (int i = 0; i < phones; ++i) {
            const auto account = ask("", ApiAccountCreateRequest());
            const auto login = ask("", ApiAccountLoginRequest{account.GameID, "", account.TokenRefresh});
            const ApiAccountDataListUpdateRequest save{account.GameID, 1, LongSave()};
            bodies.push_back(envelope.SealRequest({.token = login.TokenAccess},
                                                  {.cmd = CommandOf(typeid(save)), .data = ToText(save)}));
        }
        // Each thread writes to its own place, so the vector needs no lock. The counter below is
        // shared and therefore atomic.
        std::vector<double> waits(phones);
        std::atomic<int> answered = 0;
        std::latch all(phones);
        std::vector<std::jthread> threads;
        for (int i = 0; i < phones; ++i)
            threads.emplace_back([&, i] {
                httplib::Client client("http://127.0.0.1:18461");
                client.set_read_timeout(60);
                // Nobody sends before all thousand threads are here; otherwise the first would be
                // served before the last had begun.
                all.arrive_and_wait();
                const double start = Milliseconds();
                const auto answer = client.Post("/api", bodies[size_t(i)], "text/plain");
                waits[size_t(i)] = Milliseconds() - start;
                // Counts when an answer has come and also tells of success once opened. The first
                // test keeps a failed exchange from being dereferenced.
                answered += answer && envelope.OpenAnswer(answer->body, [](auto&) {}).success;
            });
        // Ends the threads by joining them. The counter and the waits may be read only after this.
        threads.clear();
        if (answered < phones) throw std::runtime_error(fmt::format("{} are answered", int(answered)));
        return std::ranges::max(waits) / 1000;
    };
    const double onAll = rush();
    cpu_set_t one;
    CPU_ZERO(&one);
    CPU_SET(0, &one);
    // Binds this thread to the first core, and the threads made from now on inherit that. It isn't
    // taken back, so the rush on all cores has to come first.
    sched_setaffinity(0, sizeof one, &one); // with the phones' own work
    const double onOne = rush();
    // If the last of 1000 waits 2.5 s, that makes 400 saves a second.
    return fmt::format(
        "{:.0f} saves a second on one core, {:.0f} on all; of {} at the same moment the last one waits {:.1f} and "
        "{:.1f} s",
        phones / onOne, phones / onAll, phones, onOne, onAll);
}

} // namespace

int main(int count, char** words) {
    SetLogLevel(LogLevel::Warning);
    const std::string only = count > 1 ? words[1] : "";
    // Never returns, so a child of StartOnce gets no further than this.
    if (only == "first frame") FirstFrame();
    // Without a word, each case is forked off and waited for before the next; with one, that case
    // runs right here and the others return at once. A case that throws ends its own process, and
    // the parent goes on with the next.
    auto run = [&](const std::string& name, std::function<std::string()> measure) {
        if (!only.empty() && only != name) return;
        // What is still in the buffer would be copied by the fork and printed twice.
        std::fflush(nullptr);
        // The parent gets the child's number and waits. The child gets 0, as does a single case
        // without any fork, and goes on to measure.
        if (pid_t child = only.empty() ? fork() : 0) {
            waitpid(child, nullptr, 0);
            return;
        }
        fmt::print("{:<8} {}\n", name, measure());
        std::fflush(nullptr);
        // Keeps a child from going on through the list below as its parent does.
        _exit(0);
    };
    run("sprites", Sprites);
    run("board", FullBoard);
    run("town", Town);
    run("shop", Shop);
    run("album", Album);
    run("map", Map);
    run("scene", SceneChange);
    run("trips", Trips);
    run("ending", Ending);
    run("start", Start);
    run("race", RaceServer);
    run("saves", SavingServer);
    run("memory", Memory);
}

/*
 * Lays out boards by taps on the grid. A tap changes the SavedBoard held here, a copy of it goes
 * to the drafts under the board's name, and the whole grid is set anew from it; the grid is thus
 * only a view, and what it shows is never read back. Opening a board prefers its draft to its
 * file, and keeping it writes the file and drops the draft. The commands at the end call the same
 * methods on the manager of the open scene.
 */
#include "game/makers/MapEditorManager.h"

#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/DecoBlockComponents.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameGridViewSync.h"
#include "game/core/Run.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/TextHelper.h"
#include "game/makers/BoardFiles.h"
#include "game/makers/Words.h"
#include "game/stories/CharacterStoryManager.h"

REGISTER(MapEditorManager, title, help, inHand)

// Boards that have changed and aren't in their files yet, by name.
static PerRun<std::map<std::string, SavedBoard>> drafts;

void MapEditorManager::Started() {
    InGameManagerBase::Started();
    InGameGrid::Instance()->SetGridPressBan(true); // nothing is moved or merged
    // What is covered can be seen.
    InGameGrid::Instance()->GetGridMap().blockAddEvent.Add(this, [](Block& block, BlockAddCause) {
        if (block.object->Get<SealDecoBlockComponent>())
            Layouts::Create("HiddenBlock", block.object,
                            {{"picture", BlockResourceResolver::GetResourceID(block.ID())}});
    });
    controls.inGame.press.performed.Add(this, &MapEditorManager::OnPress);
    controls.Enable();
    // The block in hand at the start goes through Take as well, so that picture and help text fit
    // it.
    Take(blockID, cover);
    // Comes after the handler is added, so that covered blocks of the first board find it there.
    Open(BoardFiles::start);
}

void MapEditorManager::Open(const std::string& its) {
    // Changes that weren't kept come back this way. The name is set only after the board: should
    // reading throw, both still belong to the board that was open before.
    board = drafts->contains(its) ? drafts->at(its) : BoardFiles::Read(its);
    name = its;
    Show();
}

// The title asks the drafts, so a draft must be stored or dropped before this is called.
void MapEditorManager::Show() {
    title->text = name + (drafts->contains(name) ? " (not saved)" : "");
    InGameGrid::Instance()->SetGrid(board.Write());
}

void MapEditorManager::Keep() {
    // The file is written before the draft goes, so a write that throws loses nothing.
    BoardFiles::Write(name, board);
    drafts->erase(name);
    Show();
}

void MapEditorManager::Play() {
    Keep();
    if (name != BoardFiles::start) return DoCheats("tell " + name);
    // This replaces whatever the save held under that key. It is done before the scene is asked
    // for, so that InGame finds the new board.
    SaveDataManager::Instance().SetString(SavedBoard::Key("Main", name), board.Write());
    SceneManager::Instance()->SceneLoad("InGame");
}

// The id may be a reference to blockID itself, as in Started and in "cover", so blockID mustn't be
// cleared before the id has been used.
void MapEditorManager::Take(const std::string& id, DecoType its) {
    auto info = BlockInfoManager::Instance().GetBlockInfo(id);
    // Thrown before anything is set: after an unknown id the old block is still in hand.
    if (!info) throw PlayError("there is no block " + id);
    blockID = id;
    cover = its;
    inHand->SetPicture(info->GetResourceID());
    help->text =
        fmt::format("A tap puts {}{} there. The same again takes it away.", TextHelper::GetText("block_name_" + id),
                    cover == DecoType::None        ? ""
                    : cover == DecoType::Hindrance ? ", half covered,"
                                                   : ", all covered,");
}

void MapEditorManager::OnPress(Vec2 screen) {
    auto& grid = *InGameGrid::Instance();
    const auto touched = UiEvents::At(screen);
    const GridPoint cell = grid.ScreenToGridPoint(screen);
    // Only taps whose first touched thing belongs to the grid count, and only on cells inside it.
    // A button lying over the board therefore keeps its taps.
    if (touched.empty() || !touched[0]->object->GetAbove<InGameGridViewSync>() || grid.GetGridMap().IsOutside(cell))
        return;
    BlockOnGridSaveData block;
    block.BlockID = blockID;
    block.GridPoint = cell;
    if (cover != DecoType::None) {
        // Until this block ends, name is that of the cover and hides the board's. Seal gives the
        // key SealDecoBlockComponent with the value SealDeco.
        const std::string name(NameOf(cover));
        block.Components.Data[name + "DecoBlockComponent"] = name + "Deco";
    }
    const std::string text = ToText(block);
    bool isThere = false;
    // The cell is emptied in any case, and the text tells whether the very same block, cover
    // included, was there. TOOL_01 on a bare TOOL_01 leaves the cell empty; on OWL_01, or on a
    // TOOL_01 under a Seal, it takes the old one's place.
    std::erase_if(board.blocks, [&](auto& old) {
        isThere |= ToText(old) == text;
        return old.GridPoint == cell;
    });
    // Even a tap that undoes the one before leaves a draft, so the title goes on saying that the
    // board isn't saved.
    if (!isThere) board.blocks.push_back(std::move(block));
    (*drafts)[name] = board;
    Show();
}

static MapEditorManager& Editor() {
    if (auto editor = GameManager::GetManager<MapEditorManager>()) return *editor;
    throw PlayError("the board editor isn't open");
}

static const Choices boards("board", [] {
    std::vector<Choice> choices;
    for (auto& name : BoardFiles::Names()) {
        auto quest = CharacterStoryManager::Instance().GetQuestInfo(name);
        choices.push_back({name, quest ? TextHelper::GetText(quest->TitleKey()) : "with which players start"});
    }
    return choices;
});

static const Cheat words[]{
    {"board", [](Words& words) { Editor().Open(Next<std::string>(words)); }},
    {"keepboard", [](Words&) { Editor().Keep(); }},
    {"playboard", [](Words&) { Editor().Play(); }},
    // What taps put on the board: "take OWL_01", and "cover Seal", "cover Hindrance" or "cover None".
    {"take", [](Words& words) { Editor().Take(Next<std::string>(words), Editor().cover); }},
    {"cover",
     [](Words& words) {
         auto cover = ParseEnum<DecoType>(Next<std::string>(words));
         // Gift is a DecoType too, so parsing lets it through. Take wouldn't refuse it and would
         // describe it as all covered.
         if (!cover || cover == DecoType::Gift) throw PlayError("no board begins with such a cover");
         Editor().Take(Editor().blockID, *cover);
     }},
};

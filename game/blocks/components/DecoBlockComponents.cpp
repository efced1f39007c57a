/*
 * Covers a block in two stages. The first hides it fully and listens to the merges on its map; one
 * directly beside it makes it put the second cover on the same object and remove itself. The
 * second leaves the block visible but dimmed, and answers a merge of its own block with sound,
 * effect and an event. Both choose their picture when they meet a grid, and both take back their
 * changes to the sprite and the block's UI when they end.
 */
#include "game/blocks/components/DecoBlockComponents.h"

#include "engine/base/Random.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/ui/Effect.h"

REGISTER(SealDecoBlockComponent)
REGISTER(HindranceDecoBlockComponent)

// The board of the characters' stories has covers of its own.
static bool IsStoryBoard() { return GameManager::GetManager("CharacterStory"); }

// It stays the same on the same cell, also after a restart.
static std::string PictureFor(Block& block, const std::string& kind, int count) {
    // Needs a block that has a cell. The cell's running number is the seed: with 7 columns, (2,3)
    // gives 7 * 3 + 2 = 23, and the same seed brings the same picture again.
    GridPoint cell = *block.GetGridPoint();
    int index = block.Grid()->GetGridMap().Columns() * cell.y + cell.x;
    std::string set = IsStoryBoard() ? "CH_" : "";
    return fmt::format("DECO_{}{}_{}", set, kind, 1 + Random(uint64_t(index)).Range(0, IsStoryBoard() ? 4 : count));
}

// What the covered story board says, cell by cell.
static std::string StoryWord(GridPoint cell) {
    static constexpr std::string_view rows[]{
        "#MEMORY", //
        "  C  * ", //
        "  O   C", //
        "F     H", //
        "A     E", //
        "M     E", //
        "I     R", //
        "LOVE  F", //
        "Y>    U", //
        ":  FAIL",
    };
    // As size_t a negative coordinate becomes huge, so one comparison guards both ends. Row 10 is
    // already past the table and says nothing.
    if (size_t(cell.y) >= std::size(rows) || size_t(cell.x) >= rows[cell.y].size()) return "";
    // Cell (0,0) holds '#' and gives "lock", (1,0) gives "M". The caller tells letters from
    // picture names by their length, so a name must be longer than one character.
    switch (char letter = rows[cell.y][cell.x]) {
        case ' ':
            return "";
        case '#':
            return "lock";
        case '*':
            return "asterisk";
        case '>':
            return "arrow";
        case ':':
            return "smile";
        default:
            return {letter};
    }
}

void SealDecoBlockComponent::Initialize() {
    Cover();
    Lower(block->repairState, 100); // who could tell that it is broken?
    Lower(block->moveState, 100);
    Lower(block->mergeState, 100);
    block->UIRoot().SetForcedActive(false);
    // This is a count and not a switch: Deinitialize must give back exactly the 100 taken here.
    block->GetSprite().GetBlockRenderInfo()->AddVisibleCount(-100, BlockRenderLayer::Main);
    // A block already on a grid gets its picture now, another one when it is connected.
    if (block->Grid()) OnConnect(*block->Grid());
}

void SealDecoBlockComponent::OnConnect(IInGameGrid& grid) {
    // Kept because Deinitialize removes the sprite by this name. Working it out again could give
    // another name if the cell had changed.
    picture = PictureFor(*block, "SEAL", 6);
    block->GetSprite().GetBlockRenderInfo()->AddSprite(picture, BlockRenderLayer::Deco);
    grid.GetGridMap().mergeEvent.Add(this, &SealDecoBlockComponent::OnMerge);
    std::string word = IsStoryBoard() ? StoryWord(*block->GetGridPoint()) : "";
    if (word.empty()) return;
    sign = &Layouts::Create("blocks/CharacterStoryDeco", block->GetSprite().object);
    const bool isLetter = word.size() == 1;
    sign->Find("Letter")->SetActive(isLetter);
    if (isLetter)
        sign->GetBelow<Label>()->text = word;
    else
        sign->GetBelow<Image>()->SetPicture("character_board_word_" + word);
}

void SealDecoBlockComponent::Deinitialize() {
    block->UIRoot().SetForcedActive(true);
    auto& info = *block->GetSprite().GetBlockRenderInfo();
    info.AddVisibleCount(100, BlockRenderLayer::Main);
    info.RemoveSprite(picture, BlockRenderLayer::Deco);
    // Only cells of the story board with a word have a sign.
    if (sign) sign->Destroy();
    RefreshInspector();
}

void SealDecoBlockComponent::OnMerge(GridPoint cell) {
    auto own = block->GetGridPoint();
    // Only the four direct neighbours count: from (3,3), a merge at (3,4) adds up to 1 and opens
    // it, while the diagonal (4,4) adds up to 2 and doesn't.
    if (!own || std::abs(own->x - cell.x) + std::abs(own->y - cell.y) != 1) return;
    SoundManager::PlayEffect(SoundId::EFFECT_deco_02_break);
    ShowEffect("fx_DecoOpen_Seal", object->WorldPosition());
    // In this order the block is never free in between.
    object->Add<HindranceDecoBlockComponent>();
    // Stays last, since the lines above still need this component and its object.
    DestroyNow();
}

void SealDecoBlockComponent::OnSelect() {
    auto inspector = BoardScene::inspector.Get();
    if (!inspector) return;
    const std::string key = IsStoryBoard() ? "story_seal" : "seal_deco"; // a letter, or boards
    inspector->SetTitle(1000, TextHelper::GetText(key + "_title"));
    inspector->SetText(1000, TextHelper::GetText(key + "_info"));
    inspector->SetIcon(1000, block->GetSprite().GetBlockRenderInfo(), false);
}

void HindranceDecoBlockComponent::Initialize() {
    Cover();
    Lower(block->moveState, 100);
    block->UIRoot().SetForcedActive(false);
    // Only darker, not hidden as under the seal, so the player can see which block it is.
    block->GetSprite().GetBlockRenderInfo()->SetColor({0.7f, 0.7f, 0.7f}, BlockRenderLayer::Main);
    if (block->Grid()) OnConnect(*block->Grid());
    RefreshInspector();
}

void HindranceDecoBlockComponent::OnConnect(IInGameGrid&) {
    // The cell is the seed here too, but the kind in the name keeps these pictures apart from the
    // seal's.
    picture = PictureFor(*block, "HINDRANCE", 4);
    block->GetSprite().GetBlockRenderInfo()->AddSprite(picture, BlockRenderLayer::Deco);
}

void HindranceDecoBlockComponent::Deinitialize() {
    block->UIRoot().SetForcedActive(true);
    auto& info = *block->GetSprite().GetBlockRenderInfo();
    info.SetColor({}, BlockRenderLayer::Main);
    info.RemoveSprite(picture, BlockRenderLayer::Deco);
    RefreshInspector();
}

void HindranceDecoBlockComponent::OnMergeSuccess(Block&) {
    SoundManager::PlayEffect(SoundId::EFFECT_deco_01_break);
    ShowEffect("fx_DecoOpen_Hindrance", object->WorldPosition());
    // Shared by all such covers and sent without arguments: a listener learns that one was torn,
    // but not which.
    torn();
}

void HindranceDecoBlockComponent::OnSelect() {
    // A block without MergeBlockInfo has no merge to wait for, so it gets the other text.
    const bool canMerge = block->GetBlockInfo().GetComponentInfo<MergeBlockInfo>();
    if (auto inspector = BoardScene::inspector.Get())
        inspector->SetText(1000, TextHelper::GetText(canMerge ? "hindrance_deco_info" : "hindrance_deco_repair_info"));
}

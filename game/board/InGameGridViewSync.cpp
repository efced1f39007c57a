/*
 * Sizes the window to whole rows and moves the content behind it. The content's height is the only
 * record of what is in view: FirstIndex rounds it to a row, and the grid asks for that row to
 * learn which cells can be touched. Finger, held block, Show and the snapping in LateUpdate all
 * change this height, so each gives way where another is at work.
 */
#include "game/board/InGameGridViewSync.h"

#include "engine/animation/Tween.h"
#include "engine/draw/Painter.h"
#include "engine/scene/Time.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameManager.h"
#include "game/ui/AddressableInstantiator.h"

REGISTER(InGameGridViewSync, grid, window, scroll)
REGISTER(InGameGridBackground, grid, light, dark)

static constexpr float unit = 100; // units of the UI in one of the world

float InGameGridViewSync::RowHeight() const { return grid->cellSize.y * unit; }

int InGameGridViewSync::AllRows() const { return grid->GetGridMap().Rows() + (grid->CanExpand() ? 1 : 0); }

int InGameGridViewSync::FirstIndex() const {
    // At 92 units a row, a height of 130 gives row 1 and 140 gives row 2. The clamp covers content
    // pulled beyond its ends.
    return std::clamp(int(std::lround(scroll->content->position.y / RowHeight())), 0, std::max(0, AllRows() - rows));
}

bool InGameGridViewSync::ShowsEnd() const { return FirstIndex() + rows >= AllRows(); }

void InGameGridViewSync::Started() { grid->GetGridMap().blockAddEvent.Add(this, &InGameGridViewSync::ShowOutsideSign); }

void InGameGridViewSync::Arrange() {
    constexpr float smallest = 0.8f;
    const float room = object->RectSize().y / RowHeight();
    const float fitting = std::min(room / float(grid->GetGridMap().Rows()), 1.f);
    // With 10 rows and room for 8.5, the scale is 0.85 and all 10 fit. With room for 7.5 it would
    // be 0.75, so cells keep their full size and 7 rows show.
    const float scale = fitting < smallest ? 1 : fitting;
    window->scale = {scale, scale};
    // The small addition keeps a quotient just below a whole number from losing a row.
    rows = std::clamp(int(room / scale + 0.01f), 1, AllRows());
    const float width = float(grid->gridColumn) * grid->cellSize.x * unit;
    window->SetRectSize({width, float(rows) * RowHeight()});
    scroll->content->SetRectSize({width, float(AllRows()) * RowHeight()});
}

void InGameGridViewSync::LateUpdate() {
    scroll->SetEnabled(!grid->DragBlock()); // the finger carries a block, not the board
    FollowBlock();
    float& height = scroll->content->position.y;
    const float way = float(FirstIndex()) * RowHeight() - height;
    const bool isHeld = !grid->DragBlock() && Input::Leader() >= 0;
    // Snaps to the nearest row once the height has stood still for a frame and no finger holds the
    // board. The exponential makes the pace independent of the frame rate, and the last half unit
    // is done in one step.
    if (way != 0 && height == lastHeight && !isHeld)
        height += std::abs(way) < 0.5f ? way : way * (1 - std::exp(-16 * Time::delta));
    lastHeight = height;
}

void InGameGridViewSync::FollowBlock() {
    constexpr float patience = 0.35f, rowsPerSecond = 5; // it may only be on its way to the bag
    const Rect area = window->LocalRect();
    const Block* block = grid->DragBlock();
    const float at = block ? (window->WorldPlace().Inverse() * block->object->WorldPosition()).y : area.Centre().y;
    const float edge = 0.3f * RowHeight();
    // Near the lower edge this is 1 and brings up later rows; near the upper edge it is -1.
    // Without a block the centre is used, which gives 0 and restarts the patience.
    const int way = int(std::abs(at - area.min.y) < edge) - int(std::abs(at - area.max.y) < edge);
    if (way == 0) atEdgeSince = Time::now;
    if (Time::now - atEdgeSince < patience) return;
    float& height = scroll->content->position.y;
    const float end = float(AllRows() - rows) * RowHeight();
    height = std::clamp(height + float(way) * rowsPerSecond * RowHeight() * Time::delta, 0.f, std::max(0.f, end));
}

void InGameGridViewSync::Show(int top, int bottom) {
    // Picks the first row nearest to the present one that shows both. With 7 rows in view, rows 9
    // and 10 allow 4 to 9, so a board at 0 goes to 4. If they are too far apart, the top one wins.
    const int first = std::clamp(FirstIndex(), std::min(bottom - rows + 1, top), top);
    float& height = scroll->content->position.y;
    if (first != FirstIndex() && Input::Leader() < 0)
        height += (float(first) * RowHeight() - height) * (1 - std::exp(-8 * Time::delta));
}

// Tells of a block that has come into a row out of view.
void InGameGridViewSync::ShowOutsideSign(Block& block, BlockAddCause) {
    auto scene = GameManager::GetManager<InGameManagerBase>();
    const GridPoint cell = *grid->GetGridMap().TryGetGridPoint(block);
    if (!scene || !scene->IsReady() || grid->IsInsideGridPoint(cell)) return;
    const char* key = cell.y < FirstIndex() ? "InGameGridOutSideSign_Top" : "InGameGridOutSideSign_Bottom";
    SceneObject* sign = AddressableInstantiator::Instantiate(key, window);
    if (!sign) return;
    // Measured from the window's middle: of 7 columns, column 3 gives 0.
    sign->position.x = (float(cell.x) + 0.5f - float(grid->gridColumn) / 2) * grid->cellSize.x * unit;
    sign->GetBelow<BlockRenderer>()->SetBlockRenderInfo(std::make_shared<BlockRenderInfo>(block.ID()));
    Tween::Fade(*sign, 0, 0.5f).Delay(1).Then([sign] { sign->Destroy(); });
}

void InGameGridBackground::Paint(Painter& painter) {
    const Rect area = object->LocalRect();
    const Vec2 cell = grid->cellSize * unit, corner{area.min.x, area.max.y};
    painter.DrawBox(area, {.top = light, .bottom = light});
    // The whole area is light already, so only every second cell is drawn: from column 1 in row 0,
    // from column 0 in row 1.
    for (int y = 0; y < grid->GetGridMap().Rows(); ++y)
        for (int x = (y + 1) % 2; x < grid->gridColumn; x += 2)
            painter.DrawBox(Rect::Around(corner + cell * Vec2{float(x) + 0.5f, -float(y) - 0.5f}, cell),
                            {.top = dark, .bottom = dark});
}

/*
 * Adds the rows paid with goods and those from the shop to the board, and keeps the offer's
 * picture and text in step with the shop's next pack.
 */
#include "game/board/InGameGridExpand.h"

#include "game/board/InGameGridViewSync.h"
#include "game/core/LocalizationManager.h"

REGISTER(InGameGridExpand, RowExpandWithInApp)
REGISTER(InGameGridExpandButton, content, pkgImage, buttonText, discount)

void InGameGridExpand::Loaded() {
    *expandCount = std::clamp(*expandCount, 0, 100); // a damaged save might ask for more rows than there is memory
    // The shop's rows must be counted before the blocks are placed, or blocks saved there would be
    // moved elsewhere.
    AskShop();
    InGameGrid::Loaded();
}

void InGameGridExpand::AskShop() {
    boughtCount = GridRowPacks::bought();
    nextPack = GridRowPacks::next();
}

void InGameGridExpand::RowExpandWithInApp() {
    // Opens the shop only while the row below the last one is in view.
    if (CanExpand() && View().ShowsEnd()) GridRowPacks::open();
}

void InGameGridExpandButton::Started() {
    GridRowPacks::changed.Add(this, &InGameGridExpandButton::Refresh);
    Refresh();
}

void InGameGridExpandButton::Refresh() {
    const std::string pack = GridRowPacks::next();
    content->SetActive(!pack.empty());
    if (pack.empty()) return;
    pkgImage->SetPicture("in_extension_pkg_" + pack);
    buttonText->text = LocalizationManager::Instance().GetText("shop_name_" + pack);
}

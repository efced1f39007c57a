#include "game/board/InGameGridExpand.h"

#include "game/board/InGameGridViewSync.h"
#include "game/core/LocalizationManager.h"
#include "game/core/SaveDataManager.h"

void InGameGridExpand::Load() {
    SaveDataManager::Instance().ReadRecord(ExpandKey(), expandCount);
    InGameGrid::Load();
}

void InGameGridExpand::Save() {
    InGameGrid::Save();
    SaveDataManager::Instance().WriteRecord(ExpandKey(), expandCount);
}

void InGameGridExpand::RowExpand() {
    GetGridMap().AddRow();
    rowExpandEvent();
}

void InGameGridExpand::RowExpandWithGoods() {
    ++expandCount;
    RowExpand();
}

void InGameGridExpand::RowExpandWithInApp() {
    if (CanExpand() && View().ShowsEnd()) GridRowPacks::open();
}

Routine InGameGridExpandButton::Refresh() {
    for (std::string shown;; co_await Seconds(0.5)) {
        const std::string pack = GridRowPacks::next();
        content->SetActive(!pack.empty());
        if (pack.empty()) continue;
        if (pack != shown) {
            shown = pack;
            pkgImage->SetPicture("in_extension_pkg_" + pack);
            buttonText->text = LocalizationManager::Instance().GetText("shop_name_" + pack);
        }
        const Discount discount = GridRowPacks::discount();
        discountRoot->SetActive(discount.IsValid());
        discountText->text = fmt::format("{}%", discount.percent);
    }
}

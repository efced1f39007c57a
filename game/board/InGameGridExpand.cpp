#include "game/board/InGameGridExpand.h"

#include "game/board/InGameGridViewSync.h"
#include "game/core/LocalizationManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TimeManager.h"

void InGameGridExpand::Load() {
    SaveDataManager::Instance().ReadRecord(ExpandKey(), expandCount);
    InGameGrid::Load();
}

void InGameGridExpand::Save() {
    InGameGrid::Save();
    SaveDataManager::Instance().WriteRecord(ExpandKey(), expandCount);
}

void InGameGridExpand::RowExpandWithInApp() {
    if (CanExpand() && View().ShowsEnd()) GridRowPacks::open();
}

void InGameGridExpandButton::Update() {
    const std::string next = GridRowPacks::next();
    content->SetActive(!next.empty());
    if (next.empty()) return;
    if (next != pack) {
        pack = next;
        pkgImage->SetPicture("in_extension_pkg_" + pack);
        buttonText->text = LocalizationManager::Instance().GetText("shop_name_" + pack);
    }
    const auto discount = GridRowPacks::discount();
    const DateTime now = TimeManager::Instance().GetNow();
    const bool isCheaper = discount && discount->percent > 0 && discount->from <= now && now <= discount->until;
    discountRoot->SetActive(isCheaper);
    if (isCheaper) discountText->text = fmt::format("{}%", discount->percent);
}

#include "game/board/InGameGridExpand.h"

#include "game/board/InGameGridViewSync.h"
#include "game/core/LocalizationManager.h"

REGISTER(InGameGridExpand, RowExpandWithInApp)
REGISTER(InGameGridExpandButton, content, pkgImage, buttonText, discountRoot, discountText)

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
    const Discount discount = GridRowPacks::discount();
    discountRoot->SetActive(discount.IsValid());
    discountText->text = fmt::format("{}%", discount.percent);
}

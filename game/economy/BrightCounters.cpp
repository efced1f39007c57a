/*
 * Checks the top popup whenever one is added or removed, and holds the counters only while the top
 * is this object's own popup, a toast or nothing at all.
 */
#include "game/economy/BrightCounters.h"

#include "game/ui/UIManager.h"
#include "game/ui/UIPopupToast.h"

REGISTER(BrightCounters)

void BrightCounters::Created() {
    auto ui = UIManager::Instance();
    if (!ui) return;
    ui->addPopupEvent.Add(this, &BrightCounters::Refresh);
    ui->removePopupEvent.Add(this, &BrightCounters::Refresh);
    Refresh();
}

void BrightCounters::Refresh() {
    auto top = UIManager::Instance()->GetTopPopup();
    const bool isInFront = !top || top->object == object || dynamic_cast<UIPopupToast*>(top);
    if (!isInFront) counters.reset();
    if (isInFront && !counters) counters.emplace();
}

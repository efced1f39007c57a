/*
 * Keeps one request at a time, which a newer one replaces, and shows it through the town's
 * scheduler or through the visit step.
 */
#include "game/town/OutGamePopupRequest.h"

#include "game/core/VisitSteps.h"
#include "game/town/OutGameManager.h"
#include "game/ui/UIManager.h"

VISIT_STEP(RequestedPopup) { return OutGamePopupRequest::Show(); }

void OutGamePopupRequest::Request(std::function<Routine()> show) {
    auto scene = GameManager::GetManager();
    if (!scene) return;
    *pending = std::move(show);
    if (!scene->IsHome()) return scene->GoOutGame();
    UIManager::Instance()->ClosePopupAll();
    scene->Scheduler().Enqueue(Show, "what the player asked for");
}

Routine OutGamePopupRequest::Show() {
    // Emptied before the wait, so that a request made while this one is showing isn't lost.
    if (auto show = std::exchange(*pending, {})) co_await show();
}

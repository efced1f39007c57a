#include "game/events/office/PolarbearEventManager.h"
#include "tests/pilot/Words.h"

// Cubes, as if wishes had brought them: "ice 20".
static const Command ice("ice", [](Pilot&, Words& words) {
    PolarbearEventManager::Instance().AddPoint(Next<int>(words));
    LiveEvent::changed();
});

#include "game/ui/Watcher.h"

REGISTER(Watcher)

Routine Watcher::Watch() {
    co_await NextFrame(); // a new scene has yet to load its modules
    for (;; co_await Seconds(1)) Refresh();
}

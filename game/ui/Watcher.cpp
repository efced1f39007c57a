#include "game/ui/Watcher.h"

REGISTER(Watcher)

Routine Watcher::Watch() {
    co_await NextFrame(); // whoever has made it has yet to say what it shows
    for (;; co_await Seconds(1)) Refresh();
}

/*
 * Looks an icon up in the saved switches; one without an entry counts as on.
 */
#include "game/ui/EventIconActiveStore.h"

#include "game/core/GameManager.h"

MODULE(EventIconActiveStore)

bool EventIconActiveStore::IsActive(const std::string& icon) const {
    auto found = switches->find(icon);
    return found == switches->end() || found->second;
}

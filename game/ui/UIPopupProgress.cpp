/*
 * Holds a CloseBan from its start, so closing waits for End.
 */
#include "game/ui/UIPopupProgress.h"

#include "game/platform/SoundId.h"

REGISTER(UIPopupProgress, bg)

void UIPopupProgress::Initialization() {
    ban.emplace(*this);
    SetCloseSoundEffect(SoundId::NONE);
}

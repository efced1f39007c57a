#include "game/ui/UIPopupProgress.h"

REGISTER(UIPopupProgress, bg)

void UIPopupProgress::Initialization() {
    ban.emplace(*this);
    SetCloseSoundEffect(SoundId::NONE);
}

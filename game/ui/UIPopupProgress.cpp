#include "game/ui/UIPopupProgress.h"

REGISTER(UIPopupProgress, bg)

void UIPopupProgress::Initialization() {
    SetCloseBan(true);
    SetCloseSoundEffect(SoundId::NONE);
}

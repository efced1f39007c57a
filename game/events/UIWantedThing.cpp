/*
 * Shows a wanted block's picture, and both marks together when the thing is there.
 */
#include "game/events/UIWantedThing.h"

#include "game/blocks/BlockInfoManager.h"

REGISTER(UIWantedThing, picture, here, check)

void UIWantedThing::Show(const std::string& blockID, bool isHere) {
    picture->SetPicture(BlockResourceResolver::GetResourceID(blockID));
    here->SetActive(isHere);
    check->SetActive(isHere);
}

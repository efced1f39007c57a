/*
 * Registers the title's manager, which needs no code beyond its header.
 */
#include "game/core/IntroGameManager.h"

REGISTER(IntroGameManager)

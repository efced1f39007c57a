/*
 * Registers the progress ring with its two references, ring and bead.
 */
#include "game/town/workshops/MakingRing.h"

REGISTER(MakingRing, ring, bead)

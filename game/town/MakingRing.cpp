/*
 * Registers the component MakingRing with its fields ring and bead.
 */
#include "game/town/MakingRing.h"

REGISTER(MakingRing, ring, bead)

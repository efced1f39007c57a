#pragma once

#include "engine/base/Enum.h"

// How a value gets from one end to the other. `In` starts softly, `Out` lands softly, `Back` swings past its end,
// `Hold` stays until the time is over.
ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuint,
     OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack, Hold)

// The share of the way that is covered after a share of the time.
float Eased(Ease ease, float share);

#pragma once

#include "engine/scene/Answer.h"
#include "game/economy/Earn.h"
#include "game/server/PostBoxInfo.h"

// Hands over what came by post, also houses, animals and things that were bought before. All of it comes in the same
// save as the note that the player has had it, so it comes once.
class PostBoxPresents {
public:
    // Gives what he has got, without the houses and animals that he had already. It goes on whatever becomes of who
    // asks. An error is a text's key: then the post stays where it is.
    static Answer<Earned> Take(const PostBoxInfo& post);
    // The same without the houses and animals that he has.
    static Rewards WhatHeLacks(Rewards rewards);
    // And without those that wait in his letters. Whoever sends some asks first, or he gets an empty one.
    static Rewards WhatIsNew(Rewards rewards);

private:
    static Earned Give(const PostBoxInfo& post, Rewards rewards);
};

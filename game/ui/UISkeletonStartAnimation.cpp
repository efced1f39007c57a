/*
 * Plays the start once and queues the end as a loop; if only one is named, that one loops, and
 * without a skeleton nothing happens.
 */
#include "game/ui/UISkeletonStartAnimation.h"

#include "engine/animation/Skeleton.h"

REGISTER(UISkeletonStartAnimation, startAnimation, endAnimation)

void UISkeletonStartAnimation::Started() {
    auto skeleton = object->Get<Skeleton>();
    if (!skeleton) return;
    if (!startAnimation.empty()) skeleton->Play(startAnimation, endAnimation.empty() ? Skeleton::Loop : Skeleton::Once);
    if (!endAnimation.empty()) skeleton->Queue(endAnimation, Skeleton::Loop);
}

/*
 * Brings the things of the town to a given step of the story. SetStep puts a thing into the step
 * at once, while Grow lets the change be seen; unless a class has a show of its own, Grow just
 * calls SetStep. What a step means is up to the class: which parts are there, how a character
 * stands and looks, an animator's trigger, a light's colour or a skin. Things enter the registry
 * in Created and leave it in Destroyed, so a class with its own Created has to call this one too.
 */
#include "game/town/OutGameObject.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Steps.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Groups.h"
#include "game/core/JsonTableAsset.h"
#include "game/platform/SoundManager.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/ui/Effect.h"

namespace {

// What can be seen to appear by itself: a group's members rather than the group.
std::vector<SceneObject*> Pieces(const std::vector<SceneObject*>& parts) {
    std::vector<SceneObject*> pieces;
    for (SceneObject* part : parts) {
        // A part with components, or without children, counts as a whole. A bare group gives way
        // to its active children, one level down and no further.
        if (!part->Components().empty() || !part->ChildCount())
            pieces.push_back(part);
        else
            for (SceneObject* child : part->Children())
                if (child->Active()) pieces.push_back(child);
    }
    return pieces;
}

Vec2 Middle(const std::vector<SceneObject*>& pieces) {
    Vec2 sum;
    for (SceneObject* piece : pieces) sum += piece->WorldPosition();
    // Needs at least one piece, or it would divide by zero. Spots keeps to that, since a new group
    // gets its first piece at once.
    return sum / float(pieces.size());
}

// Where there is something to be seen of them. Those that stand apart, such as door signs, have each a spot of their
// own.
std::vector<Vec2> Spots(const std::vector<SceneObject*>& pieces) {
    constexpr float near = 2;
    std::vector<std::vector<SceneObject*>> groups;
    for (SceneObject* piece : pieces) {
        // Measured from the middle of the group so far, which moves with each new piece, so the
        // order matters. On a line, pieces at 0 and 1.5 join with their middle at 0.75; one at 2.5
        // is 1.75 away and joins them, while one at 3 would start a group of its own.
        auto isNear = [piece](auto& group) { return (Middle(group) - piece->WorldPosition()).Length() < near; };
        const auto group = std::ranges::find_if(groups, isNear);
        (group == groups.end() ? groups.emplace_back() : *group).push_back(piece);
    }
    std::vector<Vec2> spots;
    std::ranges::transform(groups, std::back_inserter(spots), Middle);
    return spots;
}

// From the ground to its own size, and a little beyond on the way.
Tween PopUp(SceneObject& piece, float delay) {
    const Vec2 size = piece.scale;
    // Set right away and not by the tween, or the piece would stand there at full size during its
    // delay. Its own size has to be read before.
    piece.scale = {0, 0};
    auto show = [&piece, size](float share) { piece.scale = size * share; };
    return Tween::Value(piece, 0, 1.08f, 0.2f, show).With(Ease::OutQuad).Delay(delay).Then([&piece, show] {
        Tween::Value(piece, 1.08f, 1, 0.12f, show);
    });
}

} // namespace

MEMBERS(CharacterStepInfo, step, positionX, positionY, scaleX, scaleY, layerOrder, animationName, skinName)

REGISTER(OutGameObject, outGameObjectID, uiRoot)
REGISTER(OutGameObjectWithTargets)
REGISTER(OutGameObjectWithCharacter, characterStepInfosKey)
REGISTER(OutGameObjectWithAnimator, animator)
REGISTER(OutGameObjectWithLight, light, lightSteps)
REGISTER(OutGameObjectWithSkeleton, skeleton)

void OutGameObject::Created() { OutGameObjectRegistry::Instance().Register(*this); }

void OutGameObject::Destroyed() { OutGameObjectRegistry::Instance().Unregister(*this); }

SceneObject& OutGameObject::UIRoot() {
    // The root found earlier may have been switched off with its part by a step, so an active one
    // is looked for again.
    if (!uiRoot || !uiRoot->ActiveInTree()) uiRoot = object->FindActive("UI Root");
    // With no active root the object gets a new one, so callers have a place to hang things on in
    // any case.
    if (!uiRoot) uiRoot = &object->AddChild("UI Root");
    return *uiRoot;
}

Routine OutGameObject::Grow(int step) {
    SetStep(step);
    co_return;
}

void OutGameObjectWithTargets::SetStep(int step) { Steps::Set(*object, step); }

Routine OutGameObjectWithTargets::Grow(int step) {
    Steps::Change change;
    Steps::Set(*object, step, &change);
    const auto pieces = Pieces(change.coming);
    // If nothing new comes, the dust rises where the old parts go.
    const auto spots = Spots(pieces.empty() ? Pieces(change.going) : pieces);
    for (Vec2 spot : spots) ShowEffect("fx_TownDust", spot);
    // Each old part shrinks a little, is switched off and then gets its size back, so that it is
    // whole if a later step shows it again.
    for (SceneObject* old : change.going)
        Tween::Scale(*old, 0.9f, 0.12f).Then([old, size = old->scale] {
            old->SetActive(false);
            old->scale = size;
        });

    // Up to 9 pieces follow each other by 0.08 seconds; more of them share 0.8 seconds, so 19 come
    // 0.04 apart and a big change doesn't drag on.
    const float apart = std::min(0.08f, 0.8f / float(pieces.size() + 1)); // seconds
    for (size_t i = 0; i < pieces.size(); ++i) PopUp(*pieces[i], 0.1f + apart * float(i));
    // The last piece reaches its largest size 0.3 seconds after the first delay began, plus the
    // gaps between the pieces. The wait is one gap longer, so the stars come when everything is
    // up.
    co_await Seconds(0.3f + apart * float(pieces.size()));
    for (Vec2 spot : spots) ShowEffect("fx_TownStars", spot + Vec2{0, 0.8f});
    SoundManager::PlayEffect(SoundId::EFFECT_clear_light);
}

// What a step doesn't say is as in the one before, also when the town opens in it.
static std::vector<CharacterStepInfo> ReadSteps(const std::string& key) {
    std::vector<CharacterStepInfo> steps;
    Json said = Json::object();
    for (const Json& row : Table<Json>(key)) {
        // Each row overwrites only the keys it has. If step 1 sets positionX to 2 and step 2 gives
        // just an animation, step 2 still has 2. Rows therefore have to be in the order of the
        // steps.
        said.update(row);
        ReadExactly([&] { ReadValue(said, steps.emplace_back()); });
    }
    return steps;
}

void OutGameObjectWithCharacter::SetStep(int step) {
    // The table is read when the first step is set and kept from then on.
    if (characterStepInfos.empty() && !characterStepInfosKey.empty())
        characterStepInfos = ReadSteps(characterStepInfosKey);
    const auto row = std::ranges::find(characterStepInfos, step, &CharacterStepInfo::step);
    SceneObject* character = object->Find("spine");
    // The step has to match a row exactly; one without a row leaves the character as he is.
    if (row == characterStepInfos.end() || !character) return;
    // A coordinate that no row has given yet stays as it is in the scene.
    character->position = {row->positionX.value_or(character->position.x),
                           row->positionY.value_or(character->position.y)};
    character->scale = {row->scaleX.value_or(character->scale.x), row->scaleY.value_or(character->scale.y)};
    if (auto group = character->Get<SortingGroup>(); group && row->layerOrder) group->order = *row->layerOrder;
    auto skeleton = character->Get<Skeleton>();
    if (!skeleton) return;
    if (!row->skinName.empty() && row->skinName != skeleton->skin) skeleton->SetSkin(row->skinName);
    // Whoever does that already goes on with it.
    const auto playing = skeleton->Current();
    if (!row->animationName.empty() && (!playing || playing->animation != row->animationName))
        skeleton->Play(row->animationName, Skeleton::Loop);
}

Routine OutGameObjectWithCharacter::Grow(int step) {
    ShowEffect("fx_TownDust", UIRoot().WorldPosition());
    SetStep(step);
    co_return;
}

void OutGameObjectWithAnimator::Created() {
    OutGameObject::Created();
    // The animator is off except for half a second after each SetStep.
    if (animator) animator->SetEnabled(false);
}

void OutGameObjectWithAnimator::SetStep(int step) {
    if (!animator) return;
    animator->SetEnabled(true);
    // Back to the beginning, so the result doesn't depend on the step before. Step 0 is that
    // beginning and needs no trigger; step 3 sets the trigger "3".
    animator->Rebind();
    if (step != 0) animator->SetTrigger(std::to_string(step));
    // An earlier countdown would cut the new step short: if it came 0.4 seconds after the last
    // one, the animator would go off after 0.1.
    switchingOff.Stop();
    switchingOff = StartRoutine(SwitchOff());
}

Routine OutGameObjectWithAnimator::SwitchOff() {
    co_await Seconds(0.5);
    if (animator) animator->SetEnabled(false);
}

void OutGameObjectWithLight::Created() {
    OutGameObject::Created();
    // Has to be read before a step changes the colour, since step 0 brings it back.
    if (light) originColor = light->color;
}

void OutGameObjectWithLight::SetStep(int step) {
    // The list begins with step 1, so step 2 takes lightSteps[1]. A step beyond the list leaves
    // the light as it is, and a negative one isn't allowed for.
    if (light && step <= int(lightSteps.size())) light->color = step == 0 ? originColor : lightSteps[size_t(step) - 1];
}

void OutGameObjectWithSkeleton::SetStep(int step) {
    if (!skeleton) return;
    const auto& skins = Figure::Find(skeleton->figure).skins;
    // The step counts through the skins in the order in which the figure holds them, from 0. A
    // negative step would reach before the first.
    skeleton->SetSkin(step < int(skins.size()) ? (skins.begin() + step)->first : "");
}

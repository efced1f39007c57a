/*
 * Shows and hides the parts of an object as its step number changes, and builds a part only when a
 * step in its range is set. Add leaves an inactive, empty placeholder for each part, which Make
 * later swaps for the built object at the same sibling index. Set applies a step here and hands it
 * on to the Steps further down the tree.
 */
#include "engine/scene/Steps.h"

REGISTER(Steps, step)

void Steps::Add(std::string_view steps, const LayoutSource& part) {
    const auto dash = steps.find('-');
    const int first = std::atoi(steps.data());
    const int last = dash == steps.npos ? first : dash + 1 == steps.size() ? 1 << 30 : std::atoi(&steps[dash + 1]);
    SceneObject& place = object->AddChild("");
    place.SetActive(false);
    parts.push_back({first, last, part, &place});
}

void Steps::Started() {
    if (!set) Set(step);
}

void Steps::Make(Part& part) {
    SceneObject& made = object->AddChild(LayoutBuilder().Build(part.source));
    if (part.object) {
        made.SetSiblingIndex(part.object->SiblingIndex());
        part.object->DestroyNow();
    }
    part.object = &made;
    part.made = true;
}

void Steps::Set(int to, Change* change) {
    step = to;
    set = true;
    std::vector<SceneObject*> changed;
    for (Part& part : parts) {
        const bool there = part.first <= step && step <= part.last, stays = !there && change;
        // Skips parts that already stand as wanted, and those outside their range that were never
        // made. A part left on for change still counts as active, so a later Set without change
        // switches it off.
        if (part.object && there == (part.made && part.object->Active())) continue;
        if (there && (!part.made || !part.object)) Make(part); // also what has gone for good, such as mist
        if (!part.object) continue;
        if (!stays) part.object->SetActive(there);
        // Steps inside a part that has just come are set along with it, without entries of their
        // own in change.
        if (there) Set(*part.object, step);
        if (change) (there ? change->coming : change->going).push_back(part.object);
        changed.push_back(part.object);
    }
    for (SceneObject* child : object->Children())
        if (child->Active() && std::ranges::find(changed, child) == changed.end()) Set(*child, step, change);
}

void Steps::Set(SceneObject& object, int step, Change* change) {
    if (auto steps = object.Get<Steps>()) return steps->Set(step, change);
    for (SceneObject* child : object.Children()) Set(*child, step, change);
}

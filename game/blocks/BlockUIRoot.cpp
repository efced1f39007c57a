/*
 * Makes the extra objects over a block from layouts, orders them by priority, and finds them again
 * by name to switch them on or off.
 */
#include "game/blocks/BlockUIRoot.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"

REGISTER(BlockUIRoot)

BlockUI& BlockUIRoot::MakeBlockUI(const std::string& name) {
    SceneObject& made = Layouts::Create("blocks/" + name, object);
    made.name = name;
    auto& ui = made.GetOrAdd<BlockUI>();
    // With a negative priority it goes before all siblings of this object, and needs the scale
    // that it no longer inherits.
    if (ui.priority < 0) {
        made.SetParent(object->Parent());
        made.SetSiblingIndex(0);
        made.scale = object->scale;
        return ui;
    }
    int index = 0;
    // Equal priorities keep the order of their making: beside 0, 5 and 7, a new 5 gets index 2.
    for (SceneObject* other : object->Children())
        index += other != &made && other->Get<BlockUI>()->priority <= ui.priority;
    made.SetSiblingIndex(index);
    return ui;
}

void BlockUIRoot::BlockUIActive(const std::string& name, bool on) {
    SceneObject* known = object->Find(name);
    // Those with a negative priority hang there.
    if (!known) known = object->Parent()->Find(name);
    if (!known && !on) return;
    BlockUI& ui = known ? *known->Get<BlockUI>() : MakeBlockUI(name);
    if (ui.IsActive() != on) on ? ui.On() : ui.Off();
}

void BlockUIRoot::RemoveBlockUI(BlockUI* ui) {
    if (!ui) return;
    SceneObject* gone = ui->object;
    gone->name.clear(); // nobody finds it any more
    Tween::Fade(*gone, 0, 0.25f).Then([gone] { gone->Destroy(); });
}

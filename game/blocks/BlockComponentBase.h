#pragma once

#include "game/blocks/Block.h"
#include "game/blocks/BlockActions.h"
#include "game/blocks/BoardScene.h"
#include "game/ui/UIButtonController.h"

// What blocks do lies in their components. One implements the interfaces of BlockActions.h for what it takes part in,
// and allows or forbids other things to its block through the block's states.
class BlockComponentBase : public Component {
    COMPONENT(BlockComponentBase, Component)

public:
    Block& GetBlock() const { return *block; }

    // After a change that the inspector shows.
    void RefreshInspector() const;
    // While the inspector describes the block: something that the player can do with it.
    UIButtonController& AddButton(int priority, const std::string& name, ButtonColor color, const std::string& text,
                                  std::function<void()> action) const;

protected:
    // Most begin with the block's first frame, when it has its place and what was saved of it. Some are needed earlier.
    enum class ComponentInitTiming { Created, FirstFrame };
    virtual ComponentInitTiming InitTiming() const { return ComponentInitTiming::FirstFrame; }
    virtual void Initialize() {}
    virtual void Deinitialize() {}

    // Both last until the component ends.
    void Raise(BlockState& state, int by = 1);
    void Lower(BlockState& state, int by = 1) { Raise(state, -by); }
    // What the block can't do until it is let go.
    void Hold(const std::vector<BlockState*>& states, int by = 1);
    void LetGo();

    // What covers a block holds back nearly all that it can do.
    void Cover();

    // Says a few words above the block.
    void ShowMessage(const std::string& textKey) const;

    void Created() final;
    void Started() final;
    void Destroyed() final;

    Block* block = nullptr; // on the same object

private:
    void InitializeOnce();

    OrderedMap<BlockState*, int> raised;
    std::vector<std::pair<BlockState*, int>> held;
    bool accepted = false, initialized = false;
};

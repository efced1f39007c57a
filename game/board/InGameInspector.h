#pragma once

#include "engine/ui/Label.h"
#include "game/blocks/BlockRenderer.h"
#include "game/blocks/BoardScene.h"
#include "game/core/Modules.h"
#include "game/core/UITimeText.h"

// The card below the board that describes the selected block. What it says comes from the block's components: of each
// part that is shown, the one with the highest priority.
class InGameInspector : public Component, public IInGameInspector, public IManagerModule {
    COMPONENT(InGameInspector, Component)

public:
    static InGameInspector* Instance() { return dynamic_cast<InGameInspector*>(BoardScene::inspector.Get()); }

    void ConnectBlock(Block& block) override;
    void DisconnectBlock() override;
    bool IsConnectBlock(const Block& block) const override { return connectedBlock == &block; }
    void Refresh() override;

    void SetIcon(int priority, std::shared_ptr<BlockRenderInfo> info, bool clickable,
                 std::function<void()> click) override;
    void SetTitle(int priority, const std::string& text) override;
    void SetText(int priority, const std::string& text) override;
    void SetExpiryTime(int priority, const CountdownTimer& timer, const std::string& text) override;
    void AddButton(int priority, SceneObject& button) override;
    void ClearButtons() override;
    SceneObject& VolatilityRoot() override { return *volatilityRoot; }

private:
    void Created() override;
    void Started() override;
    void OnClickIcon();

    // Whether something of this priority may take the place of what is there.
    bool Take(int& current, int priority);
    void SetVisible(bool visible);
    void ShowInfoSign();
    void ClearAll();

    Ref<SceneObject> enableRoot, disableRoot; // with a block and without; the second one only until there is a bag
    Ref<BlockRenderer> icon;
    Ref<SceneObject> infoIcon, jewelIcon; // one of them is there while a click tells more
    Ref<SceneObject> volatilityRoot;
    Ref<Label> title, infoText, timeText;
    Ref<UITimeText_PauseTimer> timeRoot;
    Ref<SceneObject> buttonRoot;

    Ref<Block> connectedBlock;
    int iconPriority = 0, titlePriority = 0, infoPriority = 0;
    std::function<void()> clickAction;
    CountdownTimer timer;
    struct PlacedButton {
        int priority;
        Ref<SceneObject> object;
    };
    std::vector<PlacedButton> buttons; // the highest priority first
};

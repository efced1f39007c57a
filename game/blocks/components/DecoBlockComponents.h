#pragma once

#include "game/blocks/BlockComponentBase.h"

// Boards nailed over a block: nobody sees what it is. A merge right beside it leaves only cobwebs of them.
class SealDecoBlockComponent : public BlockComponentBase, public IOnGrid, public IOnSaveAndLoad, public IOnSelect {
    COMPONENT(SealDecoBlockComponent, BlockComponentBase)

public:
    void OnConnect(IInGameGrid& grid) override;
    void OnDisconnect() override {}
    std::optional<ComponentSaveData> OnSave() override {
        return ComponentSaveData{{{"SealDecoBlockComponent", "SealDeco"}}};
    }
    void OnLoad(const ComponentSaveData&) override {}
    void OnSelect() override;

private:
    ComponentInitTiming InitTiming() const override { return ComponentInitTiming::Created; }
    void Initialize() override;
    void Deinitialize() override;
    void OnMerge(GridPoint cell);

    std::string picture;
    Ref<SceneObject> sign;
};

// Cobwebs over a block. It can't be moved or used until the same is dropped on it.
class HindranceDecoBlockComponent : public BlockComponentBase,
                                    public IOnGrid,
                                    public IOnSaveAndLoad,
                                    public IOnSelect,
                                    public IOnMergeSuccess {
    COMPONENT(HindranceDecoBlockComponent, BlockComponentBase)

public:
    void OnConnect(IInGameGrid& grid) override;
    void OnDisconnect() override {}
    std::optional<ComponentSaveData> OnSave() override {
        return ComponentSaveData{{{"HindranceDecoBlockComponent", "HindranceDeco"}}};
    }
    void OnLoad(const ComponentSaveData&) override {}
    void OnSelect() override;
    void OnMergeSuccess(Block& made) override;

    inline static Event<> torn; // by a merge

private:
    ComponentInitTiming InitTiming() const override { return ComponentInitTiming::Created; }
    void Initialize() override;
    void Deinitialize() override;

    std::string picture;
};

#pragma once

#include "game/blocks/BlockComponentBase.h"

class CreateBlockComponent;

// Says when a producer makes a block, and marks one that can.
class CreateTypeComponent : public BlockComponentBase {
    COMPONENT(CreateTypeComponent, BlockComponentBase)

protected:
    ComponentInitTiming InitTiming() const override { return ComponentInitTiming::Created; }
    void Initialize() override;
    virtual void OnStatusChange(bool canCreate) = 0;

    CreateBlockComponent* creator = nullptr; // on the same object
};

// With each tap, for energy.
class CreateTypeTabComponent : public CreateTypeComponent, public IOnDoubleTap {
    COMPONENT(CreateTypeTabComponent, CreateTypeComponent)

public:
    void OnDoubleTab() override;

private:
    void OnStatusChange(bool canCreate) override;
    int Energy() const;
};

// By itself, as soon as one of the cells around it is free.
class CreateTypeAutoComponent : public CreateTypeComponent, public IOnGrid, public IOnChangeGridPoint {
    COMPONENT(CreateTypeAutoComponent, CreateTypeComponent)

public:
    void OnConnect(IInGameGrid& grid) override;
    void OnDisconnect() override;
    void OnChangeGridPoint(GridPoint, GridPoint) override { AllEmptyGridToCreateBlock(); }

private:
    void Initialize() override;
    void OnStatusChange(bool canCreate) override;
    void AllEmptyGridToCreateBlock();
    bool IsBeside(GridPoint cell) const;
    void OnVacated(GridPoint cell);
    Routine CreateNextFrame(GridPoint cell);
};

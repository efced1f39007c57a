#pragma once

#include "game/blocks/BlockComponentBase.h"
#include "game/core/DayMark.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/core/UserInfoSaveData.h"

// What keeps gifts a surprise: some time between two of them, and only so many films a day.
class GiftDecoUserData : public Singleton<GiftDecoUserData>, public ISaveLoad {
public:
    void RecordCreation() { *lastCreation = Instant::Now(); }
    bool IsCreatedRecently() const;
    void CountAdOpen() { adOpenings->Set(adOpenings->Get() + 1); }
    bool IsAdLimitReached() const;

private:
    Saved<Since> lastCreation{*this, "Main_GiftDecoLastCreate"};
    Saved<DailyValue<int>> adOpenings{*this, "Main_GiftDecoADCount"};
};

// Now and then a merge of such blocks brings a gift as well.
class CreateGiftBlockComponent : public BlockComponentBase, public IOnMergeSuccess {
    COMPONENT(CreateGiftBlockComponent, BlockComponentBase)

public:
    void OnMergeSuccess(Block& made) override;
};

struct GiftDecoInfo {
    RECORD(GiftDecoInfo)
    CountdownTimer timer;
    int jewelPrice = 0; // or 0: not for jewels
    bool adAvailable = false;
};

// A block in gift paper, which the player opens for a film or for jewels. Otherwise a coin is all that is left of it.
class GiftDecoBlockComponent : public BlockComponentBase, public IOnSaveAndLoad, public IOnSelect {
    COMPONENT(GiftDecoBlockComponent, BlockComponentBase)

public:
    static constexpr int GiftDecoMaxCount = 3;
    static int GiftDecoCount() { return count; }

    void SetGiftDecoInfo(const GiftDecoInfo& its) { info = its; }
    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;
    void OnSelect() override;

private:
    ComponentInitTiming InitTiming() const override { return ComponentInitTiming::Created; }
    void Initialize() override;
    void Deinitialize() override;
    Routine Watch();

    bool CanOpen() const;
    Routine OpenWithAd();
    void AskForJewels();
    void OpenWithJewels();
    void Open(BubbleGetKind by);
    void AskToThrowAway();
    void TurnIntoCoin();

    inline static int count = 0;
    std::optional<GiftDecoInfo> info;
};

#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/ProgressBar.h"
#include "game/town/workshops/BlockChangerManager.h"
#include "game/town/workshops/BlockCreaterManager.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Watcher.h"

// The bubble over a workshop in the town.
class WorkshopMark : public Component {
    COMPONENT(WorkshopMark, Component)

public:
    void ShowSoon(const std::string& blockID) { Show(0, blockID); }
    void ShowIdle(bool hasWork);
    void ShowMaking(double shareLeft);
    void ShowDone(const std::string& blockID) { Show(3, blockID); }
    void SetNew(bool isNew) { fresh->SetActive(isNew); }

private:
    void Show(int state, const std::string& blockID = "");

    Ref<Image> coming, done; // pictures of what it makes
    Ref<ProgressBar> making;
    Ref<SceneObject> work, fresh;
};

// Says what a workshop that opens soon waits for.
class BlockCreaterAndChangerNotice : public Component {
    COMPONENT(BlockCreaterAndChangerNotice, Component)

public:
    void Initialization(const std::string& workshopID, const std::string& blockID);

private:
    void OnClick();
    std::string id;
};

// Gives what is done, with a tap.
class BlockCreater : public Watcher {
    COMPONENT(BlockCreater, Watcher)

public:
    void Initialization(const BlockCreaterInfo& creater) { info = &creater; }
    const BlockCreaterInfo* Info() const { return info; }
    // While it makes something.
    UIPopupBase* OpenPopup();

private:
    void Refresh() override;
    void OnClick();
    bool Collect();
    std::string SeenKey() const { return "BlockCreaterFirstCheck_" + info->blockCreaterID; }

    const BlockCreaterInfo* info = nullptr;
    double collectedAt = -1;
};

// Leads to the workbench.
class BlockChanger : public Watcher {
    COMPONENT(BlockChanger, Watcher)

public:
    void Initialization(const BlockChangerInfo& changer) { info = &changer; }
    const BlockChangerInfo* Info() const { return info; }

private:
    void Refresh() override;
    void OnClick();
    const BlockChangerInfo* info = nullptr;
};

/*
 * Keeps the teacher's wishes on the line up to date. Changes of the event refresh it at once,
 * while changes of wanted blocks on the board only set a flag that LateUpdate clears, so many in
 * one frame cost one Refresh. Refresh rebuilds the row from the open list, or hides it all.
 */
#include "game/events/apprentice/ApprenticeOnLine.h"

#include "engine/scene/Layout.h"
#include "game/board/BlockCountHelper.h"
#include "game/board/InGameGrid.h"
#include "game/core/TextHelper.h"
#include "game/events/UIWantedThing.h"
#include "game/events/apprentice/TrainingEventManager.h"

REGISTER(UITrainingOnLine, title, pay, things, bring, OnClick)

static TrainingEventManager& Training() { return TrainingEventManager::Instance(); }

void UITrainingOnLine::Started() {
    LiveEvent::changed.Add(this, [this] { Refresh(); });
    InGameGrid::Instance()->GetGridMap().blocksChanged.Add(
        this, [this](auto& blockID) { hasChanged |= std::ranges::count(Training().WantedBlocks(), blockID) > 0; });
    Refresh();
}

void UITrainingOnLine::LateUpdate() {
    if (std::exchange(hasChanged, false)) Refresh();
}

void UITrainingOnLine::Refresh() {
    auto list = Training().IsOn() ? Training().CurrentRoundData() : nullptr;
    object->SetActive(list != nullptr);
    if (!list) return;
    title->text = TextHelper::GetText(Training().TrainingEventInfo().teacher + "_title");
    things->DestroyChildren();
    std::string coins;
    int step = list->CurrentStep();
    const auto lacking = Training().WantedBlocks();
    for (auto& blockID : lacking) {
        const bool isHere = BlockCountHelper::CountUsableBlocks(blockID) > 0;
        Layouts::Create("WantedThing", things).Get<UIWantedThing>()->Show(blockID, isHere);
        // Pays go by the order of bringing, not by the thing: with pays 10, 20, 30, one thing
        // brought and both others here, it reads "20 + 30".
        if (isHere) coins += (coins.empty() ? "" : " + ") + std::to_string(list->stepCoinReward.at(step++));
    }
    // Four things need 72 * 4 + 32 = 320; up to three keep 284.
    object->size.x = std::max(284.f, 72 * float(lacking.size()) + 32);
    bring->SetActive(list->IsComplete() || !coins.empty());
    bring->Find("Coin")->SetActive(!coins.empty());
    pay->text = coins.empty() ? TextHelper::GetText("goods_get") : coins;
}

void UITrainingOnLine::OnClick() { Training().Open(); }

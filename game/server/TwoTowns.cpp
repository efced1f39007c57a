/*
 * Asks the player whether he stays with the town he has here or goes to another one, showing the
 * day and the goods of each. ChooseTown repeats the popup until one of its two buttons is pressed,
 * and just reports the choice: it loads and saves nothing.
 */
#include "game/server/TwoTowns.h"

#include "game/core/Features.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"

// As he knows it: by the day of the story, and by what he has.
static std::string Describe(const char* text, const SaveDataManager::Texts& town) {
    std::string all = TextHelper::GetFormatText(text, Features::dayNumberIn(town));
    for (auto kind : {UserGoodsKind::Jewel, UserGoodsKind::Coin})
        all += fmt::format("  <sprite name={}> {}", NameOf(kind),
                           NumberFormatHelper::Format(GoodsManager::GetGoodsIn(town, kind)));
    return all;
}

static void FillQuestion(UIPopupSystem& box, const std::string& text, std::shared_ptr<std::optional<bool>> choice) {
    // The callbacks outlive this function, so they hold their own share of `choice`. It is set
    // before closing, because ChooseTown looks at it as soon as the popup is gone.
    auto choose = [&](bool stays) {
        return Callback<>(&box, [&box, choice, stays] {
            *choice = stays;
            box.Close();
        });
    };
    box.SetTitle(TextHelper::GetText("noti")).SetInfo(text).SetEnableBGTouch(false);
    box.object->Find("Panel/Close")->SetActive(false);
    box.SetCloseButton(true, "stay_here").SetOnClickCloseButton(choose(true));
    box.SetOKButton(true, "go_there").SetOnClickOkButton(choose(false));
}

// `staysHere` is a reference that is written at the very end, so the caller's variable must live
// until the routine is done.
Routine ChooseTown(SaveDataManager::Texts there, bool& staysHere) {
    const std::string text = TextHelper::GetText("two_towns") + "\n\n" +
                             Describe("two_towns_here", SaveDataManager::Instance().GetAll()) + "\n" +
                             Describe("two_towns_there", there);
    // Empty means no answer yet. The loop tests for that and not for the value, so "go_there",
    // which stores false, ends it too.
    const auto choice = std::make_shared<std::optional<bool>>();
    while (!*choice) { // the back key says nothing
        const Ref<UIPopupBase> question =
            UIManager::Instance()->OpenPopup<UIPopupSystem>([&](auto& box) { FillQuestion(box, text, choice); });
        co_await WaitForPopupClose(question);
    }
    staysHere = **choice;
}

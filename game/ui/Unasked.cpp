#include "game/ui/Unasked.h"

#include "engine/base/DateTime.h"
#include "engine/input/Input.h"
#include "game/core/Features.h"
#include "game/core/SceneManager.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"

// Of the device's uptime: the timers' clock goes back where it was ahead at the start.
static PerRun<TimeSpan> restsUntil;

bool Unasked::May() { return isWanted() && Uptime::Now().time >= *restsUntil; }

void Unasked::Rest(int minutes) {
    *restsUntil = std::max(*restsUntil, Uptime::Now().time + TimeSpan{minutes * TimeSpan::minute});
}

bool Unasked::IsFree() {
    auto ui = UIManager::Instance();
    return ui && ui->GetSafeArea()->Active() && !ui->IsOpenPopup() && !UIDialog::Current() &&
           !Features::isTutorialPlaying() && !Features::isCutscenePlaying() && !SceneManager::Instance()->IsCovered();
}

Routine Unasked::Show(std::function<UIPopupBase*()> open) {
    if (!May()) co_return;
    auto isReady = [] { return IsFree() && Input::Fingers().empty(); };
    if (!isReady()) co_await Until(isReady);
    // A quest that he has finished meanwhile is celebrated first. After that it's this one's turn again.
    const bool isBusy = UIManager::Instance()->object->Find("InputBan")->Active();
    Ref<UIPopupBase> popup = May() && !isBusy ? open() : nullptr;
    if (!popup) co_return;
    co_await WaitForPopupClose(popup);
    Rest(15);
}

/*
 * Does the words behind a tapped tool and tells how it went. Words with a question mark go to the
 * list first, which comes back here through a button whose words are complete. The rest run
 * through DoCheats, and either their error, the title or whatever has newly opened is the answer.
 * The layout with these tools is made anew at the start of each scene, but its switch is static
 * and so carries over.
 */
#include "game/makers/UIDebugButton.h"

#include "engine/scene/Layout.h"
#include "game/core/GameManager.h"
#include "game/makers/UIPopupDebugModeTester.h"
#include "game/makers/Words.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(UIDebugButton, name, does, Tap)
REGISTER(DebugMode, content)

void UIDebugButton::Tap() {
    const std::string title = name, words = does; // the list may show something else now
    if (const size_t open = words.find('?'); open != words.npos) {
        UIPopupDebugModeTester::Ask(title, words);
        return;
    }
    std::string what = title;
    auto ui = UIManager::Instance();
    // Taken before the list closes and the words run, to be compared with what is on top
    // afterwards.
    const Ref<UIPopupBase> before = ui->GetTopPopup();
    if (auto list = object->GetAbove<UIPopupDebugModeTester>(); list && list->IsAsking()) list->Close();
    try {
        DoCheats(words);
        const auto top = ui->GetTopPopup();
        if (top != before && !dynamic_cast<UIPopupDebugModeTester*>(top))
            while (auto list = ui->FindPopup<UIPopupDebugModeTester>()) list->Close();
        if (top != before || (before && !ui->FindPopup<UIPopupBase>())) return; // what he sees now says enough
    } catch (const std::exception& error) {
        // Words before the failing one in the same line have been done by then and stay done.
        what = error.what();
    }
    ShortMessage::Show(what, 30, 2).SetFullScreenMode(ShortMessage::Bottom);
}

void DebugMode::Created() {
    // A new scene brings a new layout, which takes up the state of the last one here.
    Show();
    keys.toggle.performed.Add(this, [this](Vec2) {
        DebugEnable = !DebugEnable;
        Show();
    });
    keys.Enable();
}

static const bool connected = [] {
    GameManager::sceneStarted.Add([](GameManager&) {
        Layouts::AddFolder(Content::Path("makers", "layouts"));
        if (auto ui = UIManager::Instance()) Layouts::Create("DebugMode", ui->MessageRoot());
    });
    return true;
}();

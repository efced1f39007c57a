/*
 * Words of a play that open, ask about or batter the user interface. Each Command or Query
 * registers its name when it is constructed, before any play runs, and its function reads its
 * arguments from the words left in the line. Those that need the scene's UIManager get it through
 * Ui, which turns a missing one into an error of the play.
 */
#include "engine/base/Random.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Time.h"
#include "engine/ui/Button.h"
#include "game/core/AppEventName.h"
#include "game/economy/Earn.h"
#include "game/economy/Pay.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "tests/pilot/Pilot.h"
#include "tests/pilot/Words.h"

// Asked anew at each call, since the scene may have changed in between.
static UIManager& Ui() {
    if (auto manager = UIManager::Instance()) return *manager;
    throw PlayError("the scene has no UIManager");
}

// Without a popup the answer is "none", but in a scene without a manager the question itself
// fails.
static const Query popup("popup", [](Words&) {
    auto top = Ui().GetTopPopup();
    return top ? top->object->name : "none";
});

// Four fingers at a time, on whatever buttons there are.
static void Mash(Pilot& pilot, double seconds) {
    using Phase = Input::Touch::Phase;
    Random chance(uint64_t(pilot.Now().ticks));
    // The wait stands in the loop's head so that continue passes through it too; otherwise time
    // would stand still while there are no buttons.
    for (const double end = Time::realNow + seconds; Time::realNow < end; pilot.Wait(chance.Range(0.f, 0.4f))) {
        pilot.Look(); // or what has just opened doesn't cover what lies below it
        std::vector<Vec2> places;
        for (Button* button : World::Current().root.AllBelow<Button>()) {
            const Vec2 at = Camera::MainView() * button->object->WorldCentre();
            if (Rect{{}, Screen::size}.Contains(at)) places.push_back(at);
        }
        if (places.empty()) continue;
        Vec2 fingers[4];
        // Each finger chooses for itself, so several may land on one button.
        for (Vec2& at : fingers) at = places[size_t(chance.Range(0, int(places.size())))];
        // All four go down in one frame and up in the next, at the same places.
        for (Phase phase : {Phase::Down, Phase::Up}) {
            for (int i = 0; i < 4; ++i) Input::Add(Input::Touch{phase, i, fingers[i]});
            pilot.Step();
        }
    }
}

static const Command commands[]{
    // For so many seconds: "mash 10".
    {"mash", [](Pilot& pilot, Words& words) { Mash(pilot, Next<double>(words)); }},
    {"message", [](Pilot&, Words& words) { Ui().ShowMessage(Rest(words)); }},
    {"ask", // for 25 jewels
     [](Pilot&, Words& words) {
         Question question(Rest(words), "buy");
         question.picture = "Tulip";
         question.price = Price{UserGoodsKind::Jewel, 25}.ToText();
         Ui().Ask(question, [] {});
     }},
    {"say", // "say bottom TEXT", or at a point of the canvas
     [](Pilot&, Words& words) {
         // After "at" come two numbers and then the text, as in "say at 100 50 Hello", so they
         // must be read before Rest takes what is left. Any other first word means the bottom.
         auto place = Next<std::string>(words);
         Vec2 at;
         if (place == "at") words >> at.x >> at.y;
         auto& message = ShortMessage::Show(Rest(words), 36, 2);
         place == "at" ? message.SetLocalPosition(at) : message.SetFullScreenMode(ShortMessage::Bottom);
     }},
    // "dialog DialogExcel.Tutorial_Normal, Shop_02"
    {"dialog", [](Pilot&, Words& words) { UIDialog::Play(Rest(words)); }},
    // fly {"goods": [{"goodsType": "Coin", "count": 5}]}
    {"fly",
     [](Pilot&, Words& words) {
         Earn(FromText<Rewards>(Rest(words)), EarnPlacement::MAILBOX, [] { return true; }).Fly(Vec2());
     }},
    {"toast", [](Pilot&, Words& words) { Ui().ToastMessage(Rest(words)); }},
    {"progress", [](Pilot&, Words& words) { Ui().SetProgressOn(Next<std::string>(words) == "on"); }},
};

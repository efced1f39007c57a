#include "game/ui/UIManager.h"
#include "tests/pilot/Words.h"

static UIManager& Ui() {
    if (auto manager = UIManager::Instance()) return *manager;
    throw PlayError("the scene has no UIManager");
}

static const Query popup("popup", [](Words&) {
    auto top = Ui().GetTopPopup();
    return top ? top->object->name : "none";
});

static const Command commands[]{
    {"open",
     [](Pilot&, Words& words) {
         auto key = Next<std::string>(words);
         if (!Ui().OpenPopup<UIPopupBase>(key)) throw PlayError("no popup can be made of it");
     }},
    {"message", [](Pilot&, Words& words) { Ui().ShowMessage(Rest(words)); }},
    {"toast", [](Pilot&, Words& words) { Ui().ToastMessage(Rest(words)); }},
    {"progress", [](Pilot&, Words& words) { Ui().SetProgressOn(Next<std::string>(words) == "on"); }},
};

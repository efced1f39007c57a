#include "game/events/office/PolarbearEventManager.h"
#include "tests/pilot/Words.h"

static PolarbearEventManager& Office() { return PolarbearEventManager::Instance(); }

// Cubes, as if wishes had brought them: "ice 20".
static const Command ice("ice", [](Pilot&, Words& words) { Office().AddPoint(Next<int>(words)); });

// The polar bear has turned so many more of his notes round: "notes 24".
static const Command notes("notes", [](Pilot&, Words& words) {
    int left = Next<int>(words);
    for (auto& subject : Office().AllBoardInfo())
        for (int i = 0; i < int(subject.require_scores.size()); ++i) {
            if (left == 0 || Office().GetTipData(subject.category).ownList[i]) continue;
            Office().AddPoint(subject.require_scores[i]);
            Office().SetTip(subject.category, i);
            --left;
        }
});

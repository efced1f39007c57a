#include "game/events/office/PolarbearEventManager.h"
#include "game/makers/Words.h"

static PolarbearEventManager& Office() { return PolarbearEventManager::Instance(); }

// Cubes, as if wishes had brought them: "ice 20".
static const Cheat ice("ice", [](Words& words) { Office().AddPoint(Next<int>(words)); });

// The polar bear has turned so many more of his notes round: "notes 24".
static const Cheat notes("notes", [](Words& words) {
    int left = Next<int>(words);
    for (auto& subject : Office().AllBoardInfo())
        for (int i = 0; i < int(subject.require_scores.size()); ++i) {
            if (left == 0 || Office().GetTipData(subject.category).ownList[i]) continue;
            Office().AddPoint(subject.require_scores[i]);
            Office().SetTip(subject.category, i);
            --left;
        }
});

#pragma once

#include "game/core/Hook.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/core/TimeManager.h"

#include <map>
#include <set>
#include <string>

// Which lessons the player has had. Each comes once, however it ended.
class TutorialManager : public Singleton<TutorialManager>, public ISaveLoad {
public:
    bool CanPlay(const std::string& id) const { return isTeaching() && !playList->contains(id); }
    // Saved at once, so that it doesn't come again after a killed game.
    void MarkPlayed(const std::string& id);
    // All of them may come again, once that is saved.
    void ClearPlayList() { playList->clear(); }
    // He is at his board, for the first time after so many days.
    int BackAtBoard();

    // Whether there are lessons at all. Tests that go their own way do without.
    inline static Hook<bool()> isTeaching = [] { return true; };

private:
    void Loaded() override;

    Saved<std::set<std::string>> playList{*this, "Main_TutorialPlayList"};
    Saved<Instant> lastAtBoard{*this, "Main_LastAtBoard"};
};

#pragma once

#include "game/core/Saved.h"
#include "game/core/Singleton.h"

#include <map>
#include <string>

// Which event icons the player wants to see on the board. All are on until switched off.
class EventIconActiveStore : public Singleton<EventIconActiveStore>, public ISaveLoad {
public:
    bool IsActive(const std::string& icon) const;
    void SetActive(const std::string& icon, bool active) { (*switches)[icon] = active; }

private:
    Saved<std::map<std::string, bool>> switches{*this, "Main_InGameEventIconActive"};
};

#pragma once

#include "game/ui/SmoothActiver.h"

#include <string>

// What lies over a block besides its pictures. Each comes from a layout in content/layouts/blocks when somebody first
// needs it: most blocks have none.
class BlockUIRoot : public SmoothActiver {
    COMPONENT(BlockUIRoot, SmoothActiver)

public:
    // One for the caller alone, who may need it while another component shows the same.
    BlockUI& MakeBlockUI(const std::string& name);
    template <class T>
    T& MakeBlockUI(const std::string& name) {
        return dynamic_cast<T&>(MakeBlockUI(name));
    }
    // The one of that name, which is made when it is first on.
    void BlockUIActive(const std::string& name, bool on);
    // It fades out first.
    void RemoveBlockUI(BlockUI* ui);
};

#pragma once

#include "game/core/Singleton.h"

// What the game shows the publisher's library to be let in, and how the library is to behave.
struct KestruneSettings : AssetSingleton<KestruneSettings> {
    RECORD(KestruneSettings)
    int appId = 0;
    std::string appKey, appSecret;
    int targetServer = 0, logLevel = 0;
    int androidMarket = 0, androidScreenOrientation = 0, androidCSBoardOrientation = 0;
    bool cirroAuthUse = false; // signing in through its own service
};

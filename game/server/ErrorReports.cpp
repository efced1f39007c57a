/*
 * Passes errors of the log on to the event log. Hear may be called on any thread and only hands
 * the text over; Report then does its work on the main thread, so its set needs no lock.
 */
#include "game/server/ErrorReports.h"

#include "engine/base/Background.h"
#include "engine/base/Log.h"
#include "game/core/AppEventLog.h"
#include "game/core/Features.h"
#include "game/core/Run.h"
#include "game/core/SceneManager.h"
#include "game/platform/StandIns.h"
#include "game/server/NetworkManager.h"

#include <set>

static void Report(const std::string& error) {
    static PerRun<std::set<std::string>> told;
    constexpr size_t most = 50; // or one that names another number each time would talk for ever
    // The insert comes last, so a text that was held back by the other conditions doesn't count as
    // told.
    if (Run::Ending() || !NetworkManager::HasServer() || told->size() == most || !told->insert(error).second) return;
    AppEventLog::SendEventError("LOG", {{"message", WithoutSecrets(error)},
                                        {"scene", SceneManager::Instance()->CurrentScene()},
                                        {"day", Features::currentDayNumber()}});
}

static void Hear(LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) RunOnMainThread([error = std::string(text)] { Report(error); });
}

void HearErrors() {
    if (auto other = SetLogListener(Hear)) SetLogListener(other);
}

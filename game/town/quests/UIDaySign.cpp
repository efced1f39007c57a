/*
 * Shows the current day with its fulfilled quests, or, once the story is over, the date and the
 * length of the stay. Received and cleared quests and a new date each lead to Refresh, which works
 * everything out anew.
 */
#include "game/town/quests/UIDaySign.h"

#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeManager.h"
#include "game/town/quests/QuestManager.h"

REGISTER(UIDaySign, day, looks, title, wishes, progress, stay)

void UIDaySign::Started() {
    auto& quests = QuestManager::Instance();
    quests.onQuestReceive.Add(this, [this](auto&) { Refresh(); });
    quests.onQuestClear.Add(this, [this](auto&) { Refresh(); });
    TimeManager::dayChanged.Add(this, &UIDaySign::Refresh);
    Refresh();
    progress->ForceValue(progress->Value());
}

void UIDaySign::Refresh() {
    auto& quests = QuestManager::Instance();
    auto today = quests.GetCurrentDayInfo();
    if (!today) today = &quests.GetDayInfos().front(); // nobody has asked for anything yet
    const DateTime came{SystemUserSetting::Instance().GetCreateAccountTime()}, now = TimeManager::Instance().GetNow();
    // Dates are compared, not hours: who came yesterday at 23:00 is on day 2 at 01:00. An unset
    // creation time gives 0, which keeps hasStayed false.
    const int days = came == DateTime() ? 0 : (now.Date() - came.Date()).Days() + 1;
    const bool hasStayed = quests.IsQuestCleared(quests.GetDayInfos().back().dayID) && days > 1;
    looks->SetActive(hasStayed);
    if (hasStayed) {
        day->text = std::to_string(now.Day());
        stay->text = TextHelper::GetFormatText("days_in_town", days);
        return;
    }
    const auto done = std::ranges::count_if(today->questIDs, [&](auto& id) { return quests.IsQuestCleared(id); });
    day->text = std::to_string(today->GetDayNumber());
    title->text = TextHelper::GetText(today->dayID + "_title");
    wishes->text = fmt::format("{}/{}", done, today->questIDs.size());
    // Three of five quests give "3/5" and a bar at 0.6.
    progress->SetValue(float(done) / float(today->questIDs.size()));
}

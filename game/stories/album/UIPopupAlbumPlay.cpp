/*
 * Shows a picture of the album with its title and text, and replays the story's dialogues in a
 * second popup. For a new picture Write lets the letters come one after the other while closing is
 * banned. The flag isHurried cuts that short at any point and stays raised, so what follows
 * appears at once too. The second popup plays the dialogues in the order of the story and asks
 * after each one how to go on.
 */
#include "game/stories/album/UIPopupAlbumPlay.h"

#include "engine/base/Finally.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Time.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/stories/CharacterStoryInfo.h"
#include "game/stories/album/UIPopupNextLog.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupAlbumPlay, picture, title, desc, OnClickPlay, OnClickClose, Hurry)
REGISTER(UIPopupCharacterStoryReplay, picture, title)

void UIPopupAlbumPlay::Init(const CharacterStoryQuestInfo& shown, bool isNew) {
    quest = &shown;
    Layouts::Create(quest->PictureName(), picture);
    title->text = TextHelper::GetText(quest->AlbumTitleKey());
    desc->text = TextHelper::GetText(quest->AlbumTextKey());
    if (isNew) StartRoutine(Write());
}

Routine UIPopupAlbumPlay::Write() {
    CloseBan ban(*this);
    // Otherwise the whole text could be read while the title is still being written.
    desc->object->SetActive(false);
    co_await Write(title, 10);
    // Counted frame by frame, so that a hurry can break off the pause.
    for (float waited = 0; !isHurried && waited < 1; waited += float(Time::delta)) co_await NextFrame();
    desc->object->SetActive(true);
    co_await Write(desc, 25);
}

Routine UIPopupAlbumPlay::Write(Ref<Label> label, float lettersPerSecond) {
    const Finally sound(SoundManager::EffectSoundLoopPlay(SoundId::EFFECT_dialog));
    // The fraction is carried along: at 25 letters a second a frame of 0.02 seconds adds half a
    // letter, so one appears every second frame.
    for (float written = 0; !isHurried && int(written) < label->Letters().characters;) {
        for (auto& letter : label->Letters().glyphs) letter.visible = letter.character < int(written);
        co_await NextFrame();
        written += float(Time::delta) * lettersPerSecond;
    }
    // A hurried loop ends with letters still hidden; the new layout brings them back.
    label->LayOutAnew();
}

// What isn't written yet holds nobody up.
Routine UIPopupAlbumPlay::Leave() {
    Hurry();
    // Write sees the flag after its next frame at the latest, and its ban ends with it.
    co_await Until([this] { return !IsCloseBanned(); });
    Close();
}

void UIPopupAlbumPlay::OnClickPlay() {
    // While the text is being written the button only hurries it.
    if (IsCloseBanned()) return Hurry();
    UIManager::Instance()->OpenPopup<UIPopupCharacterStoryReplay>([this](auto& popup) { popup.SetPopup(*quest); });
}

void UIPopupCharacterStoryReplay::SetPopup(const CharacterStoryQuestInfo& quest) {
    Layouts::Create(quest.PictureName(), picture);
    title->text = TextHelper::GetText(quest.AlbumTitleKey());
    std::vector<std::string> dialogs{quest.receiveDialogID};
    for (auto& mission : quest.missionInfos) dialogs.push_back(mission.clearDialogID);
    dialogs.push_back(quest.clearDialogID);
    std::erase(dialogs, "");
    StartRoutine(Play(std::move(dialogs), quest));
}

Routine UIPopupCharacterStoryReplay::Play(std::vector<std::string> dialogs, const CharacterStoryQuestInfo& quest) {
    const std::string chapter = TextHelper::GetText("title_" + quest.chapterID);
    const std::string story = TextHelper::GetText(quest.TitleKey());
    for (size_t i = 0; i < dialogs.size();) {
        const RoutineHandle talk = UIDialog::Play(dialogs[i]);
        // The dialogue may have ended already when Play returns.
        if (auto dialog = UIDialog::Current()) {
            dialog->StandBack(0); // from the picture
            Layouts::Create("album/book/SkipDialog", dialog->object);
        }
        co_await talk;
        const std::string part = NumberFormatHelper::TakeLast(dialogs[i], 2);
        const bool hasNext = i + 1 < dialogs.size();
        const auto choice =
            co_await UIPopupNextLog::Ask(chapter, TextHelper::GetFormatText("story_ended", story, part), hasNext);
        if (!choice) break;
        // Only this answer moves on; any other but an empty one plays the same dialogue again.
        if (*choice == UIPopupNextLog::Next) ++i;
    }
    Close();
}

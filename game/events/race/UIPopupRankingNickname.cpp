/*
 * Lets the player pick a runner and a name, and enters him in the race. Choose keeps the picked
 * runner in character, where -1 means nobody, and swaps the figure in the row for the one at the
 * line. OnClickOK checks both choices, and Join sends them to the server before the race itself
 * hears of them. If the server refuses, the popup stays open with everything as it was.
 */
#include "game/events/race/UIPopupRankingNickname.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/text/RichText.h"
#include "engine/ui/Button.h"
#include "game/core/TextHelper.h"
#include "game/core/TextsInTurn.h"
#include "game/events/race/RankingManager.h"
#include "game/platform/SoundManager.h"
#include "game/server/NetworkManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupRankingNickname, words, time, name, six, free, chosen, OnValueChange, OnClickOK)

static RankingManager& Race() { return RankingManager::Instance(); }

void UIPopupRankingNickname::Init() {
    words->text = GetTextInTurn("race_hello", Race().RankingInfo().round);
    auto countDown = [this] { time->CountTo(Race().End()); };
    LiveEvent::changed.Add(this, countDown); // another time on the wall after a flight
    countDown();
    const int count = int(Race().RankingCharacters().size());
    for (int who = 0; who < count; ++who) {
        SceneObject& runner = Layouts::Create("race/Starter", six);
        // Centres the row around 0, 112 apart: six runners stand from -280 to 280.
        runner.position.x = 112 * (float(who) - float(count - 1) / 2);
        runner.Get<UIRaceRunner>()->Show(who, "");
        runner.GetOrAdd<Button>().click.Add(this, [=, this] { Choose(who); });
    }
    // Kept before anything moves him, since Choose sets him elsewhere and lets him glide back to
    // this spot.
    start = chosen->object->position;
    chosen->object->GetOrAdd<Button>().click.Add(this, [this] { Choose(character); });
    name->SetText(Race().RankingInfo().nickName);
    // A name from before means that he has chosen before, so his old runner steps out again. The
    // name must be in the field first, because Choose writes it on him.
    if (!name->Text().empty()) Choose(Race().RankingInfo().iconId);
    free->SetActive(character >= 0);
}

// He steps over the line and wears the name. A tap on him there sends him back.
void UIPopupRankingNickname::Choose(int who) {
    if (character >= 0) six->Child(character)->SetActive(true);
    // Choosing the same one again undoes the choice: with 2 chosen, a tap on 2 gives -1, a tap on
    // 4 gives 4.
    character = who == character ? -1 : who;
    free->SetActive(character >= 0);
    chosen->object->SetActive(character >= 0);
    if (character < 0) return;
    SceneObject& runner = *six->Child(character);
    runner.SetActive(false);
    free->position.x = runner.position.x;
    // The two may have different parents, so he is placed by world position, right where the
    // runner in the row stood.
    chosen->object->SetWorldPosition(runner.WorldPosition());
    Tween::Move(*chosen->object, start, 0.3f).With(Ease::OutBack);
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    OnValueChange();
}

// The player may type before he has chosen anyone, so -1 is raised to 0 here.
void UIPopupRankingNickname::OnValueChange() { chosen->Show(std::max(character, 0), AsWritten(name->Text())); }

void UIPopupRankingNickname::OnClickOK() {
    const std::string& text = name->Text();
    // Two to eight letters or digits: "Reed7" passes, "R" and "Al B" don't. The cast matters
    // because isalnum is undefined for negative chars.
    const bool isFine = text.size() >= 2 && text.size() <= 8 &&
                        std::ranges::all_of(text, [](char c) { return std::isalnum(uint8_t(c)); });
    if (character < 0 || !isFine)
        UIManager::Instance()->ShowMessage(
            TextHelper::GetText(character < 0 ? "end_select_character" : "end_select_nickname_err"));
    else if (!IsCloseBanned())
        StartRoutine(Join());
}

// Name and runner are copied before the wait, as both can still be changed while the server
// answers. The ban also makes OnClickOK ignore further taps, and its block ends before Close so
// that the popup may go.
Routine UIPopupRankingNickname::Join() {
    const std::string chosenName = name->Text();
    const int who = character;
    {
        CloseBan ban(*this);
        if (!*co_await NetworkManager::Instance()->SetNickName(Race().RankingInfo().round, chosenName, who)) co_return;
        Race().Join(chosenName, who);
    }
    Close();
    Race().Open();
}

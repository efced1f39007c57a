/*
 * Plays a dialogue line by line. Read fetches the lines from a table; Play creates the dialogue,
 * one at a time, and runs PlayLines on it, which stages the speaker, opens the box, writes the
 * text and waits for the player. Taps don't act on the text themselves: Next only sets a request,
 * which Write takes as a wish to see the whole text and PlayLines as one to go on. Destroyed ends
 * sound, music and controls if the dialogue goes before its end.
 */
#include "game/ui/UIDialog.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Image.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/LocalizationManager.h"
#include "game/platform/SoundManager.h"
#include "game/ui/AddressableInstantiator.h"
#include "game/ui/UIManager.h"

MEMBERS(DialogLine, nameKey, mainTextKey, spineName, spineDirection, spineOffset, spineAnimation, spineAnimationLoop,
        backgroundName, isClear, bgmName)

REGISTER(UIDialog, root, shade, leftBox, rightBox, inputBan, arrow, animator, nameText, mainText, disableColor,
         background, Skip)
REGISTER(DialogCharacterRoot)
REGISTER(UIDialogBackground)

static const float slideSeconds = 0.25f;
// Forty letters take about a second.
static const double letterSeconds = 0.025;

static std::string Trimmed(const std::string& text) {
    size_t first = text.find_first_not_of(' ');
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

std::vector<DialogLine> UIDialog::Read(const std::string& key) {
    size_t comma = key.find(',');
    std::string table = Trimmed(key.substr(0, comma)), sheet;
    // "Intro, Part1, x" gives the table "Intro" and the sheet "Part1"; what follows a second comma
    // is ignored. Without one the length is huge and substr stops at the end of the key.
    if (comma != key.npos) sheet = Trimmed(key.substr(comma + 1, key.find(',', comma + 1) - comma - 1));
    try {
        return Table<DialogLine>(table, sheet);
    } catch (const ContentError& error) {
        LogError("The dialogue can't be played: {}", error.what());
        // Given no lines, Play starts no dialogue.
        return {};
    }
}

void UIDialog::Created() {
    LocalizationManager::Instance().LoadTextTables({"Dialog"});
    auto goOn = [this](Vec2) {
        // Not while the box is opening or closing.
        if (isBoxOpen) Next();
    };
    controls.outGame.tap.performed.Add(this, goOn);
    // However long the thumb has rested, it can't have meant anything else.
    controls.outGame.tap.canceled.Add(this, [goOn](Vec2 at) {
        if (std::ranges::count(Input::New().touches, Input::Touch::Phase::Up, &Input::Touch::phase)) goOn(at);
    });
    // A layout made anew in the middle of a text must not show the letters still to come.
    mainText->laidOut.Add(this, &UIDialog::HideUnwritten);
}

static Ref<UIDialog> current;

UIDialog* UIDialog::Current() { return current; }

// While a dialogue plays, another call does nothing, and its onEnd isn't called. Without lines,
// UIManager or layout, onEnd is called at once and the handle is empty.
RoutineHandle UIDialog::Play(std::vector<DialogLine> lines, Callback<> onEnd) {
    if (current) return {};
    if (auto ui = UIManager::Instance(); ui && !lines.empty())
        current = AddressableInstantiator::Instantiate<UIDialog>("Dialog", ui->FlyingParent());
    if (current) return current->StartRoutine(current->PlayLines(std::move(lines), std::move(onEnd)));
    onEnd();
    return {};
}

// Works on the present sizes and places, so a second call would take off another 80. With `up` at
// 200 the box rises by 200 and the figures' sides by 120.
void UIDialog::StandBack(float up) {
    constexpr float flatter = 80;
    SceneObject& box = *animator->object;
    shade->SetActive(false);
    box.size.y -= flatter;
    box.position.y += up;
    for (SceneObject* side : {leftBox.Get(), rightBox.Get()}) {
        side->scale = {0.62f, 0.62f};
        side->position = {side->position.x * 0.84f, side->position.y + up - flatter};
    }
}

// The first tap completes the text, a later one goes on. One that comes 0.3 seconds after the text
// is whole does nothing. Returns whether going on has been requested.
bool UIDialog::Next() {
    constexpr double glance = 0.4; // at words that have only just come
    if (isTyping)
        isSkipRequested = true;
    else if (Time::now - wholeSince >= glance)
        isNextRequested = true;
    return isNextRequested;
}

Routine UIDialog::PlayLines(std::vector<DialogLine> lines, Callback<> onEnd) {
    nameText->text = mainText->text = "";
    inputBan->SetActive(true);
    root->SetActive(true);
    controls.Enable();
    for (auto& line : lines) {
        // A line that names no known music leaves the current one playing.
        if (auto music = ParseEnum<BgmId>(line.bgmName)) {
            isMusicChanged = true;
            SoundManager::PlayBgm(*music);
        }
        // Such a line only empties the stage, after any change of music; its speaker, text and
        // background aren't used.
        if (line.isClear) {
            ClearStage();
            co_await CloseBox();
            nameText->text = mainText->text = "";
            continue;
        }
        if (!line.backgroundName.empty()) co_await ShowBackground(line.backgroundName);
        Stage(line);
        nameText->text = LocalizationManager::Instance().GetText(line.nameKey);
        nameText->object->Parent()->SetActive(!line.nameKey.empty());
        // Before the new text is set, or its layout would show as many letters as the last one
        // had.
        written = 0;
        mainText->text = LocalizationManager::Instance().GetText(line.mainTextKey);
        arrow->SetActive(false);
        co_await OpenBox();
        co_await Write();
        co_await Until([this] { return isNextRequested; });
        isNextRequested = false;
        SoundManager::PlayEffect(SoundId::EFFECT_page_next);
    }
    co_await Finish();
    // Gone before onEnd is called, so that `current` is empty and onEnd can play another dialogue.
    object->DestroyNow();
    onEnd();
}

Routine UIDialog::Finish() {
    controls.Disable();
    inputBan->SetActive(false);
    if (background->Active()) {
        co_await background->Get<AnimationPlayer>()->Play("DialogBackgroundOut");
        background->SetActive(false);
    }
    // Not waited for, so that box and figures leave together; the second below is for both.
    StartRoutine(CloseBox());
    ClearStage();
    RestoreMusic();
    co_await Seconds(1);
}

Routine UIDialog::ShowBackground(std::string picture) {
    background->SetActive(true);
    if (auto shown = AddressableInstantiator::Instantiate<UIDialogBackground>("UIDialogBackground", background))
        co_await shown->SetImage(std::move(picture));
}

Routine UIDialog::OpenBox() {
    if (isBoxOpen) co_return;
    animator->SetTrigger("open");
    co_await Until([this] { return animator->State() == "Dialog_Open" && animator->StateTime() >= 1; });
    // Set only once the box has opened, since taps count from here on.
    isBoxOpen = true;
}

Routine UIDialog::CloseBox() {
    // Counts as closed as soon as it begins to close, which shuts out taps and makes a second call
    // return at once.
    if (!std::exchange(isBoxOpen, false)) co_return;
    animator->SetTrigger("close");
    co_await Until([this] { return animator->State() == "Dialog_Close" && animator->StateTime() >= 1; });
}

Routine UIDialog::Write() {
    isTyping = true;
    // A tap while a background came in, with the box still open, may have left a request that
    // isn't meant for this text.
    isSkipRequested = isNextRequested = false;
    stopTypingSound = SoundManager::EffectSoundLoopPlay(SoundId::EFFECT_dialog);
    while (!isSkipRequested && written < mainText->Letters().characters) {
        written++;
        HideUnwritten(mainText->Letters());
        co_await Seconds(letterSeconds);
    }
    StopTypingSound();
    // After a skip the loop has stopped early, so the rest is shown in one go.
    written = mainText->Letters().characters;
    HideUnwritten(mainText->Letters());
    arrow->SetActive(true);
    isTyping = false;
    wholeSince = Time::now;
}

// The whole text lies in its place from the start, so no word jumps to the next line while it is written.
void UIDialog::HideUnwritten(TextLayout& text) {
    // With 3 written, characters 0, 1 and 2 are visible.
    for (auto& letter : text.glyphs) letter.visible = letter.character < written;
}

// Made when he has something to say for the first time.
Skeleton* UIDialog::Speaker(const std::string& figure) {
    // Stage then leaves the figures as they are, so a line without a speaker changes only the
    // texts.
    if (figure.empty()) return nullptr;
    auto& speaker = speakers[figure];
    if (!speaker && Figure::Exists(figure))
        speaker = Layouts::Create("DialogCharacter", rightBox, {{"figure", figure}}).GetBelow<Skeleton>();
    else if (!speaker)
        LogError("Nobody in content/figures is called {}", figure);
    return speaker;
}

void UIDialog::Stage(const DialogLine& line) {
    auto speaker = Speaker(line.spineName);
    if (!speaker) return;
    SceneObject *character = speaker->object, *place = character->Parent();
    // Only who isn't on stage yet is given a side. Until the stage is cleared he keeps it,
    // whatever direction his later lines have.
    if (std::ranges::count(onStage, speaker, &Ref<Skeleton>::Get) == 0) {
        onStage.push_back(speaker);
        bool left = line.spineDirection == "left";
        place->SetParent(left ? leftBox : rightBox);
        place->position = {};
        character->scale.x = left ? -1 : 1;
        // An offset of 50 makes it 400: to the right from the left box, to the left from the right
        // one. The place slides and fades, while the figure in it is only mirrored.
        float way = 350 + float(line.spineOffset);
        Tween::Move(*place, {left ? way : -way, 0}, slideSeconds).With(Ease::Linear);
        Tween::Fade(*place, 1, slideSeconds);
    }
    for (auto& each : onStage) {
        each->color = disableColor;
        each->object->Parent()->Get<DialogCharacterRoot>()->Off();
        // Otherwise the last speaker would go on with the animation of his line.
        if (each.Get() != speaker && each->Has("idle")) each->Play("idle", Skeleton::Loop);
    }
    PlaceName(place->Parent() == leftBox);
    // In front of the others, behind the text.
    place->Parent()->SetSiblingIndex(2);
    place->SetLastSibling();
    place->Get<DialogCharacterRoot>()->SetTargetScale(1.2f);
    speaker->color = {};
    if (speaker->Has(line.spineAnimation)) {
        speaker->Play(line.spineAnimation, line.spineAnimationLoop ? Skeleton::Loop : Skeleton::Once);
        // After a gesture that plays once he falls back to idling.
        if (!line.spineAnimationLoop && speaker->Has("idle")) speaker->Queue("idle", Skeleton::Loop);
    }
}

// Below whom it belongs to.
void UIDialog::PlaceName(bool left) {
    SceneObject& plate = *nameText->object->Parent();
    // Pivot and anchors lie on the same edge, so the plate keeps 40 from it on either side.
    plate.pivot.x = plate.anchorMin.x = plate.anchorMax.x = left ? 0 : 1;
    plate.position.x = left ? 40 : -40;
}

void UIDialog::ClearStage() {
    for (auto& character : onStage) {
        Tween::Move(*character->object->Parent(), {}, slideSeconds).With(Ease::Linear);
        Tween::Fade(*character->object->Parent(), 0, slideSeconds);
    }
    // The figures stay in `speakers`, so whoever comes back isn't made again but slides in anew.
    onStage.clear();
}

void UIDialog::RestoreMusic() {
    // Finish and Destroyed both come here; the exchange lets the scene's music start again only
    // once.
    if (!std::exchange(isMusicChanged, false)) return;
    if (auto scene = GameManager::GetManager()) scene->PlayBGM();
}

void UIDialog::StopTypingSound() {
    if (auto stop = std::exchange(stopTypingSound, {})) stop();
}

// After a normal end Finish has done this already, and sound and music are left alone the second
// time.
void UIDialog::Destroyed() {
    StopTypingSound();
    RestoreMusic();
    controls.Disable();
}

void DialogCharacterRoot::SetTargetScale(float scale) {
    target = scale;
    SetEnabled(true);
}

void DialogCharacterRoot::Update() {
    const float speed = 1.5f;
    float step = speed * float(Time::delta), now = object->scale.x;
    // The last step is cut to what is left, so that the scale meets the target and Update can
    // sleep. From 1 to 1.2 takes 0.2 / 1.5, about 0.13 seconds.
    now += std::clamp(target - now, -step, step);
    object->scale = {now, now};
    if (now == target) SetEnabled(false);
}

Routine UIDialogBackground::SetImage(std::string picture) {
    auto image = object->Get<Image>();
    image->SetPicture(picture);
    // Width by height: 1920 by 1080 gives 1.78. Without a picture the fitter keeps its aspect,
    // which also avoids reading a missing size.
    if (image->picture) object->Get<AspectFitter>()->aspect = image->picture->size.x / image->picture->size.y;
    // ShowBackground waits for this, so the line's speaker and text come only after the picture is
    // in.
    co_await object->Get<AnimationPlayer>()->Play("DialogBackgroundIn");
}

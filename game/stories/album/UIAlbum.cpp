/*
 * Fills the pages of the album and glues a newly won picture into its place. The list makes a page
 * for each chapter, and UIAlbumSuite deals the chapter's quests out to its places in order.
 * OpenStoryClearAlbum turns to the right page, lets the place play GlueIn, opens the picture and
 * refills the list, so that the places follow the saved progress again. What is cleared or already
 * looked at is kept by CharacterStoryManager, not by the views.
 */
#include "game/stories/album/UIAlbum.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/album/UIPopupAlbumPlay.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(UIAlbum, suites)
REGISTER(UIAlbumSuite, face, paper, title, count, full, albumItems)
REGISTER(UIAlbumItem, albumImage, print, tape, corners, cat, newMark, title, OnClickReplay)

void UIAlbum::Created() {
    suites->fill = [](SceneObject& page, int index) {
        page.Get<UIAlbumSuite>()->Init(CharacterStoryManager::Instance().GetChapters()[size_t(index)]);
    };
}

void UIAlbum::Started() { suites->SetCount(int(CharacterStoryManager::Instance().GetChapters().size())); }

Routine UIAlbum::TurnTo(const CharacterStoryQuestInfo& quest) {
    co_await NextFrame(); // once the pages stand there
    auto& chapters = CharacterStoryManager::Instance().GetChapters();
    // A page's number is the chapter's position in GetChapters, the same order by which the fill
    // callback picks it.
    const auto page = std::ranges::find(chapters, quest.chapterID, &CharacterStoryChapterInfo::id) - chapters.begin();
    suites->object->GetAbove<ScrollView>()->SetPosition(suites->PositionOf(int(page)));
}

Routine UIAlbum::OpenStoryClearAlbum(const CharacterStoryQuestInfo& quest) {
    // Marked before anything moves, so that the refill at the end and the book's search for new
    // pictures take it as seen.
    CharacterStoryManager::Instance().SetAlbumClicked(quest.AlbumKey());
    co_await TurnTo(quest);
    const auto places = object->AllBelow<UIAlbumItem>();
    // Quests are compared by address. If no place holds this one, nothing is glued in or opened,
    // but the mark above stays.
    const auto its = std::ranges::find(places, &quest, &UIAlbumItem::Quest);
    if (its == places.end()) co_return;
    // With this quest cleared, Init has already seated the cat at the next one. It has to vanish
    // there before GlueIn shows it here.
    for (auto place : places) place->SendCatAway();
    const Ref item = *its;
    co_await item->GlueIn();
    item->Open(true);
    suites->Refill(); // the cat lies down again
}

// Whose place the cat keeps: that of the story under way, or of the next one.
static const CharacterStoryQuestInfo* NextQuest() {
    auto& stories = CharacterStoryManager::Instance();
    if (auto received = stories.GetReceivedQuest()) return received;
    // An open quest goes before an earlier closed one: with A cleared, B closed and C open, it is
    // C. If none is open it is the first uncleared one, and null when all are cleared.
    const CharacterStoryQuestInfo* next = nullptr;
    for (auto& quest : stories.GetQuestInfos()) {
        if (stories.IsQuestCleared(quest.id)) continue;
        if (quest.IsOpen()) return &quest;
        if (!next) next = &quest;
    }
    return next;
}

void UIAlbumSuite::Init(const CharacterStoryChapterInfo& chapter) {
    const auto quests = chapter.GetQuests();
    const auto next = NextQuest();
    const auto done = std::ranges::count_if(
        quests, [](auto quest) { return CharacterStoryManager::Instance().IsQuestCleared(quest->id); });
    const bool isFull = size_t(done) == quests.size();
    face->SetFigure(chapter.FigureName());
    Styles::Apply(*paper, "Paper/" + chapter.id);
    title->text = TextHelper::GetText(chapter.TitleKey());
    count->text = isFull ? "" : fmt::format("{}/{}", done, quests.size());
    full->SetActive(isFull);
    for (size_t i = 0; i < albumItems.size(); ++i) {
        // Places beyond the last quest get null and hide themselves.
        auto quest = i < quests.size() ? quests[i] : nullptr;
        albumItems[i]->Init(quest, quest == next);
    }
}

static std::string Quoted(const CharacterStoryQuestInfo& quest) {
    return TextHelper::GetFormatText("album_quoted", TextHelper::GetText(quest.TitleKey()));
}

void UIAlbumItem::Init(const CharacterStoryQuestInfo* shown, bool isNext) {
    quest = shown;
    object->SetActive(quest);
    // Leaves before isNext is read. That matters once all is cleared, as the next quest is then
    // null too and equals every empty place.
    if (!quest) return;
    auto& stories = CharacterStoryManager::Instance();
    const bool isCleared = stories.IsQuestCleared(quest->id);
    print->SetActive(isCleared);
    corners->SetActive(!isCleared);
    cat->SetActive(isNext);
    if (isCleared) albumImage->SetPicture(quest->PictureName());
    title->text = isCleared ? TextHelper::GetText(quest->AlbumTitleKey()) : Quoted(*quest);
    title->color.a = isCleared ? 1 : 0.5f;
    newMark->SetActive(isCleared && !stories.IsAlbumClicked(quest->AlbumKey()));
}

// The cat makes room for it.
Routine UIAlbumItem::GlueIn() {
    object->SetLastSibling(); // above the others
    // Init has already drawn the place as filled, so it first goes back to its empty look.
    print->SetActive(false);
    newMark->SetActive(false);
    corners->SetActive(true);
    cat->SetActive(true);
    const Vec2 seat = cat->position;
    co_await Seconds(0.6);
    co_await Tween::Move(*cat, seat + Vec2{0, 40}, 0.15f).With(Ease::OutQuad);
    co_await Tween::Move(*cat, seat + Vec2{-700, 0}, 0.5f).With(Ease::InQuad);
    cat->SetActive(false);
    // Put back while unseen, because Init only switches the cat on or off and doesn't move it.
    cat->position = seat;

    print->SetActive(true);
    tape->scale = {0, 1};
    print->scale = {1.5f, 1.5f};
    co_await Tween::Scale(*print, 1, 0.25f).With(Ease::InQuad);
    SoundManager::PlayEffect(SoundId::EFFECT_down_medium);
    // The corners stay until the print has landed on them, and only then does the tape spread from
    // no width to its full one.
    corners->SetActive(false);
    co_await Tween::To(*tape, tape->scale, {1, 1}, 0.2f).With(Ease::OutBack);
    co_await Seconds(0.3);
}

void UIAlbumItem::Open(bool isNew) {
    UIManager::Instance()->OpenPopup<UIPopupAlbumPlay>([&](auto& popup) { popup.Init(*quest, isNew); });
    CharacterStoryManager::Instance().SetAlbumClicked(quest->AlbumKey());
    newMark->SetActive(false);
}

void UIAlbumItem::OnClickReplay() {
    if (CharacterStoryManager::Instance().IsQuestCleared(quest->id)) return Open(false);
    ShortMessage::Refuse("album_unlock_info", Quoted(*quest));
}

/*
 * Shows one workshop at a time: its recipes, the materials of the chosen one, and a bench with a
 * queue of things being made. SetPopup picks workshop and recipe and draws everything; taps go to
 * BlockChangerManager, and what it accepts is redrawn from its data. ShowBench stores doneCount
 * and queueCount, and Watch compares them with the manager's data twice a second to notice what
 * finishes by itself. The ring and left references point into the slot being made, so each rebuild
 * of the bench has to renew them.
 */
#include "game/town/workshops/UIPopupBlockChanger.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/ui/ScrollView.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/economy/Pay.h"
#include "game/economy/RewardIcons.h"
#include "game/platform/SoundManager.h"
#include "game/town/workshops/UIPopupBlockWait.h"
#include "game/ui/Effect.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupBlockChanger, panel, roof, recipes, recipeName, materials, plus, product, time, make, any,
         universalCount, bench, slots, previous, next, OnClickMake, OnClickAny, OnClickPrevious, OnClickNext)

static BlockChangerManager& Changers() { return BlockChangerManager::Instance(); }
static std::string PictureOf(const std::string& blockID) { return BlockResourceResolver::GetResourceID(blockID); }

// Done things stand at the front of the queue, so this count is also the index of the one being
// made, if there is one.
static size_t CountDone(const BlockChangerInfo& changer) {
    return size_t(std::ranges::count_if(Changers().GetSlotData(changer).infos, &BlockChangerSlotInfo::IsDone));
}

void UIPopupBlockChanger::SetPopup(const BlockChangerInfo& shown, const std::string& changeBlockID) {
    // Watch never ends and reads changer afresh on each pass. It is therefore started once;
    // starting it for each neighbour would leave several loops running side by side.
    const bool isFirst = !changer;
    // Only the address is kept, so the info must outlive its use here.
    changer = &shown;
    SetTitle(shown.Name());
    roof->DestroyChildren();
    Layouts::Create("workshop/Gable", roof, {{"face", shown.face}, {"roof", shown.roof}});

    // What the neighbours wait for comes first, then what can be made, but last of all what would take it from them.
    const auto its = Changers().GetRecipeInfos(shown);
    const MissionGiver& wishes = MissionGiver::Current();
    // The lowest number wins. A wanted block scores 0 even if its materials are lacking. A recipe
    // with all materials scores 1, but 3 if a neighbour wants one of them, which puts it behind
    // one that lacks materials at 2.
    auto urgency = [&](auto each) {
        if (each->changeBlockID == changeBlockID) return -1;
        if (!each->IsUnlocked()) return 4;
        if (wishes.IsWanted(each->changeBlockID)) return 0;
        if (!each->HasMaterials()) return 2;
        return wishes.IsWanted(each->materialBlockID1) || wishes.IsWanted(each->materialBlockID2) ? 3 : 1;
    };
    // Among equals the first in the list wins. The list must not be empty, since the result is
    // dereferenced.
    recipe = *std::ranges::min_element(its, {}, urgency);
    unseen.clear();
    for (auto each : its) {
        // IsNew has to be asked before MarkSeen, which ends it. The set keeps the marks for this
        // showing, though all are saved as seen at once; the chosen recipe needs no mark.
        if (!each->IsNew()) continue;
        if (each != recipe) unseen.insert(each);
        each->MarkSeen();
    }

    const bool hasNeighbours = Changers().GetOpenChangers().size() > 1;
    for (auto& [post, steps] : {std::pair(previous, -1), std::pair(next, 1)}) {
        post->SetActive(hasNeighbours);
        post->Find("Text")->Get<Label>()->text = Neighbour(steps).Name();
        post->Find("Picture")->Get<Image>()->SetPicture(Neighbour(steps).sign);
    }
    Refresh();
    StartRoutine(ShowChosen());
    if (isFirst) StartRoutine(Watch());
}

// Brings its recipe into view.
Routine UIPopupBlockChanger::ShowChosen() {
    // Refresh has only just created the items, so the layout gets a frame to place them before a
    // position is asked for.
    co_await NextFrame();
    auto view = recipes->GetAbove<ScrollView>();
    const auto its = Changers().GetRecipeInfos(*changer);
    // ShowRecipes creates one item per recipe in the order of GetRecipeInfos, so the index in that
    // list is also the index of the child.
    view->SetPosition(view->PositionOf(*recipes->Child(int(std::ranges::find(its, recipe) - its.begin()))));
}

Routine UIPopupBlockChanger::Watch() {
    for (;; co_await Seconds(0.5)) {
        const size_t done = CountDone(*changer), count = Changers().GetSlotData(*changer).infos.size();
        // The old count is kept because ShowBench overwrites doneCount. If it goes from 1 to 3,
        // places 1 and 2 pop; if only the length of the queue has changed, none does.
        if (const size_t before = doneCount; done != before || count != queueCount) {
            ShowBench();
            for (size_t place = before; place < done; ++place) Pop(place);
        }
        ShowTime();
    }
}

void UIPopupBlockChanger::ShowTime() {
    // The ring is set only if something is being made, and then doneCount is a valid index into
    // the queue.
    if (!ring) return;
    auto& making = Changers().GetSlotData(*changer).infos[doneCount];
    // With a changeTime of 600 and 150 seconds left the share is 1 - 150 / 600 = 0.75.
    ring->Show(float(1 - making.GetLeft() / making.changeTime));
    left->text = TimeFormatter::ToShortText(making.GetLeft());
}

void UIPopupBlockChanger::Refresh() {
    ShowRecipes();
    ShowRecipe();
    ShowBench();
}

void UIPopupBlockChanger::ShowRecipes() {
    recipes->DestroyChildren();
    for (auto each : Changers().GetRecipeInfos(*changer)) {
        const std::string missing = each->GetMissingBlockID();
        // A locked recipe counts as closed even if its materials are there. The word itself
        // becomes the name of a layout parameter further down.
        const char* state = !each->IsUnlocked() ? "closed" : missing.empty() ? "can" : "lacks";
        SceneObject& item = Layouts::Create("workshop/Recipe", recipes,
                                            {{"picture", PictureOf(each->changeBlockID)},
                                             {"missing", missing.empty() ? "" : PictureOf(missing)},
                                             {"grey", each->IsUnlocked() ? "0" : "1"},
                                             {"chosen", each == recipe ? "true" : "false"},
                                             {"new", unseen.contains(each) ? "true" : "false"},
                                             {state, "true"}});
        item.Get<Button>()->click.Add(this, [this, each] { Choose(*each); });
    }
}

void UIPopupBlockChanger::Choose(const BlockChangerRecipeInfo& chosen) {
    // A locked recipe can't be chosen by a tap, but SetPopup may still choose one, so ShowRecipe
    // checks the lock again for both buttons.
    if (!chosen.IsUnlocked()) return ShortMessage::Refuse("workshop_locked");
    // A second tap on the chosen recipe tells about its block instead.
    if (recipe == &chosen) return UIRewardIcon::tellAboutBlock(chosen.changeBlockID);
    recipe = &chosen;
    unseen.erase(recipe);
    Refresh();
}

void UIPopupBlockChanger::ShowRecipe() {
    recipeName->text = TextHelper::GetText("block_name_" + recipe->changeBlockID);
    product->SetPicture(PictureOf(recipe->changeBlockID));
    time->text = TimeFormatter::ToNonZeroText(recipe->changeTime);
    const int universal = BlockCountHelper::CountUsableBlocks(BlockChangerManager::universalMaterial);
    universalCount->text = std::to_string(universal);
    // The universal material replaces both others, so this button doesn't depend on HasMaterials.
    any->usable = universal > 0 && recipe->IsUnlocked();
    make->usable = recipe->HasMaterials() && recipe->IsUnlocked();
    materials->DestroyChildren();
    plus->SetActive(!recipe->materialBlockID2.empty());
    std::map<std::string, int> taken; // it may ask for two of a kind
    for (auto& id : {recipe->materialBlockID1, recipe->materialBlockID2}) {
        if (id.empty()) continue;
        // Each row subtracts what earlier rows took of the same block. With one block owned and
        // two asked for, the first row shows 1/1 and the second 0/1; max keeps the second at 0 if
        // none is owned.
        const int count = std::max(0, BlockCountHelper::CountUsableBlocks(id) - taken[id]++);
        SceneObject& item = Layouts::Create("workshop/Material", materials,
                                            {{"picture", PictureOf(id)},
                                             {"count", fmt::format("{}/1", count)},
                                             {"got", count > 0 ? "true" : "false"},
                                             {"missing", count > 0 ? "false" : "true"},
                                             {"ink", count > 0 ? "ink" : "red"}});
        // The ID is captured by value, since the list that the loop runs over is gone by the time
        // of a tap.
        item.Get<Button>()->click.Add(this, [id] { UIRewardIcon::tellAboutBlock(id); });
    }
}

void UIPopupBlockChanger::ShowBench() {
    slots->DestroyChildren();
    // The old ring goes with its slot. It stays null unless AddSlot finds something being made,
    // and both ShowTime and the smoke rely on that.
    ring = nullptr;
    // Both counts must be set before AddSlot, which chooses the look of a place by doneCount.
    doneCount = CountDone(*changer);
    queueCount = Changers().GetSlotData(*changer).infos.size();
    for (size_t i = 0; i < changer->priceList.size(); ++i) AddSlot(i);
    ShowTime();
    roof->Find("Gable/Chimney/Smoke")->SetActive(ring);
}

// With 1 done, 3 in the queue, 4 places owned and 6 in the price list, place 0 can be taken, 1 is
// being made, 2 waits, 3 is free, 4 is for sale and 5 is locked without a button.
void UIPopupBlockChanger::AddSlot(size_t place) {
    auto& queue = Changers().GetSlotData(*changer).infos;
    const size_t count = size_t(Changers().GetSlotCount(*changer));
    LayoutParameters look;
    std::function<void()> onClick;
    if (place < doneCount) {
        look = {{"ready", "true"}, {"call", "true"}, {"button", TextHelper::GetText("workshop_take")}};
        onClick = [this, place] { Take(place); };
    } else if (place == doneCount && place < queue.size()) {
        look = {{"making", "true"}, {"style", "blue"}};
        onClick = [this, place] { Hurry(place); };
    } else if (place < queue.size()) {
        look = {{"waiting", "true"}, {"note", TextHelper::GetText("waiting")}};
    } else if (place < count) {
        look = {{"empty", "true"}, {"note", TextHelper::GetText("workshop_free")}};
    } else {
        look = {{"locked", "true"}};
        if (place == count) { // they are bought one after the other
            look["button"] = Price{UserGoodsKind::Jewel, changer->priceList[place]}.ToText();
            look["style"] = "blue";
            onClick = [this, place] { StartRoutine(BuySlot(place)); };
        }
    }
    if (place < queue.size()) look["picture"] = PictureOf(queue[place].changeBlockID);
    if (onClick) look["hasButton"] = "true";
    SceneObject& slot = Layouts::Create("workshop/BenchSlot", slots, look);
    if (onClick) slot.Find("Button")->Get<Button>()->click.Add(this, onClick);
    // Only the place being made goes on from here. Its button shows the time left instead of a
    // fixed text, which is why left refers to the label in the button.
    if (place != doneCount || place >= queue.size()) return;
    ring = slot.GetBelow<MakingRing>();
    left = slot.Find("Button/Text")->Get<Label>();
}

// Something new on a place of the bench.
void UIPopupBlockChanger::Pop(size_t place, float delay) {
    if (place >= changer->priceList.size()) return; // a save may have more than there are places
    SceneObject& plate = *slots->Child(int(place))->Find("Plate");
    // The plate vanishes at once, so it stays hidden during the delay too.
    plate.scale = {};
    Tween::Scale(plate, 1, 0.25f).With(Ease::OutBack).Delay(delay);
}

void UIPopupBlockChanger::Take(size_t place) {
    // The position is read while the old slot still exists; ShowBench replaces it.
    const Vec2 at = slots->Child(int(place))->Find("Plate")->WorldCentre();
    const Earned won = Changers().ReceiveBlock(*changer, place);
    if (!won) return;
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    won.Fly(at);
    ShowBench();
    // The rebuilt bench already shows the others in their new places, so each plate is shifted one
    // slot width to the right and slides back. Taking place 0 of 3 leaves a queueCount of 2, and
    // places 0 and 1 slide.
    for (; place < std::min(queueCount, changer->priceList.size()); ++place) { // the others move up
        SceneObject& plate = *slots->Child(int(place))->Find("Plate");
        plate.position.x += 158;
        Tween::Move(plate, plate.position - Vec2{158, 0}, 0.25f).With(Ease::OutCubic);
    }
}

void UIPopupBlockChanger::Hurry(size_t place) {
    auto& made = Changers().GetSlotData(*changer).infos[place];
    const auto its = Changers().GetRecipeInfos(*changer);
    // The queue names only the resulting block, so the price is looked up by it. If no recipe
    // makes that block, the chosen recipe's price stands in.
    const auto known = std::ranges::find(its, made.changeBlockID, &BlockChangerRecipeInfo::changeBlockID);
    UIPopupBlockWait::Work work;
    work.workshopID = changer->blockChangerID;
    work.info =
        UIPopupBlockWait::Info(TextHelper::GetText("block_name_" + made.changeBlockID), changer->blockChangerID);
    work.blockID = made.changeBlockID;
    work.seconds = made.changeTime;
    work.pricePerMinute = (known == its.end() ? recipe : *known)->pricePerMinute;
    // The workshop is captured rather than this popup's changer, so the callbacks keep to it if
    // another one is shown. A place beyond the end of the queue counts as finished.
    work.left = [&its = *changer, place] {
        auto& queue = Changers().GetSlotData(its).infos;
        return place < queue.size() ? queue[place].GetLeft() : 0;
    };
    work.reduceTime = [&its = *changer, place](double seconds) { return Changers().ReduceTime(its, place, seconds); };
    work.placement = "BLOCK_CHANGER_REDUCE_TIME";
    work.item = SpendItem::CHANGE_TIME_NOW;
    work.filmEvent = AppEventName::CHANGE_REDUCE_ADS;
    work.nowEvent = AppEventName::CHANGE_COMPLETE_IMMEDIATELY;
    // PointAt comes before Show, so that the copied slot is there when the time is first drawn.
    UIManager::Instance()->OpenPopup<UIPopupBlockWait>("UIPopupBlockChanging", [&](auto& popup) {
        popup.PointAt(*slots->Child(int(place)));
        popup.Show(work);
    });
}

Routine UIPopupBlockChanger::BuySlot(size_t place) {
    Question question(TextHelper::GetText("workshop_buy_place"), "buy");
    question.title = "block_changer_name_" + changer->blockChangerID;
    question.picture = "Hammer";
    question.price = Price{UserGoodsKind::Jewel, changer->priceList[place]}.ToText();
    // The purchase is tried only after a yes. If either fails, the bench stays as it is.
    if (!co_await UIManager::Instance()->Ask(question) || !Changers().BuySlot(*changer)) co_return;
    ShowBench();
    ShowEffect("fx_InventoryBuy", slots->Child(int(place))->Find("Plate")->WorldCentre());
}

void UIPopupBlockChanger::OnClickMake() {
    if (Changers().IsFull(*changer)) return ShortMessage::Refuse("workshop_full");
    if (!Changers().StartChange(*changer, *recipe)) return;
    // The materials hop before ShowStart, whose Refresh destroys their items.
    for (SceneObject* material : materials->Children()) Hop(*material->Find("Picture"), product->object->WorldCentre());
    // An ordinary change joins the end of the queue, so its place is the new size minus one.
    ShowStart(Changers().GetSlotData(*changer).infos.size() - 1);
}

void UIPopupBlockChanger::OnClickAny() {
    if (Changers().IsFull(*changer)) return ShortMessage::Refuse("workshop_full");
    // This is counted before the start, because the new thing is done at once and is expected
    // right behind the others that are done, ahead of what is still being made.
    const size_t place = CountDone(*changer);
    if (!Changers().StartChangeWithUniversal(*changer, *recipe)) return;
    Hop(*any->object->Find("Picture"), product->object->WorldCentre());
    ShowStart(place);
}

// What goes into it hops into what comes of it, and that lands on the bench.
void UIPopupBlockChanger::ShowStart(size_t place) {
    UiEvents::ExpectPause(); // whoever taps twice doesn't mean to begin the next thing as well
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    Refresh();
    // The delay equals the flight time in Hop, so the plate appears as the pictures arrive. It
    // follows Refresh, which has just rebuilt the slots.
    Pop(place, 0.3f);
    bench->Get<AnimationPlayer>()->Play();
}

// A copy of a picture does.
void UIPopupBlockChanger::Hop(SceneObject& picture, Vec2 to) {
    // The copy belongs to the popup itself and so survives the rebuilding of the lists.
    SceneObject& copy = Layouts::Copy(picture, object);
    const Vec2 from = picture.WorldCentre();
    copy.SetWorldPosition(from);
    // The path bends through a raised midpoint: from (0, 0) to (2, 0) it passes (1, 0.5).
    Tween::Fly(copy, {(from + to) / 2 + Vec2{0, 0.5f}, to}, 0.3f).Then([&copy] { copy.Destroy(); });
}

const BlockChangerInfo& UIPopupBlockChanger::Neighbour(int steps) const {
    const auto open = Changers().GetOpenChangers();
    const auto here = std::ranges::find(open, changer) - open.begin();
    // Adding the size keeps the index from going below zero. With 3 open workshops, one step back
    // from 0 gives (0 - 1 + 3) % 3 = 2, and one step on from 2 gives 0. At least one must be open.
    return *open[size_t(here + steps + int(open.size())) % open.size()];
}

// It comes in from the side to which the post points.
void UIPopupBlockChanger::GoOn(int steps) {
    UiEvents::ExpectPause(); // the post now names another one
    // No block is passed, so the recipe is chosen afresh for the new workshop.
    SetPopup(Neighbour(steps));
    panel->position.x = 720.f * float(steps);
    Tween::To(*panel, panel->position.x, 0, 0.25f).With(Ease::OutCubic);
}

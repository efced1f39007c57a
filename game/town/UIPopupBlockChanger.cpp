/*
 * Runs the window of a workshop, where two materials are turned into a block that takes time to
 * make. SetPopup chooses the workshop and a recipe, and Refresh draws the recipes, the chosen one
 * and the bench from the data in BlockChangerManager. Clicks change that data and then draw again.
 * Watch looks twice a second for changes that came with time. The bench relies on the finished
 * blocks standing at the front of the queue, so that doneCount is also the place of the one being
 * made.
 */
#include "game/town/UIPopupBlockChanger.h"

#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/economy/Pay.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/platform/SoundManager.h"
#include "game/town/UIPopupBlockWait.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupBlockChanger, roof, recipes, recipeName, materials, product, time, universalCount, slots, previous,
         next, OnClickMake, OnClickAny, OnClickPrevious, OnClickNext)

static BlockChangerManager& Changers() { return BlockChangerManager::Instance(); }
static std::string PictureOf(const std::string& blockID) { return BlockResourceResolver::GetResourceID(blockID); }
static std::string NameOf(const BlockChangerInfo& changer) {
    return TextHelper::GetText("block_changer_name_" + changer.blockChangerID);
}

static size_t CountDone(const BlockChangerInfo& changer) {
    return size_t(std::ranges::count_if(Changers().GetSlotData(changer).infos,
                                        [](auto& info) { return info.timer.IsFinished(); }));
}

void UIPopupBlockChanger::SetPopup(const BlockChangerInfo& shown) {
    // GoOn comes here again with another workshop. Watch reads the changer member anew each time,
    // so one such routine serves them all and a second must not start.
    const bool isFirst = !changer;
    changer = &shown;
    SetTitle(NameOf(shown));
    roof->DestroyChildren();
    Layouts::Create("workshop/Gable", roof, {{"face", shown.face}, {"roof", shown.roof}}).position = {0, -12};

    // What the story asks for now comes first, then what can be made.
    const auto its = Changers().GetRecipeInfos(shown);
    auto urgency = [](auto recipe) {
        if (!recipe->IsUnlocked()) return 3;
        return QuestManager::Instance().IsWanted(recipe->changeBlockID) ? 0 : recipe->HasMaterials() ? 1 : 2;
    };
    // The lowest number wins, and among equals the first in the list. A locked recipe is 3 even if
    // a quest wants its block; one that is wanted is 0 even if its materials are lacking. The list
    // must not be empty.
    recipe = *std::ranges::min_element(its, {}, urgency);

    const bool hasNeighbours = Changers().GetOpenChangers().size() > 1;
    for (auto& [post, steps] : {std::pair(previous, -1), std::pair(next, 1)}) {
        post->SetActive(hasNeighbours);
        post->Find("Text")->Get<Label>()->text = NameOf(Neighbour(steps));
    }
    Refresh();
    if (isFirst) StartRoutine(Watch());
}

Routine UIPopupBlockChanger::Watch() {
    for (;; co_await Seconds(0.5)) {
        const size_t count = Changers().GetSlotData(*changer).infos.size();
        // Compared with what ShowBench drew last. The slots are built anew only when a block is
        // finished, added or taken; in between only the ring and the time left change.
        if (CountDone(*changer) != doneCount || count != queueCount) ShowBench();
        if (!ring) continue;
        // A ring exists only if the queue has an entry at doneCount, and the check above has just
        // brought both up to date, so this place is there.
        auto& timer = Changers().GetSlotData(*changer).infos[doneCount].timer;
        // The share that is done: 45 of 60 seconds fill 0.75 of the ring.
        ring->fillAmount = float(timer.GetElapsed().TotalSeconds() / timer.GetDuration().TotalSeconds());
        left->text = TimeFormatter::ToShortText(timer.GetLeft());
    }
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
        // The state is itself the name of the layout parameter that is set to true below, so each
        // recipe gets exactly one of the three. Being locked goes before lacking something.
        const char* state = !each->IsUnlocked() ? "closed" : missing.empty() ? "can" : "lacks";
        SceneObject& item = Layouts::Create("workshop/Recipe", recipes,
                                            {{"picture", PictureOf(each->changeBlockID)},
                                             {"missing", missing.empty() ? "" : PictureOf(missing)},
                                             {"grey", each->IsUnlocked() ? "0" : "1"},
                                             {"chosen", each == recipe ? "true" : "false"},
                                             {state, "true"}});
        item.Get<Button>()->click.Add(this, [this, each] {
            recipe = each;
            Refresh();
        });
    }
}

void UIPopupBlockChanger::ShowRecipe() {
    recipeName->text = TextHelper::GetText("block_name_" + recipe->changeBlockID);
    product->SetPicture(PictureOf(recipe->changeBlockID));
    time->text = TimeFormatter::ToNonZeroText(recipe->changeTime);
    universalCount->text = std::to_string(BlockCountHelper::CountUsableBlocks(BlockChangerManager::universalMaterial));
    materials->DestroyChildren();
    // One of each is needed, so three in stock read "3/1", and only a count of 0 turns the text
    // red.
    for (auto& id : {recipe->materialBlockID1, recipe->materialBlockID2}) {
        const int count = BlockCountHelper::CountUsableBlocks(id);
        Layouts::Create("workshop/Material", materials,
                        {{"picture", PictureOf(id)},
                         {"count", fmt::format("{}/1", count)},
                         {"got", count > 0 ? "true" : "false"},
                         {"missing", count > 0 ? "false" : "true"},
                         {"ink", count > 0 ? "ink" : "red"}});
    }
}

void UIPopupBlockChanger::ShowBench() {
    slots->DestroyChildren();
    // The old ring has gone with its slot. AddSlot sets it again if something is being made, and
    // the smoke below rises only then.
    ring = nullptr;
    // Both numbers have to be set before the slots are added: AddSlot sorts them by doneCount, and
    // Watch compares with the two later.
    doneCount = CountDone(*changer);
    queueCount = Changers().GetSlotData(*changer).infos.size();
    // There is a slot for each price, bought or not.
    for (size_t i = 0; i < changer->priceList.size(); ++i) AddSlot(i);
    roof->Find("Gable/Chimney/Smoke")->SetActive(ring);
}

void UIPopupBlockChanger::AddSlot(size_t place) {
    auto& queue = Changers().GetSlotData(*changer).infos;
    const size_t count = size_t(Changers().GetSlotCount(*changer));
    LayoutParameters look;
    std::function<void()> onClick;
    // The order of these cases matters. With one block done, three in the queue, four slots owned
    // and six prices, place 0 is ready, 1 is being made, 2 waits, 3 is empty, 4 is for sale and 5
    // is locked without a button.
    if (place < doneCount) {
        look = {{"ready", "true"}, {"button", TextHelper::GetText("workshop_take")}};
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
            onClick = [this] {
                if (Changers().BuySlot(*changer)) ShowBench();
            };
        }
    }
    if (place < queue.size()) look["picture"] = PictureOf(queue[place].changeBlockID);
    SceneObject& slot = Layouts::Create("workshop/BenchSlot", slots, look);
    // Slots that wait, are empty or can't be bought yet have no action, and so no button.
    slot.Find("Button")->SetActive(bool(onClick));
    if (onClick) slot.Find("Button")->Get<Button>()->click.Add(this, onClick);
    // Only the slot of the block being made goes on, as Watch moves just that one's ring and text.
    if (place != doneCount || place >= queue.size()) return;
    ring = slot.Find("Plate/Making/Ring")->Get<Image>();
    left = slot.Find("Button/Text")->Get<Label>();
}

void UIPopupBlockChanger::Take(size_t place) {
    // Place and block are read before the block is received, since afterwards the queue may no
    // longer have it there.
    const Vec2 at = slots->Child(place)->Find("Plate")->WorldCentre();
    const Rewards block{.blockIDs = {Changers().GetSlotData(*changer).infos[place].changeBlockID}};
    if (!Changers().ReceiveBlock(*changer, place)) return;
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    if (auto rewards = FlyingRewardManager::Instance())
        rewards->Flying(RewardDisplayUtility::ToFlyingRewards(block, at, {92, 92}));
    ShowBench();
}

void UIPopupBlockChanger::Hurry(size_t place) {
    const std::string id = Changers().GetSlotData(*changer).infos[place].changeBlockID;
    const auto its = Changers().GetRecipeInfos(*changer);
    const auto made = std::ranges::find(its, id, &BlockChangerRecipeInfo::changeBlockID);
    // The price goes by the recipe of the block in the queue, which needn't be the one chosen in
    // the list. The chosen one only stands in if no recipe makes that block.
    const float pricePerMinute = (made == its.end() ? recipe : *made)->pricePerMinute;
    // Both functions below hold on to the workshop itself and not to the member, so they keep to
    // it even if this window turns to another.
    UIManager::Instance()->OpenPopup<UIPopupBlockWait>([&](auto& popup) {
        popup.Show({TextHelper::GetText("block_name_" + id), "", id, pricePerMinute, SpendItem::CHANGE_TIME_NOW,
                    "CHANGE_REDUCE",
                    [&its = *changer, place]() -> const CountdownTimer* {
                        // Looked up on each call, as the queue may have become shorter in the
                        // meantime; no timer means that the place is empty.
                        auto& queue = Changers().GetSlotData(its).infos;
                        return place < queue.size() ? &queue[place].timer : nullptr;
                    },
                    [&its = *changer, place](double seconds) { return Changers().ReduceTime(its, place, seconds); }});
    });
}

std::string UIPopupBlockChanger::Problem() const {
    // What both buttons check first, with an empty text for no objection. A locked recipe is named
    // before a full bench. Missing materials aren't looked for here: the start itself fails over
    // them.
    if (!recipe->IsUnlocked()) return "workshop_locked";
    return Changers().IsFull(*changer) ? "workshop_full" : "";
}

void UIPopupBlockChanger::OnClickMake() {
    if (const std::string problem = Problem(); !problem.empty()) return ShortMessage::Refuse(problem);
    // The start reports whether it worked, so the window is drawn again only after a success, with
    // new counts of materials and a longer queue.
    if (!Changers().StartChange(*changer, *recipe)) return ShortMessage::Refuse("workshop_missing");
    Refresh();
}

void UIPopupBlockChanger::OnClickAny() {
    if (const std::string problem = Problem(); !problem.empty()) return ShortMessage::Refuse(problem);
    // Differs from OnClickMake only in this call, which pays with the universal material.
    if (!Changers().StartChangeWithUniversal(*changer, *recipe)) return ShortMessage::Refuse("workshop_missing");
    Refresh();
}

const BlockChangerInfo& UIPopupBlockChanger::Neighbour(int steps) const {
    const auto open = Changers().GetOpenChangers();
    const auto here = std::ranges::find(open, changer) - open.begin();
    // Goes round in a circle. With three open and the first one shown, a step of -1 gives (0 - 1 +
    // 3) % 3 = 2, the last one; adding the size keeps the number from being negative. With a
    // single one open it is its own neighbour.
    return *open[size_t(here + steps + int(open.size())) % open.size()];
}

// Uses the same window again, so the chosen recipe, the title and the names of the neighbours are
// all worked out anew.
void UIPopupBlockChanger::GoOn(int steps) { SetPopup(Neighbour(steps)); }

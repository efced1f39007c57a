/*
 * Shows the mail, lets the player read notices and letters and take presents, and keeps the town's
 * mail icon up to date. The list appears at once with what is known and is built again when the
 * server has answered. A present being taken is counted in taking; as Take holds on to its item
 * while it waits, the list isn't rebuilt until that count is back to zero. Changes of the mail
 * reach both the open popup and the icon through mailChanged.
 */
#include "game/town/post/UIPopupPostBox.h"

#include "engine/scene/Layout.h"
#include "game/core/Features.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/platform/OutsideSettings.h"
#include "game/platform/SoundManager.h"
#include "game/server/PostBoxManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/town/OutGameManager.h"
#include "game/town/OutGamePopupRequest.h"
#include "game/town/homes/AnimalObject.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/town/post/PostBoxPresents.h"
#include "game/ui/MagicLayout.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupPostBox, list, doveText)
REGISTER(UIPostBoxItem, kinds, titleText, descText, dateTimeText, rewards, button, newObject, postmark)
REGISTER(UIPopupNotice, titleText, contentsText)
REGISTER(UILayoutPostBoxIcon, notiIconObj)

void UIPopupPostBox::Initialization() {
    ShowList();
    StartRoutine(Ask());
    PostBoxManager::mailChanged.Add(this, [this](bool) {
        // One routine is enough: it looks at the whole mail at its end, so changes that come while
        // it waits are seen too.
        if (adding.Done()) adding = StartRoutine(AddNews());
    });
}

// What comes while he looks, such as the first letter of a helper whom he has just unpacked.
Routine UIPopupPostBox::AddNews() {
    do co_await NextFrame();
    while (taking);
    // Only more mail calls for a new list; an item whose present was taken is removed by Take
    // itself.
    if (PostBoxManager::Instance().GetAll().size() > list->Children().size()) ShowList();
}

Routine UIPopupPostBox::Ask() {
    const auto isHere = PostBoxManager::Instance().FetchAllAsync();
    co_await isHere;
    isOffline = !*isHere;
    while (taking) co_await NextFrame();
    // Nobody is using an item now, so all of them may be replaced.
    ShowList();
}

void UIPopupPostBox::ShowList() {
    list->DestroyChildren();
    for (auto& info : PostBoxManager::Instance().GetAll()) {
        auto item = Layouts::Create("post/Item", list).Get<UIPostBoxItem>();
        item->object->name = info.GetID();
        item->Initialization(info, {this, [this, item] { OnClick(*item); }});
    }
    ShowCount();
}

void UIPopupPostBox::ShowCount() {
    // Those being taken are still in the list but no longer count. With five items and one on its
    // way it's 4: the key is postbox_count_3, the last one, and the text still gets the 4.
    const int count = int(list->Children().size()) - taking;
    const std::string key = isOffline ? "postbox_offline" : "postbox_count_" + std::to_string(std::min(count, 3));
    doveText->text = TextHelper::GetFormatText(key, count);
}

void UIPopupPostBox::OnClick(UIPostBoxItem& item) {
    const PostBoxInfo& info = item.Info();
    if (info.IsPresent()) return void(StartRoutine(Take(&item)));
    UIManager::Instance()->OpenPopup<UIPopupNotice>([&](auto& popup) { popup.Show(info); });
    // The popup's Show has marked the notice as read, so its sign goes out.
    item.ShowIsNew();
}

// What is new in the town shows itself.
static Routine ShowTown() {
    GameManager::GetManager<OutGameManager>()->SceneStartScheduleCheck();
    co_await AnimalObject::Find(AnimalKind::CAT)->Change();
}

Routine UIPopupPostBox::Take(Ref<UIPostBoxItem> item) {
    // A second tap during the wait would take the same letter twice; after a failure the button
    // comes back.
    item->SetButtonEnabled(false);
    // Kept for the end, when the item is gone: what was given leaves out houses and animals that
    // he had already.
    const Rewards expected = item->Info().GetRewards();
    ++taking;
    const Answer<Earned> taken = PostBoxPresents::Take(item->Info());
    co_await taken;
    if (!taken) {
        --taking;
        item->SetButtonEnabled(true);
        ShortMessage::Refuse(taken.Error());
        co_return;
    }
    const CloseBan ban(*this); // also who is in a hurry sees what becomes of it
    ShowCount();
    SoundManager::PlayEffect(SoundId::EFFECT_down_small);
    GoodsDisplaysAbovePopups counters;
    auto icons = item->Views();
    std::erase_if(icons, [](auto& view) { // those go to the town
        return view.item.kind == RewardItemKind::HOUSE || view.item.kind == RewardItemKind::ANIMAL;
    });
    // Starts while the icons still exist, and is awaited only at the end, so that the letter can
    // go away meanwhile.
    const auto flight = taken->Fly(icons);
    co_await StartRoutine(item->GoAway());
    // Called before the item goes, so that the others slide into the gap.
    list->Get<MagicLayout>()->Glide();
    // It has to be gone before taking falls: the list loses one just as one less is subtracted,
    // and the count stays right.
    item->object->DestroyNow();
    --taking;
    co_await flight;

    auto ui = UIManager::Instance();
    if (taken->rewards.HasShopInfos()) ui->ShowMessage(TextHelper::GetText("iap_complete"));
    if (taken->rewards.HasHouse() || taken->rewards.HasAnimal()) {
        const auto waits = [](auto& id) { return HouseInfoManager::Instance().GetWaitingDay(id).has_value(); };
        for (auto& id : taken->rewards.houseIds)
            if (auto day = HouseInfoManager::Instance().GetWaitingDay(id)) {
                const std::string name = TextHelper::GetText("house_name_" + id);
                co_await ui->ShowMessage(TextHelper::GetFormatText("house_waits", name, *day));
            }
        // The town is worth a look if an animal came or at least one house needn't wait. Of two
        // houses with one waiting, he reads a message about that one and then sees the other.
        if (taken->rewards.HasAnimal() || !std::ranges::all_of(taken->rewards.houseIds, waits))
            OutGamePopupRequest::Request(ShowTown);
    } else if (expected.HasHouse() || expected.HasAnimal())
        ui->ShowMessage(TextHelper::GetText("already_own"));
}

void UIPostBoxItem::Initialization(const PostBoxInfo& shown, Callback<> click) {
    info = shown;
    const Rewards present = info.GetRewards();
    const bool isPresent = info.IsPresent();
    // Picks one of three looks: 0 for a notice, 2 for a present, 1 for any other letter.
    kinds->SetActive(info.IsNotice() ? 0 : isPresent ? 2 : 1);
    titleText->text = info.GetTitle();
    const std::string text = info.GetBodyText();
    // Of a letter the beginning.
    descText->text = info.IsNotice() ? text : text.substr(0, text.find('\n'));
    if (isPresent) rewards->Show(present);
    // However much there is has to fit.
    float width = 0;
    // Each icon counts with a gap of 8, also the last, which is why the room gets 8 more as well.
    // Three icons of 60 make 204; in a room of 160 they shrink by 168 / 204, to about 0.82. What
    // fits keeps its size.
    for (auto& view : rewards->Views()) width += view.icon->RectSize().x + 8;
    if (const float room = rewards->object->RectSize().x + 8; width > room)
        rewards->object->scale = Vec2{1, 1} * (room / width);
    if (present.HasShopInfos()) {
        // Only the first purchase is named, and by an empty name if the shop doesn't know it.
        auto offer = ShopInfoManager::Instance().GetShopInfoByID(present.shopInfos[0].id);
        descText->object->SetActive(true);
        descText->text = TextHelper::GetFormatText("postbox_restore_item", offer ? offer->GetName() : "");
    }
    button->SetText(TextHelper::GetText(isPresent ? "receive" : "see_more"));
    button->SetColor(isPresent ? ButtonColor::Orange : ButtonColor::Green);
    button->SetOnClickAction(std::move(click));
    ShowIsNew();

    dateTimeText->object->Parent()->SetActive(!info.WaitsForEver());
    auto update = [this](double seconds) {
        // Rounded before it's put into units, so 59.7 seconds count as 60.
        const std::string left = TimeFormatter::ToLargestUnitText(std::nearbyint(seconds));
        dateTimeText->text = TextHelper::GetFormatText("time_expires", left);
    };
    auto end = [this] {
        dateTimeText->text = TextHelper::GetText("expired");
        // The item stays in view, but can't be used any more.
        button->SetButtonEnabled(false);
    };
    // The timer sits on the item's own object, as its callbacks use this item.
    object->Add<UITimeText_LeftSeconds_UTC>().Initialization(info.GetEndDate(), update, end);
}

void UIPostBoxItem::ShowIsNew() {
    // Letters and presents never bear the sign.
    newObject->SetActive(info.IsNotice() && PostBoxManager::Instance().IsNoticeUnchecked(info.GetID()));
}

Routine UIPostBoxItem::GoAway() { co_await postmark->Play("Postmark"); }

void UIPopupNotice::Show(const PostBoxInfo& info) {
    SetTitle(info.IsNotice() ? info.GetTitle() : TextHelper::GetText("postbox_letter"));
    titleText->text = info.GetHeadline();
    contentsText->text = info.GetContents();
    // Only a notice brings links. For others the map stays as it was, and a tap finds nothing in
    // it.
    if (info.IsNotice()) links = info.noticeData->Links;
    PostBoxManager::Instance().MarkNoticeChecked(info.GetID());
    // Saved at once, so that it doesn't count as new again after a restart.
    SaveDataManager::Instance().SaveAll();
}

void UIPopupNotice::PointerClick(Pointer& pointer) {
    // The text holds just a link's name, and the notice's map has the address for it. A tap beside
    // a link matches no entry.
    if (auto link = links.find(contentsText->LinkAt(pointer.at)); link != links.end())
        OutsideSettings::OpenAddress(link->second);
}

void UILayoutPostBoxIcon::Created() {
    // Makes the layout ask again whether the icon is to be seen, and with what number.
    PostBoxManager::mailChanged.Add(this, [](bool) { UILayoutControl::SetDirtyLayout(); });
}

bool UILayoutPostBoxIcon::IsVisible() {
    return Features::isQuestCleared("Q_001_05") && PostBoxManager::Instance().HasNewMail();
}

void UILayoutPostBoxIcon::AfterVisible() {
    const int count = PostBoxManager::Instance().CountNew();
    notiIconObj->SetActive(count > 0);
    notiIconObj->Find("Text")->Get<Label>()->text = std::to_string(count);
}

void UILayoutPostBoxIcon::OnClickLayoutChild() {
    UIManager::Instance()->OpenPopup<UIPopupPostBox>([this](auto& popup) {
        // What he has read or taken changes the number, so the icon is brought up to date when the
        // popup goes.
        popup.destroyEvent.Add(this, [this](auto&) {
            if (layoutControl) layoutControl->OnChangeChild(*this);
        });
    });
}

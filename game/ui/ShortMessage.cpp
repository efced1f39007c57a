/*
 * Shows one message at a time, taken from a pool. Show releases the one before if it is still
 * active, takes another and lets Begin reset it and start two routines: Place fits it to the
 * screen at the end of the frame, Hide fades it out and releases it. The setters chained to Show
 * run before Place goes on, so it is their position that gets fitted.
 */
#include "game/ui/ShortMessage.h"

#include "engine/ui/LayoutGroup.h"
#include "game/core/TextHelper.h"
#include "game/ui/AddressableObjectPools.h"
#include "game/ui/UIManager.h"

REGISTER(ShortMessage, message, fullScreenBackground)

static Ref<ShortMessage> latest;

ShortMessage& ShortMessage::Show(const std::string& text, float fontSize, double hideTime) {
    if (latest && latest->object->Active()) AddressableObjectPools::Release(latest->object);
    latest = UIManager::Instance() ? AddressableObjectPools::Get<ShortMessage>("ShortMessage") : nullptr;
    // Has no object, so the setters' checks make them do nothing and the caller can chain them as
    // usual.
    static auto& unseen = *new ShortMessage;
    if (!latest) return unseen;
    latest->Begin(text, fontSize, hideTime);
    return *latest;
}

void ShortMessage::Refuse(const std::string& textKey, const std::string& name) {
    Show(TextHelper::GetFormatText(textKey, name), 36, 2).SetFullScreenMode(Bottom);
}

void ShortMessage::Created() {
    fader = &object->GetOrAdd<SmoothActiver>();
    fader->isActiveCountMode = false;
}

void ShortMessage::Begin(const std::string& text, float fontSize, double hideTime) {
    object->SetParent(UIManager::Instance()->MessageRoot());
    object->scale = {1, 1};
    SetWide(false);
    // It would go on moving the message away from the place set below.
    if (rise) rise->Stop(); // of its use before
    SetLocalPosition({});
    message->text = text;
    message->size = fontSize;
    // Hidden first, so that showing it is a change; otherwise SetSmoothActive would start no fade.
    fader->SetForcedActive(false);
    fader->SetSmoothActive(true);
    StartRoutine(Place());
    StartRoutine(Hide(hideTime));
}

void ShortMessage::SetWide(bool wide) {
    fullScreenBackground->SetActive(wide);
    object->anchorMin.x = wide ? 0 : 0.5f;
    object->anchorMax.x = wide ? 1 : 0.5f;
    object->size.x = 0;
    object->Get<VerticalLayout>()->stretch = wide;
    object->Get<SizeFitter>()->width = !wide;
    message->object->Get<SizeFitter>()->width = !wide;
}

ShortMessage& ShortMessage::SetFullScreenMode(Height height) {
    if (!object) return *this;
    // With a parent 1920 high the edge is 960 - 300 = 660: Top stands at 660, Bottom at -660.
    float edge = object->Parent()->RectSize().y / 2 - 300;
    return SetFullScreenMode(height == Top ? edge : height == Bottom ? -edge : 0);
}

ShortMessage& ShortMessage::SetFullScreenMode(float y) {
    if (object) SetWide(true);
    return SetLocalPosition({0, y});
}

ShortMessage& ShortMessage::SetWorldPosition(Vec2 position) {
    if (object) object->SetWorldPosition(position);
    return *this;
}

ShortMessage& ShortMessage::SetLocalPosition(Vec2 position) {
    if (object) object->position = position;
    return *this;
}

// Once its size is known it is moved wholly onto the screen.
Routine ShortMessage::Place() {
    co_await EndOfFrame();
    const Vec2 screen = object->Parent()->RectSize();
    if (object->RectSize().x > screen.x) {
        SetFullScreenMode(object->position.y);
        // As a band it has another size, which the lines below need.
        World::Current().Arrange(*object);
    }
    const bool isWide = fullScreenBackground->Active();
    // On a screen 1080 wide a message 400 wide has (1080 - 400) / 2 = 340 to either side.
    const Vec2 room = (screen - object->RectSize()) * 0.5f;
    object->position.x = isWide ? 0 : std::clamp(object->position.x, -room.x, room.x);
    object->position.y = std::clamp(object->position.y, -room.y, room.y);
    if (!isWide) rise = Tween::Move(*object, object->position + Vec2{0, 50}, 0.5f);
}

Routine ShortMessage::Hide(double hideTime) {
    co_await Seconds(hideTime);
    fader->SetSmoothActive(false);
    // The fade takes a quarter of a second, so it is over before the release.
    co_await Seconds(1);
    AddressableObjectPools::Release(object);
}

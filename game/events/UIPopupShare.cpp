/*
 * Draws the event's picture into an image of its own, hands it with a text to an app and pays the
 * prize for it. Open fills the popup through Init, a tap starts Send, and Send tries Capture once
 * a frame until the picture is whole. The caller's shared function decides what is won.
 */
#include "game/events/UIPopupShare.h"

#include "engine/base/Culture.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/World.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeManager.h"
#include "game/economy/UIRewardRow.h"
#include "game/platform/NativeManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupShare, picture, date, insta, twitter, OnClickInsta, OnClickTwitter)

constexpr float pixelsPerUnit = 2; // enough for any phone

UIPopupShare* UIPopupShare::Open(const std::string& layout, const Sharing& sharing) {
    return UIManager::Instance()->OpenPopup<UIPopupShare>(layout, [&](auto& popup) { popup.Init(sharing); });
}

void UIPopupShare::Init(const Sharing& its) {
    sharing = its;
    date->text = Culture::LongDate(TimeManager::Instance().GetNow());
    for (auto prize : object->AllBelow<UIRewardRow>()) prize->Show(sharing.prize);
}

void UIPopupShare::Share(const std::string& app, SceneObject& button) {
    // One sending at a time: a tap while another is under way does nothing.
    if (sending.Done()) sending = StartRoutine(Send(app, &button));
}

// The app's name is a copy, since the routine runs on after the caller's string has gone.
Routine UIPopupShare::Send(std::string app, Ref<SceneObject> button) {
    Pixels pixels;
    while (!Capture(pixels)) co_await NextFrame();
    auto answer = co_await NativeManager::Instance()->Share(sharing.text, std::move(pixels), app);
    if (!answer && answer.Error() == "Not installed") {
        UIManager::Instance()->ShowMessage(TextHelper::GetText("app_not_installed"));
        co_return;
    }
    // Not every app says whether he has really done it.
    const Earned won = sharing.shared(app);
    // With nothing won the prize stays on show; otherwise its rows are emptied before it flies.
    if (!won) co_return;
    for (auto prize : object->AllBelow<UIRewardRow>()) prize->Show({});
    co_await won.Fly(button->WorldCentre());
}

// False while some of its letters and pictures are still to come.
bool UIPopupShare::Capture(Pixels& to) {
    const Vec2 size = picture->RectSize() * pixelsPerUnit;
    // Undoes the picture's place in the world, doubles it and puts its origin in the middle: 300
    // by 400 units give 600 by 800 pixels.
    const Matrix place = Matrix::Place(size / 2, 0, {pixelsPerUnit, pixelsPerUnit});
    Painter painter;
    painter.Clear(size);
    World::Current().Draw(painter, *picture, place * picture->WorldPlace().Inverse());
    painter.Sort();
    if (!painter.Finished()) return false;
    to = Renderer::Capture(painter, int(size.x), int(size.y), {0, 0, 0, 1});
    return true;
}

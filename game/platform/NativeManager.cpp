/*
 * Turns wishes of the game into calls to the device or to another app. Saving and sharing give
 * back an answer at once and fill it later. A picture is first written to a file in the
 * background, and a failure there ends up in the same answer.
 */
#include "game/platform/NativeManager.h"

#include "engine/base/Device.h"
#include "game/core/Features.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeManager.h"
#include "game/platform/OutsideServices.h"
#include "game/platform/OutsideSettings.h"
#include "game/ui/UIManager.h"

REGISTER(NativeManager)

static const bool connected = Features::lightImpact.Set([] { NativeManager::HapticVibrate(HapticType::LightImpact); });

void NativeManager::HapticVibrate(HapticType type) {
    if (SystemUserSetting::Instance().GetVibration()) OutsideServices::call("Device.vibrate", {{"type", NameOf(type)}});
}

// For other apps, which take files.
static Answer<std::string> Write(Pixels picture) {
    Answer<std::string> written;
    // The same name each time, so a new picture replaces the last one.
    const auto file = Device::DataFolder() / "Image.png";
    RunInBackground([=, picture = std::move(picture)] { return picture.Save(file); },
                    [=](bool saved) { saved ? written.Give(file.string()) : written.Fail("no room for the picture"); });
    return written;
}

static void PassOn(const Answer<Json>& from, const Answer<Json>& to) {
    from.Then(nullptr, [to](auto& answer) { answer ? to.Give(*answer) : to.Fail(answer.Error()); });
}

Answer<Json> NativeManager::SaveToGallery(Pixels picture) {
    Answer<Json> saved;
    StartRoutine(Save(std::move(picture), saved));
    return saved;
}

// Picture and answer are taken by value, because the routine goes on after its caller has
// returned.
Routine NativeManager::Save(Pixels picture, Answer<Json> saved) {
    if (!co_await OutsideServices::call("Device.maySavePictures", {})) {
        if (auto ui = UIManager::Instance()) co_await ui->ShowMessage(TextHelper::GetText("permission_pictures"));
        if (!co_await OutsideServices::call("Device.askToSavePictures", {})) co_return saved.Fail("Not allowed");
    }
    auto file = co_await Write(std::move(picture));
    if (!file) co_return saved.Fail(file.Error());
    // The name is exact to the second, so two pictures saved within the same one share it.
    const std::string name = Format("Brasvelt_{0:yyyyMMddHHmmss}", TimeManager::Instance().GetNow());
    PassOn(OutsideServices::call("Device.savePicture", {{"file", *file}, {"name", name}}), saved);
}

Answer<Json> NativeManager::Share(const std::string& text, std::optional<Pixels> picture, const std::string& app) {
    Answer<Json> shared;
    Json what = {{"title", TextHelper::GetText("game_title")},
                 {"text", text},
                 {"link", OutsideSettings::Instance().pages.at("store")}};
    // With "Facebook" as the app this calls "Facebook.share". `app` is copied into the lambda,
    // which may run when the caller's string is gone.
    auto share = [=](Json what) { PassOn(OutsideServices::call(app + ".share", what), shared); };
    if (!picture) return share(what), shared;
    // Sharing waits for the file; if it can't be written, nothing is shared, not even the text.
    Write(std::move(*picture)).Then(this, [=](auto& file) mutable {
        if (!file) return shared.Fail(file.Error());
        what["picture"] = *file;
        share(what);
    });
    return shared;
}

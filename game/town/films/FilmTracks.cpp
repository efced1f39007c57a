// The kinds of tracks that the game adds to those of the engine (Tracks.cpp).
#include "engine/animation/CameraRig.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/TimeLine.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"

// What a track does with its object when it ends. A plain TargetPositionTrack acts on Revert
// alone; Active and Inactive mean something only to ActivationTargetPositionTrack, which switches
// its object on or off by them.
ENUM(PostPlaybackState, LeaveAsIs, Revert, Active, Inactive)

namespace {

struct EffectSoundPlayerClip : TimeClip {
    EXTENDED_RECORD(EffectSoundPlayerClip, TimeClip, effectSound, isLoop)
    SoundId effectSound = SoundId::NONE;
    bool isLoop = false; // as long as the clip lasts

    // Ends the loop that this clip has started. It is empty while none runs, and Show goes by that
    // to start the loop just once.
    SoundManager::Action stop;
};

class EffectSoundPlayerTrack : public TrackOf<EffectSoundPlayerClip> {
    // A single sound is started when its beginning lies after the last shown time and not after
    // this one. With before = 0.98 and now = 1.02, a clip at 1.0 that lasts 0.01 is heard,
    // although its weight may never have been seen above 0. A loop goes by the weight instead.
    void Show() override {
        const float now = line->GetTime();
        for (auto& clip : clips) {
            // However short a clip is, it's heard.
            if (!clip.isLoop && clip.start > before && clip.start <= now) SoundManager::PlayEffect(clip.effectSound);
            if (clip.weight == 0) Stop(clip);
            if (clip.isLoop && clip.weight > 0 && !clip.stop)
                clip.stop = SoundManager::EffectSoundLoopPlay(clip.effectSound);
        }
        before = now;
    }
    void End() override {
        for (auto& clip : clips) Stop(clip);
    }
    static void Stop(EffectSoundPlayerClip& clip) {
        // The exchange empties the clip's stop before it is called, so stopping twice does
        // nothing, and the loop can start anew when the clip has weight again.
        if (auto stop = std::exchange(clip.stop, {})) stop();
    }

    // Below 0, so that a clip that starts at 0 is later than this and sounds at the first Show.
    float before = -1;
};

struct BGMChangerClip : TimeClip {
    EXTENDED_RECORD(BGMChangerClip, TimeClip, bgm, isEndless)
    BgmId bgm = BgmId::BGM_area;
    bool isEndless = false; // otherwise the scene's own music comes back after it
};

class BGMChangerTrack : public TrackOf<BGMChangerClip> {
    void Show() override {
        // Where clips overlap, the first in the list that has weight decides.
        const auto now = std::ranges::find_if(clips, [](auto& clip) { return clip.weight > 0; });
        Change(now == clips.end() ? nullptr : &*now);
    }
    void End() override { Change(nullptr); }
    // Acts only when another clip takes over, so the music isn't started again at each Show. Past
    // the early return, a null next means that last was a clip, which is why it can be read below.
    void Change(const BGMChangerClip* next) {
        const BGMChangerClip* last = std::exchange(current, next);
        if (last == next) return;
        if (next) return SoundManager::PlayBgm(next->bgm);
        auto scene = GameManager::GetManager();
        // After an endless clip its music plays on. Otherwise the scene is asked for its own, and
        // if there is no scene or its PlayBGM returns false, the music fades out.
        if (!last->isEndless && !(scene && scene->PlayBGM())) SoundManager::StopBGMFadeOut();
    }

    const BGMChangerClip* current = nullptr;
};

struct TargetPositionClip : TimeClip {
    EXTENDED_RECORD(TargetPositionClip, TimeClip, target)
    std::string target;
};

// Its object is where another one is.
class TargetPositionTrack : public TrackOf<TargetPositionClip> {
public:
    EXTENDED_RECORD(TargetPositionTrack, TrackOf, postPlaybackState, useScale)
    PostPlaybackState postPlaybackState = PostPlaybackState::LeaveAsIs;
    bool useScale = false;

protected:
    void Begin() override {
        // Kept for Revert: the place in the world, but the scale as the object itself has it.
        if (object) place = object->WorldPosition(), scale = object->scale;
    }
    void Show() override {
        for (auto& clip : clips) {
            // The target is looked up at each Show, so the object goes along with one that moves.
            // Weights don't blend places: above 0 a clip counts in full, and of several the last
            // whose target is found wins.
            auto target = object && clip.weight > 0 ? line->Find(clip.target) : nullptr;
            if (!target) continue;
            object->SetWorldPosition(target->WorldPosition());
            if (useScale) object->scale = target->scale;
        }
    }
    void End() override {
        if (!object || postPlaybackState != PostPlaybackState::Revert) return;
        object->SetWorldPosition(place);
        object->scale = scale;
    }

private:
    Vec2 place, scale;
};

// The same, and it is there only during the clips.
class ActivationTargetPositionTrack : public TargetPositionTrack {
    void Begin() override {
        TargetPositionTrack::Begin();
        // Has to be read before the first Show, which switches the object on or off by its clips.
        wasActive = object && object->Active();
    }
    void Show() override {
        TargetPositionTrack::Show();
        if (object) object->SetActive(std::ranges::any_of(clips, [](auto& clip) { return clip.weight > 0; }));
    }
    void End() override {
        using enum PostPlaybackState;
        // LeaveAsIs keeps what the last Show has set. Of the others, Active switches the object
        // on, Inactive off, and Revert gives back what Begin found.
        if (object && postPlaybackState != LeaveAsIs)
            object->SetActive(postPlaybackState == Active || (postPlaybackState == Revert && wasActive));
    }

    bool wasActive = false;
};

struct CameraControlClip : TargetPositionClip {
    EXTENDED_RECORD(CameraControlClip, TargetPositionClip, xOffset, yOffset, xDamping, yDamping)
    float xOffset = 0, yOffset = 0, xDamping = 1, yDamping = 1; // as a VirtualCamera has them
};

// The virtual camera on its object follows somebody during the clips, and isn't there otherwise.
class CameraControlTrack : public TrackOf<CameraControlClip> {
    void Show() override {
        auto camera = object ? object->Get<VirtualCamera>() : nullptr;
        if (!camera) return;
        // The first clip with weight steers the camera. Its values are written before the object
        // is made active, so the camera doesn't come on with those of an earlier clip.
        const auto now = std::ranges::find_if(clips, [](auto& clip) { return clip.weight > 0; });
        if (now != clips.end()) {
            camera->follow = line->Find(now->target);
            camera->offset = {now->xOffset, now->yOffset};
            camera->damping = {now->xDamping, now->yDamping};
        }
        object->SetActive(now != clips.end());
    }
};

struct CameraScaleClip : TimeClip {
    EXTENDED_RECORD(CameraScaleClip, TimeClip, scale)
    float scale = 1; // 2 shows everything twice as large
};

// Zooms by changing the camera's halfHeight: the less it sees, the larger everything is. Begin
// keeps the usual height, and End gives it back.
class CameraScaleTrack : public TrackOf<CameraScaleClip> {
    void Begin() override {
        camera = object ? object->Get<VirtualCamera>() : nullptr;
        if (camera) usual = camera->halfHeight;
    }
    void Show() override {
        float scale = 1;
        // Each clip adds its share of what it differs from 1, so a zoom fades in and out with the
        // weight. A clip of scale 2 at weight 0.5 makes 1.5, and a usual height of 6 becomes 4.
        // Show divides the usual height, not the present one, so nothing adds up from frame to
        // frame.
        for (auto& clip : clips) scale += clip.weight * (clip.scale - 1);
        if (camera) camera->halfHeight = usual / scale;
    }
    void End() override {
        if (camera) camera->halfHeight = usual;
    }

    Ref<VirtualCamera> camera;
    float usual = 0;
};

struct SkeletalSkinClip : TimeClip {
    EXTENDED_RECORD(SkeletalSkinClip, TimeClip, skinName)
    std::string skinName;
};

// Sets the skin once when a clip takes over, not at each Show, so that a skin set by others during
// the clip stays. After the clip its skin remains, since nothing here puts the former one back.
class SkeletalSkinTrack : public TrackOf<SkeletalSkinClip> {
    void Show() override {
        const SkeletalSkinClip* now = nullptr;
        for (auto& clip : clips)
            if (clip.weight > 0) now = &clip;
        auto skeleton = object ? object->GetBelow<Skeleton>() : nullptr;
        if (now != std::exchange(current, now) && now && skeleton) skeleton->SetSkin(now->skinName);
    }

    const SkeletalSkinClip* current = nullptr;
};

struct SortingOrderChangerClip : TimeClip {
    EXTENDED_RECORD(SortingOrderChangerClip, TimeClip, sortingOrder)
    int sortingOrder = 0;
};

// The order stays as the last clip has set it, between clips and after the end. Where clips
// overlap, the later one in the list wins.
class SortingOrderChangerTrack : public TrackOf<SortingOrderChangerClip> {
    void Show() override {
        auto group = object ? object->Get<SortingGroup>() : nullptr;
        for (auto& clip : clips)
            if (group && clip.weight > 0) group->order = clip.sortingOrder;
    }
};

struct TextClip : TimeClip {
    EXTENDED_RECORD(TextClip, TimeClip, textKey, fontSize)
    std::string textKey;
    float fontSize = 14;
};

// Its label shows the texts of the clips, faded by their weight, and nothing between them.
class TextTrack : public TrackOf<TextClip> {
    void Begin() override {
        label = object ? object->Get<Label>() : nullptr;
        // All that Show changes is kept here, so that End can put it back.
        if (label) own = {label->text, label->size, label->color};
    }
    void Show() override {
        if (!label) return;
        // The clip with the greatest weight has the label to itself; without clips the weight is
        // 0.
        const auto now = std::ranges::max_element(clips, {}, &TextClip::weight);
        const float weight = now == clips.end() ? 0 : now->weight;
        if (weight > 0) label->text = TextHelper::GetText(now->textKey), label->size = now->fontSize;
        // Multiplied with the label's own alpha, so a label of 0.8 is at 0.4 when the weight is
        // 0.5. At 0 the old text is still in it, but can't be seen.
        label->color.a = own.color.a * weight;
    }
    void End() override {
        if (label) label->text = own.text, label->size = own.size, label->color = own.color;
    }

    Ref<Label> label;
    struct {
        std::string text;
        float size = 0;
        Color color;
    } own;
};

// Its initialisation is what registers the tracks, under the names given here; nobody reads the
// value. The chain ends at the first Register that returns false, and those after it would then be
// left out.
[[maybe_unused]] const bool known =
    TimeTrack::Register<EffectSoundPlayerTrack>("EffectSoundPlayer") &&
    TimeTrack::Register<BGMChangerTrack>("BGMChanger") && TimeTrack::Register<TargetPositionTrack>("TargetPosition") &&
    TimeTrack::Register<ActivationTargetPositionTrack>("ActivationTargetPosition") &&
    TimeTrack::Register<CameraControlTrack>("CameraControl") && TimeTrack::Register<CameraScaleTrack>("CameraScale") &&
    TimeTrack::Register<SkeletalSkinTrack>("SkeletalSkin") &&
    TimeTrack::Register<SortingOrderChangerTrack>("SortingOrderChanger") && TimeTrack::Register<TextTrack>("Text");

} // namespace

#pragma once

#include "engine/animation/ClipPlayer.h"

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A cut-out figure of content/figures: a layout of pictures, the clips that move them, and other clothes.
//
//   {
//     "layout": "figures/Person", "with": {"face": "farmer"},
//     "clips": {"idle": "figures/Breathe", "wave": "figures/Wave"},
//     "skins": {"winter": {"Body/Hat": "woolly-hat"}}
//   }
struct Figure {
    RECORD(Figure)
    std::string like; // another figure, which says what this one doesn't
    std::string layout;
    std::map<std::string, std::string, std::less<>> with; // the layout's parameters
    float mix = 0.2f;                                     // seconds from one animation's pose to the next one's
    OrderedMap<std::string, std::string> clips;
    OrderedMap<std::string, std::map<std::string, std::string>> skins; // pictures of parts

    static const Figure& Find(std::string_view name);
    static bool Exists(std::string_view name);
    void Prepare();
};

// Shows a figure on its object and plays its animations, several at a time if they lie on different tracks. Mirror it
// with a scale of -1.
//
//   co_await skeleton->Play("wave");
//   skeleton->Queue("idle", Skeleton::Loop);
class Skeleton : public ClipPlayer {
    COMPONENT(Skeleton, ClipPlayer)

public:
    enum Times { Once, Loop };

    std::string figure;
    std::string layout;    // one with the same parts in other sizes, in place of the figure's own
    std::string animation; // plays over and over from the start
    std::string skin;
    Color color; // tints all of it

    void SetFigure(std::string_view name);
    // An empty name is the figure as its layout has it.
    void SetSkin(std::string_view name);
    std::vector<std::string> Animations() const; // in the order of the figure's file
    bool Has(std::string_view animation) const;

    // Mixes over from what the track plays now.
    Playing Play(std::string_view animation, Times times = Once, int track = 0);
    // Begins so many seconds after the start of what it follows; without a delay when that has run through.
    Playing Queue(std::string_view animation, Times times = Once, float delay = 0, int track = 0);
    void ClearTracks();
    // Every part as the layout has it.
    void ToSetupPose();

    struct Entry {
        std::string animation;
        Times times;
        double start; // seconds after the start of the one before it
        Playhead head;
        int rounds = 0; // completed

        float Length() const { return head.clip->length; }
    };
    // What a track plays or has played last.
    const Entry* Current(int track = 0) const;
    Event<const std::string&> completed; // an animation ran through, once more if it loops

private:
    struct Track {
        std::deque<Entry> entries;       // the first one plays
        std::optional<Playhead> leaving; // what it mixes over from
    };

    void Created() override { Load(); }
    void Animate() override;
    void BeginDraw(Painter& painter) override;
    void Load();
    void Run(int track, double seconds);
    void Show();

    const Figure* data = nullptr;
    Ref<SceneObject> parts;
    std::map<int, Track> tracks;
    uint64_t changes = 0; // of what the tracks play, except by their own queues
};

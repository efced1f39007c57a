/*
 * Builds a figure's parts from a layout and moves them with clips queued on numbered tracks.
 * SetFigure replaces the parts, begins the figure's clips on a fresh pose, then applies the skin
 * and the first animation. Play and Queue fill the tracks; each frame Run advances them and tells
 * events, and Show mixes their poses from the lowest index up and writes the result once.
 * Listeners may call back in meanwhile, which Run notices by the change counter.
 */
#include "engine/animation/Skeleton.h"

#include "engine/animation/Library.h"
#include "engine/draw/Painter.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Image.h"

MEMBERS(Figure, like, layout, with, mix, clips, skins)

REGISTER(Skeleton, figure, layout, animation, skin, color)

const Figure& Figure::Find(std::string_view name) { return Library<Figure>::Find("figures", name); }

bool Figure::Exists(std::string_view name) {
    return std::filesystem::exists(Content::Path("figures", std::string(name) + ".json"));
}

// What this figure says wins, name by name: a skin of the same name replaces the base's as a
// whole, without merging its parts. The mix time is not taken over.
void Figure::Prepare() {
    if (like.empty()) return;
    const Figure& base = Find(like);
    if (layout.empty()) layout = base.layout;
    with.insert(base.with.begin(), base.with.end());
    for (const auto& [name, clip] : base.clips)
        if (!clips.contains(name)) clips[name] = clip;
    for (const auto& [name, pictures] : base.skins)
        if (!skins.contains(name)) skins[name] = pictures;
}

void Skeleton::Load() {
    if (!data && !figure.empty()) SetFigure(figure);
}

void Skeleton::SetFigure(std::string_view name) {
    ClearTracks();
    if (parts) parts->Destroy();
    figure = name;
    data = &Figure::Find(name);
    parts = &Layouts::Create(layout.empty() ? data->layout : layout, object, {data->with.begin(), data->with.end()});
    // A pose belongs to one root, so new parts need a fresh one. Beginning all clips before any
    // plays records the layout's own values as resting, and lets Show sample each of them.
    pose = {};
    for (const auto& [clipName, clip] : data->clips) pose.Begin(*parts, Clip::Find(clip));
    SetSkin(skin);
    if (!animation.empty()) Play(animation, Loop);
}

void Skeleton::SetSkin(std::string_view name) {
    skin = name;
    if (!data) return;
    for (Image* image : parts->AllBelow<Image>(true)) image->instead = nullptr;
    if (name.empty()) return;
    // For "winter@2" the skin is "winter" and "@2" is added to each picture's name; without an @
    // nothing is added.
    const size_t end = std::min(skin.find('@'), skin.size()); // a variation behind it is one of its pictures
    auto pictures = data->skins.find(skin.substr(0, end));
    if (pictures == data->skins.end()) return LogError("The figure {} has no skin {}", figure, name);
    for (const auto& [path, picture] : pictures->second) {
        SceneObject* part = parts->Find(path);
        if (Image* image = part ? part->Get<Image>() : nullptr)
            image->instead = Pictures::Find(picture + skin.substr(end));
        else
            LogError("The skin {} of {}: no picture at {}", name, figure, path);
    }
}

std::vector<std::string> Skeleton::Animations() const {
    std::vector<std::string> names;
    for (const auto& [name, clip] : Figure::Find(figure).clips) names.push_back(name);
    return names;
}

bool Skeleton::Has(std::string_view name) const {
    return !figure.empty() && Figure::Find(figure).clips.contains(std::string(name));
}

Playing Skeleton::Play(std::string_view name, Times times, int index) {
    Load();
    ++changes;
    Track& track = tracks[index];
    auto before = std::exchange(track.entries, {});
    // With the old entries moved out, the new one becomes the track's first. An unknown name
    // leaves the track empty, and it gets its old entries back.
    Playing playing = Queue(name, times, 0, index);
    if (track.entries.empty()) {
        track.entries = std::move(before);
    } else if (!before.empty()) {
        track.leaving = std::move(before.front().head);
        track.leaving->Release();
    }
    Show();
    return playing;
}

Playing Skeleton::Queue(std::string_view name, Times times, float delay, int index) {
    Load();
    if (!Has(name)) {
        LogError("{}: the figure \"{}\" has no animation \"{}\"", object->Path(), figure, name);
        return {};
    }
    const Clip& clip = Clip::Find(data->clips.at(std::string(name)));
    ClipMode mode = times == Once ? ClipMode::Once : clip.mode == ClipMode::PingPong ? clip.mode : ClipMode::Loop;
    auto& entries = tracks[index].entries;
    double start = delay;
    if (delay <= 0 && !entries.empty()) {
        const Entry& last = entries.back();
        start = last.Length();
        // A loop is left at the end of its current round: 2 seconds long with 3 rounds done, the
        // next starts at 8.
        if (last.times == Loop) start *= last.head.WholeRounds() + 1;
    }
    return entries.emplace_back(Entry{std::string(name), times, start, Playhead(clip, mode)}).head.Handle();
}

void Skeleton::ClearTracks() {
    ++changes;
    tracks.clear();
}

void Skeleton::ToSetupPose() { pose.Reset(); }

const Skeleton::Entry* Skeleton::Current(int index) const {
    auto track = tracks.find(index);
    return track == tracks.end() || track->second.entries.empty() ? nullptr : &track->second.entries.front();
}

void Skeleton::Animate() {
    // Copied because listeners in Run may add or clear tracks, which could break a loop over the
    // map itself.
    std::vector<int> indices;
    for (const auto& [index, track] : tracks) indices.push_back(index);
    for (int index : indices) Run(index, Time::delta * speed);
    if (Working() && !tracks.empty()) Show();
}

void Skeleton::Run(int index, double seconds) {
    if (const Entry* first = Current(index); !first || first->head.frame == Time::frame) return;
    for (;;) {
        Track& track = tracks[index];
        Entry& entry = track.entries.front();
        double from = entry.head.time, to = from + seconds;
        bool last = track.entries.size() == 1 || track.entries[1].start > to;
        // Cuts the step where the next entry is due: from 1.9 with 0.3 seconds and a start of 2,
        // this one gets 0.1 and the next 0.2. A start already passed makes the step zero.
        if (!last) to = std::max(from, track.entries[1].start);
        if (track.leaving) track.leaving->time += to - from;

        Playing play = entry.head.Handle();
        auto events = entry.head.AdvanceTo(to);
        int rounds = entry.times == Once ? entry.head.Ended() : entry.head.WholeRounds();
        std::string name = entry.animation;
        int completions = rounds - std::exchange(entry.rounds, rounds);
        Ref<Skeleton> self = this;
        uint64_t before = changes;
        Tell(events, play);
        for (int i = 0; i < completions && self && changes == before; ++i) completed(name);
        // A listener may have destroyed this skeleton or replaced the entries, and entry would
        // dangle. Queue does not count as a change, since adding to the back of a deque keeps
        // references to its elements valid.
        if (!self || changes != before) return;

        if (entry.times == Once && rounds) entry.head.Release();
        if (last) return;
        seconds -= to - from;
        track.leaving = std::move(entry.head);
        track.leaving->Release();
        track.entries.pop_front();
    }
}

void Skeleton::Show() {
    auto shown = pose.Resting();
    for (auto& [index, track] : tracks) {
        if (track.entries.empty()) continue;
        const Playhead& head = track.entries.front().head;
        auto next = shown;
        pose.Sample(*head.clip, head.ClipTime(), next);
        // With a mix of 0.2, a time of 0.05 takes a quarter of the new pose. The old clip is
        // sampled over the lower tracks' pose, so fields that only it moved fade back to that.
        if (track.leaving && head.time < data->mix) {
            pose.Sample(*track.leaving->clip, track.leaving->ClipTime(), shown);
            for (size_t i = 0; i < next.size(); ++i) next[i] = Mix(shown[i], next[i], float(head.time) / data->mix);
        } else {
            track.leaving.reset();
        }
        shown = std::move(next);
    }
    pose.Write(shown);
}

void Skeleton::BeginDraw(Painter& painter) { painter.state.tint = painter.state.tint * color; }

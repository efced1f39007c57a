/*
 * Lets code that paints run without graphics: drawing pictures, boxes and text does nothing, and
 * each name but the empty one finds a picture without layers. Targets are still recorded and put
 * in order by layer, order and groups, with one run for each target.
 */
#include "engine/draw/Atlas.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Picture.h"

// Stands in until the drawing is there.
void Painter::Clear() {
    runs.clear();
    targets.clear();
}
void Painter::AddTarget(Graphic& graphic, const Rect& area) {
    // Here first is the place in targets, not an index of a triangle, so it is taken before the
    // push below.
    runs.push_back({uint32_t(targets.size()), 1, state.layer, state.order, Kind::Target});
    targets.push_back({&graphic, area, state.place, state.clip});
}
static bool Below(const Painter::Run& a, const Painter::Run& b) {
    return std::pair(a.layer, a.order) < std::pair(b.layer, b.order);
}
void Painter::Sort() {
    // Stable, so that among equals the one added later stays on top.
    std::ranges::stable_sort(runs, Below);
    std::vector<Target> sorted;
    for (const Run& run : runs) sorted.push_back(targets[run.first]);
    targets = std::move(sorted);
}
void Painter::BeginGroup(int groupLayer, int groupOrder) {
    groups.push_back({runs.size(), groupLayer, groupOrder, state.layer, state.order});
    state.layer = state.order = 0;
}
void Painter::EndGroup() {
    Group group = groups.back();
    groups.pop_back();
    // Sorts the group's own runs only. Then all get the group's layer and order, so a later stable
    // sort keeps them in this sequence. Needs a BeginGroup before it.
    std::stable_sort(runs.begin() + ptrdiff_t(group.firstRun), runs.end(), Below);
    for (size_t i = group.firstRun; i < runs.size(); ++i) runs[i].layer = group.layer, runs[i].order = group.order;
}
void Painter::DrawPicture(const Picture&, const Rect&, const PictureStyle&, Fill) {}
void Painter::DrawBox(const Rect&, const BoxStyle&) {}
void Painter::DrawText(const TextLayout&, Vec2) {}

struct Atlas::Data {};
Atlas::Atlas(Kind) {}
Atlas::~Atlas() = default;
std::optional<AtlasPlace> Atlas::Add(int, int, std::span<const uint8_t>) { return AtlasPlace(); }
const Picture* Pictures::Find(std::string_view name) {
    static std::map<std::string, Picture, std::less<>> all;
    return name.empty() ? nullptr : &all.try_emplace(std::string(name)).first->second;
}
std::vector<std::string> Pictures::Names() { return {}; }

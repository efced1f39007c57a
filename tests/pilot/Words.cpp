#include "tests/pilot/Words.h"

#include "engine/base/Content.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "tests/pilot/Pilot.h"

using Phase = Input::Touch::Phase;

namespace {

std::string Rest(Words& words) {
    std::string rest;
    std::getline(words >> std::ws, rest);
    words.clear(std::ios::eofbit);
    return rest;
}

// Points are counted in the pixels of a picture, from its upper left corner.
Vec2 Flipped(Vec2 point) { return {point.x, Screen::size.y - point.y}; }

Vec2 OnScreen(const SceneObject& object) { return Camera::MainView() * object.WorldCentre(); }

template <class Visit>
void VisitShown(SceneObject& from, Visit visit) {
    if (!from.Active()) return;
    visit(from);
    for (SceneObject* child : from.Children()) VisitShown(*child, visit);
}

// By its path or the end of it. Of several the last one counts, since it lies on top.
SceneObject* Find(const std::string& path) {
    SceneObject* found = nullptr;
    VisitShown(World::Current().root, [&](SceneObject& object) {
        if (("/" + object.Path()).ends_with("/" + path)) found = &object;
    });
    return found;
}

SceneObject& Get(const std::string& path) {
    if (auto found = Find(path)) return *found;
    std::vector<std::string> names;
    VisitShown(World::Current().root, [&](SceneObject& object) { names.push_back(object.name); });
    throw PlayError(fmt::format("no \"{}\" to be seen; there are {}", path, Closest(path, names)));
}

Vec2 ReadPlace(Words& words) {
    auto first = Next<std::string>(words);
    Vec2 at;
    if (first == "at") {
        at.x = Next<float>(words);
        at.y = Screen::size.y - Next<float>(words);
    } else if (auto place = Place::Find(first)) {
        at = Camera::MainView() * (*place)(words);
    } else {
        at = OnScreen(Get(first));
    }
    if (Rect{{}, Screen::size}.Contains(at)) return at;
    throw PlayError(fmt::format("{:.0f} {:.0f} is outside the screen", at.x, Flipped(at).y));
}

// Texts of several lines are told in one.
std::string OneLine(std::string text) {
    for (size_t at = 0; (at = text.find('\n', at)) != text.npos;) text.replace(at, 1, "\\n");
    return text;
}

std::string TextOf(const SceneObject&) { return ""; }

std::string Ask(Words& words) {
    return OneLine(Query::Get(Next<std::string>(words))(words));
}

// What lies on the screen, and what it is part of: name, text, centre, size.
bool DescribeShown(SceneObject& object, int depth, std::string& lines) {
    if (!object.Active()) return false;
    Matrix place = Camera::MainView() * object.WorldPlace();
    Vec2 at = place * object.LocalRect().Centre();
    Vec2 size = object.RectSize() * Vec2{place.right.Length(), place.up.Length()};
    bool shown = std::ranges::any_of(object.Components(), [](auto& part) { return part->Type().steps.draw; }) &&
                 Rect::Around(at, size).Overlaps({{}, Screen::size});
    std::string below;
    for (SceneObject* child : object.Children()) shown |= DescribeShown(*child, depth + 1, below);
    if (!shown) return false;
    std::string text = OneLine(TextOf(object));
    lines += fmt::format("{:{}}{}{}  {:.0f} {:.0f}  {:.0f}x{:.0f}\n{}", "", depth * 2, object.name,
                         text.empty() ? "" : "  \"" + text + "\"", at.x, Flipped(at).y, size.x, size.y, below);
    return true;
}

void Hold(Pilot& pilot, Vec2 at, double seconds) {
    pilot.Touch(Phase::Down, at);
    pilot.Wait(seconds);
    pilot.Touch(Phase::Up, at);
}

void Until(Pilot& pilot, Words& words) {
    const auto start = words.tellg();
    Ask(words);
    std::string wanted = Rest(words), shorter = wanted;
    // How long to wait at most may stand behind the value.
    double seconds = 10;
    if (size_t space = wanted.rfind(' '); space != wanted.npos) {
        char* end;
        double number = std::strtod(&wanted[space], &end);
        if (!*end) seconds = number, shorter = wanted.substr(0, space);
    }
    for (double waited = 0;; waited += 1 / 60.) {
        words.clear();
        words.seekg(start);
        auto found = Ask(words);
        Rest(words);
        if (found == wanted || found == shorter) return;
        if (waited >= seconds) throw PlayError(fmt::format("after {} seconds it is \"{}\"", seconds, found));
        pilot.Step();
    }
}

const Command commands[]{
    {"wait", [](Pilot& pilot, Words& words) { pilot.Wait(Next<double>(words)); }},
    {"tap", [](Pilot& pilot, Words& words) { Hold(pilot, ReadPlace(words), 0); }},
    {"hold",
     [](Pilot& pilot, Words& words) {
         Vec2 at = ReadPlace(words);
         Hold(pilot, at, Next<double>(words));
     }},
    {"drag",
     [](Pilot& pilot, Words& words) {
         Vec2 from = ReadPlace(words);
         if (Next<std::string>(words) != "to") throw PlayError("\"to\" must stand between the two places");
         Vec2 to = ReadPlace(words);
         pilot.Touch(Phase::Down, from);
         for (int tenth = 1; tenth <= 10; ++tenth) pilot.Touch(Phase::Move, Mix(from, to, float(tenth) / 10));
         pilot.Touch(Phase::Up, to);
     }},
    {"press",
     [](Pilot& pilot, Words& words) {
         std::string key = Rest(words);
         for (bool down : {true, false}) {
             Input::Add(Input::Key{key == "back" ? "Escape" : key, down});
             pilot.Step();
         }
     }},
    {"type",
     [](Pilot& pilot, Words& words) {
         Input::AddText(Rest(words));
         pilot.Step();
     }},
    {"print", [](Pilot&, Words& words) { fmt::print("{}\n", Ask(words)); }},
    {"expect",
     [](Pilot&, Words& words) {
         std::string found = Ask(words);
         if (found != Rest(words)) throw PlayError(fmt::format("it is \"{}\"", found));
     }},
    {"until", Until},
    {"tree",
     [](Pilot&, Words& words) {
         std::string path = Rest(words), lines;
         DescribeShown(path.empty() ? World::Current().root : Get(path), 0, lines);
         fmt::print("{}", lines);
     }},
    {"layout", [](Pilot&, Words& words) { Layouts::Create(Rest(words)); }},
    {"shot", [](Pilot& pilot, Words& words) { pilot.TakePicture(Rest(words)); }},
    {"clock",
     [](Pilot& pilot, Words& words) {
         std::string to = Rest(words);
         if (to.starts_with('+') || to.starts_with('-'))
             pilot.SetClock(pilot.Clock() + TimeSpan::FromSeconds(std::stod(to)));
         else if (auto time = DateTime::Parse(to)) pilot.SetClock(time->ToUtc());
         else throw PlayError("it takes +seconds, -seconds or a time like 2026-03-02T09:00:00");
     }},
};

const Query queries[]{
    {"text", [](Words& words) { return TextOf(Get(Next<std::string>(words))); }},
    {"shown", [](Words& words) { return Find(Next<std::string>(words)) ? "true" : "false"; }},
    {"clock", [](Words&) { return DateTime::Now().Text(); }},
};

} // namespace

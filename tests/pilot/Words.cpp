#include "tests/pilot/Words.h"

#include "engine/base/Content.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "engine/text/RichText.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "tests/pilot/Pilot.h"

using Phase = Input::Touch::Phase;

namespace {

// Points are counted in the pixels of a picture, from its upper left corner.
Vec2 Flipped(Vec2 point) { return {point.x, Screen::size.y - point.y}; }

template <class Visit>
void VisitShown(SceneObject& from, Visit visit) {
    if (!from.Active()) return;
    visit(from);
    for (SceneObject* child : from.Children()) VisitShown(*child, visit);
}

// What a path or the end of one names.
std::vector<SceneObject*> Find(const std::string& path) {
    std::vector<SceneObject*> found;
    VisitShown(World::Current().root, [&](SceneObject& object) {
        if (("/" + object.Path()).ends_with("/" + path)) found.push_back(&object);
    });
    return found;
}

std::vector<SceneObject*> Get(const std::string& path) {
    if (auto found = Find(path); !found.empty()) return found;
    std::vector<std::string> names;
    VisitShown(World::Current().root, [&](SceneObject& object) { names.push_back(object.name); });
    throw PlayError(fmt::format("no \"{}\" to be seen; there are {}", path, Closest(path, names)));
}

bool IsPartOf(const SceneObject* part, const SceneObject* whole) {
    while (part && part != whole) part = part->Parent();
    return part;
}

// Of several objects with this name it is the first that a finger can reach: in a covered popup it can't.
Vec2 Reach(const std::string& path) {
    std::string problem;
    for (SceneObject* object : Get(path)) {
        Vec2 at = Camera::MainView() * object->WorldCentre();
        auto touched = UiEvents::At(at);
        if (!Rect{{}, Screen::size}.Contains(at)) {
            problem = "it is outside the screen";
        } else if (touched.empty() || IsPartOf(touched[0]->object, object) || IsPartOf(object, touched[0]->object)) {
            return at;
        } else {
            problem = "it is covered by " + touched[0]->object->Path();
        }
    }
    throw PlayError(problem);
}

// "at 360 900", a registered place, or a path.
Vec2 ReadPlace(Pilot& pilot, Words& words) {
    pilot.Look();
    auto first = Next<std::string>(words);
    if (auto place = Place::Find(first)) return Camera::MainView() * (*place)(words);
    // What is just coming takes no taps yet, and least of all under a thumb that taps.
    for (int tries = 45; first != "at"; pilot.Step(), pilot.Look()) {
        try {
            const Vec2 at = Reach(first);
            if (UiEvents::IsMeant(at)) return at;
        } catch (const PlayError&) {
            if (--tries == 0) throw;
        }
    }
    auto x = Next<float>(words), y = Next<float>(words);
    return Flipped({x, y});
}

// Texts of several lines are told in one.
std::string OneLine(std::string text) {
    for (size_t at = 0; (at = text.find('\n', at)) != text.npos;) text.replace(at, 1, "\\n");
    return text;
}

// As it is read, without tags.
std::string TextOf(Label* label) {
    if (!label) return "";
    RichText text;
    text.Read(label->text, *label);
    return OneLine(text.text);
}

std::string Ask(Words& words) { return Query::Get(Next<std::string>(words))(words); }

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
    std::string text = TextOf(object.Get<Label>());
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
    {"tap", [](Pilot& pilot, Words& words) { Hold(pilot, ReadPlace(pilot, words), 0); }},
    // Two fingers at the same moment: "both Close and Take".
    {"both",
     [](Pilot& pilot, Words& words) {
         const Vec2 one = ReadPlace(pilot, words);
         if (Next<std::string>(words) != "and") throw PlayError("\"and\" must stand between the two places");
         const Vec2 other = ReadPlace(pilot, words);
         for (Phase phase : {Phase::Down, Phase::Up}) {
             Input::Add(Input::Touch{phase, 0, one});
             Input::Add(Input::Touch{phase, 1, other});
             pilot.Step();
         }
     }},
    {"hold",
     [](Pilot& pilot, Words& words) {
         Vec2 at = ReadPlace(pilot, words);
         Hold(pilot, at, Next<double>(words));
     }},
    {"drag",
     [](Pilot& pilot, Words& words) {
         Vec2 from = ReadPlace(pilot, words);
         if (Next<std::string>(words) != "to") throw PlayError("\"to\" must stand between the two places");
         Vec2 to = ReadPlace(pilot, words);
         int steps = 10; // or as many as the seconds that may stand behind
         if (double seconds; words >> seconds) steps = std::max(1, int(seconds * 60));
         pilot.Touch(Phase::Down, from);
         for (int step = 1; step <= steps; ++step) pilot.Touch(Phase::Move, Mix(from, to, float(step) / float(steps)));
         pilot.Touch(Phase::Up, to);
     }},
    // Two fingers around a place, from so many pixels apart to so many: "pinch at 360 900 200 400".
    {"pinch",
     [](Pilot& pilot, Words& words) {
         const Vec2 at = ReadPlace(pilot, words);
         const float from = Next<float>(words), to = Next<float>(words);
         auto touch = [&](Phase phase, float apart) {
             for (int finger : {0, 1})
                 Input::Add(Input::Touch{phase, finger, at + Vec2{finger ? apart / 2 : -apart / 2, 0}});
             pilot.Step();
         };
         touch(Phase::Down, from);
         for (int step = 1; step <= 20; ++step) touch(Phase::Move, Mix(from, to, float(step) / 20));
         touch(Phase::Up, to);
     }},
    // Notches over a place; above 0 away from the player.
    {"wheel",
     [](Pilot& pilot, Words& words) {
         const Vec2 at = ReadPlace(pilot, words);
         Input::AddWheel(at, Next<float>(words));
         pilot.Step();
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
    // What can be tapped, and where.
    {"buttons",
     [](Pilot& pilot, Words&) {
         pilot.Look();
         for (Button* button : World::Current().root.AllBelow<Button>()) {
             const Vec2 at = Camera::MainView() * button->object->WorldCentre();
             const auto touched = Rect{{}, Screen::size}.Contains(at) ? UiEvents::At(at) : std::vector<Graphic*>();
             if (!touched.empty() && touched[0]->object->GetAbove<Button>() == button)
                 fmt::print("at {:.0f} {:.0f} {}\n", at.x, Flipped(at).y, button->object->Path());
         }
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
         if (path.empty())
             DescribeShown(World::Current().root, 0, lines);
         else
             for (SceneObject* object : Get(path)) DescribeShown(*object, 0, lines);
         fmt::print("{}", lines);
     }},
    // Shows a layout alone, in place of the game.
    {"layout",
     [](Pilot& pilot, Words& words) {
         while (pilot.app.world.root.ChildCount()) pilot.app.world.root.Child(0)->DestroyNow();
         Layouts::Create(Rest(words));
     }},
    // Without one the game can take no pictures of itself.
    {"window", [](Pilot& pilot, Words&) { pilot.OpenWindow(); }},
    {"shot", [](Pilot& pilot, Words& words) { pilot.TakePicture(Rest(words)); }},
    // Pictures of what happens next, 30 for each second: "film /tmp/merge 0.5" makes /tmp/merge00.png...
    {"film",
     [](Pilot& pilot, Words& words) {
         auto name = Next<std::string>(words);
         pilot.film = {name, int(Next<double>(words) * 60)};
     }},
    // What the frames of so many seconds cost, from a command on that may follow: "measure 2 open UIPopupShop".
    {"measure",
     [](Pilot& pilot, Words& words) {
         const double seconds = Next<double>(words);
         const std::string line = Rest(words);
         fmt::print("{}  {}\n", pilot.Measure(seconds, line), line);
     }},
    // As the player does in the device's settings: "setclock -3600" puts it an hour back, and no time has passed.
    {"setclock",
     [](Pilot& pilot, Words& words) {
         pilot.clockAhead = pilot.clockAhead + TimeSpan::FromSeconds(Next<double>(words));
     }},
    // He has flown to "America/Los_Angeles". `restart` begins where --zone says.
    {"zone",
     [](Pilot&, Words& words) {
         setenv("TZ", Next<std::string>(words).c_str(), 1);
         tzset();
     }},
    // He puts the phone away, and the system may end the game there: with "kill" as the next word.
    {"sleep",
     [](Pilot& pilot, Words&) {
         pilot.app.SetPaused(true);
         pilot.Wait(0.2);
     }},
    // The phone rings, and he comes back after so many seconds.
    {"away",
     [](Pilot& pilot, Words& words) {
         pilot.app.SetPaused(true);
         pilot.Wait(0.2);
         pilot.SetNow(pilot.Now() + TimeSpan::FromSeconds(Next<double>(words)));
         pilot.app.SetPaused(false);
         pilot.Step();
     }},
};

const Query queries[]{
    {"text", [](Words& words) { return TextOf(Get(Next<std::string>(words)).front()->GetBelow<Label>()); }},
    {"shown", [](Words& words) { return Find(Next<std::string>(words)).empty() ? "false" : "true"; }},
};

} // namespace

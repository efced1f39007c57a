/*
 * Runs a state machine read from JSON, in which a state may play a clip, and named values and
 * triggers decide when to move on. Library calls Prepare when it adds the record; that parses the
 * condition texts into `ways`, so Animate only has to test ready terms. Animate advances the
 * playhead first, then takes the first way whose terms hold, and Play makes the switch and tells
 * `left` and `entered`. An empty `state` means that it hasn't begun, which is what Begin looks
 * for.
 */
#include "engine/animation/Animator.h"

#include "engine/animation/Library.h"

#include <charconv>

MEMBERS(AnimatorState, clip, to)

REGISTER(Animator, states)

// "Speed > 2 and not Tired"
static std::vector<AnimatorState::Term> ReadCondition(std::string_view text) {
    // The example above becomes {Speed, '>', 2} and {Tired, negated}. An empty text gives no
    // terms, and a way without terms holds at once.
    std::vector<AnimatorState::Term> terms;
    auto word = [&] {
        std::string_view first = text.substr(0, text.find(' '));
        text.remove_prefix(std::min(text.size(), first.size() + 1));
        return first;
    };
    while (!text.empty()) {
        auto& term = terms.emplace_back();
        term.name = word();
        if (term.name == "not") {
            term.negated = true;
            term.name = word();
        }
        std::string_view next = word();
        if (next == "<" || next == ">") {
            term.compare = next[0];
            std::string_view number = word();
            auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), term.number);
            if (error != std::errc()) throw RecordError(fmt::format("\"{}\" isn't a number", number));
            next = word();
        }
        if (!next.empty() && next != "and") throw RecordError(fmt::format("\"and\" belongs before \"{}\"", next));
    }
    return terms;
}

const AnimatorStates& AnimatorStates::Find(std::string_view name) {
    return Library<AnimatorStates>::Find("animators", name);
}

void AnimatorStates::Prepare() {
    std::vector<std::string> names;
    for (const auto& [name, state] : *this) names.push_back(name);
    if (names.empty()) throw RecordError("it has no states");
    for (auto& [name, state] : *this) {
        for (const auto& [next, condition] : state.to) {
            if (!contains(next))
                throw RecordError("no such state; near are " + Closest(next, names)).Under("." + name + ".to." + next);
            state.ways.push_back({next, ReadCondition(condition)});
        }
    }
}

float Animator::Value(std::string_view name) const {
    auto found = values.find(name);
    return found == values.end() ? 0 : found->second;
}

void Animator::Play(std::string_view name) {
    const AnimatorStates& all = AnimatorStates::Find(states);
    auto next = all.find(std::string(name));
    if (next == all.end()) return LogError("{}: the animator {} has no state {}", object->Path(), states, name);
    if (!state.empty()) left(state);
    state = next->first;
    head.reset();
    if (const std::string& clip = next->second.clip; !clip.empty()) {
        head.emplace(Clip::Find(clip));
        pose.Begin(*object, *head->clip);
        pose.Apply(*head->clip, 0);
    }
    // This is the library's copy of the name, which stays the same even if a listener plays
    // another state.
    entered(next->first);
}

void Animator::Rebind() {
    pose.Reset();
    // Prepare refuses a record without states, so there is a first one.
    Play(AnimatorStates::Find(states).begin()->first);
}

void Animator::Begin() {
    // Enabled and Started both come here; the second finds `state` set and does nothing.
    if (state.empty() && !states.empty()) Rebind();
}

void Animator::Disabled() {
    // Without a state, the next Begin starts anew. If only the component is off, state and head
    // stay and go on later.
    if (!object->ActiveInTree()) state.clear();
}

void Animator::Animate() {
    // A head made in this frame has just shown its pose at 0, so its time starts with the next
    // frame.
    if (head && head->frame != Time::frame) Advance(*head, Time::delta * speed);
    if (!Working() || state.empty()) return; // one of its events may have switched it off
    const AnimatorStates& all = AnimatorStates::Find(states);
    // "Any" comes first, so its ways win over the state's own. At most one way is taken in a
    // frame.
    for (const std::string& from : {std::string("Any"), state}) {
        auto found = all.find(from);
        if (found == all.end()) continue;
        for (const auto& way : found->second.ways) {
            if (!std::ranges::all_of(way.terms, [&](const auto& term) { return Holds(term); })) continue;
            // Only the way that is taken uses up its triggers.
            for (const auto& term : way.terms) triggers.erase(term.name);
            return Play(way.to);
        }
    }
}

bool Animator::Holds(const AnimatorState::Term& term) const {
    float value = Value(term.name);
    bool holds = value != 0 || triggers.contains(term.name);
    // A state without a clip is finished at once, a looping clip never.
    if (term.name == "finished") holds = !head || head->Ended();
    // A value never set counts as 0, so "Speed < 2" holds from the start. Negation comes last:
    // "not Speed > 2" holds at 2.
    if (term.compare) holds = term.compare == '<' ? value < term.number : value > term.number;
    return holds != term.negated;
}

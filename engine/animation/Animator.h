#pragma once

#include "engine/animation/ClipPlayer.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// A state machine of content/animators. The first state is the one it begins with; what leads on from "Any" leads on
// from every state.
//
//   {
//     "Open":  {"clip": "PopupOpen", "to": {"Idle": "finished"}},
//     "Idle":  {"clip": "Pulse", "to": {"Run": "Speed > 2 and not Tired"}},
//     "Any":   {"to": {"Close": "CloseTrigger"}},
//     "Close": {"clip": "PopupClose"}
//   }
struct AnimatorState {
    RECORD(AnimatorState)
    std::string clip;                        // none leaves everything as it is
    OrderedMap<std::string, std::string> to; // on which condition

    struct Term { // of a condition
        std::string name;
        bool negated = false;
        char compare = 0; // '<' or '>'
        float number = 0;
    };
    struct Way {
        std::string to;
        std::vector<Term> terms; // all must hold
    };
    std::vector<Way> ways;
};
struct AnimatorStates : OrderedMap<std::string, AnimatorState> {
    static const AnimatorStates& Find(std::string_view name);
    void Prepare();
};

// Shows the state it is in. When its object appears it begins anew; while only the component is off, it stands still.
class Animator : public ClipPlayer {
    COMPONENT(Animator, ClipPlayer)

public:
    std::string states;

    // A trigger stays set until a transition that asks for it happens, or until it is taken back.
    void SetTrigger(std::string_view name) { triggers.emplace(name); }
    void ResetTrigger(std::string_view name) { triggers.erase(std::string(name)); }
    void Set(std::string_view name, float value) { values[std::string(name)] = value; } // also true and false
    float Value(std::string_view name) const;

    const std::string& State() const { return state; }
    // How often the state's clip has run through: 0.5 is its middle.
    float StateTime() const { return head ? float(head->Rounds()) : 1; }
    // Changes at once, also to the state it is in, which then begins again.
    void Play(std::string_view state);
    // Everything as it was without clips, and in the first state.
    void Rebind();

    Event<const std::string&> entered, left; // a state

private:
    void Enabled() override { Begin(); }
    void Started() override { Begin(); }
    void Animate() override;
    void Disabled() override;
    void Begin();
    bool Holds(const AnimatorState::Term& term) const;

    std::string state;
    std::optional<Playhead> head;
    std::set<std::string, std::less<>> triggers;
    std::map<std::string, float, std::less<>> values;
};

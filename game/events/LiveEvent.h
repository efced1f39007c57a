#pragma once

#include "engine/scene/Event.h"
#include "game/core/Saved.h"
#include "game/core/TimeManager.h"
#include "game/economy/Earn.h"

class GameManager;
class UIPopupBase;

// Once that an event is on. One that has another id than the last begins anew for the player.
struct Occasion {
    RECORD(Occasion)
    std::string id;
    DateTime end; // then it is over

    bool operator==(const Occasion&) const = default;
};

// What an event keeps in mind. What is saved of one begins with this.
struct EventProgress {
    RECORD(EventProgress)
    std::optional<Occasion> current;
    std::string id;                  // of the last one in which the player took part
    bool isSeen = false;             // he has opened it
    std::optional<Rewards> farewell; // one is over, and has brought this at its end; he hasn't been told yet
};

// The class of an event, as layouts name it. Whoever names none that comes to life is told so.
struct EventClass : std::string {};
void ReadField(const Attribute& attribute, SceneObject& object, EventClass& value);

// Whatever is on for a while. It says when that is and what there is to see; that it begins and ends, its icon, its
// mark and its turn in a visit of the town follow from it. docs/events.md shows how one is made.
//
// An event stays on until its popup is closed, so that nothing changes under the player's fingers.
class LiveEvent : public ISaveLoad {
public:
    ~LiveEvent() override;
    void Load() final;

    // The occasion that holds at that moment for this player, if any. Asked each second.
    virtual std::optional<Occasion> Next(DateTime now) const = 0;
    bool IsOn() const { return Current().has_value(); }
    DateTime End() const { return IsOn() ? Current()->end : DateTime(); }

    // The icon is there, also for a while after the end if there is something left to see.
    virtual bool IsShown() const { return IsOn(); }
    virtual int News() const { return 0; }             // how many things wait to be taken
    virtual bool IsNew() const { return false; }       // the player hasn't seen it yet
    virtual std::string Picture() const { return ""; } // of the icon, if it isn't always the same
    virtual std::string Savings() const { return ""; } // what the player has gathered for it, which the icon tells
    // Which the board marks while it is on.
    virtual std::vector<std::string> WantedBlocks() const { return {}; }

    // What a tap on the icon does. A town that has just opened does so by itself if the event `WantsToOpen`.
    UIPopupBase* Open();
    virtual bool WantsToOpen() const { return IsNew(); }

    // Those that take part in the scene, in the order of its list.
    static std::vector<LiveEvent*> All();
    static LiveEvent* Find(const std::string& className);

    // One has begun or ended, or its icon shows something else.
    inline static Event<> changed;
    // Asks all of them whether that is so, as happens each second. True if one has begun or ended.
    static bool LookAtAll();
    // Lets the first of them speak that has something to say to a player who is free.
    static Routine SpeakUp();

protected:
    virtual UIPopupBase* OpenPopup() = 0;
    // It is over. What was won and not yet taken is given now, and returned; it is saved with that.
    virtual Rewards Finish() { return {}; }
    bool WasWatched() const { return wasWatched; } // by a player who then looked at it
    // Says so afterwards, once, to a player who is free, be it after the next start. He has already what flies here.
    virtual UIPopupBase* OpenGoodbye(const Earned&) { return nullptr; }

    // `LiveEventWith` saves it.
    virtual EventProgress& State() { return state; }
    virtual void Begin(const Occasion&, DateTime) {}

    // A neighbour waits for something that this asks for, too. Called while nobody looks at it.
    virtual void LeaveStoryAlone() {}
    // What it asks for instead: another one, of that level if there is any.
    static std::string GiveWayToStory(const std::string& blockID, std::vector<std::string> others);

private:
    const std::optional<Occasion>& Current() const { return const_cast<LiveEvent*>(this)->State().current; }
    UIPopupBase* SayGoodbye();
    bool Look(DateTime now);
    bool GiveWay();
    bool CloseItsPopup();
    static Routine Watch(GameManager* scene);
    static const bool connected;

    Ref<GameManager> scene;
    EventProgress state;
    Ref<UIPopupBase> popup;
    bool wasWatched = false;
    int newsBefore = 0;
};

// An event in which the player gets on. Another occasion begins with a fresh record.
template <class Progress>
class LiveEventWith : public LiveEvent {
public:
    bool IsNew() const override { return IsOn() && !progress->isSeen; }

protected:
    explicit LiveEventWith(const std::string& key) : progress(*this, key), others(*this, key + "_Others") {}
    // What remains of the last occasion, and what there is for the one that `Next` has found at that moment.
    virtual Progress BeginAnew(const Progress& /*before*/, DateTime /*now*/) const { return {}; }
    // He has paid for something that holds until its end, so it is kept for longer.
    virtual bool IsPaidFor(const Progress&) const { return false; }
    // The one to which one says goodbye. The next may have begun before the player could hear it.
    const Progress& Last() const { return IsOn() && !others->empty() ? others->front() : *progress; }

    Saved<Progress> progress;

private:
    EventProgress& State() final { return *progress; }
    void Begin(const Occasion& next, DateTime now) final {
        auto farewell = std::exchange(progress->farewell, {});
        if (progress->id == next.id) return; // the clock was wrong for a while
        const Progress before = *progress;
        // So wrong that others were on, or this one comes again.
        if (auto known = std::ranges::find(*others, next.id, &Progress::id); known != others->end()) {
            *progress = *known;
            others->erase(known);
        } else {
            *progress = BeginAnew(before, now);
            progress->id = next.id;
        }
        others->insert(others->begin(), before);
        int paid = 0, free = 0;
        std::erase_if(*others, [&](auto& other) { return IsPaidFor(other) ? ++paid > 12 : ++free > 3; });
        progress->farewell = std::move(farewell);
    }

    Saved<std::vector<Progress>> others; // those before, the last one first
};

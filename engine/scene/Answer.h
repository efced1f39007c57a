#pragma once

#include "engine/base/Background.h"
#include "engine/scene/Event.h"

#include <memory>
#include <optional>
#include <string>
#include <utility>

// What comes later from outside: a value, or the reason why there is none. Copies share one state. It may be given on
// any thread, and arrives on the main one in a later frame. The first answer counts; later ones are passed over.
//
//   Answer<PostBox> posts = server.GetPosts();     // under way from here on
//   Answer<Notices> notices = server.GetNotices(); // side by side
//   if (auto box = co_await posts) Show(*box);     // in a routine; else box.Error() says why
//   posts.Then(this, [this](auto& box) { ... });   // elsewhere; ends with its owner
template <class T>
class Answer {
public:
    void Give(T value) const {
        Arrive([value = std::move(value)](State& state) mutable { state.value = std::move(value); });
    }
    void Fail(std::string error) const {
        Arrive([error = std::move(error)](State& state) mutable { state.error = std::move(error); });
    }
    // Gives what `make` returns, or why it threw.
    template <class Make>
    void GiveFrom(Make&& make) const {
        try {
            Give(make());
        } catch (...) {
            Fail(CaughtError());
        }
    }

    bool Done() const { return state->done; }
    explicit operator bool() const { return state->value.has_value(); }
    // Throws if there is none.
    const T& operator*() const { return state->value.value(); }
    const T* operator->() const { return &**this; }
    const std::string& Error() const { return state->error; }

    // Calls it once, in a later frame. Without an owner it is called in any case.
    void Then(Object* owner, std::function<void(const Answer&)> then) const {
        Event<const Answer&> late;
        (Done() ? late : state->told).Add(owner, std::move(then));
        if (Done()) RunOnMainThread([self = *this, late] { late(self); });
    }

    // An answer made from this one's value, such as a record from a server's text. An error stays what it is.
    template <class Make>
    auto Read(Make make) const {
        Answer<std::decay_t<std::invoke_result_t<Make, const T&>>> made;
        Then(nullptr, [=](const Answer& answer) {
            answer ? made.GiveFrom([&] { return make(*answer); }) : made.Fail(answer.Error());
        });
        return made;
    }

private:
    struct State {
        std::optional<T> value;
        std::string error;
        bool done = false;
        Event<const Answer&> told;
    };
    template <class Set>
    void Arrive(Set set) const {
        RunOnMainThread([self = *this, set = std::move(set)]() mutable {
            if (std::exchange(self.state->done, true)) return;
            set(*self.state);
            std::exchange(self.state->told, {})(self);
        });
    }

    std::shared_ptr<State> state = std::make_shared<State>();
};

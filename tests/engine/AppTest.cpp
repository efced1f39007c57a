/*
 * Runs the game loop through RunInWindow on SDL's dummy video driver and compares what happened,
 * in order, with one expected string. The fixture hooks App's static events, the tests hook the
 * world's animate event, and both append words to told. Window and input events are pushed into
 * SDL's queue from inside a frame, so the loop handles them only after that frame. The status is 0
 * after a normal end and 1 when the display or the content fails.
 */
#include "engine/app/App.h"

#include "engine/base/Content.h"

#include "tests/HeardLog.h"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>

#include <unistd.h>

struct AppTest : testing::Test {
    AppTest() {
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT); // of the test before
        App::paused.Add([this] { told += "paused "; });
        App::resumed.Add([this] { told += "resumed "; });
        App::quitting.Add([this] { told += "quitting "; });
    }
    ~AppTest() override {
        // The events are static and outlive the fixture, so a handler left behind would write into
        // a destroyed told during the next test.
        for (auto event : {&App::paused, &App::resumed, &App::quitting}) event->Clear();
    }

    std::string told;
};

TEST_F(AppTest, TheSystemPausesResumesAndEndsTheGame) {
    int status = RunInWindow("Test", [this] {
        World::Current().animate.Add([this] {
            told += "frame ";
            for (auto what : {SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED}) {
                SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = uint8_t(what)}};
                SDL_PushEvent(&event);
            }
            raise(SIGHUP); // like SIGTERM
        });
    });
    EXPECT_EQ(status, 0);
    // A single "frame " means that the signal ends the loop before a second frame. The game was
    // running again by then, so it is paused once more before it quits.
    EXPECT_EQ(told, "frame paused resumed paused quitting ");
}

TEST_F(AppTest, FingersAndMouseAreToldApartAndEndWithTheFocus) {
    int frames = 0;
    RunInWindow("Test", [&] {
        World::Current().animate.Add([&] {
            for (const Input::Touch& touch : Input::New().touches)
                told += fmt::format("{}{} ", touch.phase == Input::Touch::Phase::Down ? "down" : "end", touch.finger);
            if (frames++) return App::Current().Quit();
            SDL_Event mouse{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .state = SDL_PRESSED}};
            SDL_Event finger{.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 7}};
            SDL_Event away{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}};
            for (SDL_Event* event : {&mouse, &finger, &away}) SDL_PushEvent(event);
            finger.type = SDL_FINGERUP;
            SDL_PushEvent(&finger);
        });
    });
    // The mouse counts as finger 0 and the finger with id 7 becomes 1. Losing the focus ends both,
    // so the later finger-up adds no second end.
    EXPECT_EQ(told, "down0 down1 end0 end1 paused quitting ");
}

TEST_F(AppTest, AFrameThatFailsDoesNotEndTheGame) {
    HeardLog log;
    int status = RunInWindow("Test", [this] {
        World::Current().animate.Add([this] {
            // Three letters are there in the fourth frame, which still adds its own and throws
            // after asking to quit. Those four errors and the 7 thrown while pausing make five.
            if (told.size() == 3) App::Current().Quit();
            told += "a";
            throw std::runtime_error("broken");
        });
        App::paused.Add([] { throw 7; });
    });
    EXPECT_EQ(status, 0);
    EXPECT_EQ(told, "aaaapaused quitting ");
    EXPECT_EQ(log.errors.size(), 5u);
}

// In a process of its own: in this one another test may have found a display.
TEST_F(AppTest, WithoutADisplayItEndsWithAMessage) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto run = [] {
        // The constructor has just chosen the dummy driver, which would do as a display.
        for (const char* name : {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"}) unsetenv(name);
        _exit(RunInWindow("Test", [] { _exit(2); }));
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(1), "The game needs a display");
}

TEST_F(AppTest, WrongContentEndsItWithAMessage) {
    testing::internal::CaptureStderr();
    int status = RunInWindow("Test", [] { throw ContentError("table.json", "1:2", "not good"); });
    EXPECT_EQ(status, 1);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("table.json:1:2: not good"), std::string::npos);
    EXPECT_EQ(told, "");
}

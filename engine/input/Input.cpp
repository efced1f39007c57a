/*
 * Gathers touches, keys, text and wheel turns in coming, and follows the fingers. Of several
 * fingers one leads and moves the pointer; Follow decides which, and returns whether the touch was
 * the pointer's.
 */
#include "engine/input/Input.h"

#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"

void Input::Add(const Touch& touch) {
    touches += touch.phase != Touch::Phase::Move;
    // A fast mouse moves many times a frame; where it got to is enough.
    auto& news = coming.touches;
    // Searches from the newest: Down, Move, Move of a finger becomes Down, Move, while presses and
    // releases all stay.
    auto last = std::find_if(news.rbegin(), news.rend(), [&](const Touch& t) { return t.finger == touch.finger; });
    if (touch.phase == Touch::Phase::Move && last != news.rend() && last->phase == Touch::Phase::Move)
        *last = touch;
    else
        news.push_back(touch);
}

void Input::Add(const Key& key) { coming.keys.push_back(key); }

void Input::AddText(const std::string& text) { coming.text += text; }

void Input::AddWheel(Vec2 at, float notches) { coming.wheel.push_back({at, notches}); }

const Input::Finger* Input::Find(int finger) {
    auto found = std::ranges::find(fingers, finger, &Finger::number);
    return found == fingers.end() ? nullptr : &*found;
}

bool Input::LeaderRests() { return leader >= 0 && !leaderMoved && Time::realNow - ledSince > 0.3; }

bool Input::Follow(const Touch& touch) {
    using Phase = Touch::Phase;
    auto finger = std::ranges::find(fingers, touch.finger, &Finger::number);
    if (touch.phase == Phase::Move) {
        if (finger != fingers.end()) finger->at = touch.at;
    } else {
        if (finger != fingers.end()) fingers.erase(finger);
        if (touch.phase == Phase::Down) fingers.push_back({touch.finger, touch.at});
    }

    // Another finger may take over once the leader has rested for more than 0.3 seconds.
    if (touch.phase == Phase::Down && (leader < 0 || LeaderRests())) {
        leader = touch.finger;
        leaderMoved = false;
        ledSince = Time::realNow;
        pressedAt = touch.at;
    }
    // Without a leader any touch passes, so a mouse moves the pointer with no button pressed.
    if (leader >= 0 && touch.finger != leader) return false;
    pointer = touch.at;
    const float still = std::min(Screen::size.x, Screen::size.y) / 20;
    // Once beyond a twentieth of the shorter side, 36 of 720, it counts as moved, even if it
    // returns.
    leaderMoved |= (pointer - pressedAt).Length() > still;
    if (touch.phase == Phase::Up || touch.phase == Phase::Cancel) leader = -1;
    return true;
}

void Input::Reset() {
    coming = now = {};
    fingers.clear();
    leader = -1;
    pointer = {};
}

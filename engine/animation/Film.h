#pragma once

#include "engine/animation/TimeLine.h"

// A short film: a layout of pictures and texts, and the cutscene of the TimeLine in it, which moves them.
class Film : public Component {
    COMPONENT(Film, Component)

public:
    std::string film; // the layout

    // Loads all that it shows, which stays hidden until it plays.
    void Prepare();
    bool Prepared() const { return line; }
    void Play();
    void Stop();
    bool IsPlaying() const { return line && line->IsPlaying(); }

private:
    Ref<SceneObject> screen;
    Ref<TimeLine> line;
};

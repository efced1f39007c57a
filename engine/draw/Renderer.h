#pragma once

#include "engine/draw/Painter.h"
#include "engine/draw/Pixels.h"

// Puts on the screen what painters collected, in as few draw calls as possible. Works on the current OpenGL ES 3
// context. If that is another one than before, pictures and letters come back within a few frames.
class Renderer {
public:
    // Fills the window, or whatever framebuffer is bound, of so many pixels.
    static void Draw(const Painter& painter, int width, int height, const Color& background = {0, 0, 0, 1});

    // Draws off-screen: for pictures that the game takes of itself.
    static Pixels Capture(const Painter& painter, int width, int height, const Color& background = {0, 0, 0, 0});

    // What the last drawing took.
    static int DrawCalls();
};

/*
 * Loads a layout into a hidden child, then shows and starts it when played.
 */
#include "engine/animation/Film.h"

#include "engine/scene/Layout.h"

REGISTER(Film, film)

void Film::Prepare() {
    // Later calls end here, so Play works whether or not the film was loaded beforehand.
    if (screen) return;
    screen = &object->AddChild("Screen");
    screen->anchorMin = {0, 0};
    screen->anchorMax = {1, 1};
    screen->SetActive(false);
    line = Layouts::Create(film, screen).GetBelow<TimeLine>(true);
    if (!line) LogError("The film {} has no TimeLine", film);
}

void Film::Play() {
    Prepare();
    screen->SetActive(true);
    if (line) line->Play();
}

void Film::Stop() {
    if (line) line->Stop();
}

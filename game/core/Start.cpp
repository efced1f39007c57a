/*
 * Creates the scene "Proof", or nothing if it has no layout.
 */
#include "game/core/Start.h"

#include "engine/scene/Layout.h"

void StartGame() {
    if (Layouts::Exists("scenes/Proof")) Layouts::Create("scenes/Proof");
}

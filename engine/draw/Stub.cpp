#include "engine/draw/Painter.h"
void Painter::Clear() {}
void Painter::Sort() {}
void Painter::BeginGroup(int, int) {}
void Painter::EndGroup() {}

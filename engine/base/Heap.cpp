#include "engine/base/Heap.h"

#include <malloc.h>

// Each thread would have a heap of its own, which keeps what was once used there. Large images leave no gaps behind.
// What a frame gives back stays for the next one: to ask the system for it anew takes longer than to draw.
static const bool isSet =
    mallopt(M_ARENA_MAX, 2) && mallopt(M_MMAP_THRESHOLD, 1 << 20) && mallopt(M_TRIM_THRESHOLD, 8 << 20);

void TrimHeap() { malloc_trim(0); }

void SpreadHeap() {
    mallopt(M_ARENA_MAX, 16);
    mallopt(M_MMAP_THRESHOLD, 16 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
}

#pragma once

// The system gets back what lies between the things that stay. Worth it after much has gone.
void TrimHeap();

// For a server, whose many threads all need much at once: before it starts them. They wait neither for each other nor for
// the system, which keeps what it has given.
void SpreadHeap();

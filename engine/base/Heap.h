#pragma once

// The system gets back what lies between the things that stay. Worth it after much has gone.
void TrimHeap();

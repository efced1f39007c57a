// Part of every program that is built with the sanitizers.

// Leaks of other people's libraries: graphics drivers and what they load.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:_dri.so\n"
           "leak:libEGL\n"
           "leak:libGL\n"
           "leak:libLLVM\n";
}

// A library that has been unloaded can't be recognised by its name.
extern "C" int dlclose(void*) { return 0; }

#pragma once

#include <cstdlib>
#include <ctime>
#include <string>

// Puts the machine into another time zone until the end of the scope.
struct InZone {
    std::string former;
    bool hadOne;

    explicit InZone(const char* zone) : former(getenv("TZ") ? getenv("TZ") : ""), hadOne(getenv("TZ")) { Set(zone); }
    ~InZone() { hadOne ? Set(former.c_str()) : (void)(unsetenv("TZ"), tzset()); }
    static void Set(const char* zone) {
        setenv("TZ", zone, 1);
        tzset();
    }
};

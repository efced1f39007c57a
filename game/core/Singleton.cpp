/*
 * Turns a type's mangled name into its bare class name.
 */
#include "game/core/Singleton.h"

#include <cxxabi.h>

std::string ClassName(const std::type_info& type) {
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                     std::free);
    std::string_view full = name.get();
    // "a::B" gives "B"; without a colon, npos + 1 is 0 and the whole name stays.
    return std::string(full.substr(full.rfind(':') + 1));
}

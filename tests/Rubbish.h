/*
 * Damages one value of a JSON document: Twist walks down from the root by chance and overwrites
 * the place where it stops.
 */
#pragma once

#include "engine/base/Json.h"
#include "engine/base/Random.h"

// Changes a value somewhere in a document into one that doesn't belong there.
inline void Twist(Json& json, Random& chance) {
    const Json rubbish[] = {nullptr,
                            true,
                            -1,
                            1e99,
                            INT32_MAX,
                            INT64_MAX,
                            "",
                            "?",
                            "9999-12-31T23:59:59Z",
                            "0001-01-01T00:00:00",
                            Json::array(),
                            Json::object(),
                            Json::array({nullptr, "?"})};
    // Range leaves out its upper end, so a filled container is entered four times in five; scalars
    // and empty containers are replaced at once.
    if (json.is_structured() && !json.empty() && chance.Range(0, 5)) {
        auto place = json.begin();
        std::advance(place, chance.Range(0, int(json.size())));
        return Twist(*place, chance);
    }
    json = rubbish[chance.Range(0, int(std::size(rubbish)))];
}

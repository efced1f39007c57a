#pragma once

#include "engine/scene/Answer.h"
#include "game/core/Hook.h"
#include "game/core/TextHelper.h"

// A short film that the player watches for something.
struct RewardVideo {
    inline static Hook<bool()> isReady;
    // Whether he has earned it, which never fails to be said. Where there is none he is told so. The placement says in
    // the statistics what for.
    inline static Hook<Answer<bool>(const std::string& placement)> show;
    // Stands beside the text of a button that asks for one. Who has bought films away doesn't see it.
    inline static Hook<std::string()> sign;
    // The same in words, for those who don't know the sign: on a button that says what something costs, on one that
    // says what there is to win, and in small letters beside a question.
    static std::string PriceText(const std::string& between = "\u00a0") {
        return sign().empty() ? TextHelper::GetText("fee_free") : TextHelper::GetText("film_ad") + between + sign();
    }
    static std::string Offer(const std::string& prize) {
        return sign().empty()
                   ? prize
                   : fmt::format("{}{}<br><size=60%>{}</size>", sign(), prize, TextHelper::GetText("film_ad"));
    }
    static std::string Note() { return sign().empty() ? "" : TextHelper::GetText("film_is_ad"); }

    // Only so many films a day shorten what workshops take, and one for each of them.
    inline static Hook<bool(const std::string& workshopID)> canHurry = [](auto&) { return true; };
    inline static Hook<void(const std::string& workshopID)> hasHurried;
};

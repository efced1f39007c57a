#pragma once

#include "engine/scene/Callback.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

// What the player is asked. Title and buttons are keys of texts.
struct Question {
    Question(std::string text, std::string ok = "ok") : text(std::move(text)), ok(std::move(ok)) {}

    std::string text, ok, no = "no", title = "noti";
    std::string picture;                   // of what it is about
    std::string price;                     // as it is shown beside OK: `Price::ToText`
    std::function<std::string()> priceNow; // one that falls while he reads; once it is empty, the question has gone
    std::string note;                      // in small letters
};

// What he says to it, or that he has read a message. It can be awaited:
//
//   if (co_await ui->Ask({text, "buy"})) Buy();
class PlayersAnswer {
public:
    PlayersAnswer() = default; // what couldn't be asked is answered by no
    bool Done() const { return !said || *said; }
    explicit operator bool() const { return said && said->value_or(false); }

private:
    friend class UIPopupSystem;
    explicit PlayersAnswer(std::nullopt_t) : said(std::make_shared<std::optional<bool>>()) {}

    std::shared_ptr<std::optional<bool>> said;
};

#pragma once

#include "engine/scene/Answer.h"

#include <string>

// What a server said, be it yes or no. Without an answer there is an error instead. Addresses begin with "https://",
// those of this machine may do without the "s".
struct HttpAnswer {
    int status = 0;
    std::string body;

    bool Succeeded() const { return status >= 200 && status < 300; }
};

Answer<HttpAnswer> HttpGet(const std::string& address);
Answer<HttpAnswer> HttpPost(const std::string& address, const std::string& body, const std::string& contentType);

// So many seconds of silence are an error, and so is an answer of more bytes.
inline int httpPatience = 30;
inline constexpr size_t httpMaxAnswer = 32 << 20;

// A text as it may stand in an address: "caf%C3%A9%20%26%20tea".
std::string ForAddress(std::string_view text);

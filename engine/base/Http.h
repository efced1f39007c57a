#pragma once

#include <functional>
#include <string>

struct HttpAnswer {
    int status = 0; // 0 if no answer came
    std::string body;
    std::string error; // why there is none

    bool Succeeded() const { return status >= 200 && status < 300; }
};

// Sends the body and hands over the answer on the main thread, in a later frame.
void HttpPost(const std::string& address, const std::string& body, const std::string& contentType,
              std::function<void(HttpAnswer)> done);

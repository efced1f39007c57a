/*
 * Sends HTTP requests as background work and hands back an Answer at once. HttpGet and HttpPost
 * fill in a request; Send wraps it in a job that splits and checks the address, then gathers the
 * body. What the job throws becomes the answer's error through GiveFrom, while a status such as
 * 404 still arrives as a value.
 */
#include "engine/net/Http.h"

#include <httplib.h>

#include <stdexcept>

// What isn't encrypted stays on this machine.
static bool IsSafe(const std::string& server) {
    const std::string host = server.substr(0, server.find(':', sizeof "http://" - 1));
    return server.starts_with("https://") || host == "http://127.0.0.1" || host == "http://localhost";
}

static Answer<HttpAnswer> Send(const std::string& address, httplib::Request request) {
    // Holds copies, since it runs after Send has returned.
    auto send = [=]() mutable -> HttpAnswer {
        // "http://host:port" and "/path?query"
        size_t host = address.find("://");
        // The search starts behind "://", or its slashes would count as the path.
        size_t path = host == address.npos ? host : address.find_first_of("/?", host + 3);
        httplib::Client client(address.substr(0, path));
        if (!client.is_valid() || !IsSafe(address.substr(0, path)))
            throw std::runtime_error("\"" + address + "\" is no safe address");
        client.set_connection_timeout(httpPatience);
        client.set_read_timeout(httpPatience);
        client.set_write_timeout(httpPatience);

        request.path = path == address.npos ? "/" : address.substr(path);
        if (request.path[0] == '?') request.path = "/" + request.path;
        std::string body;
        request.content_receiver = [&](const char* data, size_t size, uint64_t, uint64_t) {
            body.append(data, size);
            // False makes httplib break off, so too long a body ends as an error and not as a cut
            // text.
            return body.size() <= httpMaxAnswer;
        };
        auto result = client.send(request);
        if (!result) throw std::runtime_error(httplib::to_string(result.error()));
        return {result->status, std::move(body)};
    };
    Answer<HttpAnswer> answer;
    QueueBackgroundWork([=]() mutable { answer.GiveFrom(send); }, Waits::ForOthers);
    return answer;
}

Answer<HttpAnswer> HttpGet(const std::string& address) {
    httplib::Request request;
    request.method = "GET";
    return Send(address, request);
}

Answer<HttpAnswer> HttpPost(const std::string& address, const std::string& body, const std::string& contentType) {
    httplib::Request request;
    request.method = "POST";
    request.body = body;
    request.set_header("Content-Type", contentType);
    return Send(address, request);
}

std::string ForAddress(std::string_view text) {
    std::string safe;
    // Unsigned, because std::isalnum is undefined for negative values.
    for (unsigned char c : text)
        safe +=
            std::isalnum(c) || c == '-' || c == '_' || c == '.' ? std::string(1, char(c)) : fmt::format("%{:02X}", c);
    return safe;
}

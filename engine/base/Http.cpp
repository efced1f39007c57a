/*
 * Sends a POST request off the main thread. Failures come back as an HttpAnswer with status 0 and
 * a reason.
 */
#include "engine/base/Http.h"

#include "engine/base/Background.h"

#include <httplib.h>

static HttpAnswer Post(const std::string& address, const std::string& body, const std::string& contentType) {
    // "http://host:port" and "/path?query"
    size_t host = address.find("://");
    size_t path = host == address.npos ? host : address.find_first_of("/?", host + 3);
    httplib::Client client(address.substr(0, path));
    if (!client.is_valid()) return {0, "", "\"" + address + "\" is no address"};
    client.set_connection_timeout(30);
    client.set_read_timeout(30);
    client.set_write_timeout(30);

    std::string target = path == address.npos ? "/" : address.substr(path);
    if (target[0] == '?') target = "/" + target;
    auto result = client.Post(target, body, contentType);
    if (!result) return {0, "", httplib::to_string(result.error())};
    return {result->status, result->body, ""};
}

void HttpPost(const std::string& address, const std::string& body, const std::string& contentType,
              std::function<void(HttpAnswer)> done) {
    // Copies the strings, since the caller's may be gone when the request runs.
    RunInBackground([=] { return Post(address, body, contentType); }, std::move(done));
}

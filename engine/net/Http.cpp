#include "engine/net/Http.h"

#include <httplib.h>

#include <stdexcept>

// `ask` gets the client of the address and what follows the host.
template <class Ask>
static Answer<HttpAnswer> Request(const std::string& address, Ask ask) {
    auto request = [=]() -> HttpAnswer {
        // "http://host:port" and "/path?query"
        size_t host = address.find("://");
        size_t path = host == address.npos ? host : address.find_first_of("/?", host + 3);
        httplib::Client client(address.substr(0, path));
        if (!client.is_valid()) throw std::runtime_error("\"" + address + "\" is no address");
        client.set_connection_timeout(httpPatience);
        client.set_read_timeout(httpPatience);
        client.set_write_timeout(httpPatience);

        std::string target = path == address.npos ? "/" : address.substr(path);
        if (target[0] == '?') target = "/" + target;
        auto result = ask(client, target);
        if (!result) throw std::runtime_error(httplib::to_string(result.error()));
        return {result->status, result->body};
    };
    Answer<HttpAnswer> answer;
    QueueBackgroundWork([=] { answer.GiveFrom(request); }, Waits::ForOthers);
    return answer;
}

Answer<HttpAnswer> HttpGet(const std::string& address) {
    return Request(address, [](httplib::Client& client, const std::string& target) { return client.Get(target); });
}

Answer<HttpAnswer> HttpPost(const std::string& address, const std::string& body, const std::string& contentType) {
    return Request(address, [=](httplib::Client& client, const std::string& target) {
        return client.Post(target, body, contentType);
    });
}

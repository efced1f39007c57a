#pragma once

#include "game/server/Protocol.h"

#include <functional>
#include <stdexcept>

// Where the game server is, and what both sides have agreed on.
struct ServerSettings {
    RECORD(ServerSettings)
    std::string address;                           // without one the game brings its own server
    std::string defaultKey, defaultVector, appKey; // 16 letters each
    std::string requestKey, accessKey, brandKey;   // tell the pages that know who opens them which game this is
};

// The inner part of a request.
struct ApiCommand {
    RECORD(ApiCommand)
    int ver = 230112; // of the protocol
    std::string cmd;
    int seed = 0;     // counts the requests
    std::string aver; // the game's version
    std::string data; // the request's record
};

inline constexpr const char* appId = "Brasvelt";

// The outer part: who asks.
struct ApiSignature {
    RECORD(ApiSignature)
    std::string aid = appId;
    STORE_TYPE store = STORE_TYPE::NONE;
    std::string uid;
    std::optional<std::string> token;
    std::string sig, data; // the command, sealed, and its SHA-1
};

// How messages travel between the game and its server, each as one text in two layers with a key for each:
//
//   request   Base64(encrypted(ApiSignature)) around Base64(encrypted(packed(ApiCommand)))
//   answer    Base64(packed(encrypted(ApiResult))) around Base64(encrypted(a notify))
class Envelope {
public:
    // More than any progress takes. What is or would become longer is refused before it takes up memory.
    static constexpr size_t maxSize = 16 << 20;

    explicit Envelope(ServerSettings settings);

    std::string SealRequest(ApiSignature sender, const ApiCommand& command) const;
    // The answer with its data in plain text, which `read` gets after a success. Whatever can't be read is an answer
    // that says so.
    ApiResult OpenAnswer(std::string_view body, const std::function<void(const std::string& data)>& read) const;

    // The server's side. Opening throws an EnvelopeError. Anybody may send something, so nothing is unpacked or parsed
    // that would take more than a moment and a few MB. Only a save may be long.
    static constexpr size_t maxSave = 1 << 20, maxRequest = 64 << 10;
    static constexpr size_t maxBody = 2 * maxSave; // on the way, where packing may not help and Base64 comes twice
    static constexpr int maxValues = 2000;
    std::pair<ApiSignature, ApiCommand> OpenRequest(std::string_view body) const;
    std::string SealAnswer(ApiResult result) const;

private:
    ServerSettings settings;
    std::string appVector;
};

struct EnvelopeError : std::runtime_error {
    using runtime_error::runtime_error;
};

/*
 * Seals and opens what travels between the game and its server. Each side undoes the other's steps
 * in reverse, so a change to a Seal method needs the same change in its Open method. Any step that
 * fails throws an EnvelopeError, which OpenRequest passes on and OpenAnswer turns into a result.
 */
#include "game/server/Envelope.h"

#include "engine/base/Crypto.h"
#include "engine/base/JsonSigns.h"

MEMBERS(ServerSettings, address, defaultKey, defaultVector, appKey, requestKey, accessKey, brandKey)
MEMBERS(ApiCommand, ver, cmd, seed, aver, data)
MEMBERS(ApiSignature, aid, store, uid, token, sig, data)

// A step of the way back, or what was wrong with it.
static std::string Need(std::optional<std::string> data, const char* problem) {
    if (!data) throw EnvelopeError(problem);
    return std::move(*data);
}

static std::string Decoded(std::string_view text) {
    if (text.size() > Envelope::maxSize) throw EnvelopeError("it is too long");
    return Need(FromBase64(text), "it is no Base64");
}

static std::string Decrypted(std::string_view data, const std::string& key, const std::string& vector) {
    return Need(Decrypt(data, key, vector), "it was encrypted otherwise");
}

// The limit goes into Unpack itself, as a short packed text can become a very long one.
static std::string Unpacked(std::string_view data, size_t limit = Envelope::maxSize) {
    return Need(Unpack(data, limit), "it can't be unpacked, or is too long");
}

// Each value takes many times the room that it has in the text, and each member is compared with all others.
static const std::string& Modest(const std::string& json) {
    int values = 0;
    // Counts the signs that begin or part values: {"a":[1,2]} has three, for the braces, the
    // bracket and the comma.
    ForEachSign(json, [&](char sign, auto&) { values += sign == ',' || sign == '[' || sign == '{'; });
    if (values > Envelope::maxValues) throw EnvelopeError("it has too many values");
    return json;
}

// An MD5 has 32 hex digits, of which the first 16 serve. Both sides derive them from appId, so
// neither has to send them.
Envelope::Envelope(ServerSettings settings) : settings(std::move(settings)), appVector(Hex(Md5(appId)).substr(0, 16)) {}

std::string Envelope::SealRequest(ApiSignature sender, const ApiCommand& command) const {
    // Packed first, because encrypted data hardly gets any shorter.
    sender.data = ToBase64(Encrypt(Pack(ToText(command)), settings.appKey, appVector));
    sender.sig = Hex(Sha1(sender.data));
    return ToBase64(Encrypt(ToText(sender), settings.defaultKey, settings.defaultVector));
}

std::pair<ApiSignature, ApiCommand> Envelope::OpenRequest(std::string_view body) const {
    try {
        const std::string outer = Decrypted(Decoded(body), settings.defaultKey, settings.defaultVector);
        auto sender = FromText<ApiSignature>(Modest(outer));
        if (sender.sig != Hex(Sha1(sender.data))) throw EnvelopeError("its signature is wrong");
        // Which command it is shows only after this, so here even a small one gets the limit of a
        // save.
        const std::string inner = Unpacked(Decrypted(Decoded(sender.data), settings.appKey, appVector), maxSave);
        auto command = FromText<ApiCommand>(Modest(inner));
        const bool isSave = command.cmd == CommandOf(typeid(ApiAccountDataListUpdateRequest));
        // The record is a text within the command's text and is parsed later, so its values are
        // counted here on their own. A save may have 1048576 characters, anything else 65536.
        if (Modest(command.data).size() > (isSave ? maxSave : maxRequest)) throw EnvelopeError("it is too long");
        return {std::move(sender), std::move(command)};
    } catch (const EnvelopeError&) {
        // Has to stand before the general catch, which would take an EnvelopeError, too.
        throw;
    } catch (const std::exception& error) {
        throw EnvelopeError(error.what());
    }
}

std::string Envelope::SealAnswer(ApiResult result) const {
    if (!result.data.empty()) result.data = ToBase64(Encrypt(result.data, settings.appKey, appVector));
    return ToBase64(Pack(Encrypt(ToText(result), settings.defaultKey, settings.defaultVector)));
}

ApiResult Envelope::OpenAnswer(std::string_view body, const std::function<void(const std::string& data)>& read) const {
    try {
        auto result =
            FromText<ApiResult>(Decrypted(Unpacked(Decoded(body)), settings.defaultKey, settings.defaultVector));
        if (result.data.empty()) return result;
        result.data = Decrypted(Decoded(result.data), settings.appKey, appVector);
        // If read throws, the success becomes an UnknownError. After a failure the data stays in
        // the result, where MaintenanceIn looks for it.
        if (result.success) read(result.data);
        return result;
    } catch (const std::exception& error) {
        return {ErrorType::UnknownError, std::string("NotifyResult ") + error.what()};
    }
}

/*
 * Wraps OpenSSL and zlib so that bytes go in and out as strings. The results are written into
 * strings made large enough beforehand and then cut to the size that the library reports. Tokens
 * are built from the other functions here: Base64 for their parts, HmacSha256 for the signature
 * and IsSame to check it. Bad input to the decoding functions gives an empty optional, while a key
 * of the wrong length throws.
 */
#include "engine/base/Crypto.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <zlib.h>

#include <memory>
#include <random>
#include <stdexcept>

static const unsigned char* Bytes(std::string_view data) { return reinterpret_cast<const unsigned char*>(data.data()); }
static unsigned char* Bytes(std::string& data) { return reinterpret_cast<unsigned char*>(data.data()); }

static std::string Digest(const char* kind, std::string_view data) {
    std::string digest(EVP_MAX_MD_SIZE, 0);
    size_t size = 0;
    if (!EVP_Q_digest(nullptr, kind, nullptr, data.data(), data.size(), Bytes(digest), &size))
        throw std::runtime_error(fmt::format("This machine's OpenSSL has no {}", kind));
    digest.resize(size);
    return digest;
}

std::string HmacSha256(std::string_view key, std::string_view data) {
    std::string digest(EVP_MAX_MD_SIZE, 0);
    unsigned size = 0;
    HMAC(EVP_sha256(), key.data(), int(key.size()), Bytes(data), data.size(), Bytes(digest), &size);
    digest.resize(size);
    return digest;
}

std::string Md5(std::string_view data) { return Digest("MD5", data); }
std::string Sha1(std::string_view data) { return Digest("SHA1", data); }

std::string Hex(std::string_view data) {
    std::string text;
    for (unsigned char byte : data) text += fmt::format("{:02x}", byte);
    return text;
}

static std::optional<std::string> Cipher(bool encrypt, std::string_view data, std::string_view key,
                                         std::string_view vector) {
    // OpenSSL gets bare pointers and reads 16 bytes from each, whatever the length of the strings.
    if (key.size() != 16 || vector.size() != 16)
        throw std::invalid_argument("AES-128 takes a key and a vector of 16 bytes");
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes when encrypting, so 16 bytes become 32.
    std::string result(data.size() + 16, 0);
    int size = 0, rest = 0;
    // When decrypting, the final step fails if the data isn't made of whole blocks or the padding
    // is wrong, and then there is no result. It writes behind what the update has written, hence
    // the offset.
    if (!EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, Bytes(key), Bytes(vector), encrypt) ||
        !EVP_CipherUpdate(context.get(), Bytes(result), &size, Bytes(data), int(data.size())) ||
        !EVP_CipherFinal_ex(context.get(), Bytes(result) + size, &rest))
        return {};
    result.resize(size + rest);
    return result;
}

std::string Encrypt(std::string_view data, std::string_view key, std::string_view vector) {
    return Cipher(true, data, key, vector).value();
}

std::optional<std::string> Decrypt(std::string_view data, std::string_view key, std::string_view vector) {
    return Cipher(false, data, key, vector);
}

std::string RandomLetters(int count) {
    static constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    std::random_device device;
    // Both bounds can be drawn, so the upper one is the last index.
    std::uniform_int_distribution<size_t> any(0, letters.size() - 1);
    std::string text;
    while (count-- > 0) text += letters[any(device)];
    return text;
}

bool IsSame(std::string_view secret, std::string_view guess) {
    // CRYPTO_memcmp reads to the end wherever the difference lies, but it needs two strings of one
    // length, so the sizes are compared first.
    return secret.size() == guess.size() && CRYPTO_memcmp(secret.data(), guess.data(), secret.size()) == 0;
}

std::string ToBase64(std::string_view data) {
    // Each group of three bytes, even one just begun, takes four letters: 4 bytes make 8 letters,
    // and 9 with the zero.
    std::string text((data.size() + 2) / 3 * 4 + 1, 0); // and the closing zero that OpenSSL writes
    text.resize(EVP_EncodeBlock(Bytes(text), Bytes(data), int(data.size())));
    return text;
}

std::string ToBase64Url(std::string_view data) {
    std::string text = ToBase64(data);
    while (text.ends_with('=')) text.pop_back();
    for (char& c : text) c = c == '+' ? '-' : c == '/' ? '_' : c;
    return text;
}

// Each letter brings six bits, and a byte is taken off the top as soon as eight are there. "TWE="
// gives "Ma": after T 6 bits wait, after W 4 are left over, after E 2. Older bits shift out of
// `bits` unnoticed, as the cast to char keeps just the lowest eight.
std::optional<std::string> FromBase64(std::string_view text) {
    while (text.ends_with('=')) text.remove_suffix(1);
    std::string data;
    uint32_t bits = 0;
    int count = 0;
    for (char c : text) {
        int value = c >= 'A' && c <= 'Z'   ? c - 'A'
                    : c >= 'a' && c <= 'z' ? c - 'a' + 26
                    : c >= '0' && c <= '9' ? c - '0' + 52
                    : c == '+' || c == '-' ? 62
                    : c == '/' || c == '_' ? 63
                                           : -1;
        if (value < 0) return {};
        bits = bits << 6 | uint32_t(value);
        count += 6;
        if (count >= 8) data += char(bits >> (count -= 8));
    }
    // Six bits left over mean a single letter in the last group, which is too little for a byte.
    return count == 6 ? std::nullopt : std::optional(data);
}

std::string SealToken(std::string_view json, std::string_view key) {
    const std::string text = ToBase64Url(R"({"alg":"HS256","typ":"JWT"})") + "." + ToBase64Url(json);
    // The signature covers the encoded header and content with the dot between them, not the JSON
    // itself.
    return text + "." + ToBase64Url(HmacSha256(key, text));
}

std::optional<std::string> OpenToken(std::string_view token, std::string_view key) {
    const size_t first = token.find('.'), last = token.rfind('.');
    // With no dot or just one, both searches find the same place. The signature is checked before
    // anything is decoded, and what the header says about the algorithm is not read: it is
    // HMAC-SHA256 in any case.
    if (first == last || !IsSame(ToBase64Url(HmacSha256(key, token.substr(0, last))), token.substr(last + 1)))
        return {};
    return FromBase64(token.substr(first + 1, last - first - 1));
}

std::string Pack(std::string_view data) {
    uLongf size = compressBound(data.size());
    std::string packed(size, 0);
    // `size` goes in as the room there is and comes out as what was used; compressBound makes the
    // room enough for any data.
    compress(Bytes(packed), &size, Bytes(data), data.size());
    packed.resize(size);
    return packed;
}

std::optional<std::string> Unpack(std::string_view data, size_t limit) {
    std::string unpacked;
    // The format doesn't tell the unpacked size, so the room grows fourfold and unpacking starts
    // afresh: 100 bytes get 464, then 1856, up to the limit. A result of just the limit still
    // fits.
    for (size_t room = std::min(limit, data.size() * 4 + 64);; room = std::min(limit, room * 4)) {
        unpacked.resize(room);
        uLongf size = room;
        int status = uncompress(Bytes(unpacked), &size, Bytes(data), data.size());
        if (status == Z_OK) {
            unpacked.resize(size);
            return unpacked;
        }
        if (status != Z_BUF_ERROR || room == limit) return {};
    }
}

/*
 * Checks hashes, encryption, Base64, signed tokens and packing against known results, and by
 * undoing what was done. The functions that read foreign data return an optional, so that wrong
 * input gives no value, while an empty text remains a valid result.
 */
#include "engine/base/Crypto.h"

#include <gtest/gtest.h>

static std::string FromHex(std::string_view hex) {
    std::string data;
    // Two digits make a byte, so "2b" becomes 43. A last digit without a partner would be read as
    // a byte by itself.
    for (size_t i = 0; i < hex.size(); i += 2) data += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return data;
}

// The published test vectors: RFC 1321, FIPS 180, RFC 4231, NIST SP 800-38A.
TEST(Crypto, KnownVectors) {
    EXPECT_EQ(Hex(Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Hex(Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    std::string_view data = "what do ya want for nothing?";
    EXPECT_EQ(Hex(HmacSha256("Jefe", data)), "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");

    auto key = FromHex("2b7e151628aed2a6abf7158809cf4f3c"), vector = FromHex("000102030405060708090a0b0c0d0e0f");
    auto plain = FromHex("6bc1bee22e409f96e93d7e117393172a");
    auto secret = Encrypt(plain, key, vector);
    EXPECT_EQ(secret.size(), 32u); // a whole block of padding
    // The first 16 bytes, as 32 digits, can be compared with the published block; the second block
    // holds only padding.
    EXPECT_EQ(Hex(secret).substr(0, 32), "766e1d2344cee6c9f973e46b917fd80f");
    EXPECT_EQ(Decrypt(secret, key, vector), plain);
    EXPECT_EQ(Decrypt(Encrypt("", key, vector), key, vector), "");
    // 31 bytes are not a whole number of 16-byte blocks.
    EXPECT_FALSE(Decrypt(secret.substr(1), key, vector));
}

TEST(Crypto, Base64) {
    struct {
        const char *data, *text, *url;
    } cases[] = {
        {"", "", ""}, {"f", "Zg==", "Zg"}, {"fo", "Zm8=", "Zm8"}, {"foo", "Zm9v", "Zm9v"}, {"\xfb\xff", "+/8=", "-_8"}};
    // The last case reaches both characters in which the alphabets differ: the bits of fb ff split
    // into 62, 63 and 60, which are +/8 or -_8. One decoder reads either form, with or without
    // padding.
    for (auto& each : cases) {
        EXPECT_EQ(ToBase64(each.data), each.text);
        EXPECT_EQ(ToBase64Url(each.data), each.url);
        EXPECT_EQ(FromBase64(each.text), each.data);
        EXPECT_EQ(FromBase64(each.url), each.data);
    }
    // A lone character holds 6 bits, too few for a byte. Spaces and anything after the padding are
    // refused as well.
    for (auto wrong : {"Z", "Zm9vZ", "Zm 9v", "Zg==Zg"}) EXPECT_FALSE(FromBase64(wrong)) << wrong;
}

TEST(Crypto, Tokens) {
    const std::string text = R"({"sub":"1234567890","name":"John Doe","iat":1516239022})", key = "your-256-bit-secret";
    const std::string token = SealToken(text, key);
    // The signature covers header and content as they are encoded, so it matches only if both are
    // the same to the last byte.
    EXPECT_EQ(token.substr(token.rfind('.')), ".SflKxwRJSMeKKF2QT4fwpMeJf36POk6yJV_adQssw5c") << "as others make it";
    EXPECT_EQ(OpenToken(token, key), text);
    EXPECT_FALSE(OpenToken(token, "another"));
    std::string changed = token;
    // Place 50 is behind the header's 36 characters and the dot, so the content changes and the
    // signature does not.
    ++changed[50];
    for (auto& wrong : {changed, token.substr(0, token.rfind('.') + 1), std::string("."), std::string()})
        EXPECT_FALSE(OpenToken(wrong, key)) << wrong;
}

TEST(Crypto, Packing) {
    std::string zeros(100'000, 0);
    auto packed = Pack(zeros);
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(Unpack(packed), zeros);
    EXPECT_EQ(Unpack(packed, 100'000), zeros);
    // The second argument is the largest size allowed after unpacking; exactly that size still
    // passes.
    EXPECT_FALSE(Unpack(packed, 99'999));
    EXPECT_FALSE(Unpack(packed.substr(0, packed.size() - 1)));
    EXPECT_FALSE(Unpack("no such thing"));
    EXPECT_EQ(Unpack(Pack("")), "");
}

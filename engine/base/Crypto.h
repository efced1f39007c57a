#pragma once

#include <optional>
#include <string>
#include <string_view>

// Digests, ciphers and packing over plain strings of bytes. What can't be decoded gives nothing.

std::string Md5(std::string_view data);
std::string Sha1(std::string_view data);
std::string HmacSha256(std::string_view key, std::string_view data);
std::string Hex(std::string_view data); // lower case

// AES-128 in CBC mode with PKCS#7 padding. Key and start vector have 16 bytes.
std::string Encrypt(std::string_view data, std::string_view key, std::string_view vector);
std::optional<std::string> Decrypt(std::string_view data, std::string_view key, std::string_view vector);

// So many letters and digits that nobody can guess.
std::string RandomLetters(int count);

// For secrets: how long it takes doesn't tell where they differ.
bool IsSame(std::string_view secret, std::string_view guess);

std::string ToBase64(std::string_view data);
std::string ToBase64Url(std::string_view data);               // "-" and "_", no padding
std::optional<std::string> FromBase64(std::string_view text); // either kind

// A JSON Web Token (HS256): anybody can read it, but only who has the key can make one, or change a letter.
std::string SealToken(std::string_view json, std::string_view key);
std::optional<std::string> OpenToken(std::string_view token, std::string_view key);

// The zlib format. Unpacking refuses what would grow past the limit.
std::string Pack(std::string_view data);
std::optional<std::string> Unpack(std::string_view data, size_t limit = 64 << 20);

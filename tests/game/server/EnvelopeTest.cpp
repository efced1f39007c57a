/*
 * Tests the sealing and opening of requests and answers, both as a round trip and against stored
 * texts made elsewhere with the same keys. Read opens an answer and shows whether its data reached
 * the reader, and Wrapped seals arbitrary text correctly so that bad content gets past the outer
 * layer. An answer that can't be read must become an error result, while a request that can't be
 * read throws.
 */
#include "game/server/Envelope.h"

#include "engine/base/Crypto.h"

#include <gmock/gmock.h>

using testing::StartsWith;

// The stored texts below were sealed with these values, so changing one here makes them
// unreadable.
static const ServerSettings settings{"", "0123456789abcdef", "1234567890123456", "ABCDEFGHIJKLMNOP"};
static const Envelope envelope(settings);

// Made by another program from the description of the envelope alone.
static const std::string request =
    "rEaIkBZo2TAnn1OCgBfX9Q02IcSZabU2E+d4js6byuXrxbgYCxNN4j5Y0JcXm2Aj4/oJJTvb2ThySGdKwv1aAiicIWYhuV0Pb1Uv"
    "8b55oiDZMU5HgC46pkqDRN5Kb2rq6AGeBGKX5dcGozLmpSB2RgW8QZIRl353R60v/qmzjhb9boSKFVDR8aozLa0ybgTOpt9H+BOr"
    "UaPqFCXSW7RwEzaboBTzqWwcLtBktbrgx35uUYa9FkTFo3yNUJXYLuAlk3W6LiG3MVJGXyQ/A8R9sWeuVmXe1Mb0DvNIa7CLpJE=";
static const std::string clockAnswer =
    "eJwBYACf/2m9nwKXCkSIYZRrcEzJV3uSAJmLtVkoMdmJ7ft2ASkRwQOHRjwcW+5Bxcbc5ftWxB20AJieXGoh+A23nV1E9Q8eBu/B"
    "rVyVvsooh2uI8Chztr6gYMIPCoavKePd099jnneQLws=";
static const std::string maintenanceAnswer =
    "eJwBYACf/3AWbSVZF9p6lhMWPuPeDZpB/7q1ZBlT/7GyIrMGRoVrcxzhWC3Ts4VNZJI3sh2+wen8ZaqTcbm4ALW+o2soOKsypvoA"
    "eD8qRkDOkBfyK3vjc6WT/CDMxFlCiQyFJo7x5YbVLrA=";

static std::string Read(const std::string& body, ApiResult& result) {
    // The word stays if the reader isn't called, which an empty string couldn't tell from empty
    // data.
    std::string read = "nothing";
    result = envelope.OpenAnswer(body, [&](const std::string& data) { read = data; });
    return read;
}

// An answer's outer layer around any text.
static std::string Wrapped(const std::string& text) {
    // An answer is encrypted, then packed, then written as Base64. Requests leave out the packing.
    return ToBase64(Pack(Encrypt(text, settings.defaultKey, settings.defaultVector)));
}

TEST(Envelope, RequestsAreRightToTheByte) {
    ApiCommand command{.cmd = "GameDateTime", .seed = 7, .aver = "1.2.3", .data = "{}"};
    ApiSignature sender{.store = STORE_TYPE::GOOGLE, .uid = "tester"};
    // Comparing the bytes works because the same input seals to the same text; the order of the
    // JSON fields counts as well.
    EXPECT_EQ(envelope.SealRequest(sender, command), request);

    auto [from, what] = envelope.OpenRequest(request);
    EXPECT_EQ(from.uid, "tester");
    EXPECT_FALSE(from.token);
    EXPECT_EQ(ToText(what), R"({"ver":230112,"cmd":"GameDateTime","seed":7,"aver":"1.2.3","data":"{}"})");
}

TEST(Envelope, AnswersAreRead) {
    ApiResult result;
    EXPECT_EQ(Read(clockAnswer, result), R"({"Now":"2026-03-02T09:00:00Z"})");
    EXPECT_TRUE(result.success);

    // The data of a failed answer stays in the result and doesn't go to the reader.
    EXPECT_EQ(Read(maintenanceAnswer, result), "nothing");
    EXPECT_TRUE(!result.success && result.Is(ErrorType::Maintenance));
    EXPECT_EQ(result.message, "later");
    EXPECT_EQ(result.data, R"({"Type":1})");

    // Success without data doesn't call the reader either, but an empty object counts as data.
    EXPECT_EQ(Read(envelope.SealAnswer({ErrorType::Successed}), result), "nothing");
    EXPECT_TRUE(result.success);
    result.data = "{}";
    EXPECT_EQ(Read(envelope.SealAnswer(result), result), "{}");
}

TEST(Envelope, RubbishIsAnErrorOnBothSides) {
    // Nested this deeply, a parser that calls itself for each bracket could run out of stack.
    std::string deep(100'000, '[');
    // Zeros pack into very little, so the text passes a check of its length and is too large only
    // once unpacked.
    std::string bomb = ToBase64(Pack(std::string(Envelope::maxSize + 16, 0)));
    for (auto& body :
         {std::string(), std::string("<html>"), clockAnswer.substr(0, 100), request, bomb, Wrapped(deep), Wrapped("{"),
          Wrapped("[]"), Wrapped(R"({"success":true,"data":"AAAA"})"), std::string(Envelope::maxSize + 1, 'A')}) {
        ApiResult result;
        EXPECT_EQ(Read(body, result), "nothing") << body.substr(0, 80);
        EXPECT_TRUE(!result.success && result.Is(ErrorType::UnknownError) && result.data.empty());
        EXPECT_THAT(result.message, StartsWith("NotifyResult "));
        // It is rubbish only as an answer; as a request it opens.
        if (body == request) continue;
        EXPECT_THROW(envelope.OpenRequest(body), EnvelopeError) << body.substr(0, 80);
    }
    // The reader itself throws here, since the clock's object isn't a list. That too must end as
    // an error result and not leave OpenAnswer.
    auto unreadable = envelope.OpenAnswer(clockAnswer, [](auto& data) { FromText<std::vector<int>>(data); });
    EXPECT_TRUE(!unreadable.success && unreadable.Is(ErrorType::UnknownError));

    ApiSignature forged = envelope.OpenRequest(request).first;
    // Whatever the first character was, it becomes a different one. The rest stays valid, so only
    // the check of the signature can refuse it.
    forged.sig[0] = forged.sig[0] == 'a' ? 'b' : 'a';
    EXPECT_THROW(envelope.OpenRequest(ToBase64(Encrypt(ToText(forged), settings.defaultKey, settings.defaultVector))),
                 EnvelopeError);
}

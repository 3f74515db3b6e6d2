#include "server-sdk/formats/Base64.h"
#include "server-sdk/formats/Text.h"
#include "server-sdk/formats/UUID.h"
#include "server-sdk/requests/Codec.h"
#include "tests/server-sdk/Game.h"

#include <gmock/gmock.h>

#include <set>

using testing::ElementsAre;
using namespace VXN;

TEST(Wire, findsTheHashAmongHeaders) {
    const struct {
        const char* headers;
        const char* hash;
    } cases[] = {
        {"HTTP/1.1 200 OK\r\nServer: x\r\nch: abc\r\n\r\n", "abc"},
        {"HTTP/1.1 200 OK\r\nContent-HASH:   def \r\nCache-Control: max-age=5", "def"},
        {"HTTP/1.1 200 OK\r\nX-ch: abc\r\n", ""},
        {"", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.headers);
        std::string hash;
        EXPECT_EQ(FindHash(c.headers, hash), *c.hash != 0);
        EXPECT_EQ(hash, c.hash);
    }
    EXPECT_EQ(FindHeaderValue(cases[1].headers, "cache-control"), "max-age=5");
}

TEST(Wire, treatsTextsAsThePeersExpect) {
    EXPECT_EQ(uriEncodeComponent("a b/\xC3\xA9"), "a+b%2F%C3%A9");
    EXPECT_THAT(split("a::b:", ":"), ElementsAre("a", "", "b", ""));
    std::string path = "a\\\\b///c";
    fixPathSeparators(path);
    EXPECT_EQ(path, "a/b/c");
    std::string text = "aaa";
    stringReplaceAll(text, "a", "aa");
    EXPECT_EQ(text, "aaaaaa");

    const struct {
        const char* plain;
        const char* encoded;
    } cases[] = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}};
    for (const auto& c : cases) {
        EXPECT_EQ(Utils::Base64::Encode(c.plain), c.encoded);
        EXPECT_EQ(Utils::Base64::Decode(std::string(c.encoded) + "=xyz"), c.plain);
    }

    std::set<std::string> identifiers;
    for (int i = 0; i < 1000; ++i) identifiers.insert(Utils::UUID::Generate());
    EXPECT_EQ(identifiers.size(), 1000u);
    EXPECT_THAT(*identifiers.begin(), testing::MatchesRegex("[0-9a-f]+-[0-9a-f]+-[0-9a-f]+-[0-9a-f]+-[0-9a-f]+"));
}

TEST(Wire, codecsSayTheSameInEveryEncoding) {
    Phone phone;
    Game game(phone);
    game.manager->Init();
    const Json value = {{"nick", "Zo\xC3\xAB \xF0\x9F\x8E\x88"}, {"n", 5}, {"x", 0.5}, {"list", {1, nullptr, true}}};
    for (const int options : {0, 1, 4, 5}) {
        SCOPED_TRACE(options);
        game.Settings().SetClientOptions({options});
        const Utils::Codec& codec = *game.Settings().GetCodec();
        EXPECT_STREQ(codec.GetName(), options & 4 ? "msgpack" : "json");
        const auto bytes = codec.Encode(value);
        ASSERT_TRUE(bytes);
        int error = 0;
        EXPECT_EQ(codec.Decode(*bytes, error), value);
        EXPECT_EQ(error, 0);
        const Json broken = codec.Decode("\xC1 no", error);
        EXPECT_TRUE(options & 1 ? error != 0 : broken.is_discarded());
    }

    const std::string lists(5000, '['), ends(5000, ']'), packed(500'000, '\x91');
    EXPECT_TRUE(FromText(lists + ends).is_discarded());
    EXPECT_TRUE(FromMessagePack(packed).is_discarded());

    // An answer may not grow without limit, and a broken nick must not stop a request.
    for (const size_t extra : {0, 1}) {
        std::string bytes, plain;
        Utils::Compress(std::string(Utils::Codec::Capacity + extra, 'a'), bytes);
        EXPECT_EQ(Utils::Uncompress(bytes, plain) == 0, extra == 0);
    }
    game.Settings().SetClientOptions({0});
    EXPECT_EQ(*game.Settings().GetCodec()->Encode("\xFF!"), "\"\xEF\xBF\xBD!\"");
}

TEST(Wire, numbersFromTheServerFitOrAreIgnored) {
    const Json data = Json::parse(R"({"a": 300, "b": -1, "c": 1e30, "d": "5", "e": 4294967295, "f": 7.9})");
    EXPECT_EQ(NumberOf<std::uint8_t>(data, "a", 9), 9);
    EXPECT_EQ(NumberOf<unsigned>(data, "b", 9), 9u);
    EXPECT_EQ(NumberOf<std::int64_t>(data, "c", 9), 9);
    EXPECT_EQ(NumberOf<int>(data, "d", 9), 9);
    EXPECT_EQ(NumberOf<std::uint32_t>(data, "e"), 4294967295u);
    EXPECT_EQ(NumberOf<int>(data, "f"), 7);
    EXPECT_EQ(NumberOf<int>(data, "missing", 9), 9);
    EXPECT_EQ(TextOf(Json(), "a", "none"), "none");
}

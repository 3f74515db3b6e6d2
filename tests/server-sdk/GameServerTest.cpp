/*
 * Talks to the local game server over real sockets, as a game would, and checks its answers, what
 * it keeps for a player and the faults it commits on demand. A plain HTTP client encodes and signs
 * requests and turns what comes back into JSON: the answer's data, a status number or a short text
 * for what went wrong. The client keeps the session that an opening gave it and sends it along
 * afterwards, so a test opens before it saves. Faults are set on the server just before the
 * request they are to hit. The websocket channel is written out byte by byte and borrows its
 * session from an HTTP client.
 */
#include "tools/game-server/GameServer.h"
#include "tools/game-server/Wire.h"

#include <gtest/gtest.h>
#include <minizip/unzip.h>

#include <arpa/inet.h>
#include <fstream>

using namespace gameserver;

namespace {

namespace fs = std::filesystem;

// An empty folder of its own for a test, deleted with its contents at the end. Whatever still
// writes there has to be declared after it, so that it is destroyed first.
struct Folder {
    fs::path path;
    Folder() {
        // mkdtemp writes the final name over the X's, so it needs a buffer that may be changed.
        std::string name = (fs::temp_directory_path() / "game-server-XXXXXX").string();
        path = ::mkdtemp(name.data());
    }
    ~Folder() { fs::remove_all(path); }
};

// A client as plain as can be: it says what it is told to and shows what comes back.
class Client {
public:
    // The encoding is a set of bits, 0 for plain JSON, and is used for requests and answers alike.
    explicit Client(const GameServer& server, int encoding = 0) : http_(server.address()), encoding_(encoding) {
        if (!server.certificate().empty()) trust(server.certificate());
        http_.set_read_timeout(20);
        http_.set_keep_alive(true);
        http_.set_tcp_nodelay(true);
    }

    // The "data" of a good answer; the HTTP status or what else went wrong otherwise.
    Json request(const std::string& commands, const Json& parameters, const Json& more = Json::object()) {
        // "ri" numbers the requests. The number moves on in send() once an answer could be read,
        // so a request that got no usable answer is followed by one with the same number.
        Json data = {{"gv", "1"}, {"ccd", parameters}, {"ri", index_}};
        if (!session.empty()) data["sess"] = {{"sid", session}};
        // Merged last, so what a test passes in `more` replaces a field of the same name.
        data.update(more);
        const std::string body = encode({{"v", "1.0"}, {"cmd", commands}, {"data", data}}, encoding_);
        // The signature covers the encoded bytes as they are sent, so it has to be made after
        // encoding.
        return send(body, signature("localserverkey", body));
    }

    // The checks go from the outside in: connection, status, hash, encoding. The hash is compared
    // before decoding, because it is made over the bytes as they arrive.
    Json send(const std::string& body, const std::string& hash) {
        const httplib::Headers headers = {{"CO", std::to_string(encoding_)}, {"CH", hash}};
        const auto result = http_.Post("/", headers, body, "application/octet-stream");
        if (!result) return "no answer";
        if (result->status != 200) return result->status;
        if (!result->has_header("content-hash")) return "no hash";
        if (signature("localserverkey", result->body) != result->get_header_value("content-hash")) return "wrong hash";
        const auto answer = decode(result->body, encoding_);
        if (!answer) return "unreadable";
        // Counted before the size is looked at, so an answer that is "too large" still uses up its
        // number.
        ++index_;
        return result->body.size() > 1'049'741 ? "too large" : answer->at("data");
    }

    // Returns the session's own part of the answer, or the whole answer when it has no "ccrd", so
    // that callers can look into its "error". In that case the former session is kept.
    Json open(const std::string& device, const std::string& account = "") {
        const Json answer = request("open-session", {{{"did", device}, {"gid", account}}});
        if (!answer.is_object() || !answer.contains("ccrd")) return answer;
        session = answer["ccrd"][0].value("sid", "");
        return answer["ccrd"][0];
    }

    // The id goes up with each call, starting at 1, even if the save gets no answer.
    Json save(const std::string& tag, Json changes) {
        changes["@FLAG@"] = tag;
        return request("save_flag", {{{"id", ++command_}, {"data", changes}}});
    }

    httplib::Client& http() { return http_; }
    // Makes the next request carry the number of the last one again, and the next save its id. It
    // fits after an answered request, since an unanswered one hasn't moved the number.
    void repeatLast() { --index_; --command_; }

    std::string session;

private:
    void trust(const std::string& pem) {
        // The BIO reads straight from the string, which therefore has to stay until the
        // certificate is parsed.
        BIO* text = BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size()));
        X509* certificate = PEM_read_bio_X509(text, nullptr, nullptr, nullptr);
        X509_STORE* store = X509_STORE_new();
        X509_STORE_add_cert(store, certificate);
        // The store goes over to the client and isn't freed here. The certificate is, because the
        // store holds its own reference to it.
        http_.set_ca_cert_store(store);
        X509_free(certificate);
        BIO_free(text);
    }

    httplib::Client http_;
    int encoding_;
    unsigned index_ = 1;
    int command_ = 0;
};

TEST(GameServer, progressOutlivesTheServer) {
    for (const int encoding : {0, Compressed, MessagePack, Compressed | MessagePack}) {
        SCOPED_TRACE(encoding);
        Folder folder;
        // TLS goes along with the Compressed bit, so two of the four rounds are encrypted and two
        // aren't.
        GameServer::Options options{.players = folder.path, .secure = (encoding & Compressed) != 0};
        options.settings = {.encoding = encoding, .playInfo = {{"ei", {{"ad_reward", 5}}}}};
        std::string id;
        {
            // The first server is gone at the end of this block. What the second one knows can
            // only come from the folder.
            GameServer server(options);
            ASSERT_TRUE(server.start());
            Client client(server, encoding);
            id = client.open("phone")["pid"];
            client.save("GLOBAL", {{"whole", 1}, {"fraction", 1.0}, {"list", {5, nullptr, "x"}}, {"none", nullptr},
                                   {"map.a", true}, {"map.b.c", "deep"}, {"map.list", {1, 2}}});
            // Dotted names build nested objects, and a later save replaces the whole top-level
            // value: "map" comes back as {"d":7}, without a, b and list. Keys that aren't named,
            // such as "whole", stay.
            client.save("GLOBAL", {{"map.d", 7}});
            client.save("HINTS", {{"old", 1}});
            // @CLEAR_FLAG@ drops what the tag held before, so "old" is gone, and the marker itself
            // isn't stored.
            client.save("HINTS", {{"new", 2}, {"@CLEAR_FLAG@", true}});
            // Two changes in one report: 30, then 28. The last one is what remains.
            const Json spent = {{"@FLAG@", "ENERGY"}, {"0", {{"new_val", 30}}}, {"1", {{"new_val", 28}}}};
            // Commands joined by a colon travel in one request, and the parameters are matched to
            // them by position.
            client.request("monitoring_variable_op:refresh", {{{"id", 1}, {"data", spent}}, Json::object()});
        }
        GameServer server(options);
        ASSERT_TRUE(server.start());
        const Json session = Client(server, encoding).open("phone");
        EXPECT_EQ(session["pid"], id);
        EXPECT_EQ(session["co"], Json({encoding}));
        // Compared as text, because as JSON values 1 and 1.0 would be equal. Lists come back as
        // objects with numbered keys and their length under @VECTOR@, and a null at the top level
        // as one of length 0.
        EXPECT_EQ(session["ud"].dump(),
                  R"({"ENERGY":28,"GLOBAL":{"fraction":1.0,"list":{"0":5,"1":null,"2":"x","@VECTOR@":3},"map":{"d":7},)"
                  R"("none":{"@VECTOR@":0},"whole":1},"HINTS":{"new":2},"ei":{"ad_reward":5}})");
    }
}

TEST(GameServer, nobodyBeginsAnewBecauseAFileCantBeRead) {
    for (const char* name : {"ada.json", "accounts"}) {
        const Folder folder;
        // The JSON breaks off in the middle. Starting has to fail and leave the file there, be it
        // a player's or the list of accounts.
        std::ofstream(folder.path / name) << "{\"half";
        EXPECT_FALSE(GameServer({.players = folder.path}).start()) << name;
        EXPECT_TRUE(fs::exists(folder.path / name));
    }
}

TEST(GameServer, nobodyElseIsGivenItsPortWhileItIsStopped) {
    const Folder folder;
    GameServer server({.players = folder.path});
    ASSERT_TRUE(server.start());
    server.stop();
    // Without SO_REUSEADDR or the like, this is what any other program would do to get the port.
    const int other = ::socket(AF_INET, SOCK_STREAM, 0);
    const sockaddr_in address{AF_INET, htons(static_cast<uint16_t>(server.port())), {htonl(INADDR_LOOPBACK)}, {}};
    EXPECT_NE(::bind(other, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    ::close(other);
    EXPECT_TRUE(server.start());
}

struct RunningServer : testing::Test {
    // Declared before the server, which takes its path from here and is destroyed first.
    Folder folder;
    // The players have a subfolder, so the packs and unzipped files that tests put into the folder
    // don't lie among them.
    GameServer server{{.players = folder.path / "players", .control = true, .settings = {.offers = {{{"code", 7}, {"oid", "spring"}}}}}};
    void SetUp() override { ASSERT_TRUE(server.start()); }
    // More than a look: it opens a session for the device with a new client, which the server may
    // take as the player having been told something.
    Json progress(const std::string& device = "phone") { return Client(server).open(device)["ud"]; }
};

TEST_F(RunningServer, aRepeatedRequestCountsOnce) {
    Client client(server);
    client.open("phone");
    const Json parameters = {{{"token", ""}}};
    // The opening had number 1, this has 2, the repeat has 2 again and the last one 3. The answer
    // differs whenever the command is really carried out, which is how the repeat can be told from
    // a new request.
    const Json first = client.request("deactivate", parameters);
    client.repeatLast();
    EXPECT_EQ(client.request("deactivate", parameters)["ccrd"], first["ccrd"]);
    EXPECT_TRUE(server.journal().back().repeated);
    EXPECT_NE(client.request("deactivate", parameters)["ccrd"], first["ccrd"]) << "the next request is a new one";
}

TEST_F(RunningServer, whoOpensASessionGetsTheirOwnPlayer) {
    const auto player = [&](const char* device, const char* account) {
        // A new client each time, so no session is carried over and just the device and the
        // account decide.
        return Client(server).open(device, account)["pid"];
    };
    const Json anonymous = player("phone", "");
    EXPECT_EQ(player("phone", "ann"), anonymous) << "signing in keeps what was played";
    EXPECT_EQ(player("tablet", "ann"), anonymous);
    // The order counts from here: bob's sign-in makes his player the phone's latest, which the
    // opening without an account then finds.
    const Json other = player("phone", "bob");
    EXPECT_NE(other, anonymous);
    EXPECT_EQ(player("phone", ""), other) << "without an account it is the device's latest";
    EXPECT_NE(player("laptop", ""), anonymous);
}

// A phone that was offline brings what was played there, unless the player has gone on elsewhere meanwhile.
TEST_F(RunningServer, theDeviceThatIsPlayedOnHasTheSay) {
    Client phone(server), tablet(server);
    const Json id = phone.open("phone", "ann")["pid"];
    tablet.open("tablet", "ann");
    // A new SESSION_NUM alone doesn't count as playing. The phone's save is still accepted, and
    // from then on it is the tablet that is behind and gets 1003.
    tablet.save("PLAYER", {{"SESSION_NUM", 2}});
    EXPECT_TRUE(phone.save("GLOBAL", {{"deed", 1}}).contains("ccrd")) << "on the tablet the game was only opened";
    EXPECT_EQ(tablet.save("GLOBAL", {{"deed", 2}})["error"]["code"], 1003);

    // Both lie open: the one that is left takes no session away from the one that is played on.
    EXPECT_GT(tablet.open("tablet", "ann")["error"]["sessEndsIn"], 50000);
    // The tablet's opening was refused, so the phone's session still holds. Closing it lets the
    // tablet in without waiting for it to run out.
    EXPECT_TRUE(phone.save("GLOBAL", {{"deed", 3}}).contains("ccrd"));
    phone.request("close-session", {Json::object()});
    EXPECT_EQ(tablet.open("tablet", "ann")["ud"]["GLOBAL"]["deed"], 3);

    // Who has lost his session and goes on with what he has there hears of it too.
    tablet.save("GLOBAL", {{"deed", 4}});
    tablet.request("close-session", {Json::object()});
    // "goes_on" names the player whose progress the device wants to continue with. This is refused
    // once another device has played on, while an opening without it simply gets the newer
    // progress.
    const Json goingOn = {{{"did", "phone"}, {"gid", "ann"}, {"cf", {{"goes_on", id}}}}};
    EXPECT_EQ(phone.request("open-session", goingOn)["error"]["code"], 1003);
    EXPECT_EQ(phone.open("phone", "ann")["ud"]["GLOBAL"]["deed"], 4);

    phone.request("close-session", {Json::object()});
    // Many sessions now lie between the phone's last one and its claim, which must be refused all
    // the same.
    for (int visit = 0; visit < 33; ++visit) tablet.open("tablet", "ann");
    tablet.save("GLOBAL", {{"deed", 5}});
    tablet.request("close-session", {Json::object()});
    EXPECT_EQ(phone.request("open-session", goingOn)["error"]["code"], 1003) << "however long he has been away";
}

TEST_F(RunningServer, aVideosRewardOutlivesReportsThatDontKnowOfIt) {
    Client client(server);
    const std::string id = client.open("phone")["pid"];
    const auto record = [](int from, int to) { return Json{{"prev_val", from}, {"new_val", to}, {"op_type", "USE_HINT"}}; };
    // Sends one change or two, with the second left out when it is null. A further command can be
    // appended with its colon, and gets no parameters.
    const auto report = [&](int from, int to, const Json& then = {}, const std::string& nextCommand = "") {
        Json data = {{"@FLAG@", "HINTS_AMOUNT"}, {"0", record(from, to)}};
        if (!then.is_null()) data["1"] = then;
        client.request("monitoring_variable_op" + nextCommand, {{{"id", 1}, {"data", data}}});
    };
    // Reports a change and reads through a new session what the server made of it.
    const auto changes = [&](int from, int to) {
        report(from, to);
        return progress()["HINTS_AMOUNT"];
    };
    EXPECT_EQ(changes(0, 5), 5);
    client.save("PLAYER", {{"LAST_AD_TYPE", "HINTS"}});
    ASSERT_TRUE(server.service().rewardVideo(id));
    // The reward has made it 6 on the server. A report of 5 to 4 doesn't know of that, so the
    // result is 4 + 1 = 5. The same report again is taken as it stands.
    EXPECT_EQ(changes(5, 4), 5) << "he has yet to hear of the reward";
    EXPECT_EQ(changes(5, 4), 4);
    // The server has 4, but the report begins at 9: the game's value wins.
    EXPECT_EQ(changes(9, 8), 8) << "the game knows best";

    ASSERT_TRUE(server.service().rewardVideo(id));
    // The answer to this counts as missed, because the session that follows goes on from the
    // game's own state. So the reward is added to the repeated report: 7 + 1 = 8.
    report(8, 7, {}, ":rm_older_point"); // of an earlier reward
    client.session = client.request("open-session", {{{"did", "phone"}, {"cf", {{"goes_on", id}}}}})["ccrd"][0]["sid"];
    EXPECT_EQ(changes(8, 7), 8) << "he missed the answer, and says it again";

    // Here the game starts from the server's progress, reward included, so the next report is
    // taken as it is.
    client.open("phone");
    EXPECT_EQ(changes(7, 6), 6) << "he was told at the start, and what he has used since is lost on its way";
    ASSERT_TRUE(server.service().rewardVideo(id));
    // Opened by a client that is thrown away at once, like a game that never got the answer. The
    // reward stays due: 5 + 1 = 6.
    Client(server).open("phone");
    EXPECT_EQ(changes(6, 5), 6) << "an opening whose answer is lost has told him nothing";
    // Up to 7 and back to 6 in one report. The single step to 7 that follows looks like its first
    // half and still has to count.
    report(6, 7, record(7, 6));
    EXPECT_EQ(changes(6, 7), 7) << "the same may happen once more";

    ASSERT_TRUE(server.service().rewardVideo(id));
    Client looksIn(server);
    looksIn.open("phone");
    // As with two devices, a mere SESSION_NUM isn't playing, so the reward is still owed to the
    // first client: 6 + 1 = 7.
    looksIn.save("PLAYER", {{"SESSION_NUM", 2}});
    EXPECT_EQ(changes(7, 6), 7) << "elsewhere he was told, but only looked in";
}

TEST_F(RunningServer, aStoryJumpKeepsWhatOutlivesIt) {
    Client client(server);
    client.open("phone");
    client.save("GLOBAL", {{"a", 1}});
    client.save("STATIC_VAR", {{"b", 2}});
    const Json shards = {{{"id", 9}, {"data", {{"@FLAG@", "SHARDS"}, {"0", {{"new_val", 3}}}}}}};
    client.request("monitoring_variable_op", shards);
    // GLOBAL goes, STATIC_VAR and the counted SHARDS stay. The result document lists SHARDS alone.
    const Json answer = client.request("reset_for_sj", {{{"id", 10}, {"data", {{"reset_monitoring_var", false}}}}});
    EXPECT_EQ(answer["ccrd"][0]["data"]["result_document"], Json({{"SHARDS", 3}}));
    EXPECT_EQ(progress(), Json({{"SHARDS", 3}, {"STATIC_VAR", {{"b", 2}}}}));

    client.request("monitoring_variable_op", shards);
    client.request("reset_for_sj", {{{"id", 11}, {"data", {{"reset_monitoring_var", true}}}}});
    // Word for word the command from before the reset, with the same id 9. After the counters were
    // reset it must count again.
    client.request("monitoring_variable_op", shards);
    EXPECT_EQ(progress()["SHARDS"], 3) << "what a new player is given isn't taken for a repeat";
}

TEST_F(RunningServer, strangersAreTurnedAway) {
    Client client(server);
    const std::string body = R"({"cmd":"open-session","data":{"ccd":[{"did":"x"}]}})";
    EXPECT_EQ(client.send(body, signature("anotherkey", body)), 403);
    // Rightly signed but not JSON gives 400, whereas a wrong key gives 403 before.
    EXPECT_EQ(client.send("{", signature("localserverkey", "{")), 400);
    // An unknown session is no HTTP error: the answer is a good one with an error inside.
    client.session = "guessed";
    EXPECT_EQ(client.save("GLOBAL", {{"a", 1}})["error"]["code"], 1003);
}

// Every fault in an answer, what a client sees of it, and whether the request was carried out.
TEST_F(RunningServer, misbehavesAsTold) {
    // `seen` is what the client returns, and null stands for a readable answer whose verdict is
    // checked instead. `hangs` marks the faults that would keep the client waiting until its
    // timeout.
    const struct { const char* fault; Json detail; Json seen; bool carriedOut; bool hangs = false; } cases[] = {
        {"unavailable", {}, 503, false},
        {"refusal", {{"code", 1011}, {"domain", "basic"}, {"sessEndsIn", 500}}, {}, false},
        {"connection-reset", {}, "no answer", false},
        {"no-answer", {}, "no answer", true},
        {"silence", {}, "no answer", true, true},
        {"stalled-answer", {}, "no answer", true, true},
        {"late-answer", {}, "no answer", true, true},
        {"late-answer", {{"milliseconds", 20}}, {}, true},
        {"wrong-hash", {}, "wrong hash", true},
        {"missing-hash", {}, "no hash", true},
        {"broken-json", {}, "unreadable", true},
        {"huge-answer", {}, "too large", true},
        {"command-rejected", {{"command", "save_flag"}}, {}, false},
        {"command-error", {{"code", 5}, {"domain", "reward"}}, {}, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.fault);
        Client client(server);
        // The fault's name serves as the device, so each case has a new player. The opening comes
        // before the fault is set, which then hits the save.
        client.open(c.fault);
        Json order = c.detail;
        order["fault"] = c.fault;
        ASSERT_EQ(httplib::Client(server.address()).Post("/control/inject", order.dump(), "text/plain")->status, 200);

        const size_t before = server.journal().size();
        // A tenth of a second instead of 20 seconds.
        if (c.hangs) client.http().set_read_timeout(0, 100'000);
        const Json seen = client.save("GLOBAL", {{"a", 1}});
        // The client may have given up before the server has carried the request out, so wait for
        // the journal to grow before looking at the progress.
        if (c.carriedOut) server.waitFor([&](const auto& journal) { return journal.size() > before; });
        if (c.seen.is_null()) {
            // A refusal has its error at the top of the answer, a failed command in its own entry.
            // Wrapping the former in a list lets both be read alike.
            const Json result = seen.value("ccrd", Json::array({seen}))[0];
            const Json verdict = result.contains("error") ? result["error"]["code"] : result["ret"];
            // The expected code if the case names one, such as 1011, otherwise "ret", which is
            // true just when the save was carried out.
            EXPECT_EQ(verdict, c.detail.value("code", Json(c.carriedOut)));
        } else {
            EXPECT_EQ(seen, c.seen);
        }
        EXPECT_EQ(progress(c.fault).contains("GLOBAL"), c.carriedOut);
    }

    server.inject(Fault::NoSession);
    EXPECT_FALSE(Client(server).open("phone").contains("sid"));
}

TEST_F(RunningServer, aSessionGoesOverToAnotherPlayerAsTold) {
    Client client(server);
    const Json first = client.open("phone")["pid"];
    // Strikes the save, which is refused, and the device then belongs to another player until told
    // otherwise.
    server.inject(Fault::OtherPlayer);
    EXPECT_EQ(client.save("GLOBAL", {{"a", 1}})["error"]["code"], 1003);
    const Json second = client.open("phone")["pid"];
    EXPECT_NE(second, first);
    EXPECT_EQ(client.open("phone")["pid"], second) << "who stays";

    server.inject(Fault::OtherPlayer, 1, {{"player", first}, {"command", "open-session"}});
    EXPECT_EQ(client.open("phone")["pid"], first);
}

TEST_F(RunningServer, aRewardComesLateAsTold) {
    Client client(server);
    const std::string id = client.open("phone")["pid"];
    client.save("PLAYER", {{"LAST_AD_TYPE", "HINTS"}});
    server.inject(Fault::LateReward);
    EXPECT_TRUE(server.service().rewardVideo(id));
    // The reward is held back at this opening and arrives with the next update_points, as one
    // hint.
    EXPECT_FALSE(client.open("phone")["ud"].contains("HINTS_AMOUNT")) << "not with the next start, but soon after it";
    EXPECT_EQ(client.request("update_points", {{{"id", 1}}})["ccrd"][0]["data"]["0"], "video_reward:1");
    EXPECT_EQ(progress()["HINTS_AMOUNT"], 1);
}

TEST_F(RunningServer, anOfferIsRenewedUnderItsOldCode) {
    Client client(server);
    // Asked directly, because open() would drop "ocid", which lies beside "ccrd". Sent back, it
    // tells the server which offers the client has.
    const Json first = client.request("open-session", {{{"did", "phone"}}});
    server.service().changeOffer({{"code", 7}, {"oid", "summer"}});
    const Json later = client.request("open-session", {{{"did", "phone"}}}, {{"ocid", first["ocid"]}});
    EXPECT_EQ(later["offers"], Json({{{"code", 7}, {"oid", "summer"}}}));
}

TEST_F(RunningServer, comesBackAfterAnOutage) {
    Client client(server);
    client.open("phone");
    server.inject(Fault::Offline, 1, {{"milliseconds", 50}});
    EXPECT_EQ(client.save("GLOBAL", {{"a", 1}}), "no answer");
    // Anything but an object is a failed attempt, so this goes on until the server is back.
    while (!client.save("GLOBAL", {{"a", 1}}).is_object()) {}
    EXPECT_EQ(progress()["GLOBAL"]["a"], 1);
}

// The files of an archive by name. Minizip wants a path, so the archive goes through a scratch
// file that the next call overwrites. What isn't an archive gives an empty map.
std::map<std::string, std::string> unzipped(const std::string& zip, const fs::path& scratch) {
    std::ofstream(scratch / "unzipped", std::ios::binary) << zip;
    std::map<std::string, std::string> files;
    unzFile file = unzOpen((scratch / "unzipped").c_str());
    if (!file) return files;
    do {
        char name[256];
        unz_file_info info;
        unzGetCurrentFileInfo(file, &info, name, sizeof name, nullptr, 0, nullptr, 0);
        std::string content(info.uncompressed_size, '\0');
        unzOpenCurrentFile(file);
        const int size = unzReadCurrentFile(file, content.data(), static_cast<unsigned>(content.size()));
        // Closing reports a wrong checksum once the whole entry was read, so damaged entries are
        // left out.
        if (size == static_cast<int>(content.size()) && unzCloseCurrentFile(file) == UNZ_OK) files[name] = content;
    } while (unzGoToNextFile(file) == UNZ_OK);
    unzClose(file);
    return files;
}

TEST_F(RunningServer, contentPacksAreListedAndServedInParts) {
    const fs::path source = folder.path / "packs";
    fs::create_directories(source / "story" / "rooms");
    std::ofstream(source / "balance") << std::string(5000, 'b') << "!";
    std::ofstream(source / "story" / "rooms" / "attic.txt") << "dust";
    server.packs().publishFolder(source);

    Client client(server);
    const Json list = client.request("open-session", {{{"did", "phone"}}})["dlc"];
    // With the "cid" of the list it already has, a client isn't sent the list again.
    EXPECT_FALSE(client.request("open-session", {{{"did", "phone"}}}, {{"cid", list["cid"]}}).contains("dlc"));

    const auto get = [&](const std::string& name, const char* range) {
        const Json& file = list["files"][name];
        // The server has to cope with the doubled slash; the test of spoiled downloads asks with a
        // single one.
        const std::string place = list["href"][0].get<std::string>() + "//" + file["p"].get<std::string>();
        return client.http().Get(place.substr(server.address().size()) + "/" + name, {{"Range", range}});
    };
    const auto balance = get("balance.zip", "");
    const Json& listed = list["files"]["balance.zip"];
    ASSERT_EQ(balance->status, 200);
    // "s" is the size of the zip, while "su" and "h" are size and digest of what is in it.
    EXPECT_EQ(balance->body.size(), listed["s"]);
    const std::string content = unzipped(balance->body, folder.path)["balance"];
    EXPECT_EQ(content.size(), listed["su"]);
    EXPECT_EQ(Json(digest(content)), listed["h"]);

    const auto rest = get("balance.zip", "bytes=10-");
    EXPECT_EQ(rest->status, 206);
    EXPECT_EQ(rest->body, balance->body.substr(10));
    // Beyond the end, as the pack has just 5001 bytes even unpacked.
    EXPECT_EQ(get("balance.zip", "bytes=9999-")->status, 416);

    // A folder is packed twice: the zip holds one entry, which is itself an archive of the files
    // with their relative paths.
    const std::string archive = unzipped(get("story.zip", "")->body, folder.path)["story"];
    EXPECT_EQ(unzipped(archive, folder.path)["rooms/attic.txt"], "dust");

    server.packs().publish("balance", "newer");
    EXPECT_EQ(get("balance.zip", "")->body, balance->body) << "whoever has the old list can still fetch from it";
    EXPECT_NE(client.request("refresh", Json::array())["dlc"]["cid"], list["cid"]);
}

TEST_F(RunningServer, spoilsDownloadsAsTold) {
    server.packs().publish("pack", std::string(3000, 'p'));
    Client client(server);
    const auto path = [&] {
        const Json list = client.request("open-session", {{{"did", "phone"}}})["dlc"];
        return list["href"][0].get<std::string>().substr(server.address().size()) + "/" +
               list["files"]["pack.zip"]["p"].get<std::string>() + "/pack.zip";
    };
    const std::string good = path();
    const auto fetched = [&](Fault fault) {
        server.inject(fault);
        const auto result = client.http().Get(good);
        if (!result) return Json("cut");
        return result->status == 200 ? Json(unzipped(result->body, folder.path)) : Json(result->status);
    };
    EXPECT_EQ(fetched(Fault::PackMissing), 404);
    EXPECT_EQ(fetched(Fault::PackCutShort), "cut");
    EXPECT_EQ(fetched(Fault::PackChanged).size(), 1u);
    EXPECT_EQ(fetched(Fault::PackDamaged), Json(std::map<std::string, std::string>()));
    EXPECT_TRUE(fetched(Fault::PackEscaping).contains("../pack"));

    server.inject(Fault::FirstAddressGone);
    // The list is fetched anew, after the fault was set, because it is the address in it that
    // leads nowhere.
    EXPECT_EQ(client.http().Get(path())->status, 404);

    server.inject(Fault::PackPaused);
    size_t received = 0;
    const auto result = client.http().Get(good, [&](const char*, size_t size) {
        // The server stops after the first bytes, so it is told to go on from within the download,
        // once, when those have come.
        if (received == 0) server.resume();
        received += size;
        return true;
    });
    EXPECT_TRUE(result);
    EXPECT_EQ(received, client.http().Get(good)->body.size());
}

// The websocket channel by hand: an upgrade, then short masked frames out and plain frames in.
class Channel {
public:
    // The patience is in milliseconds and limits each wait for bytes: 100 becomes 0 seconds and
    // 100,000 microseconds.
    explicit Channel(const GameServer& server, int patience = 20'000) : socket_(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{AF_INET, htons(static_cast<uint16_t>(server.port())), {htonl(INADDR_LOOPBACK)}, {}};
        const timeval limit{patience / 1000, patience % 1000 * 1000};
        ::setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
        ::connect(socket_, reinterpret_cast<sockaddr*>(&address), sizeof address);
        write("GET /ws HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
              "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n");
        std::string head;
        // Byte by byte, so that nothing of a frame right behind the head is swallowed. A timeout
        // or a closed connection ends it through over_.
        while (!head.ends_with("\r\n\r\n") && !(head += read(1)).empty() && !over_) {}
        open = head.starts_with("HTTP/1.1 101");
    }
    ~Channel() { ::close(socket_); }

    void request(const std::string& session, const std::string& command, const Json& parameters) {
        const Json data = {{"sess", {{"sid", session}}}, {"ccd", {parameters}}, {"ri", ++index_}};
        const std::string body = encode({{"cmd", command}, {"data", data}}, 0);
        // "req ", 16 digits that the reply repeats, 40 characters of signature, the encoding, then
        // the body.
        const std::string message = "req 0000000000000007" + signature("localserverkey", body) + "0" + body;
        const auto size = static_cast<uint16_t>(message.size());
        // A final binary frame with the mask bit and a length in two bytes: 300 is sent as 1 and
        // 44. Clients must mask, and a mask of zeros leaves the bytes as they are.
        write(std::string("\x82\xfe") + static_cast<char>(size >> 8) + static_cast<char>(size & 255) +
              std::string(4, '\0') + message);
    }

    // The next message, or "closed" with the code.
    std::string next() {
        const std::string head = read(2);
        if (over_) return "nothing";
        size_t size = static_cast<unsigned char>(head[1]);
        // Frames from a server aren't masked, so the second byte is the length itself, and 126
        // says that two bytes with the real one follow.
        if (size == 126) {
            size = number(read(2));
        }
        const std::string payload = read(size);
        // The low four bits are the kind of frame, 8 being a close. Its payload starts with the
        // code: bytes 3 and 240 make 1008.
        if ((head[0] & 15) != 8) return payload;
        return "closed " + std::to_string(number(payload));
    }

    bool open = false;

private:
    static unsigned number(const std::string& bytes) {
        return static_cast<unsigned char>(bytes[0]) * 256u + static_cast<unsigned char>(bytes[1]);
    }
    // Without MSG_NOSIGNAL, writing to a connection the server has closed would end the whole test
    // program.
    void write(const std::string& bytes) { ::send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
    std::string read(size_t size) {
        std::string bytes(size, '\0');
        // MSG_WAITALL waits for the full size, so anything less means a timeout or the end of the
        // connection.
        over_ = size > 0 && ::recv(socket_, bytes.data(), size, MSG_WAITALL) != static_cast<ssize_t>(size);
        return bytes;
    }

    int socket_;
    bool over_ = false;
    unsigned index_ = 0;
};

TEST_F(RunningServer, theChannelCarriesRequestsAndPushes) {
    Client ann(server), bob(server);
    const std::string bobsId = bob.open("bob")["pid"];
    ann.open("ann");
    Channel annsChannel(server), bobsChannel(server);
    ASSERT_TRUE(annsChannel.open && bobsChannel.open);

    bobsChannel.request(bob.session, "subscribe", {{"id", "B"}, {"channel", "impersonation-request"}});
    EXPECT_TRUE(bobsChannel.next().starts_with("resp0000000000000007"));
    annsChannel.request(ann.session, "subscribe", {{"id", "A"}, {"channel", "impersonation-status"}});
    EXPECT_EQ(annsChannel.next(), "push\1A{\"id\":\"A\",\"type\":\"init\"}");
    // One more message has to be taken off here, or the next() after her request would yield it
    // instead of the reply.
    annsChannel.next();

    annsChannel.request(ann.session, "impersonation-request", {{"player", bobsId}, {"responseChannel", "A"}});
    const std::string reply = annsChannel.next();
    // Four letters and 16 digits come first, so the signature starts at 20 and the body at 60.
    EXPECT_EQ(reply.substr(20, 40), signature("localserverkey", reply.substr(60)));
    const std::string asked = bobsChannel.next();
    ASSERT_TRUE(asked.starts_with("push\1B")) << asked;
    // "push", the separator and the one-letter subscription make six characters before the JSON.
    Json answer = Json::parse(asked.substr(6));
    EXPECT_EQ(answer["requestId"], Json::parse(reply.substr(60))["data"]["ccrd"][0]["requestId"]);

    answer["allowed"] = true;
    const Json stranger = ann.request("impersonation-response", Json::array({answer}));
    EXPECT_TRUE(stranger["ccrd"][0].contains("error")) << "only Bob may allow it";
    bob.request("impersonation-response", Json::array({answer}));
    const Json event = Json::parse(annsChannel.next().substr(6));
    EXPECT_EQ(event["allowed"], true);
    EXPECT_FALSE(event["token"].get<std::string>().empty());
}

TEST_F(RunningServer, theChannelMisbehavesAsTold) {
    Client client(server);
    client.open("phone");
    const auto answered = [&](Fault fault, Json detail = {}, int patience = 20'000) {
        // Set before connecting, because one of the faults already strikes the upgrade.
        server.inject(fault, 1, std::move(detail));
        Channel channel(server, patience);
        if (!channel.open) return std::string("not open");
        channel.request(client.session, "refresh", Json::object());
        return channel.next();
    };
    EXPECT_EQ(answered(Fault::SilentUpgrade, {}, 100), "not open");
    EXPECT_EQ(answered(Fault::ChannelClosed, {{"code", 1008}}), "closed 1008");
    EXPECT_EQ(answered(Fault::Unavailable), "closed 1001");
    // One less than the 60 characters that come before a reply's body.
    EXPECT_EQ(answered(Fault::ShortReply).size(), 59u);
    EXPECT_TRUE(answered(Fault::UnknownReply).starts_with("resp0000000000000000"));
    EXPECT_EQ(answered(Fault::Silence, {}, 100), "nothing");
}

} // namespace

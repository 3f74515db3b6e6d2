#include "server-sdk/context/DLCFile.h"
#include "server-sdk/formats/ZipArchiver.h"
#include "server-sdk/modules/DLC.h"
#include "tests/server-sdk/Game.h"
#include "tools/game-server/ZipWriter.h"

#include <gmock/gmock.h>

#include <fstream>

using namespace VXN;
using Context::DLC;
using Context::DLCFile;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Fault = Server::Fault;
using Result = DLC::Result;

namespace {

namespace fs = std::filesystem;

std::string ContentOf(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

void Write(const std::string& path, std::string_view content) {
    fs::create_directories(fs::path(path).parent_path());
    std::ofstream(path, std::ios::binary) << content;
}

// A pack that doesn't fit into one block, nor into one frame.
std::string Garden(char season) {
    std::string content;
    for (int i = 0; i < 50000; ++i) content += std::to_string(i * 7919 % 10007) + season;
    return content;
}

// The game's side of downloads, as a text for each thing it hears.
struct Loader : Utils::DownloadListener {
    void OnFail(DLCFile* file, Error error) override {
        events.push_back("failed " + std::to_string(static_cast<int>(file->GetFailureResult())) + ' ' +
                         std::to_string(static_cast<int>(error)));
    }
    void OnProgress(DLCFile* file, std::int64_t downloaded, std::int64_t total) override {
        EXPECT_NE(downloaded, progress);
        EXPECT_EQ(total, file->GetSize());
        progress = downloaded;
    }
    void OnFinish(DLCFile* file) override { events.push_back("finished " + file->GetName()); }

    std::vector<std::string> events;
    std::int64_t progress = 0;
};

struct Content : testing::Test {
    Content() { server.packs().publish("garden", Garden('s')); }

    void Begin() {
        game.emplace(phone, server.port());
        ASSERT_TRUE(game->Start());
        ASSERT_TRUE(game->UntilConnected());
        ASSERT_TRUE(game->UntilQuiet());
        loader = {};
    }
    DLC& List() { return *game->manager->GetDLC(); }
    // The server's list of the moment, with changes.
    Json Offered(const Json& changes = {}) {
        Json list = server.packs().list({server.address() + "/packs"});
        if (changes.is_object()) list.merge_patch(changes);
        return list;
    }
    std::vector<std::string> Fetch(bool direct = false, const std::string& name = "garden.zip") {
        loader = {};
        EXPECT_EQ(List().Download(&loader, name, direct), Result::Success);
        EXPECT_TRUE(game->Until([&] { return !loader.events.empty(); }));
        return loader.events;
    }
    std::string Here() const { return ContentOf(phone.folder + "DLC/garden"); }

    Phone phone;
    Server server;
    std::optional<Game> game;
    Loader loader;
};

} // namespace

TEST_F(Content, aPackArrivesAndANewerOneReplacesIt) {
    for (const bool direct : {false, true}) {
        SCOPED_TRACE(direct);
        const std::string season(1, direct ? 'x' : 'a');
        server.packs().publish("garden", Garden(season[0]));
        Begin();
        EXPECT_FALSE(List().Check("garden.zip"));
        EXPECT_THAT(Fetch(direct), ElementsAre("finished garden.zip"));
        EXPECT_EQ(Here(), Garden(season[0]));
        EXPECT_TRUE(List().Check("garden.zip"));
        EXPECT_EQ(loader.progress, List().FindFile("garden.zip")->GetSize());
        EXPECT_FALSE(fs::exists(phone.folder + "DLC/garden.zip"));

        server.packs().publish("garden", Garden('w'));
        game->Save(1);
        ASSERT_TRUE(game->UntilQuiet());
        EXPECT_FALSE(List().Check("garden.zip"));
        EXPECT_THAT(Fetch(direct), ElementsAre("finished garden.zip"));
        EXPECT_EQ(Here(), Garden('w'));
    }

    // The list is known again before the server answers.
    game.emplace(phone);
    game->manager->Init();
    EXPECT_TRUE(List().Check("garden.zip"));
    bool matches = false;
    List().CheckAsync("garden.zip", [&](DLCFile* file, bool result) { matches = file && result; });
    EXPECT_TRUE(game->Until([&] { return matches; }));
}

TEST_F(Content, aPackMayLieInAFolder) {
    server.packs().publish("rooms/garden", Garden('r'));
    Begin();
    EXPECT_THAT(Fetch(false, "rooms/garden.zip"), ElementsAre("finished rooms/garden.zip"));
    EXPECT_EQ(ContentOf(phone.folder + "DLC/rooms/garden"), Garden('r'));
    EXPECT_TRUE(List().Check("rooms/garden.zip"));
}

// The list changes when the session opens; who waits for it must hear when it doesn't.
TEST_F(Content, tellsWhenTheListIsUpToDate) {
    Begin();
    game.emplace(phone, server.port());
    int confirmed = 0;
    game->manager->FindModule<Modules::DLC>()->GetOnDLCUpToDateDispatcher().Register([&](DLC*) { ++confirmed; });
    ASSERT_TRUE(game->Start());
    ASSERT_TRUE(game->UntilConnected());
    EXPECT_EQ(confirmed, 1);
    game->Save(1);
    ASSERT_TRUE(game->UntilQuiet());
    EXPECT_EQ(confirmed, 1);
}

TEST_F(Content, aDownloadGoesOnAfterACut) {
    for (const bool direct : {false, true}) {
        SCOPED_TRACE(direct);
        Begin();
        server.inject(Fault::PackPaused);
        ASSERT_EQ(List().Download(&loader, "garden.zip", direct), Result::Success);
        EXPECT_EQ(List().Download(&loader, "garden.zip"), Result::AlreadyDownloading);
        const std::string part = phone.folder + "DLC/garden.zip";
        ASSERT_TRUE(game->Until([&] { return fs::exists(part) && fs::file_size(part) > 1000; }));

        Begin(); // the game was killed
        server.inject(Fault::PackCutShort);
        EXPECT_THAT(Fetch(direct), ElementsAre(testing::StartsWith("failed 3")));
        EXPECT_THAT(Fetch(direct), ElementsAre("finished garden.zip"));
        EXPECT_EQ(Here(), Garden('s'));
        EXPECT_NE(server.journal().back().request["range"], "bytes=0-");
        fs::remove(phone.folder + "DLC/garden");
    }
}

TEST_F(Content, findsAnAddressThatGivesWhatTheListPromises) {
    const struct {
        const char* name;
        std::vector<Fault> faults;
        Json list;
        const char* outcome;
        size_t requests;
    } cases[] = {
        {"first address gone", {}, {{"href", {"/gone", "/packs"}}}, "finished garden.zip", 2},
        {"damaged, then good", {Fault::PackDamaged}, {{"href", {"/packs", "/packs"}}}, "finished garden.zip", 2},
        {"every address damaged",
         {Fault::PackDamaged, Fault::PackChanged},
         {{"href", {"/packs", "/packs"}}},
         "failed 7 5",
         2},
        {"wants to be written elsewhere", {Fault::PackEscaping}, {{"href", {"/packs"}}}, "failed 7 5", 1},
        {"not there", {Fault::PackMissing}, {{"href", {"/packs"}}}, "failed 3 5", 1},
        {"from the game server", {}, {{"files", {{"garden.zip", {{"cdn", false}}}}}}, "finished garden.zip", 1},
        {"damaged by the game server",
         {Fault::PackChanged, Fault::PackChanged, Fault::PackChanged},
         {{"files", {{"garden.zip", {{"cdn", false}}}}}},
         "failed 7 5",
         3},
    };
    Begin();
    auto& own = *game->Settings().GetServers()[0]; // here it gives files at the port for requests
    own.SetAddress("127.0.0.1:" + std::to_string(server.port()));
    own.SetServerPort(0);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Json list = Offered(c.list);
        for (Json& address : list["href"])
            if (address.get<std::string>().starts_with('/')) address = server.address() + address.get<std::string>();
        ASSERT_TRUE(List().ParseDLC(list, false));
        for (const Fault fault : c.faults) server.inject(fault);
        const size_t before = server.journal().size();
        EXPECT_THAT(Fetch(), ElementsAre(c.outcome));
        EXPECT_EQ(server.journal().size() - before, c.requests);
        EXPECT_EQ(List().FindFile("garden.zip")->GetState(), DLCFile::State::Idle);
        EXPECT_FALSE(fs::exists(phone.folder + "garden"));
        fs::remove(phone.folder + "DLC/garden");
    }
}

// Some packs are used as they are; then the list has the digest of the archive.
TEST_F(Content, aPackThatStaysPackedIsCheckedToo) {
    Begin();
    const std::string zip = gameserver::zipOf("garden", Garden('s'));
    for (const std::string& promised : {Sha1("another"), Sha1(zip)}) {
        List().FindFile("garden.zip")->SetNoUnzip(true);
        List().FindFile("garden.zip")->SetHash(promised);
        const bool good = promised == Sha1(zip);
        EXPECT_THAT(Fetch(), ElementsAre(good ? "finished garden.zip" : "failed 7 5"));
        EXPECT_EQ(ContentOf(phone.folder + "DLC/garden.zip"), good ? zip : "");
    }
}

TEST_F(Content, refusesWhatCantWork) {
    Begin();
    EXPECT_EQ(List().Download(&loader, "desert.zip"), Result::FileNotFound);
    phone.freeSpace = 1000;
    EXPECT_EQ(List().Download(&loader, "garden.zip"), Result::NotEnoughSpace);
    phone.freeSpace = 1 << 30;
    ASSERT_TRUE(List().ParseDLC(Offered({{"href", Json::array()}}), false));
    EXPECT_EQ(List().Download(&loader, "garden.zip"), Result::ServersNotExist);
    game->Pass(1);
    EXPECT_THAT(loader.events, IsEmpty());
}

TEST_F(Content, anOlderVersionDoesntSpoilTheNewOne) {
    Begin();
    const std::string older = gameserver::zipOf("garden", Garden('o'));
    for (const size_t size : {older.size() / 2, older.size()}) {
        SCOPED_TRACE(size);
        Write(phone.folder + "DLC/garden.zip", older.substr(0, size));
        EXPECT_THAT(Fetch(), ElementsAre("finished garden.zip"));
        EXPECT_EQ(Here(), Garden('s'));
    }

    // A newer version appears while the file is on its way.
    server.inject(Fault::PackPaused);
    loader = {};
    ASSERT_EQ(List().Download(&loader, "garden.zip"), Result::Success);
    server.packs().publish("garden", Garden('n'));
    game->Save(1);
    ASSERT_TRUE(game->UntilQuiet());
    ASSERT_EQ(List().FindFile("garden.zip")->GetHash(), Sha1(Garden('n')));
    EXPECT_EQ(List().Download(&loader, "garden.zip"), Result::AlreadyDownloading);
    server.resume();
    ASSERT_TRUE(game->Until([&] { return !loader.events.empty(); }));
    EXPECT_THAT(loader.events, ElementsAre("finished garden.zip"));
    EXPECT_EQ(Here(), Garden('n'));
}

TEST_F(Content, aSenselessListChangesNothing) {
    Begin();
    const std::string known = List().GetContentIdentifier();
    for (const Json& changes : {Json{{"cid", 5}}, Json{{"files", Json::array()}}, Json{{"href", nullptr}}}) {
        EXPECT_FALSE(List().ParseDLC(Offered(changes), false)) << changes;
        EXPECT_EQ(List().GetContentIdentifier(), known);
        EXPECT_NE(List().FindFile("garden.zip"), nullptr);
    }

    List().AddStaticFile(std::make_unique<DLCFile>(&List(), "kept.zip", "own"));
    List().FindFile("kept.zip")->SetManagedByDlc(false);
    Json list = Offered();
    for (const char* name : {"../x.zip", "/x.zip", "a/../../x.zip", "..\\x.zip", ""})
        list["files"][name] = Json::object();
    list["files"]["no entry"] = 7;
    EXPECT_TRUE(List().ParseDLC(list, false));
    std::vector<std::string> names;
    for (const auto& [name, file] : List().GetFiles()) names.push_back(name);
    EXPECT_THAT(names, ElementsAre("garden.zip", "kept.zip"));
}

namespace {

struct Archive : testing::Test {
    using Result = Utils::ZipArchive::Result;

    Result Unzip(const std::string& zip, std::uint64_t maximum = 0) {
        fs::remove_all(phone.folder);
        Write(phone.folder + "x.zip", zip);
        fs::create_directory(phone.folder + "out");
        return Utils::ZipArchive::UnzipFile({phone.folder + "x.zip", phone.folder + "out", true, maximum}, stopped);
    }
    std::vector<std::string> Files() const {
        std::vector<std::string> names;
        for (const auto& entry : fs::recursive_directory_iterator(phone.folder))
            if (entry.is_regular_file()) names.push_back(fs::relative(entry, phone.folder));
        return names;
    }

    Phone phone;
    std::atomic<bool> stopped = false;
};

std::string Zip(std::initializer_list<std::pair<std::string, std::string>> entries) {
    gameserver::ZipWriter writer;
    for (const auto& [name, content] : entries) writer.add(name, content);
    return writer.finish();
}

} // namespace

TEST_F(Archive, unpacksEveryEntry) {
    const std::string large(100000, 'z'), small = "12", garden = Garden('s');
    EXPECT_EQ(Unzip(Zip({{"large", large}, {"small", small}, {"empty", ""}, {"garden", garden}})), Result::Ok);
    EXPECT_THAT(Files(), UnorderedElementsAre("out/large", "out/small", "out/empty", "out/garden"));
    EXPECT_EQ(ContentOf(phone.folder + "out/large"), large);
    EXPECT_EQ(ContentOf(phone.folder + "out/small"), small);
    EXPECT_EQ(ContentOf(phone.folder + "out/garden"), garden);
}

TEST_F(Archive, writesNothingThatShouldntBeThere) {
    const std::string good = Zip({{"x", Garden('s')}});
    std::string unknownMethod = good, endless = Zip({{"x", "12"}});
    std::string flipped = endless, encrypted = endless;
    flipped[flipped.find("x12") + 1] ^= 4;
    encrypted[6] |= 1;
    unknownMethod[8] = 9;
    endless.replace(18, 4, "\xFF\xFF\xFF\xFF");
    const struct {
        const char* name;
        std::string zip;
        Result result;
        bool zipStays;
    } cases[] = {
        {"empty file", "", Result::BadArchive, false},
        {"no archive", "What is this?", Result::BadArchive, true},
        {"cut short", good.substr(0, good.size() / 2), Result::ExtractFailed, true},
        {"unknown method", unknownMethod, Result::ExtractFailed, true},
        {"stored with a flipped bit", flipped, Result::ExtractFailed, true},
        {"encrypted", encrypted, Result::ExtractFailed, true},
        {"longer than the file", endless, Result::ExtractFailed, true},
        {"leaves the folder", Zip({{"../x", "1"}}), Result::BadArchive, true},
        {"leaves it later", Zip({{"a/../../x", "1"}}), Result::BadArchive, true},
        {"from the root", Zip({{phone.folder + "x", "1"}}), Result::BadArchive, true},
        {"endless name", Zip({{std::string(995, 'x'), "1"}}), Result::BadArchive, true},
        {"missing folder", Zip({{"a/x", "1"}}), Result::CreateFailed, true},
        {"larger than announced", Zip({{"x", std::string(1 << 20, 'x')}}), Result::ExtractFailed, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(Unzip(c.zip, (1 << 20) - 1), c.result);
        EXPECT_THAT(Files(), testing::ElementsAreArray(std::vector<std::string>(c.zipStays, "x.zip")));
    }
}

TEST_F(Archive, manyAtOnceAllGetTheirTurn) {
    Game game(phone);
    Utils::ZipArchiver archiver;
    int done = 0;
    for (int i = 0; i < 10; ++i) {
        const std::string zip = phone.folder + std::to_string(i) + ".zip";
        Write(zip, Zip({{"file" + std::to_string(i), Garden('s')}}));
        archiver.UnzipFile(game.manager.get(), {zip, phone.folder, true}, [&](Result result) {
            EXPECT_EQ(result, Result::Ok);
            ++done;
        });
    }
    EXPECT_TRUE(game.Until([&] { return done == 10; }));
    EXPECT_EQ(Files().size(), 10u);
}

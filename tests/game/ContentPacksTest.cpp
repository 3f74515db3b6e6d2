#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Resources/Packs/DlcLoadViewer.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/files/Files.h"
#include "engine/text/Label.h"
#include "tests/game/GameTest.h"
#include "tools/game-server/GameServer.h"
#include "tools/game-server/ZipWriter.h"

using gameserver::Fault;
using gameserver::GameServer;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The group "BALANCE" has an archive that is read as it is, and one that is unpacked.
constexpr const char* unpackedFile = "data/configs/slot_machine_config.json";

struct ContentPacks : GameTest {
    static DlcGroupsManager& packs() { return DlcGroupsManager::getInstance(); }
    static std::string folder() { return GameDirector::getInstance().getServerCommunicator()->getDlcDirectoryPath(); }

    // Each with the range that was asked for.
    std::vector<std::string> downloads() {
        std::vector<std::string> all;
        for (const auto& exchange : game().server().journal())
            if (exchange.name.ends_with(".zip")) all.push_back(std::filesystem::path(exchange.name).filename().string() + exchange.request.value("range", ""));
        return all;
    }
    static std::vector<std::string> filesOnDevice() {
        std::vector<std::string> all;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder())) all.push_back(entry.path().string().substr(folder().size()));
        return all;
    }
    bool showsError(const char* textID = "TT_QUESTION_ERROR_DOWNLOAD") {
        if (!game().passUntil([] { return sight::find("error_lbl"); })) return false;
        const std::string& text = BGameManager::getInstance()->getStringManager()->getString(textID);
        return !text.empty() && dynamic_cast<engine::Label&>(*sight::find("error_lbl")).getString() == text;
    }
    void expectInUse() {
        EXPECT_THAT(DataManager::getInstance().getSlotElementWeights(), testing::Not(IsEmpty()));
        EXPECT_THAT(DataManager::getInstance().getSlotMachineParams().bars, testing::Not(IsEmpty()));
        EXPECT_EQ(engine::Files::get().fullPath(unpackedFile), folder() + unpackedFile);
    }
    void makeObsolete() {
        packs().saveDLCGroupAsObsolete("BALANCE");
        GameDirector::getInstance().getServerCommunicator()->forceCheckDlcFiles();
        ASSERT_TRUE(awaits([] { return !packs().isDLCGroupChecking("BALANCE"); }));
        ASSERT_TRUE(packs().isAnyGroupNeedsToBeDeleted());
    }
    // For what a worker or a download is at.
    bool awaits(const std::function<bool()>& isTrue) { return game().passUntil(isTrue, 600); }
};

} // namespace

TEST_F(ContentPacks, areDownloadedInSightAndUsed) {
    options.beforeLaunch = [](GameServer& server) { server.inject(Fault::PackPaused); };
    launch();
    ASSERT_TRUE(game().passUntil([] { return sight::find("progress") && sight::find("mb"); })) << sight::describe();
    pass(1);
    picture("packs-downloading");

    game().server().resume();
    ASSERT_TRUE(start());
    expectInUse();
    EXPECT_THAT(downloads(), ElementsAre("balance.zip", "slot_machine.zip"));
}

TEST_F(ContentPacks, areNotFetchedAgain) {
    inAnEarlierLife([this] { ASSERT_TRUE(start()); });
    ASSERT_TRUE(start());
    expectInUse();
    EXPECT_THAT(downloads(), IsEmpty());
}

TEST_F(ContentPacks, whatHasVanishedIsUnpackedAgain) {
    inAnEarlierLife([this] {
        ASSERT_TRUE(start());
        std::filesystem::remove_all(folder() + "data");
    });
    ASSERT_TRUE(start());
    expectInUse();
    EXPECT_THAT(downloads(), IsEmpty());
}

TEST_F(ContentPacks, oneThatThereIsNoRoomToUnpackWaitsForIt) {
    const std::filesystem::path unpacked = options.home / "DLC" / unpackedFile;
    std::filesystem::create_directories(unpacked.parent_path());
    launch();
    ASSERT_TRUE(awaits([&] {
        std::error_code stillThere;
        std::filesystem::create_symlink("/dev/full", unpacked, stillThere); // each attempt takes it away
        return sight::find("error_lbl");
    }));
    ASSERT_TRUE(showsError("TT_QUESTION_ERROR_NOT_ENOUGH_SPACE"));

    ASSERT_TRUE(start());
    expectInUse();
    EXPECT_THAT(downloads(), ElementsAre("balance.zip", "slot_machine.zip"));
    EXPECT_THAT(takeErrors(), testing::Each(testing::HasSubstr("can not write zip file")));
}

TEST_F(ContentPacks, aCutDownloadGoesOnAtTheNextStart) {
    inAnEarlierLife([this] {
        options.beforeLaunch = [](GameServer& server) { server.inject(Fault::PackCutShort, -1); };
        launch();
        ASSERT_TRUE(showsError());
    });
    ASSERT_TRUE(start());
    expectInUse();
    EXPECT_THAT(downloads(), ElementsAre(testing::MatchesRegex("balance.zipbytes=[1-9][0-9]*-"), "slot_machine.zip"));
}

TEST_F(ContentPacks, oneThatArrivesSpoiltLeavesNothingAndIsFetchedAgain) {
    options.beforeLaunch = [](GameServer& server) { server.inject(Fault::PackChanged, -1); };
    launch();
    ASSERT_TRUE(showsError());
    picture("packs-error");
    EXPECT_THAT(filesOnDevice(), IsEmpty());

    game().server().clearFaults();
    ASSERT_TRUE(start());
    expectInUse();
}

TEST_F(ContentPacks, aHostileOneGivesAnErrorAndLeavesNothing) {
    options.beforeLaunch = [](GameServer& server) {
        gameserver::ZipWriter zip;
        zip.add(unpackedFile, "{}");
        zip.add("../escaped", "Should never be written");
        server.packs().publish("slot_machine", zip.finish());
    };
    launch();
    ASSERT_TRUE(showsError());
    pass(5);
    EXPECT_FALSE(packs().isDLCGroupReady("BALANCE"));
    EXPECT_THAT(filesOnDevice(), ElementsAre("balance"));
    EXPECT_FALSE(std::filesystem::exists(folder() + "../escaped"));
    // On a slow machine it has been tried again by now.
    EXPECT_THAT(downloads(), testing::IsSupersetOf({"balance.zip", "slot_machine.zip"}));
    EXPECT_THAT(takeErrors(), testing::AllOf(testing::Not(testing::IsEmpty()), testing::Each(testing::HasSubstr("outside the content folder"))));
}

TEST_F(ContentPacks, oneThatTheServerLacksGivesAnError) {
    options.beforeLaunch = [this](GameServer& server) {
        server.packs().publishFolder(options.home / "no-packs");
    };
    launch();
    EXPECT_TRUE(showsError());
}

TEST_F(ContentPacks, oneThatTheServerLacksIsMissedOnceItIsNeeded) {
    struct : DlcGroupsManagerListener {
        void onDlcGroupsManagerGroupLoadError(const std::string& group, eServerDlcError) override { missed.push_back(group); }
        std::vector<std::string> missed;
    } listener;
    ASSERT_TRUE(start());
    packs().addDlcGroupsManagerListener(&listener);
    BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    strings.addSupportedLanguage(LanguageType::KOREAN, "", "", "");
    strings.setupLanguage(LanguageType::KOREAN, true);
    packs().reloadDLCDataForLanguageFiles();
    packs().saveDLCGroupAsBackground("WORDS");
    packs().restoreBackgroundDLCDownloadAndProcessing(false);
    pass(20);
    EXPECT_THAT(listener.missed, IsEmpty());
    DlcLoadViewer().runWithDLCGroups({"WORDS"});
    pass(1);
    EXPECT_THAT(listener.missed, testing::Contains("WORDS"));
    packs().delDlcGroupsManagerListener(&listener);
}

TEST_F(ContentPacks, anObsoleteGroupIsKeptWhenItIsNeededAgainOrElseDeleted) {
    ASSERT_TRUE(start());
    const auto comesBack = [this] {
        packs().pushDLCGroupForLoadAndProcessing("BALANCE", true);
        return awaits([] { return packs().isDLCGroupReady("BALANCE"); });
    };
    makeObsolete();
    ASSERT_TRUE(comesBack());
    EXPECT_EQ(downloads().size(), 2u);

    makeObsolete();
    packs().pushAllObsoleteGroupsForDeletion();
    ASSERT_TRUE(awaits([] { return !packs().isAnyGroupIsInWork(); }));
    EXPECT_THAT(filesOnDevice(), testing::UnorderedElementsAre("data", "data/configs"));
    EXPECT_FALSE(engine::Files::get().exists("data/configs/slot_machine_chances.json"));
    ASSERT_TRUE(comesBack());

    // While it is on its way out.
    makeObsolete();
    packs().pushAllObsoleteGroupsForDeletion();
    ASSERT_TRUE(comesBack());
    expectInUse();
}

TEST_F(ContentPacks, aSceneWaitsBehindTheLoadingScreenForTheGroupItNeeds) {
    ASSERT_TRUE(start());
    makeObsolete();
    packs().pushAllObsoleteGroupsForDeletion();
    ASSERT_TRUE(awaits([] { return !packs().isAnyGroupIsInWork(); }));

    game().server().inject(Fault::PackPaused);
    GameDirector::getInstance().openGameScene("TEST_SHORE", "PACKED", true);
    ASSERT_TRUE(awaits([] { return sight::find("progress"); })) << sight::describe();
    pass(1);
    picture("packs-on-the-way");
    EXPECT_EQ(sight::sceneID(), "");

    game().server().resume();
    ASSERT_TRUE(awaits([] { return sight::sceneID() == "TEST_SHORE"; }) && did(player().settle()));
    EXPECT_TRUE(packs().isDLCGroupReady("BALANCE"));
    EXPECT_FALSE(sight::find("LOADING_SCREEN"));
}

TEST_F(ContentPacks, theMenuOfTheMemoriesWaitsForTheirsAndLeadsOnToTheMap) {
    ASSERT_TRUE(start());
    makeObsolete();
    for (const auto& [id, memory] : MemoriesManager::getInstance().getMemoriesInfoMap()) const_cast<sMemoriesInfo&>(memory).dlcPackId = "BALANCE";
    // Who has shards is due a lesson in the menu, which must not begin as the player leaves it.
    InventorySystem::getInstance().addShards(5, eShardsOperationType::RECEIVED_FROM_PACK);
    StoryLine::getInstance().notifyStoryPointReached("TEST_RECALLED@END");
    sight::hud()->showMemoriesStoryPopup();
    ASSERT_TRUE(play("wait 1\nmind WND_PAUSE\nmind WND_MEMORIES_MAP\ntap btn_menu\nexpect scene HO_MEMORIES"));
    EXPECT_TRUE(packs().isDLCGroupReady("BALANCE"));
}

TEST_F(ContentPacks, anotherLanguagesPackTakesTheOldOnesPlace) {
    ASSERT_TRUE(start());
    const auto greeting = [] { return engine::Files::get().readText("data/greeting.txt"); };
    packs().pushDLCGroupForLoadAndProcessing("WORDS", true);
    ASSERT_TRUE(awaits([&] { return packs().isDLCGroupReady("WORDS") && greeting() == "Hello"; }));
    GameDirector::getInstance().onGameLanguageChanged("FRENCH");
    ASSERT_TRUE(start());
    EXPECT_EQ(greeting(), "Bonjour");
}

#include "Classes/Director/GameDirector.h"
#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/HiddenObjects/Modes/HONightLayer.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeWords.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/SceneTools/SessionFreezer.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "tests/game/GameTest.h"

using engine::Node;
using engine::Vec2;
using testing::ElementsAre;

namespace {

int rewards = 0, completions = 0;

class Attic : public HOSessionLogic {
    void onAllHiddenObjectsTaken() override { ++rewards; }
    void onHiddenSessionCompleted() override { ++completions; }
};

// Knows only the objects of its round, and keeps the reserve back, as the memories do.
class Round : public Attic {
    void setupHiddenInfoTemplate(Name, Name id) override {
        const sHiddenTemplateInfo& round = getHiddenInfo()->templates.at(id);
        ById<sHiddenObjInfo> spawned = getHiddenInfo()->objects;
        if (round.objectsSets.empty()) std::erase_if(spawned, [&](const auto& object) { return std::ranges::count(round.objects, object.first) == 0; });
        setSessionMode(createHOModeDelegate(round.mode));
        setCustomTemplateInfo(id, "");
        setupTemplateSimpleObjects(round.objects, spawned);
        getSessionMode()->setObjectsSets(round.objectsSets);
        setupTemplateSetsObjects(round.objectsSets, spawned);
        setupObjectsSequence(round.objects, round.objectsSets);
    }
    void onSessionLogicOpened(Name sceneID, const BValue::Map& params, GameSession* session) override {
        getSessionMode()->setupGameplayModifier({{"blitz_change_time_silhouettes", 8}, {"replacing_panels_count_silhouettes", 2}, {"blitz_anim_time", 4}});
        if (HOGameplayModifier::isModifierActive(HOGM_BLITZ)) getSessionMode()->updateRequiredObjectsCount(3);
        Attic::onSessionLogicOpened(sceneID, params, session);
    }
};

const SceneLogic<Attic> attic{"TEST_ATTIC", {"TPL_1", "TPL_2"}};
const SceneLogic<Round> rounds{"TEST_ROUND", {"HO_MEM_WORDS", "HO_MEM_SILHOUETTES", "HO_MEM_PAIRS"}};

class HiddenObjects : public GameTest {
protected:
    HiddenObjects() { options.energy = 1000; }

    static HOSessionLogic& logic() { return dynamic_cast<HOSessionLogic&>(*sight::session()->getSessionLogic()); }
    static HOSessionModeWords& mode() { return dynamic_cast<HOSessionModeWords&>(*logic().getSessionMode()); }
    static InventorySystem& inventory() { return InventorySystem::getInstance(); }
    static bool isReached(const std::string& point) { return StoryLine::getInstance().isPointReached(point); }

    // What the panels ask for, as a player reads it or by its name.
    static std::vector<std::string> labels() {
        std::vector<std::string> texts;
        for (const auto& panel : mode().getUIPanels())
            if (panel.panelNode->isVisible() && panel.panelNode->getOpacity() > 0) texts.push_back(panel.labelNode->getString());
        return texts;
    }
    static std::vector<std::string> asked() {
        std::vector<std::string> names;
        for (const auto& panel : mode().getUIPanels()) names.push_back(panel.objectName);
        return names;
    }
    static const HONightLayer& darkness() {
        const auto& children = sight::session()->getChildren();
        return dynamic_cast<const HONightLayer&>(**std::ranges::find_if(children, [](const auto& child) { return dynamic_cast<HONightLayer*>(child.get()); }));
    }
    void tap(const std::string& name) { player().tapAt(sight::middleOf(*sight::find(name, sight::session()))); }

    bool startRound(const std::string& id, std::vector<eHOGameplayModifier> modifiers) {
        if (!start()) return false;
        MemoriesManager::getInstance().setCurrentHoModifiers(std::move(modifiers));
        MemoriesManager::getInstance().setItemSpawnerInfo(HOM_MEM_SILHOUETTES, {{"additional_blitz_items", 3}});
        return open("TEST_ROUND", id);
    }
    bool startRoom(const std::string& scene) {
        if (!start()) return false;
        TutorialsSystem::getInstance().setTutorialsEnabled(false);
        return open(scene, "TPL_1");
    }
};

TEST_F(HiddenObjects, findsArePaidListedAndRewardedOnce) {
    ASSERT_TRUE(start());
    GameDirector::getInstance().setCurrentHOMode(HOM_MEM_SILHOUETTES); // left by a round of the memories; this search names no mode
    ASSERT_TRUE(open("TEST_ATTIC", "TPL_1"));
    EXPECT_THAT(labels(), ElementsAre("Key", "Ring", "Coins x3", "Crown", "Drum", "Bell"));
    const int energy = inventory().getEnergy();
    for (const char* unlisted : {"frog", "nail"}) tap(unlisted);
    EXPECT_EQ(inventory().getEnergy(), energy);

    tap("coin_2");
    EXPECT_LT(inventory().getEnergy(), energy);
    EXPECT_EQ(labels()[2], "Coins x3") << "it counts down at the landing";
    tap("key");
    pass(0.6);
    picture("search-flight");
    pass(2);
    EXPECT_THAT(labels(), ElementsAre("Nail", "Ring", "Coins x2", "Crown", "Drum", "Bell"));

    TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY"); // its window can't be closed
    inventory().setEnergy(0, eEnergyOperationType::SET_FROM_POINT);
    tap("crown");
    EXPECT_FALSE(logic().isHOTaken("crown"));
    inventory().setEnergy(100, eEnergyOperationType::SET_FROM_POINT);

    ASSERT_TRUE(play("search\nexpect item TEST_ATTIC_PRIZE\nwait"));
    EXPECT_EQ(std::pair(rewards, completions), std::pair(1, 1));
    EXPECT_EQ(inventory().getLastReceivedItemID(), "");
    EXPECT_FALSE(PlayerProfile::getInstance().isSceneUnlock("TEST_ATTIC"));
}

TEST_F(HiddenObjects, theListComesBackAsItWasLeft) {
    ASSERT_TRUE(start("TEST_ATTIC", "TPL_1"));
    // The first panel has nothing more, and a later one has the last object.
    ASSERT_TRUE(play("find crown key coin_1\nwait 2\ngo TEST_START"));
    ASSERT_TRUE(open("TEST_ATTIC", "TPL_1"));
    EXPECT_THAT(labels(), ElementsAre("Ring", "Coins x2", "Nail", "Drum", "Bell"));
    EXPECT_FALSE(sight::find("crown", sight::session()));

    ASSERT_TRUE(play("find nail\nback"));
    ASSERT_TRUE(did(player().await("the room", [] { return sight::sceneID() == "TEST_START"; }) && player().settle()));
    ASSERT_TRUE(open("TEST_ATTIC", "TPL_1"));
    EXPECT_THAT(labels(), ElementsAre("Ring", "Coins x2", "Drum", "Bell"));
    EXPECT_TRUE(play("search\nexpect item TEST_ATTIC_PRIZE"));
}

TEST_F(HiddenObjects, theRewardComesEvenIfTheGameStopsAtTheLastFind) {
    inAnEarlierLife([this] {
        ASSERT_TRUE(start("TEST_ATTIC", "TPL_1"));
        ASSERT_TRUE(play("find key\ntap cr_cu_box\nfind ring\nfind nail coin_1 coin_2 coin_3 crown drum"));
        ASSERT_TRUE(game().passUntil([] { return mode().getUIPanels()[4].currentAnimation == HOSessionModeWords::CLASSIC_FADEOUT; }, 3));
        tap("bell");
        ASSERT_TRUE(logic().isHOTaken("bell"));
        ASSERT_EQ(rewards, 0) << "the drum's panel is still moving";
    });
    ASSERT_TRUE(start());
    if (!isReached("TEST_ATTIC@TPL_1@COMPLETE")) GameDirector::getInstance().openGameScene("TEST_ATTIC", "TPL_1", false);
    EXPECT_TRUE(play("expect item TEST_ATTIC_PRIZE\nexpect scene TEST_START"));
    EXPECT_EQ(std::pair(rewards, completions), std::pair(1, 1));
}

TEST_F(HiddenObjects, aFindSetsOutAsItLay) {
    ASSERT_TRUE(start("TEST_ATTIC", "TPL_1"));
    Node& key = *sight::find("key", sight::session());
    key.setRotationAngles(20, 5);
    const auto box = Node::create(), room = Node::create();
    room->setScaleX(-1); // as a mirrored round shows it
    box->setScale(0.5f);
    box->setRotation(30);
    sight::session()->addChild(room);
    room->addChild(box);
    BCommonHelper::changeParentNode(&key, box.get());
    const auto corners = [&] { return std::pair(key.convertToWorldSpace({}), key.convertToWorldSpace(key.getContentSize().toVec())); };
    const auto [before, opposite] = corners();
    logic().takeHOAutomatically("key");
    EXPECT_NE(key.getParent(), box.get());
    EXPECT_LT(corners().first.distance(before) + corners().second.distance(opposite), 0.1);
}

TEST_F(HiddenObjects, aScriptMayTakeWhatIsNotListedYet) {
    ASSERT_TRUE(start("TEST_ATTIC", "TPL_1"));
    tap("key"); // the nail is promised to its panel
    logic().takeHOAutomatically("nail");
    EXPECT_FALSE(sight::find("nail", sight::session()));
    EXPECT_TRUE(play("search\nexpect item TEST_ATTIC_PRIZE"));
}

TEST_F(HiddenObjects, hintsCircleAnObjectAndThenTheWayIntoACloseup) {
    ASSERT_TRUE(start("TEST_ATTIC", "TPL_1"));
    const auto hinted = [] {
        HintComponents components;
        std::string id;
        logic().generateHintIDAndVisualComponents(id, components);
        return components.size() == 1 ? components[0]->getName() : "";
    };
    EXPECT_EQ(hinted(), "hint_to_HIDDEN_key");
    EXPECT_TRUE(PlayerProfile::getInstance().getSessionBool("HINT_USED", false));
    ASSERT_TRUE(logic().generateHint());
    pass(1.5);
    picture("search-hint");
    ASSERT_TRUE(play("find key"));
    EXPECT_EQ(logic().getProcessingHintID(), "");

    ASSERT_TRUE(play("find coin_1 coin_2 coin_3 crown drum bell\nwait 2"));
    EXPECT_EQ(hinted(), "hint_to_HIDDEN_nail");
    logic().setHOGatherable("nail", false);
    logic().getCatcher("cr_cu_box")->setIsTouchEnabled(false); // as the lesson does that has the player ask for this hint
    EXPECT_EQ(hinted(), "hint_to_cu_box_cr_cu_box");
    logic().getCatcher("cr_cu_box")->setIsTouchEnabled(true);
    ASSERT_TRUE(play("tap cr_cu_box\nwait"));
    EXPECT_EQ(hinted(), "hint_to_HIDDEN_ring");
    ASSERT_TRUE(play("find ring\nwait"));
    EXPECT_FALSE(sight::isInCloseup());
    EXPECT_FALSE(logic().getCatcherEnabled("cr_cu_box"));
}

TEST_F(HiddenObjects, atNightOnlyWhatIsLitIsTaken) {
    ASSERT_TRUE(start("TEST_ATTIC", "TPL_2"));
    const HONightLayer& night = darkness();

    const Vec2 key = sight::middleOf(*sight::find("key")), before = night.getLightPosition();
    const Vec2 away(key.x < 1663 ? 2800 : 500, 700);
    player().slide(std::array{Vec2(1663, 800), away});
    EXPECT_GT(night.getLightPosition().distance(before), night.getLightSize());
    tap("key");
    EXPECT_FALSE(logic().isHOTaken("key"));
    pass(0.4);
    picture("search-night");
    tap("key");
    EXPECT_TRUE(logic().isHOTaken("key"));

    // Small strokes carry the light along, and are no blind taps.
    for (const float x : {1500, 1700, 1500, 1700}) player().slide(std::array{Vec2(x, 330), Vec2(3200 - x, 330)}, 0.2);
    EXPECT_FALSE(sight::session()->getSessionFreezer()->isFrozen());
    // An edge lies in the dark like any other place that is far from the light.
    const Vec2 atTop(1600, 1500);
    player().tapAt(atTop);
    pass(0.4);
    EXPECT_LT(night.convertToWorldSpace(night.getLightPosition()).distance(atTop), 0.8f * night.getLightSize());

    // However the scene is scaled, the light comes to the finger.
    sight::session()->setScale(0.75f);
    player().slide(std::array{Vec2(1663, 800), away});
    EXPECT_LT(night.convertToWorldSpace(night.getLightPosition()).distance(away), night.getLightSize());
    sight::session()->setScale(1);
    EXPECT_TRUE(play("search"));
}

TEST_F(HiddenObjects, onASquareScreenTheLightReachesAsFarAsItIsSeen) {
    options.window = {1024, 768};
    ASSERT_TRUE(start("TEST_ATTIC", "TPL_2"));
    const HONightLayer& night = darkness();
    const Vec2 light = night.getLightPosition();
    for (const Vec2 way : {Vec2(550, 0), Vec2(0, -550)}) {
        player().tapAt(night.convertToWorldSpace(light + way));
        pass(0.4);
        EXPECT_EQ(night.getLightPosition(), light);
    }
    picture("search-night-square");
}

TEST_F(HiddenObjects, pairsInSequenceWaitForTheirTurnAndEndInTheMiddle) {
    ASSERT_TRUE(startRound("HO_MEM_PAIRS", {HOGM_SEQUENCE}));
    const int energy = inventory().getEnergy();
    for (const char* name : {"crown_1", "crown_2", "key_1", "key_1"}) tap(name);
    pass(0.3);
    picture("search-pairs");
    EXPECT_EQ(mode().getTakenObjectsCount(), 0);

    // A touch that the system takes away leaves nothing behind.
    for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Cancelled}) player().touch(phase, sight::middleOf(*sight::find("key_1")));
    tap("key_2");
    pass(0.2);
    EXPECT_EQ(mode().getTakenObjectsCount(), 2);

    const auto takePairs = [this](std::initializer_list<std::string> kinds) {
        for (const std::string& kind : kinds) {
            tap(kind + "_2");
            tap(kind + "_1");
            pass(0.2);
        }
        pass(3);
    };
    takePairs({"crown", "drum", "bell", "frog", "ring"});
    EXPECT_THAT(asked(), ElementsAre("", "owls", "", "", "roses", ""));
    picture("search-pairs-end");
    takePairs({"owl", "rose"});
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(inventory().getEnergy(), energy);
}

TEST_F(HiddenObjects, aBlitzSwapsWhatIsNotFoundInTime) {
    ASSERT_TRUE(startRound("HO_MEM_SILHOUETTES", {HOGM_BLITZ}));
    const std::vector<std::string> first = asked();
    const auto warned = [] {
        std::vector<size_t> panels;
        for (size_t i = 0; i < mode().getUIPanels().size(); ++i)
            if (mode().getUIPanels()[i].currentAnimation == HOSessionModeWords::BLITZ_START_FADE) panels.push_back(i);
        return panels;
    };
    ASSERT_TRUE(game().passUntil([&] { return !warned().empty(); }, 6));
    const std::vector<size_t> panels = warned();
    ASSERT_EQ(panels.size(), 2u);
    EXPECT_TRUE(mode().getUIPanels()[0].iconNode->getTexture());
    tap(first[panels[0]]);
    pass(2.5);
    picture("search-blitz");
    const std::string saved = asked()[panels[0]];

    mode().onSessionStateChanged(true);
    pass(10);
    EXPECT_EQ(asked()[panels[1]], first[panels[1]]);
    mode().onSessionStateChanged(false);
    pass(3);
    EXPECT_EQ(asked()[panels[0]], saved);
    EXPECT_NE(asked()[panels[1]], first[panels[1]]);
    tap(first[panels[1]]);
    EXPECT_EQ(mode().getTakenObjectsCount(), 1);

    int found = 0;
    player().isCalledAway = [&] { return found = sight::sceneID() == "TEST_ROUND" ? std::max(found, mode().getTakenObjectsCount()) : found, false; };
    EXPECT_TRUE(play("search"));
    EXPECT_EQ(std::pair(found, completions), std::pair(8, 1));
}

TEST_F(HiddenObjects, twoPanelsAtATimeOneOfThemLucky) {
    MemoriesProgress& progress = MemoriesManager::getInstance().getMemoriesProgress();
    ASSERT_TRUE(start());
    progress.setLuck({.roundsInTen = 10, .bonusDuration = 5});
    ASSERT_TRUE(startRound("HO_MEM_WORDS", {HOGM_DOUBLE_TIME}));
    EXPECT_THAT(labels(), ElementsAre("Key", "Crown"));
    mode().setLuckyPanel(mode().getUIPanels()[1]);
    pass(2);
    picture("search-lucky");
    tap("key_1");
    EXPECT_FALSE(mode().isBonusShardsPending());
    tap("crown_1");
    EXPECT_TRUE(progress.isLuckyItemTaken());
    EXPECT_TRUE(game().passUntil([] { return sight::find("lucky_collect_anim") != nullptr; }, 2));
    pass(6);
    EXPECT_TRUE(mode().isBonusShardsPending());
    EXPECT_THAT(labels(), ElementsAre("Drum", "Bell"));
}

// --- The words of the rooms

TEST_F(HiddenObjects, aPaidStepThatIsCutShortIsDoneAndPaidOnce) {
    options.window = {1024, 768};
    inAnEarlierLife([this] {
        ASSERT_TRUE(startRoom("TERRACE_HO"));
        picture("search-square");
        const int energy = inventory().getEnergy();
        ASSERT_TRUE(play("drag cr_knife to anim_box\nwait"));
        EXPECT_EQ(inventory().getEnergy(), energy);
        ASSERT_TRUE(play("expect sight knife\ndrag cr_knife to anim_pack"));
        EXPECT_LT(inventory().getEnergy(), energy);
        EXPECT_FALSE(logic().getCatcherEnabled("cr_cu_package"));
    });
    ASSERT_TRUE(startRoom("TERRACE_HO"));
    EXPECT_FALSE(sight::find("knife") || sight::find("cr_knife"));
    EXPECT_TRUE(logic().getCatcherEnabled("cr_cu_package"));
    EXPECT_TRUE(play("search\nexpect item SCREWDRIVER"));
}

TEST_F(HiddenObjects, theAlbumIsLeafedThroughAPageASwipe) {
    ASSERT_TRUE(startRoom("FOYER_SHELF_HO"));
    logic().getCatcher("cr_cu_album")->setQVCatcherType(eQVCatcherType::CLICK); // a view needn't say that it opens one
    ASSERT_TRUE(play("swipe cr_branch\nswipe cr_cu_album\nwait 1"));
    picture("search-album");
    const auto shown = [] { return std::tuple(logic().isHOGatharable("guitar"), logic().isHOGatharable("camel"), logic().isHOGatharable("clock")); };
    EXPECT_EQ(shown(), std::tuple(true, false, false));
    // A tap beside the pictures is one blind tap, and the third would be too many.
    for (const float x : {-300, 300}) player().tapAt(sight::middleOf(*sight::find("cr_swipezone")) + Vec2(x, -400));
    EXPECT_FALSE(sight::session()->getSessionFreezer()->isFrozen());
    ASSERT_TRUE(play("slide cr_swipezone 0.9,0.1 0.1,0.1\nwait"));
    EXPECT_EQ(shown(), std::tuple(false, true, false));
    ASSERT_TRUE(play("slide cr_swipezone 0.9,0.1 0.1,0.1\nwait\nslide cr_swipezone 0.9,0.1 0.1,0.1\nwait"));
    EXPECT_EQ(shown(), std::tuple(false, false, true));
    ASSERT_TRUE(play("slide cr_swipezone 0.1,0.1 0.9,0.1\nwait"));
    EXPECT_EQ(shown(), std::tuple(false, true, false));

    ASSERT_TRUE(play("close\ntap cr_cu_matreshka\ndrag cr_m_part_1 to cr_m_base\nwait"));
    picture("search-doll");
    EXPECT_FALSE(logic().isHOGatharable("heart"));
    EXPECT_TRUE(sight::find("cr_m_part_2") && !sight::find("cr_m_part_3"));
}

} // namespace

#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventoryBar.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Story/StoryLine.h"
#include "engine/text/Label.h"
#include "tests/game/GameTest.h"

using engine::TouchPhase;
using engine::Vec2;
using testing::ElementsAre;

namespace {

class TestPantry : public LCSessionLogic {
    void onLCLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override {
        LCSessionLogic::onLCLogicOpened(sceneID, params, session);
        setCatcherEnabled("cr_chest", true);
    }

    void onInvItemConsumed(const std::string&, const Vec2&) override { setCatcherEnabled("cr_chest", true); }
};

const SceneLogic<TestPantry> pantry{"TEST_PANTRY", {"DEFAULT"}};

class InventoryBarTest : public GameTest, protected InventoryBarListener {
protected:
    static InventorySystem& inventory() { return InventorySystem::getInstance(); }
    static InventoryBar& bar() { return dynamic_cast<InventoryBar&>(*sight::hud()->getGuiElement(MGE_BAR_INVENTORY)); }

    [[nodiscard]] bool startWith(std::initializer_list<const char*> items) {
        if (!start()) return false;
        StoryLine::getInstance().notifyStoryPointReached("INVENTORY_BAR_UNLOCK");
        if (!open("TEST_PANTRY")) return false;
        bar().addInventoryBarListener(this);
        for (const char* item : items) inventory().addItem(item, {1500, 700});
        return rest();
    }
    void TearDown() override {
        if (sight::hud()) bar().delInventoryBarListener(this);
        GameTest::TearDown();
    }
    testing::AssertionResult rest() { return did(player().settle() && game().passUntil([] { return !bar().isBusy(); }, 10)); }

    // From the top.
    static std::vector<std::string> visibleItems() {
        std::vector<std::string> items;
        for (const auto& [item, count] : inventory().getItemsVec())
            if (bar().isItemInVisibleArea(item)) items.push_back(item);
        std::ranges::sort(items, std::greater(), [](const std::string& item) { return bar().getItemCellWorldPos(item).y; });
        return items;
    }
    static engine::Node* inCell(const std::string& item, const std::string& name) { return bar().getItemCellView(item)->getChildByName(name); }
    void lift(const std::string& item) {
        const Vec2 cell = bar().getItemCellWorldPos(item);
        player().touch(TouchPhase::Began, cell);
        for (const float x : {60, 600}) {
            player().touch(TouchPhase::Moved, cell + Vec2(x, 0));
            pass(0.1);
        }
    }

    void onAddingIBItemFlyFinish(const std::string&, const Vec2& end) override { flownTo = bar().getParent()->convertToWorldSpace(end); }
    void onIBItemAdded(const std::string& item) override { landed.push_back(item); }
    Vec2 flownTo;
    std::vector<std::string> landed;
};

TEST_F(InventoryBarTest, aDraggedItemIsUsedOrFliesBack) {
    ASSERT_TRUE(startWith({"INV_KEY", "INV_CANDLE", "INV_CANDLE"}));
    EXPECT_THAT(landed, ElementsAre("INV_KEY", "INV_CANDLE", "INV_CANDLE"));
    const int energy = inventory().getEnergy();

    lift("INV_KEY");
    picture("inventory-drag");
    player().touch(TouchPhase::Ended, bar().getItemCellWorldPos("INV_KEY") + Vec2(600, 0));
    EXPECT_TRUE(bar().isBusy());
    ASSERT_TRUE(rest());
    EXPECT_EQ(inCell("INV_KEY", "item_icon")->getOpacity(), 255);
    EXPECT_EQ(inventory().getEnergy(), energy);

    ASSERT_TRUE(did(player().use("INV_CANDLE", "cr_chest")) && rest());
    EXPECT_EQ(inCell("INV_CANDLE", "item_icon")->getOpacity(), 255) << "one is left";
    EXPECT_EQ(dynamic_cast<engine::Label&>(*inCell("INV_CANDLE", "lbl_items_count")).getString(), "1/3");

    const Vec2 firstCell = bar().getItemCellWorldPos("INV_KEY");
    ASSERT_TRUE(did(player().use("INV_KEY", "cr_chest")) && rest());
    EXPECT_EQ(bar().getItemCellView("INV_KEY"), nullptr);
    EXPECT_NEAR(bar().getItemCellWorldPos("INV_CANDLE").y, firstCell.y, 0.1) << "the gap is closed";
    EXPECT_EQ(inventory().getEnergy(), energy - 10);
}

TEST_F(InventoryBarTest, theColumnFollowsNewItemsArrowsAndSwipesAndRestsOnWholeCells) {
    ASSERT_TRUE(startWith({"INV_KEY"}));
    const Vec2 topPlace = bar().getItemCellWorldPos("INV_KEY");
    const auto shows = [&](std::vector<std::string> items) {
        ASSERT_TRUE(rest());
        EXPECT_EQ(visibleItems(), items);
        EXPECT_NEAR(bar().getItemCellWorldPos(items.front()).y, topPlace.y, 0.1);
    };
    // The splinter doesn't fly, and must not take the cell that the rope is on its way to.
    for (const char* item : {"INV_ROPE", "INV_SPLINTER", "INV_MAP", "INV_LAMP", "INV_SHELL"}) inventory().addItem(item, {1500, 700});
    shows({"INV_MAP", "INV_LAMP", "INV_SHELL"});
    EXPECT_FALSE(bar().getChildByName("arrow_bottom_click")->isVisible());
    bar().scrollMultipleItemsToVisibleArea({"INV_SPLINTER", "INV_LAMP"}, 0.1f);
    shows({"INV_SPLINTER", "INV_MAP", "INV_LAMP"});
    bar().scrollMultipleItemsToVisibleArea({"INV_MAP", "INV_SHELL"}, 0.1f);
    shows({"INV_MAP", "INV_LAMP", "INV_SHELL"});

    ASSERT_TRUE(did(player().tapNode(*bar().getArrowTowards("INV_KEY"))));
    shows({"INV_SPLINTER", "INV_MAP", "INV_LAMP"});
    const Vec2 swipe[] = {topPlace, topPlace - Vec2(0, 290)};
    player().slide(swipe);
    shows({"INV_ROPE", "INV_SPLINTER", "INV_MAP"});

    player().tapAt(topPlace);
    pass(1);
    picture("inventory-name");
    EXPECT_TRUE(bar().getChildByName("panel_INV_ROPE"));
    pass(3);
    EXPECT_FALSE(bar().getChildByName("panel_INV_ROPE"));

    inventory().removeItem("INV_SHELL");
    shows({"INV_SPLINTER", "INV_MAP", "INV_LAMP"});
    for (const char* item : {"INV_KEY", "INV_MAP", "INV_ROPE"}) inventory().removeItem(item);
    shows({"INV_SPLINTER", "INV_LAMP"});
}

TEST_F(InventoryBarTest, beingRebuiltOrLockedInTheMiddleOfAnythingLeavesItUsable) {
    ASSERT_TRUE(startWith({"INV_KEY", "INV_MAP"}));
    const std::function<void()> interruptions[] = {
        [] { bar().updateInventoryBar(); },
        [] { sight::hud()->addGuiElementUniqueLock(MGE_BAR_INVENTORY, "TEST"); },
    };
    for (const auto& interrupt : interruptions) {
        lift("INV_KEY");
        interrupt();
        player().touch(TouchPhase::Ended, {900, 700});
        sight::hud()->delGuiElementUniqueLock(MGE_BAR_INVENTORY, "TEST");
        ASSERT_TRUE(rest());
        EXPECT_FALSE(sight::hud()->getChildByName("INV_KEY"));
    }

    inventory().addItem("INV_LAMP", {1500, 700});
    inventory().removeItem("INV_MAP");
    pass(0.1);
    bar().updateInventoryBar();
    ASSERT_TRUE(rest());
    EXPECT_THAT(visibleItems(), ElementsAre("INV_KEY", "INV_LAMP"));
    EXPECT_EQ(landed.back(), "INV_LAMP");
    EXPECT_TRUE(did(player().use("INV_KEY", "cr_chest")));
}

TEST_F(InventoryBarTest, aReceivedItemIsPresentedAndAlwaysLands) {
    ASSERT_TRUE(startWith({"INV_KEY"}));
    // One that flies, one that doesn't, one that the player has already, and one that the game doesn't know.
    for (const char* item : {"INV_LAMP", "INV_SPLINTER", "INV_KEY", "INV_UNKNOWN"}) {
        SCOPED_TRACE(item);
        landed.clear();
        inventory().addReceivedItemID(item);
        sight::hud()->showPickUpReceivedItemAnim();
        pass(1.5);
        if (item == std::string("INV_LAMP")) picture("inventory-received");
        player().pressBackKey();
        ASSERT_TRUE(bar().getReceivedItemButton());
        ASSERT_TRUE(did(player().tapNode(*bar().getReceivedItemButton())) && rest());
        EXPECT_THAT(landed, ElementsAre(item));
        EXPECT_EQ(inventory().getLastTakenReceivedItemID(), "");
        if (item == std::string("INV_LAMP")) EXPECT_LT(flownTo.distance(bar().getItemCellWorldPos(item)), 1) << "the bar was away as it set off";
    }
    EXPECT_THAT(visibleItems(), ElementsAre("INV_KEY", "INV_LAMP", "INV_SPLINTER"));
}

TEST_F(InventoryBarTest, aSquareScreenShowsTheFourNewestItemsAfterARestartToo) {
    options.window = {1024, 768};
    const auto expectTheNewest = [] { EXPECT_THAT(visibleItems(), ElementsAre("INV_CANDLE", "INV_MAP", "INV_LAMP", "INV_SHELL")); };
    inAnEarlierLife([&] {
        ASSERT_TRUE(startWith({"INV_KEY", "INV_CANDLE", "INV_MAP", "INV_LAMP", "INV_SHELL"}));
        expectTheNewest();
    });
    ASSERT_TRUE(start());
    picture("inventory-square");
    expectTheNewest();
}

} // namespace

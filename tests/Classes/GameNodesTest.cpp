#include "Classes/Data/DataManager.h"
#include "Classes/Gui/Locks/LockersTracker.h"
#include "Classes/Nodes/GameTypes.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVParallaxSprite.h"
#include "Classes/Nodes/QVScrollView.h"
#include "Classes/Nodes/QVTextEdit.h"
#include "Classes/Nodes/QVTutorialArrow.h"
#include "Classes/Nodes/TeleportSignpost.h"
#include "corvel/scenes/BSceneManager.h"
#include "corvel/toolkit/HTEditHelper.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/NModulePolygons.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/SpriteFrameCache.h"
#include "tests/corvel/FrameworkTest.h"

using namespace engine;

namespace {

class GameNodes : public FrameworkTest {
protected:
    void stroke(const std::vector<Vec2>& path) {
        stage->events().touch(TouchPhase::Began, 1, path.front());
        for (size_t i = 1; i < path.size(); ++i) {
            stage->events().touch(TouchPhase::Moved, 1, path[i]);
            frames(1);
        }
        stage->events().touch(TouchPhase::Ended, 1, path.back());
    }
};

struct CatcherDiary : QVCatcherNodeListener {
    void onQVCatcherNodeTouchBegan(QVCatcherNode*, eQVCatcherType, Touch*, Event*) override { text += "down "; }
    void onQVCatcherNodeTouchMoved(QVCatcherNode*, eQVCatcherType, Touch*, Event*) override { text += "move "; }
    void onQVCatcherNodeTouchEnded(QVCatcherNode*, eQVCatcherType, Touch*, Event*) override { text += "tap "; }
    void onQVCatcherNodeTouchCancelled(QVCatcherNode*, eQVCatcherType, Touch*, Event*) override { text += "cancel "; }
    void onQVCatcherNodeGestureReachPoint(QVCatcherNode*, eQVCatcherType, const std::string&, const sQVCatcherGesturePoint& point, Touch*, Event*) override {
        text += std::to_string(point.index) + " ";
        if (onPoint) onPoint();
    }
    void onQVCatcherNodeGestureCompleted(QVCatcherNode*, eQVCatcherType, const std::string& name, Touch*, Event*) override { text += name + " "; }

    std::string text;
    std::function<void()> onPoint;
};

// 40 points square at the origin; a gesture leads from its middle 100 points to the right.
RefPtr<QVCatcherNode> catcherWith(const std::string& polygon, CatcherDiary& diary) {
    const auto catcher = QVCatcherNode::create();
    catcher->setDrawType(DNT_RECT);
    catcher->setContentSize({40, 40});
    catcher->setIsTouchEnabled(true);
    catcher->setIsEnableAllGestures(true);
    catcher->setCatcherNodeListener(&diary);
    BGDHelper::getModulePolygons(catcher.get(), true)->addPercentPoly(polygon, BGDPoly{{0.5f, 0.5f}, {3, 0.5f}});
    catcher->onNodeSetup();
    return catcher;
}

} // namespace

TEST_F(GameNodes, aCatcherTellsTapsFromGestures) {
    const std::vector<Vec2> swipe{{20, 20}, {30, 20}, {120, 20}};
    const struct { const char* polygon; void (QVCatcherNode::*option)(bool); std::vector<Vec2> path; const char* heard; } cases[] = {
        {"PLAIN", nullptr, {{20, 20}, {25, 25}}, "down tap "},
        {"PLAIN", nullptr, {{20, 20}, {25.5f, 20}}, "down move tap "},
        {"PLAIN", nullptr, swipe, "down move move cancel "},
        {"PLAIN", nullptr, {{120, 20}}, ""},
        {"PLAIN", &QVCatcherNode::setIsTouchDelegated, {{20, 20}}, "down cancel "},
        {"GE_RIGHT", nullptr, swipe, "down move 0 move 1 GE_RIGHT cancel "},
        {"GE_RIGHT", nullptr, {{20, 20}, {120, 20}}, "down move 0 1 GE_RIGHT cancel "},
        {"GE_RIGHT", nullptr, {{20, 20}, {300, 20}}, "down move 0 1 GE_RIGHT cancel "},
        {"GE_RIGHT", nullptr, {{20, 20}, {20, 300}, {120, 300}}, "down move 0 move cancel "},
        {"GER_RIGHT", nullptr, {{20, 20}, {300, 20}}, "down move 0 cancel "},
        {"GER_RIGHT", nullptr, swipe, "down move 0 move 1 1 GER_RIGHT cancel "},
        {"GER_RIGHT", nullptr, {{20, 20}, {30, 20}, {120, 20}, {180, 20}}, "down move 0 move 1 move cancel "},
        {"GE_RIGHT", &QVCatcherNode::setIsCountGesturesAsTaps, swipe, "down move move tap cancel "},
        {"GE_RIGHT", &QVCatcherNode::setIsSkipGestures, swipe, "down move move cancel "},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.heard);
        CatcherDiary diary;
        const auto catcher = catcherWith(c.polygon, diary);
        if (c.option) (*catcher.*c.option)(true);
        scene->addChild(catcher);
        frames(1);
        // The second time shows that a gesture starts over.
        stroke(c.path);
        stroke(c.path);
        EXPECT_EQ(diary.text, std::string(c.heard) + c.heard);
        catcher->removeFromParent();
    }
}

TEST_F(GameNodes, aCatcherMayLoseItsGesturesAndItsLifeInTheMiddleOfOne) {
    CatcherDiary diary;
    scene->addChild(catcherWith("GE_RIGHT", diary));
    const WeakPtr<QVCatcherNode> catcher = static_cast<QVCatcherNode*>(scene->getChildren().back().get());
    diary.onPoint = [&] {
        catcher->disableAllGestures();
        catcher->removeFromParent();
    };
    frames(1);
    stroke({{20, 20}, {30, 20}, {120, 20}});
    frames(1);
    EXPECT_EQ(diary.text, "down move 0 ");
    EXPECT_FALSE(catcher);
}

TEST_F(GameNodes, everyTypeIsKnownByItsNameAndItsNumber) {
    registerGameTypes(*views);
    for (int id = NT_SLIDER_WITH_MOVE_LIMITER; id <= NT_QAA_CHESS_BOARD; ++id) {
        SCOPED_TRACE(id);
        NAdapter* adapter = views->getAdapter(NT_CUSTOM, id);
        const bool forEditorsOnly = id == NT_CS_BUBBLE_LIMITS || id == NT_CU_FRAME || id == NT_CU_ROUND_FRAME;
        ASSERT_EQ(adapter->getTypeID(), forEditorsOnly ? NT_ERROR_NODE : NT_CUSTOM);
        if (forEditorsOnly) continue;
        EXPECT_EQ(views->getAdapter(adapter->getStringTypeID()), adapter);
        EXPECT_EQ(adapter->getAdapterSchema()->front(), adapter);
        for (const NAdapter* base : *adapter->getAdapterSchema()) EXPECT_NE(base->getTypeID(), NT_ERROR_NODE);
    }
    EXPECT_EQ(views->getCustomActionAdaptersMap().size(), 6u);
}

TEST(TeleportSignpost, arrowAndNameStayOnTheScreenAndNeverLeap) {
    for (const float side : {1.0f, -1.0f}) {
        SCOPED_TRACE(side);
        const TeleportSignpost post{.arrow = {side * 1000, 500}, .name = {side * 1000, 380}, .angle = 270, .arrowWidth = 100, .tipDistance = 50,
                                    .nameLeft = 150, .nameRight = 150};
        const auto placeAt = [&](float middle) { return post.place({side * middle - 1000, 0, 2000, 1000}, false); };
        auto last = placeAt(600);
        EXPECT_EQ(last.arrow, post.arrow);
        EXPECT_EQ(last.angle, 270);
        EXPECT_EQ(last.name, post.name);
        for (float middle = 599; middle >= -500; --middle) {
            const auto now = placeAt(middle);
            ASSERT_LT(now.arrow.distance(last.arrow), 1.5f) << middle;
            ASSERT_LT(now.name->distance(*last.name), 4) << middle;
            ASSERT_LT(std::abs(now.angle - last.angle), 1) << middle;
            ASSERT_LE(side * now.name->x + 150, middle + 1000) << middle;
            last = now;
        }
        EXPECT_EQ(last.arrow, Vec2(side * 450, 500));
        EXPECT_EQ(last.angle, side > 0 ? 360 : 180);
    }
}

TEST_F(GameNodes, aParallaxPieceStopsAtTheEdgeOfTheScreen) {
    manager().getSceneManager()->registerScene("room", [](const BValue& params) { return make<BScene>(params); });
    manager().getSceneManager()->openScene("room");
    // Where the piece's left edge is on the screen, with the room moved by so much.
    const struct { bool smooth; float room, edge, beyond = 0; } cases[] = {
        {false, 100, -150}, {false, 200, 0}, {false, 500, 0}, {true, 79, -181.5f}, {true, 80, -180}, {true, 290, -90}, {true, 500, 0},
        {false, 150, -75, 60}, {false, 190, -60, 60}, {true, 40, -240, 60}, {true, 270, -150, 60}, {true, 500, -60, 60},
    };
    for (const auto& c : cases) {
        const auto room = Node::create();
        const auto piece = QVParallaxSprite::create();
        piece->setContentSize({400, 100});
        piece->setAnchorPoint({0.5f, 0.5f});
        piece->setPositionX(-100);
        piece->setLimitSide(QVParallaxUnit::LEFT);
        piece->setIsSmoothSlideEnable(c.smooth);
        piece->setMagneticPosJuggleShift(c.beyond / 400);
        room->addChild(piece);
        piece->initUnit(0.5f, 500);
        room->setPositionX(c.room);
        piece->setParallaxNodePosX(12345);
        EXPECT_NEAR(piece->convertToWorldSpace({}).x, c.edge, 0.01) << c.smooth << " " << c.room;
    }
}

TEST_F(GameNodes, theTutorialArrowLocksForAsLongAsItPlays) {
    stage->frames().add("dot", SpriteFrame::create(Texture::create(nullptr, PixelFormat::RGBA8888, 20, 20), {0, 0, 20, 20}));
    LockersTracker hintButton;
    const auto arrow = QVTutorialArrow::create(&hintButton);
    arrow->createArrowSprite("dot");
    arrow->createDotSprites("dot");
    arrow->setContentSize({500, 40});
    arrow->setDelayTimeStep(0.2f);
    arrow->setDotsCount(12);
    EXPECT_EQ(arrow->getChildren().size(), 10u);
    arrow->setDotsCount(4);
    EXPECT_FLOAT_EQ(arrow->getPlayTime(), 2.9f);
    scene->addChild(arrow);

    arrow->play();
    frames(10, 0.1);
    EXPECT_TRUE(hintButton.isLocked());
    EXPECT_NEAR(arrow->getChildren().back()->getPositionX(), 50, 0.1); // the last dot, 0.2 of its 2 seconds on its way
    EXPECT_EQ(arrow->getChildren().back()->getPositionY(), 50);
    frames(20, 0.1);
    EXPECT_FALSE(hintButton.isLocked());
    EXPECT_EQ(arrow->getChildren().front()->getOpacity(), 0);

    arrow->animIfacePlay(true, "");
    frames(100, 0.1);
    EXPECT_TRUE(hintButton.isLocked());
    arrow->removeFromParent();
    EXPECT_FALSE(hintButton.isLocked());
}

TEST_F(GameNodes, aListsShadowsShowWhereThereIsMore) {
    const auto list = QVScrollView::create();
    const auto upper = Node::create(), bottom = Node::create();
    list->setContentSize({100, 1000});
    list->setInnerContainerSize({100, 3000});
    list->setUpperShadow(upper.get());
    list->setBottomShadow(bottom.get());
    list->setShadingDistanceCoef(2);
    for (const auto [y, above, below] : {std::array{-2000, 0, 255}, {-1750, 127, 255}, {0, 255, 0}}) {
        list->setInnerContainerPosition({0, static_cast<float>(y)});
        list->update(0);
        EXPECT_EQ(upper->getOpacity(), above);
        EXPECT_EQ(bottom->getOpacity(), below);
    }
}

TEST_F(GameNodes, quickFlicksCarryAListFurtherUpToALimit) {
    write("flicks.json", R"({"qv_scroll_view_acceleration_rate": 0.5, "qv_scroll_view_max_acceleration": 1.0, "qv_scroll_view_deceleration_time": 600.0})");
    DataManager::getInstance().parseGameMainConfig("flicks.json");
    const auto list = QVScrollView::create();
    list->setContentSize({100, 100});
    list->setInnerContainerSize({100, 1e5f});
    list->setTouchEnabled(true);
    list->onNodeSetup();
    scene->addChild(list);
    const auto glide = [&] {
        stroke({{50, 10}, {50, 30}, {50, 50}, {50, 70}});
        const float released = list->getInnerContainerPosition().y;
        frames(60, 0.1);
        return list->getInnerContainerPosition().y - released;
    };
    const float plain = glide();
    ASSERT_GT(plain, 100);
    for (const float times : {1.5f, 2.0f, 2.0f}) EXPECT_NEAR(glide() / plain, times, 0.01);
    frames(1300, 0.5);
    EXPECT_NEAR(glide() / plain, 1, 0.01);
}

TEST(EditFilters, keepWhatMayBeTyped) {
    using H = HTEditHelper;
    const struct { std::string (*filter)(const std::string&); const char *typed, *kept; } cases[] = {
        {H::filterUpperCaseString, "my file-1é", "MY_FILE-1é"}, {H::filterLowerCaseString, "My File", "my_file"},
        {H::filterUpperAlphabetic, "my file-1", "MY_FILE_"}, {H::filterLowerAlphabeticDigit, "My file-1.", "my_file_1"},
        {H::filterFileName, "12 My-Level.json", "my_level.json"}, {H::filterFileName, "123", ""},
        {H::filterIntString, "007", "07"}, {H::filterIntString, "a0", "0"}, {H::filterIntString, "", ""},
        {H::filterFloatString, "-1.2.3x", "-1.23"}, {H::filterFloatString, "a-5", "5"}, {H::filterDotString, "....", "."},
    };
    for (const auto& c : cases) EXPECT_EQ(c.filter(c.typed), c.kept);
    EXPECT_EQ(H::splitByDelimiter(",a,,b,", ','), (std::vector<std::string>{"", "a", "", "b"}));
    EXPECT_TRUE(H::splitByDelimiter("", ',').empty());
}

TEST_F(GameNodes, aTextFieldFiltersTypingAndLeavesByEnter) {
    struct Diary : HTEdTextEditListener {
        void onHTEdTextEditUpdateText(HTEdTextEdit*, const std::string& typed) override { text += typed + " "; }
        void onHTEdTextEditDetachedByEnter(HTEdTextEdit*) override { text += "enter "; }
        void onHTEdTextEditDetached(HTEdTextEdit* field) override { text += "left " + field->getString(); }
        std::string text;
    } diary;
    const auto field = QVTextEdit::create("price", "Helvetica", 20);
    const auto cursor = Node::create(), background = Node::create();
    field->setFilter(HTEdTextEdit::EF_FLOAT);
    field->setMaxLength(8);
    field->setCursorNode(cursor.get());
    field->setBackgroundNode(background.get());
    field->addHTEdTextEditListener(&diary);
    scene->addChild(field);

    field->attachKeyboard();
    TextInput::get().insert("4.5x.0");
    EXPECT_EQ(cursor->getPositionX(), field->getContentSize().width);
    HTInputInterface::propagadeHTInputKeyReleased(KeyCode::Enter, {});
    frames(10);
    EXPECT_EQ(diary.text, "4.50 enter left 4.5");
    EXPECT_EQ(background->getOpacity(), 0);
    field->reset();
    frames(10);
    EXPECT_EQ(background->getOpacity(), 255);
}

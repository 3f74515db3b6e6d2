#include "corvel/nodes/BClippingNode.h"
#include "engine/input/EventDispatcher.h"
#include "engine/ui/Widget.h"
#include "tests/engine/StageTest.h"

using namespace engine;

namespace {

TEST_F(StageTest, whatIsClippedAwayTakesNoTouches) {
    auto mask = make<BClippingNode>();
    mask->setPosition(20, 0);
    mask->setContentSize({100, 100});
    auto button = Widget::create();
    button->setAnchorPoint({});
    button->setContentSize({100, 100});
    button->setTouchEnabled(true);
    int clicks = 0;
    button->setClickCallback([&](Widget&) { ++clicks; });
    mask->addChild(button);
    scene->addChild(mask);

    const BValue corners = BValue::IntMap{{0, 0.0f}, {1, 0.0f}, {2, 50.0f}, {3, 100.0f}};
    const BValue triangle = BValue::Vector{0.0, 0.0, 60.0, 0.0, 0.0, 60.0};
    const BValue circle = BValue::IntMap{{0, 20.0f}, {1, 20.0f}, {4, 25.0f}};
    const struct { eDrawNodeType type; const BValue* shape; } shapes[] = {{DNT_RECT, &corners}, {DNT_POLY, &triangle}, {DNT_CIRCLE, &circle}};
    const auto isTouchable = [&](Vec2 place) {
        stage->events().touch(TouchPhase::Began, 0, place);
        stage->events().touch(TouchPhase::Ended, 0, place);
        return std::exchange(clicks, 0) == 1;
    };
    for (const auto& [type, shape] : shapes) {
        mask->setIsSolidDraw(true);
        mask->setDrawType(type);
        mask->setDrawInfo(*shape);
        for (const bool inverted : {false, true}) {
            mask->setIsClippingEnabled(true);
            mask->setIsInverted(inverted);
            EXPECT_EQ(isTouchable({40, 20}), !inverted) << type;
            EXPECT_EQ(isTouchable({100, 90}), inverted) << type;
            mask->setIsClippingEnabled(false);
            EXPECT_TRUE(isTouchable({40, 20}) && isTouchable({100, 90}));
        }
    }
}

} // namespace

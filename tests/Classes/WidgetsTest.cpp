/*
 * Drives lists, sliders, buttons, a progress ring and rich text on a stage by touches, mouse
 * events and passing frames, then compares what can be seen with expected text, percents or
 * pixels. The fixtures place widgets at known rectangles, so the touch points in the tests follow
 * from those numbers. State is mostly read back as one string: panel names from the top down,
 * event numbers in order, or lines of text with marks between them. Animated changes need frames
 * to pass before they are checked.
 */
#include "Classes/Gui/RichText/WideRichText.h"
#include "Classes/Gui/Widgets/CircleProgressBarController.h"
#include "Classes/Gui/Widgets/NotRestrictedScrollView.h"
#include "Classes/Gui/Widgets/SliderWithMoveLimiter.h"
#include "Classes/Gui/Widgets/StatesReplacementButton.h"
#include "Classes/Gui/Widgets/VerticalContentReplacementScrollview.h"
#include "Classes/Memories/MemoriesManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/text/Label.h"
#include "engine/ui/ScrollView.h"
#include "tests/corvel/FrameworkTest.h"

#include <algorithm>

using namespace engine;

namespace {

class GameWidgetTest : public FrameworkTest {
protected:
    // A frame follows each phase, so a press, a drag and a lift never fall into the same frame,
    // and a check right after a touch already sees one frame of the reaction.
    void touch(TouchPhase phase, Vec2 place) {
        stage->events().touch(phase, 0, place);
        frames(1);
    }
    void press(Vec2 place) { touch(TouchPhase::Began, place); }
    void drag(Vec2 place) { touch(TouchPhase::Moved, place); }
    void lift(Vec2 place) { touch(TouchPhase::Ended, place); }

    // With the anchor at the lower left corner, place.origin is where the node begins in the
    // scene. Tests rely on this when they work out where to touch.
    template <class W> RefPtr<W> put(RefPtr<W> node, Rect place) {
        node->setAnchorPoint({0, 0});
        node->setPosition(place.origin);
        node->setContentSize(place.size);
        scene->addChild(node);
        return node;
    }
    // Four bytes of 255 for each pixel make it opaque white, so 40 by 10 takes 1600 bytes. The
    // frame is also stored under the name "white", by which the slider's ball refers to it.
    RefPtr<SpriteFrame> whiteFrame(int width, int height) {
        const std::vector<uint8_t> pixels(static_cast<size_t>(width * height * 4), 255);
        const auto frame = SpriteFrame::create(Texture::create(pixels.data(), PixelFormat::RGBA8888, width, height), Rect(0, 0, float(width), float(height)));
        stage->frames().add("white", frame);
        return frame;
    }
};

// --- A list 50 high of 100 panels 10 high, and under it a bar 200 wide with a ball of 40

class RecyclingListTest : public GameWidgetTest, VerticalContentReplacementScrollviewListener {
protected:
    // The listener has to be set before setupScrollWithPanelsCount, because panels get their names
    // in onPanelNodeSetup and shown() reads nothing but those names. List and slider are told of
    // each other, since either can move the other.
    RecyclingListTest() {
        whiteFrame(40, 10);
        slider->setPicture(Slider::Ball, Picture::frame("white"));
        put(slider, {0, 0, 200, 10});
        slider->setScrollView(list.get());
        list->setSlider(slider.get());
        list->setListener(this);
        list->setInertiaEnabled(false);
        list->setupScrollWithPanelsCount(100, 10);
    }
    // A node that is used again for another panel is renamed here, so its name tells which panel
    // it serves now.
    void onPanelNodeSetup(Node* node, int index, float) override { node->setName(std::to_string(index)); }

    // From the top down.
    std::string shown() const {
        // The greatest height comes first, which is the top of the list. Two visible nodes at the
        // same height run together into one word, "34 " for instance, so an overlap fails the
        // comparison too.
        std::map<float, std::string, std::greater<>> byHeight;
        for (const auto& node : list->getChildren())
            if (node->isVisible()) byHeight[node->getPositionY()] += node->getName();
        std::string names;
        for (const auto& [y, name] : byHeight) names += name + " ";
        return names;
    }

    // It covers the heights 40 to 90 and the slider 0 to 10, so a touch at y 50 lands on the list
    // and one at y 5 on the bar.
    RefPtr<VerticalContentReplacementScrollview> list = put(VerticalContentReplacementScrollview::create(), {0, 40, 200, 50});
    RefPtr<SliderWithMoveLimiter> slider = SliderWithMoveLimiter::create();
};

TEST_F(RecyclingListTest, aFewNodesServeTheWholeList) {
    EXPECT_EQ(shown(), "0 1 2 3 4 ");
    // The content is 1000 high in a view of 50, so the container's y runs from -950 at the top to
    // 0 at the bottom. At -505 the list has scrolled by 445 and shows 445 to 495, which cuts
    // panels 44 and 49: six are in sight.
    for (float y = -950; y <= -505; y += 5) list->setInnerContainerPosition({0, y});
    EXPECT_EQ(shown(), "44 45 46 47 48 49 ");
    list->jumpToBottom();
    EXPECT_EQ(shown(), "95 96 97 98 99 ");
    list->scrollToTop(1, true);
    frames(70);
    EXPECT_EQ(shown(), "0 1 2 3 4 ");
    // Five panels fill the view and a sixth is needed when the first and last are cut. However far
    // the list went, no more nodes than that were made.
    EXPECT_EQ(list->getChildren().size(), 6u);
}

TEST_F(RecyclingListTest, panelsComeAndGoAndAUniqueOneKeepsItsNode) {
    const auto banner = Node::create();
    banner->setName("banner");
    banner->setContentSize({200, 20});
    list->insertUniquePanelAt(1, banner);
    // The end of the range is not included. 100 panels and the banner make 101, two go, and the
    // last index is then 98, as the view at the bottom shows. Names are current indices, not those
    // of the first setup, so 2 and 3 are seen again after the removal. Deleting at 500, beyond the
    // end, changes nothing.
    list->removePanelsInRange(2, 4);
    list->deletePanelAt(500);
    EXPECT_EQ(shown(), "0 banner 2 3 ");
    list->jumpToBottom();
    EXPECT_EQ(shown(), "94 95 96 97 98 ");
    list->jumpToTop();
    EXPECT_EQ(shown(), "0 banner 2 3 ");

    // Down to less than the view, from its far end, and up again.
    list->jumpToBottom();
    list->removePanelsInRange(2, list->getPanelCount());
    EXPECT_EQ(shown(), "0 banner ");
    // What is left is 10 and 20 high, 30 in a view of 50. The content hangs from the top, so its
    // lower edge lies at 50 - 30 = 20.
    EXPECT_EQ(list->getInnerContainerRealPosition(), Vec2(0, 20));
    list->moveSlider(50, 50, 0);
    EXPECT_EQ(slider->getOriginalPercent(), 0);
    list->moveSlider(150, 50, 30);
    EXPECT_EQ(slider->getPercent(), 90) << "pulled past its end, the list takes the ball off the bar";
    list->clearContent(false);
    list->setupScrollWithPanelsCount(20, 10);
    list->jumpToBottom();
    EXPECT_EQ(shown(), "15 16 17 18 19 ");
}

TEST_F(RecyclingListTest, isNeverPulledFurtherThanHalfTheViewFromItsEnd) {
    list->setBounceEnabled(true);
    list->setInnerContainerPosition({0, -1000});
    // The top is at -950, so -1000 asks for 50 too far, and the list grants 25, half of its view.
    // The frames that follow give it time to spring back.
    EXPECT_EQ(list->getHowMuchOutOfBoundaryVertical(), 25);
    frames(62);
    EXPECT_FALSE(list->isOutOfBoundary());
    EXPECT_EQ(shown(), "0 1 2 3 4 ");
}

TEST_F(RecyclingListTest, sliderAndListFollowWhicheverWasTouchedLast) {
    // The ball is 40 wide on a bar of 200 and its middle stays 20 away from either end. Percents
    // therefore run from 10 at the top of the list to 90 at its bottom.
    EXPECT_EQ(slider->getPercent(), 10);
    press({100, 5});
    EXPECT_LT(slider->getPercent(), 20) << "it glides";
    // 220 lies beyond the bar's end, so the ball stops at 90 and the list at its last panels.
    drag({220, 5});
    lift({220, 5});
    frames(30);
    EXPECT_EQ(slider->getPercent(), 90);
    EXPECT_FALSE(slider->isAutoScrolling());
    EXPECT_EQ(shown(), "95 96 97 98 99 ");

    MouseEvent wheel;
    wheel.kind = MouseEvent::Kind::Scroll;
    wheel.location = {100, 60};
    // From the bottom, the list has to go back 475, half of its 950, to bring the slider to 10 +
    // 80 * 0.5 = 50. The wheel's 47.5 thus counts tenfold.
    wheel.scroll = {0, 47.5f};
    stage->events().dispatchMouse(wheel);
    frames(30);
    EXPECT_EQ(slider->getPercent(), 50);

    // The finger on the list has to end this movement towards 90. Dragging up by 250 takes the
    // list from 475 to 725 of 950, and 10 + 80 * 725 / 950 is 71 when rounded down.
    slider->startAutoScroll(90, 10);
    press({100, 50});
    drag({100, 50 + 250});
    lift({100, 50 + 250});
    frames(60);
    EXPECT_EQ(slider->getPercent(), 71);
}

TEST_F(RecyclingListTest, theSliderCreepsJustPastItsTargetAndNotToTheEnds) {
    slider->setPercent(60);
    slider->startAutoMoveSlider(20, 1);
    frames(30);
    // The ball is still moving here, so its place is checked only roughly.
    EXPECT_NEAR(slider->getPercent(), 34, 5);
    frames(60);
    // It comes to rest one percent past its target of 20. Upwards, the target of 100 lies outside
    // the ball's range, and it rests at 88, short of the end at 90.
    EXPECT_EQ(slider->getPercent(), 19);
    slider->startAutoMoveSlider(100, 1);
    frames(90);
    EXPECT_EQ(slider->getPercent(), 88);
}

TEST_F(GameWidgetTest, aListStuckAtItsEndWaitsForTheFingerToComeBack) {
    const auto list = put(NotRestrictedScrollView::create(), {0, 0, 200, 100});
    list->setInnerContainerSize({200, 120});
    list->setBounceEnabled(true);
    list->setStuckCompensationMoveEnable(true);
    std::string heard;
    // Each event adds its number, so one that is lost, repeated or out of order changes the
    // string.
    list->setScrollEventHandler([&](Touch*, NotRestrictedScrollView::eScrollEvent event) { heard += std::to_string(event); });
    press({100, 60});
    drag({100, 58});
    // The list is stuck from the finger's place at 58 on. Going down to 20 and back to 55 does not
    // reach that place again, so the list must not move; 65 passes it.
    const float stuckAt = list->getInnerContainerPosition().y;
    drag({100, 20});
    drag({100, 55});
    EXPECT_EQ(list->getInnerContainerPosition().y, stuckAt);
    drag({100, 65});
    lift({100, 65});
    EXPECT_EQ(heard, "133325");
}

TEST_F(GameWidgetTest, aRingFillsClockwiseAndEachFillEndsWithItsOwnCallback) {
    const auto disc = put(make<BDrawNode>(), {0, 0, 100, 100});
    disc->setDrawColor({1, 1, 1, 1});
    const auto spark = put(Node::create(), {});
    CircleProgressBarController ring(disc.get(), 90);
    ring.setAnimNode(spark.get());
    std::string ended;
    // Callbacks are not replaced by later ones: they wait in line and each finished fill takes the
    // next. When the fill to 0.25 is done, only the first has run, and the spark is a quarter
    // round from the top, at the right edge.
    ring.setFinishCallback([&] { ended += "first "; });
    ring.setFinishCallback([&] { ended += "second "; });
    ring.setProgress(0.25f, true);
    ring.setProgress(0.9f, true);
    frames(14);
    EXPECT_EQ(ended, "");
    frames(3);
    EXPECT_EQ(ended, "first ");
    EXPECT_LT(spark->getPosition().distance({100, 50}), 0.01f);

    const auto filledAt = [&](int x, int y) { return colorAt(picture(), x, y).r > 200; };
    ring.setProgress(0.15f, false);
    // 0.15 of a turn is 54 degrees from the top. Seen from the middle at 50, 50, the point 60, 85
    // lies at about 16 degrees and is filled, while 40, 85 lies at about 344 and is not.
    EXPECT_TRUE(filledAt(60, 85) && !filledAt(40, 85));
    // This point is at 225 degrees, outside the filled part, yet it is filled when the memories
    // are at their highest level. The test takes that level from the manager instead of assuming
    // it.
    EXPECT_EQ(filledAt(25, 25), MemoriesManager::getInstance().getMemoriesProgress().isMaxLevel());
    ring.setProgress(1, true);
    frames(70);
    EXPECT_EQ(ended, "first second ");
    // The last point is at about 333 degrees, so it is filled only when the ring is all but
    // closed.
    EXPECT_TRUE(filledAt(75, 75) && filledAt(25, 25) && filledAt(35, 80));
}

// A track of a single action, whose key in the map equals its actId. It lasts 0.2, and the 20
// frames that the button tests wait are enough for it to end.
BGDTrack fadeTo(int opacity) {
    sBGDActionInfo fade;
    fade.actId = 1;
    fade.actionType = fade.intTypeId = AT_FADE_TO;
    fade.params = {{AT_FINITE_TIME, {{0, 0.2f}}}, {AT_FADE_TO, {{0, opacity}}}};
    return {{1, fade}};
}

TEST_F(GameWidgetTest, aButtonsLooksFadeIntoEachOther) {
    const auto button = put(make<StatesReplacementButton>(), {0, 0, 100, 100});
    for (const char* id : {"NORMAL", "CLICKED"}) {
        const auto look = Scale9Sprite::createWithFrame(whiteFrame(100, 100));
        look->setCustomID(id);
        BGDHelper::getModuleActionTracks(look.get(), true)->setActionsTracksMap({{"show", fadeTo(255)}, {"hide", fadeTo(0)}});
        button->addChild(look);
    }
    // Looks are children known by their custom id. They have to be added, with their ids, before
    // this call, after which getLook finds them.
    button->onNodeSetup();
    const Node &normal = *button->getLook(Button::Normal), &clicked = *button->getLook(Button::Pressed);
    EXPECT_TRUE(normal.isVisible() && !clicked.isVisible());

    press({50, 50});
    frames(20);
    EXPECT_EQ(button->getCurrentState(), StatesReplacementButton::CLICKED);
    EXPECT_TRUE(clicked.isVisible() && normal.getOpacity() == 0);
    lift({50, 50});
    // Both are in sight right after the lift, since one fades in while the other fades out.
    EXPECT_TRUE(normal.isVisible() && clicked.isVisible());
    frames(20);
    EXPECT_TRUE(normal.getOpacity() == 255 && !clicked.isVisible());

    button->setCustomSwitchLogic(true);
    // With its own switching turned off, the button leaves its state alone when it is pressed.
    press({50, 50});
    EXPECT_EQ(button->getCurrentState(), StatesReplacementButton::NORMAL);
}

TEST_F(GameWidgetTest, aButtonWithoutAPressedLookStaysInSightWhileItIsHeld) {
    const auto button = put(make<StatesReplacementButton>(), {0, 0, 100, 100});
    const auto look = Scale9Sprite::createWithFrame(whiteFrame(100, 100));
    look->setCustomID("NORMAL");
    button->addChild(look);
    button->onNodeSetup();
    press({50, 50});
    frames(20);
    EXPECT_TRUE(look->isVisible());
    lift({50, 50});

    // Unless the view has it sink.
    BGDHelper::getModuleActionTracks(look.get(), true)->setActionsTracksMap({{"show", fadeTo(255)}, {"hide", fadeTo(120)}});
    press({50, 50});
    frames(20);
    // No other look takes over, so the normal one plays its hide track and still stays visible, at
    // the 120 where that track ends.
    EXPECT_TRUE(look->isVisible() && look->getOpacity() == 120);
    lift({50, 50});
    frames(20);
    EXPECT_EQ(look->getOpacity(), 255);
}

// --- Rich text

class RichTextTest : public GameWidgetTest {
protected:
    // formatText must come last: it breaks the text into lines, for which the face, size, corner
    // and width have to be known. Turning setSizeFromContent off keeps the given width as the
    // limit. Whether the markup was read without error is left in wellFormed.
    RefPtr<WideRichText> wrapped(const std::string& markup, float width, Vec2 corner = {}) {
        const auto text = WideRichText::create();
        text->setFontFace("fonts/NotoSans-Regular.ttf");
        text->setFontSize(20);
        text->setWrapTopLeftRectSize(corner);
        wellFormed = text->initWithXML(markup);
        put(text, {0, 0, width, 100})->setSizeFromContent(false);
        text->formatText();
        return text;
    }
    // A child that is no Label makes the cast throw std::bad_cast.
    static Label& piece(WideRichText& text, size_t index) { return dynamic_cast<Label&>(*text.getChildren().at(index)); }
    // Lines end in "|"; those that begin further right, in ">".
    static std::string linesOf(WideRichText& text) {
        std::string lines;
        for (size_t i = 0; i < text.getChildren().size(); ++i) {
            const Label& label = piece(text, i);
            // A piece that stands at another height than the one before it begins a line. The
            // pieces "see ", "the" and "harbour map", the last one lower, give "see the|harbour
            // map".
            const bool newLine = i == 0 || label.getPositionY() != piece(text, i - 1).getPositionY();
            lines += std::string(newLine && i > 0 ? "|" : "") + (newLine && label.getPositionX() > 0 ? ">" : "") + label.getString();
        }
        return lines;
    }

    bool wellFormed = false;
};

TEST_F(RichTextTest, wrapsAtSpacesAndAroundItsCorner) {
    // The zero width space is a place to break just as a space is. A corner 40 high pushes two
    // lines to the right, and the third begins at the edge again. Where the corner is wider than
    // the text itself, each of those two lines still takes a word.
    const struct { const char* markup; float width; Vec2 corner; const char* lines; } cases[] = {
        {"alpha beta gamma", 120, {}, "alpha beta|gamma"},
        {"alpha\u200Bbeta\u200Bgamma", 120, {}, "alpha\u200Bbeta|gamma"},
        {"a <i>incomprehensibilities</i> b", 120, {}, "a |incomprehensibilities| b"},
        {"one<br/>two", 120, {}, "one|two"},
        {"a\n\n<i>b</i> c", 120, {}, "a||b c"},
        {"Tom & Anna <3", 120, {}, "Tom & Anna|<3"},
        {"alpha beta gamma alpha beta", 120.1f, {40.3f, 40}, ">alpha|>beta|gamma|alpha beta"},
        {"alpha beta gamma", 120, {300, 40}, ">alpha|>beta|gamma"},
    };
    for (const auto& c : cases) EXPECT_EQ(linesOf(*wrapped(c.markup, c.width, c.corner)), c.lines);

    const auto letters = wrapped("mmmmmmmm", 60);
    letters->setWrapMode(WideRichText::WRAP_PER_CHAR);
    // formatText is not called after the change of mode, so asking for the height has to lay the
    // text out anew.
    EXPECT_EQ(letters->getWideRichTextHeight(), 3 * piece(*letters, 0).getContentSize().height);
    EXPECT_EQ(linesOf(*letters), "mmm|mmm|mm");
}

TEST_F(RichTextTest, stylesNestAndEndWithTheirTags) {
    // Descriptions are set on the class, not on one text, so this one is removed again below to
    // keep it from other tests.
    WideRichText::setTagDescription("clue", true, [](const Value::Map&) {
        return std::pair(Value::Map{{WideRichText::KEY_FONT_COLOR_STRING, "#abc"}}, RefPtr<WideRichElement>());
    });
    const auto text = wrapped(R"(<b><font color="#ff0000"><i>a</i><font>b</font></font></b><big><small><clue>c</clue></small><odd>d</odd></big>)"
                              R"(<u><del><glow><shadow>e</shadow></glow></del></u><img/><a>f</a><b>g</i>h)", 1000);
    WideRichText::removeTagDescription("clue");
    // The last bold element is closed by the wrong tag. What was read before the mistake is kept,
    // and the h after it is dropped.
    EXPECT_FALSE(wellFormed);
    ASSERT_EQ(linesOf(*text), "abcdefg");
    const Label &a = piece(*text, 0), &b = piece(*text, 1), &c = piece(*text, 2), &d = piece(*text, 3), &e = piece(*text, 4), &f = piece(*text, 5);
    EXPECT_TRUE(a.isItalic() && !b.isItalic());
    // Bold shows as an outline in the colour of the text. The inner font element names no colour,
    // so the red of the outer one goes on.
    EXPECT_TRUE(b.getOutline() > 0 && b.getOutlineColor() == Color4(255, 0, 0) && b.getLetterSpacing() == 5);
    // Big makes 20 into 25 and small inside it brings that back to 20. The short colour #abc
    // doubles its digits to aa, bb and cc, which are 170, 187 and 204.
    EXPECT_TRUE(c.getOutline() == 0 && c.getFontSize() == 20 && c.getColor() == (Color3{170, 187, 204}));
    EXPECT_TRUE(d.getFontSize() == 25 && d.getColor() == Color3());
    EXPECT_TRUE(e.isUnderline() && e.isStrikeThrough() && e.hasGlow() && e.hasShadow());
    // A link without an address gets no link colour or underline.
    EXPECT_TRUE(!f.isUnderline() && !f.hasGlow() && f.getColor() == Color3());
}

TEST_F(RichTextTest, aLinkReportsItsAddressOnEachOfItsLinesWhileItIsThere) {
    const auto text = wrapped(R"(see <a href="https://example.org">the harbour map</a>)", 135);
    ASSERT_EQ(linesOf(*text), "see the|harbour map");
    EXPECT_EQ(piece(*text, 1).getColor(), (Color3{0, 0, 255}));
    std::string opened;
    text->setOpenUrlHandler([&](const std::string& url) { opened += url + " "; });
    // The places are taken beforehand, because the pieces are no longer there to be asked once the
    // link is removed.
    const Vec2 places[] = {piece(*text, 0).getBoundingBox().center(), piece(*text, 1).getBoundingBox().center(), piece(*text, 2).getBoundingBox().center()};
    const auto tapAll = [&] {
        for (const Vec2 place : places) press(place), lift(place);
    };
    tapAll();
    // Element 1 is the whole link, though it is shown as two pieces. The two addresses heard come
    // from the first round of taps, one for each piece.
    text->removeElement(1);
    frames(1);
    tapAll();
    EXPECT_EQ(opened, "https://example.org https://example.org ");
}

TEST_F(RichTextTest, aLinkInAListOpensWhenItIsTappedAndNotWhenItIsScrolledOrClippedAway) {
    const auto list = put(ScrollView::create(), {0, 0, 200, 50});
    list->setInnerContainerSize({200, 100});
    const auto text = wrapped(R"(<a href="map">the harbour map</a>)", 200);
    // wrapped() has put the text into the scene, and a node has to leave its parent before it
    // joins the list.
    text->removeFromParent();
    list->addChild(text);
    int opened = 0;
    text->setOpenUrlHandler([&](const std::string&) { ++opened; });

    // The content is 100 high in a view of 50 and starts at its top, so it lies 50 lower in the
    // scene than its own coordinates say.
    const Vec2 link = piece(*text, 0).getBoundingBox().center() - Vec2(0, 50), scrolled = link + Vec2(0, 30);
    press(link), drag(link + Vec2(0, 1)), lift(link + Vec2(0, 1)); // no finger holds quite still
    EXPECT_EQ(opened, 1);
    press(link), drag(scrolled), lift(scrolled);
    frames(60);
    // The link has moved with the list to this place, but above the view's upper edge at 50, so a
    // tap on it must not count.
    press(scrolled), lift(scrolled);
    EXPECT_EQ(opened, 1);
}

} // namespace

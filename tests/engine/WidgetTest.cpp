#include "tests/engine/StageTest.h"

#include "engine/files/Files.h"
#include "engine/input/EventDispatcher.h"
#include "engine/input/TextInput.h"
#include "engine/render/Program.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

#include <filesystem>

using namespace engine;

namespace {

class WidgetTest : public StageTest {
protected:
    WidgetTest() {
        // For the fonts.
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        Files::get().setPackageFolder((program / "test-data").string());
        Files::get().resetSearchPaths();
    }

    void touch(TouchPhase phase, Vec2 place) {
        stage->events().touch(phase, 0, place);
        frames(1);
    }
    void press(Vec2 place) { touch(TouchPhase::Began, place); }
    void drag(Vec2 place) { touch(TouchPhase::Moved, place); }
    void lift(Vec2 place) { touch(TouchPhase::Ended, place); }
    void tap(Vec2 place) {
        press(place);
        lift(place);
    }

    // A plain picture of some size.
    Picture picture(const std::string& name, Color4 color, int width = 20, int height = 10) {
        std::vector<uint8_t> pixels;
        for (int i = 0; i < width * height; ++i) pixels.insert(pixels.end(), {color.r, color.g, color.b, color.a});
        auto texture = Texture::create(pixels.data(), PixelFormat::RGBA8888, width, height);
        stage->frames().add(name, SpriteFrame::create(texture, Rect(0, 0, float(width), float(height))));
        return Picture::frame(name);
    }

    template <class W> RefPtr<W> put(RefPtr<W> widget, Vec2 place = {100, 50}) {
        widget->setPosition(place);
        scene->addChild(widget);
        return widget;
    }

    // A widget of 40 x 20 that notes the phases it hears, and "c" for a click.
    RefPtr<Widget> noting(Node& parent, Vec2 place = {100, 50}) {
        auto widget = Widget::create();
        widget->setContentSize({40, 20});
        widget->setPosition(place);
        widget->setTouchEnabled(true);
        widget->setTouchCallback([this](Widget&, TouchPhase phase) { heard += std::to_string(static_cast<int>(phase)); });
        widget->setClickCallback([this](Widget&) { heard += "c"; });
        parent.addChild(widget);
        return widget;
    }
    std::string told() { return std::exchange(heard, {}); }

    std::string heard;
    const Color4 black{0, 0, 0}, red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255};
};

TEST_F(WidgetTest, whatAPressComesTo) {
    auto widget = noting(*scene);
    const Vec2 on(100, 50), off(150, 50);
    const struct { const char* name; std::vector<Vec2> way; const char* heard; } cases[] = {
        {"tap", {on, on}, "02c"},
        {"lifted elsewhere", {on, off, off}, "013"},
        {"there and back", {on, off, on, on}, "0112c"},
        {"from elsewhere", {off, on, on}, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        press(c.way.front());
        for (size_t i = 1; i + 1 < c.way.size(); ++i) drag(c.way[i]);
        lift(c.way.back());
        EXPECT_EQ(told(), c.heard);
        EXPECT_FALSE(widget->isHighlighted());
    }
    // On its own plane, however it is turned and tipped.
    widget->setRotation(90);
    widget->setTilt(60);
    tap({100, 65});
    EXPECT_EQ(told(), "02c");
    tap({106, 50});
    EXPECT_EQ(told(), "");
}

TEST_F(WidgetTest, whatCantBeSeenCantBePressed) {
    auto window = put(Layout::create(), {0, 0}), row = Layout::create();
    window->setContentSize({200, 100});
    window->addChild(row);
    auto widget = noting(*row);
    const struct { const char* name; std::function<void(bool)> toggle; bool deaf = false; } cases[] = {
        {"the widget is hidden", [&](bool on) { widget->setVisible(!on); }},
        {"its window is hidden", [&](bool on) { window->setVisible(!on); }},
        {"it is disabled", [&](bool on) { widget->setEnabled(!on); }},
        {"its window is disabled", [&](bool on) { window->setEnabled(!on); }},
        {"it is scaled to nothing", [&](bool on) { row->setScale(on ? 0 : 1); }},
        {"it is clipped away", [&](bool on) {
             window->setClippingEnabled(on);
             window->setContentSize({on ? 50.0f : 200.0f, 100});
         }},
        {"its touches are off", [&](bool on) { widget->setTouchEnabled(!on); }, true},
        {"it is paused", [&](bool on) { on ? widget->pause() : widget->resume(); }, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.toggle(true);
        tap({100, 50});
        EXPECT_EQ(told(), "");
        c.toggle(false);
        tap({100, 50});
        EXPECT_EQ(told(), "02c");
        // What goes on under the finger is no click.
        press({100, 50});
        c.toggle(true);
        lift({100, 50});
        EXPECT_EQ(told(), c.deaf ? "0" : "03");
        EXPECT_FALSE(widget->isHighlighted());
        c.toggle(false);
    }
    widget->setClickCallback([&](Widget& clicked) {
        clicked.removeFromParent();
        widget = nullptr;
    });
    tap({100, 50});
    EXPECT_EQ(widget, nullptr);
}

TEST_F(WidgetTest, theLookFollowsTheState) {
    struct Looker : Widget {
        std::string looks;
        void onPressStateChangedToNormal() override { looks += "n"; }
        void onPressStateChangedToPressed() override { looks += "p"; }
        void onPressStateChangedToDisabled() override { looks += "d"; }
    };
    auto widget = put(make<Looker>());
    widget->setContentSize({40, 20});
    widget->setTouchEnabled(true);
    widget->setEnabled(true);
    press({100, 50});
    drag({190, 50});
    drag({100, 50});
    lift({100, 50});
    EXPECT_EQ(std::exchange(widget->looks, {}), "pnpn");
    widget->setEnabled(false);
    widget->setHighlighted(true);
    widget->setEnabled(true);
    widget->setBright(false);
    widget->setHighlighted(false);
    widget->setBright(true);
    EXPECT_EQ(widget->looks, "dpdn");
}

TEST_F(WidgetTest, buttonsShowTheirPictures) {
    auto button = put(Button::create(picture("normal", red), picture("pressed", green, 30, 10)));
    ASSERT_TRUE(button);
    EXPECT_EQ(button->getContentSize(), Size(20, 10));
    EXPECT_EQ(colorAt(StageTest::picture(), 100, 50), red);
    button->setProgramState(RefPtr<ProgramState>(ProgramCache::get().builtInState(BuiltInProgram::Plain)));
    EXPECT_NE(colorAt(StageTest::picture(), 100, 50), red);
    button->resetShaderProgram();
    EXPECT_EQ(colorAt(StageTest::picture(), 100, 50), red);
    // Pictures keep their own size until the button is given one.
    press({100, 50});
    EXPECT_EQ(colorAt(StageTest::picture(), 113, 50), green);
    lift({100, 50});
    button->setScale9Enabled(true);
    button->setContentSize({60, 40});
    EXPECT_EQ(colorAt(StageTest::picture(), 128, 65), red);
    button->setContentSize({50, 40});
    EXPECT_EQ(colorAt(StageTest::picture(), 128, 65), black);

    // Without a picture of its own a disabled button is grey.
    button->setEnabled(false);
    const Color4 grey = colorAt(StageTest::picture(), 100, 50);
    EXPECT_EQ(grey.r, grey.g);
    EXPECT_GT(grey.r, 0);
    button->setPicture(Button::Disabled, picture("disabled", blue));
    EXPECT_EQ(colorAt(StageTest::picture(), 100, 50), blue);
    button->setEnabled(true);
    button->setOpacity(0);
    EXPECT_EQ(colorAt(StageTest::picture(), 100, 50), black);
    button->setOpacity(255);

    // A sprite from among the children takes a look's place, as large as it was laid out.
    auto sprite = Scale9Sprite::createWithFrameName("disabled");
    sprite->setContentSize({80, 30});
    sprite->setScale(0.5f);
    button->addChild(sprite);
    button->setScale9Enabled(false);
    button->replaceLook(Button::Normal, sprite);
    EXPECT_TRUE(button->getChildren().empty());
    EXPECT_EQ(button->getContentSize(), Size(40, 15));
    EXPECT_EQ(colorAt(StageTest::picture(), 118, 56), blue);

    EXPECT_EQ(Button::create(Picture::frame("missing")), nullptr);
}

TEST_F(WidgetTest, pressedButtonsGrowWithTheirTitle) {
    auto button = put(Button::create(picture("normal", red)));
    button->setPressedZoomEnabled(true);
    button->setZoomScale(0.5f);
    button->setTitle("Go");
    press({100, 50});
    frames(10);
    EXPECT_FLOAT_EQ(button->getLook(Button::Normal)->getScale(), 1.5f);
    EXPECT_FLOAT_EQ(button->getTitleLabel().getScale(), 1.5f);
    lift({100, 50});
    frames(10);
    EXPECT_FLOAT_EQ(button->getLook(Button::Normal)->getScale(), 1);
    // A click that closes the window leaves no large button for the next time.
    button->setClickCallback([](Widget& clicked) { clicked.removeFromParent(); });
    press({100, 50});
    frames(10);
    lift({100, 50});
    EXPECT_FLOAT_EQ(button->getLook(Button::Normal)->getScale(), 1);
}

TEST_F(WidgetTest, sizesAreOwnOrGiven) {
    auto parent = put(Layout::create(), {0, 0});
    parent->setContentSize({200, 100});
    auto view = ImageView::create(picture("red", red));
    parent->addChild(view);
    view->setContentSize({50, 50});
    EXPECT_EQ(view->getContentSize(), Size(20, 10));
    view->setSizeFromContent(false);
    EXPECT_EQ(view->getContentSize(), Size(50, 50));

    auto text = Text::create("one two", "Arial", 20);
    const Size line = text->getContentSize();
    text->setString("one two three");
    EXPECT_GT(text->getContentSize().width, line.width);
    text->setSizeFromContent(false);
    text->setContentSize({line.width, line.height * 3});
    EXPECT_EQ(text->getLabel().getLineCount(), 2);
}

TEST_F(WidgetTest, checkBoxesChangeWithEveryTap) {
    auto box = put(CheckBox::create(picture("box", red, 40, 40), picture("cross", green)));
    std::string changes;
    box->setSelectionCallback([&](CheckBox&, bool selected) { changes += selected ? "+" : "-"; });
    EXPECT_EQ(colorAt(StageTest::picture(), 100, 50), red);
    tap({100, 50});
    EXPECT_EQ(colorAt(StageTest::picture(), 100, 50), green);
    tap({115, 65});
    EXPECT_EQ(changes, "+-");
    box->setSelected(true);
    box->setSizeFromContent(false);
    box->setContentSize({80, 80});
    EXPECT_EQ(changes, "+-");
    // The cross grows with its box.
    EXPECT_EQ(colorAt(StageTest::picture(), 118, 50), green);
    EXPECT_EQ(colorAt(StageTest::picture(), 135, 50), red);
}

TEST_F(WidgetTest, slidersFollowTheFinger) {
    auto slider = put(Slider::create());
    slider->setPicture(Slider::Bar, picture("bar", red));
    slider->setPicture(Slider::Progress, picture("progress", green));
    slider->setPicture(Slider::Ball, picture("ball", blue, 10, 10));
    slider->setContentSize({100, 10});
    std::string events;
    slider->setEventCallback([&](Slider& s, SliderEvent event) { events += std::to_string(static_cast<int>(event)) + "@" + std::to_string(s.getPercent()) + " "; });
    press({80, 50});
    drag({190, 50});
    lift({190, 50});
    EXPECT_EQ(events, "1@0 0@30 0@100 ");
    slider->setPercent(40);
    const Image image = StageTest::picture();
    EXPECT_EQ(colorAt(image, 60, 50), green);
    EXPECT_EQ(colorAt(image, 90, 50), blue);
    EXPECT_EQ(colorAt(image, 120, 50), red);
    slider->setMaxPercent(20);
    EXPECT_EQ(slider->getPercent(), 20);
    EXPECT_FLOAT_EQ(slider->getPercentAt({75, 50}), 5);
    press({75, 50});
    slider->setEnabled(false);
    drag({125, 50});
    EXPECT_EQ(slider->getPercent(), 5);
}

TEST_F(WidgetTest, loadingBarsFillFromEitherEnd) {
    auto bar = put(LoadingBar::create(picture("bar", red, 100, 10), 25));
    const struct { bool sliced; LoadingBar::Direction from; float percent; Color4 left, middle, right; } cases[] = {
        {true, LoadingBar::Direction::Left, 25, red, black, black},
        {true, LoadingBar::Direction::Right, 25, black, black, red},
        {false, LoadingBar::Direction::Left, 60, red, red, black},
        {false, LoadingBar::Direction::Right, 60, black, red, red},
        {false, LoadingBar::Direction::Left, 100, red, red, red},
        {true, LoadingBar::Direction::Left, 0, black, black, black},
    };
    for (const auto& c : cases) {
        bar->setScale9Enabled(c.sliced);
        bar->setDirection(c.from);
        bar->setPercent(c.percent);
        const Image image = StageTest::picture();
        SCOPED_TRACE(c.percent);
        EXPECT_EQ(colorAt(image, 55, 50), c.left);
        EXPECT_EQ(colorAt(image, 100, 50), c.middle);
        EXPECT_EQ(colorAt(image, 145, 50), c.right);
    }

    // Cut off its empty borders, a picture lies close to others.
    const std::vector<Color4> sheet{red, green, red};
    auto texture = Texture::create(sheet.data(), PixelFormat::RGBA8888, 3, 1);
    texture->setFilter(Filter::Nearest);
    stage->frames().add("trimmed", SpriteFrame::create(texture, Rect(1, 0, 1, 1), false, {}, {3, 1}));
    bar->setPicture(Picture::frame("trimmed"));
    bar->setScale9Enabled(false);
    bar->setScale(20);
    for (const auto& [percent, middle] : {std::pair(30.0f, black), {60.0f, green}}) {
        bar->setPercent(percent);
        const Image image = StageTest::picture();
        EXPECT_EQ(colorAt(image, 80, 50), black);
        EXPECT_EQ(colorAt(image, 100, 50), middle);
        EXPECT_EQ(colorAt(image, 120, 50), black);
    }
}

TEST_F(WidgetTest, layoutsCutTheirChildrenOff) {
    auto layout = put(Layout::create(), {100, 50});
    layout->setContentSize({40, 40});
    layout->setBackground(Layout::Background::Solid);
    layout->setBackgroundColor({0, 0, 255});
    auto child = ImageView::create(picture("red", red, 100, 10));
    layout->addChild(child);
    EXPECT_EQ(colorAt(StageTest::picture(), 60, 50), red);
    layout->setClippingEnabled(true);
    EXPECT_EQ(colorAt(StageTest::picture(), 60, 50), black);
    EXPECT_EQ(colorAt(StageTest::picture(), 110, 53), red);
    EXPECT_EQ(colorAt(StageTest::picture(), 110, 70), blue);
    layout->setContentSize({1e10f, 40});
    EXPECT_EQ(colorAt(StageTest::picture(), 110, 53), red);
    EXPECT_EQ(colorAt(StageTest::picture(), 110, 95), black);
    layout->setContentSize({40, 40});
    // A stencil turns with the layout.
    layout->setRotation(45);
    EXPECT_EQ(colorAt(StageTest::picture(), 101, 70), black);
    layout->setClippingType(Layout::ClippingType::Scissor);
    EXPECT_EQ(colorAt(StageTest::picture(), 110, 42), red);
}

TEST_F(WidgetTest, aLayoutsPictureLiesOnItsColor) {
    auto layout = put(Layout::create(), {100, 50});
    layout->setContentSize({40, 40});
    layout->setBackground(Layout::Background::Solid);
    layout->setBackgroundColor({0, 0, 255});
    ASSERT_TRUE(layout->setBackgroundPicture(picture("red", red, 40, 40)));
    for (const bool clipping : {false, true}) {
        layout->setClippingEnabled(clipping);
        EXPECT_EQ(colorAt(StageTest::picture(), 120, 70), red);
    }
}

TEST_F(WidgetTest, fieldsAreWrittenIn) {
    auto field = put(TextField::create("name?", "Arial", 20));
    std::string events;
    field->setEventCallback([&](TextField&, TextFieldEvent event) { events += std::to_string(static_cast<int>(event)); });
    field->setTouchArea({120, 40});
    field->setMaxLength(3);
    field->setMaxLengthEnabled(true);
    TextInput& keyboard = TextInput::get();
    tap({45, 35});
    keyboard.insert("é");
    keyboard.insert("bcd");
    keyboard.insert("x");
    EXPECT_EQ(field->getString(), "ébc");
    for (int i = 0; i < 4; ++i) keyboard.key(KeyCode::Backspace);
    EXPECT_EQ(field->getString(), "");
    keyboard.key(KeyCode::Enter);
    EXPECT_EQ(events, "022333");
    // A tap elsewhere ends it, though it is kept from others there.
    auto other = noting(*scene, {100, 90});
    tap({100, 90});
    EXPECT_EQ(events, "0223331");
    EXPECT_EQ(told(), "02c");
    field->attachKeyboard();
    field->removeFromParent();
    EXPECT_EQ(keyboard.target(), nullptr);
}

TEST_F(WidgetTest, aFieldThatLosesTheKeyboardMayCloseTheNext) {
    const auto field = put(TextField::create("name?", "Arial", 20));
    TextField* next = nullptr;
    scene->addChild(next = TextField::create("age?", "Arial", 20).get());
    field->attachKeyboard();
    field->setEventCallback([&](TextField&, TextFieldEvent) { next->removeFromParent(); });
    next->attachKeyboard();
    EXPECT_EQ(TextInput::get().target(), nullptr);
}

TEST_F(WidgetTest, clonesDoWhatTheirModelsDo) {
    auto text = Text::create("drag me", "Arial", 20);
    text->setCustomID("element");
    text->setTextColor(red);
    text->setScale(2);
    text->addChild(Button::create(picture("normal", green)));
    noting(*text);
    auto copy = refCast<Text>(text->clone());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->getString(), "drag me");
    EXPECT_EQ(copy->getCustomID(), "element");
    EXPECT_EQ(copy->getTextColor(), red);
    EXPECT_EQ(copy->getContentSize(), text->getContentSize());
    EXPECT_EQ(copy->getScale(), 2);
    ASSERT_EQ(copy->getChildren().size(), 2u);
    EXPECT_TRUE(refCast<Button>(copy->getChildren()[0]));

    auto list = ScrollView::create();
    list->setContentSize({50, 50});
    list->setInnerContainerSize({50, 300});
    list->addChild(text);
    list->jumpToBottom();
    auto second = refCast<ScrollView>(list->clone());
    EXPECT_EQ(second->getChildren().size(), 1u);
    EXPECT_EQ(second->getInnerContainerPosition(), Vec2(0, 0));
    EXPECT_EQ(second->getInnerContainerSize(), Size(50, 300));
}

} // namespace

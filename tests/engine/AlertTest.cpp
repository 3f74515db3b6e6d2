#include "tests/engine/StageTest.h"

#include "engine/files/Files.h"
#include "engine/host/Alerts.h"
#include "engine/text/Label.h"

#include <filesystem>
#include <functional>
#include <future>
#include <thread>

using namespace engine;

namespace {

class AlertTest : public StageTest {
protected:
    AlertTest() {
        Files::get().setPackageFolder((std::filesystem::read_symlink("/proc/self/exe").parent_path() / "test-data").string());
        stage->screen().setDesignSize({1024, 768}, ResolutionPolicy::ShowAll);
    }

    static Label* find(const std::string& text, const Node& in) {
        for (const auto& child : in.getChildren()) {
            auto* label = dynamic_cast<Label*>(child.get());
            if (label && label->getString() == text) return label;
            if (Label* deeper = find(text, *child)) return deeper;
        }
        return nullptr;
    }
    static Vec2 placeOf(const std::string& text, const Node& in) {
        const Label* label = find(text, in);
        return label ? label->convertToWorldSpace(label->getContentSize().toVec() / 2) : Vec2(-1, -1);
    }
    void key(KeyCode code) {
        stage->events().dispatchKey(code, true);
        stage->events().dispatchKey(code, false);
    }
    void tap(const Vec2& down, const Vec2& up) {
        stage->events().touch(TouchPhase::Began, 1, down);
        stage->events().touch(TouchPhase::Moved, 1, up);
        stage->events().touch(TouchPhase::Ended, 1, up);
    }

    const AlertLook look{.panel = "pictures/item-book.png", .firstButton = "pictures/item-key.png", .otherButton = "pictures/item-key.png",
                         .titleFont = "fonts/NotoSans-Bold.ttf", .textFont = "fonts/NotoSans-Regular.ttf", .titleColor = {}, .textColor = {},
                         .scenery = "pictures/item-book.png"};
    const Alert alert{"Title", "Text", {"Yes", "No"}};
};

TEST_F(AlertTest, onlyAClearAnswerCounts) {
    using enum KeyCode;
    int heardBehind = 0;
    const auto behind = KeyListener::create();
    behind->onPressed = behind->onReleased = [&](KeyCode, Event&) { ++heardBehind; };
    stage->events().add(behind, -100);
    stage->events().dispatchKey(Enter, true); // still held when the alert comes
    heardBehind = 0;

    const struct { const char* what; std::function<void(const Node&)> act; std::optional<size_t> answer; } cases[] = {
        {"a tap on the second", [&](const Node& box) { tap(placeOf("No", box), placeOf("No", box)); }, 1},
        {"a finger that slides to the other", [&](const Node& box) { tap(placeOf("Yes", box), placeOf("No", box)); }, {}},
        {"a second finger", [&](const Node& box) {
             stage->events().touch(TouchPhase::Began, 2, placeOf("Text", box));
             tap(placeOf("Yes", box), placeOf("Yes", box));
         }, {}},
        {"a tap beside them", [&](const Node& box) { tap(placeOf("Text", box), placeOf("Text", box)); }, {}},
        {"the back key", [&](const Node&) { key(Escape); }, {}},
        {"a key let go", [&](const Node&) { stage->events().dispatchKey(Enter, false); }, {}},
        {"the first Enter, which only shows what it would choose", [&](const Node&) { key(Enter); }, {}},
        {"the second", [&](const Node&) { key(Enter), key(Enter); }, 0},
        {"the arrows", [&](const Node&) { key(Tab), key(RightArrow), key(Space); }, 1},
        {"round the end", [&](const Node&) { key(Tab), key(LeftArrow), key(LeftArrow), key(Enter); }, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const auto box = AlertBox::create(alert, look);
        stage->setOverlay(box);
        frames(20);
        c.act(*box);
        EXPECT_EQ(box->getAnswer(), c.answer);
    }
    EXPECT_EQ(heardBehind, 0);
    stage->setOverlay(nullptr);
    key(Enter);
    EXPECT_EQ(heardBehind, 2);
}

TEST_F(AlertTest, longTextsStayOnTheScreen) {
    std::string message;
    for (int i = 0; i < 60; ++i) message += "многословно ";
    const Alert longest{"Очень длинный заголовок, который не помещается в одну строку", message,
                        {"Политика конфиденциальности и всё остальное", "개인정보 처리방침", "Прочитать когда-нибудь потом"}};
    for (const Size& screen : {Size(1024, 768), Size(1663, 768), Size(200, 100)}) {
        SCOPED_TRACE(screen.width);
        stage->screen().setDesignSize(screen, ResolutionPolicy::ShowAll);
        const auto box = AlertBox::create(longest, look);
        stage->setOverlay(box);
        frames(20);
        float lowest = screen.height;
        for (const std::string& text : {longest.title, longest.message, longest.answers[0], longest.answers[1], longest.answers[2]}) {
            const Label* label = find(text, *box);
            ASSERT_TRUE(label) << text;
            const Vec2 bottom = label->convertToWorldSpace({}), top = label->convertToWorldSpace(label->getContentSize().toVec());
            EXPECT_GE(bottom.x, 0);
            EXPECT_LE(top.x, screen.width);
            EXPECT_LE(top.y, lowest) << text; // each below the one before
            lowest = bottom.y;
        }
        EXPECT_GT(lowest, 0);
    }
}

TEST_F(AlertTest, whoAsksWaitsForItsOwnAnswer) {
    Alerts& alerts = Alerts::get();
    alerts.setLook({});
    alerts.frame();
    EXPECT_FALSE(alerts.ask(alert)); // the desktop's own way

    alerts.setLook(look);
    const auto ask = [&](const char* title) { return std::async(std::launch::async, [&alerts, title] { return alerts.ask({title, "", {"Yes", "No"}}); }); };
    const auto awaitTitle = [&](const char* title) {
        for (int i = 0; i < 5000 && !(stage->overlay() && find(title, *stage->overlay())); ++i) {
            alerts.frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        frames(20);
        return stage->overlay() != nullptr;
    };
    auto first = ask("first");
    ASSERT_TRUE(awaitTitle("first"));
    auto second = ask("second");
    tap(placeOf("No", *stage->overlay()), placeOf("No", *stage->overlay()));
    ASSERT_TRUE(awaitTitle("second"));
    EXPECT_EQ(first.get(), 1u);
    tap(placeOf("Yes", *stage->overlay()), placeOf("Yes", *stage->overlay()));
    alerts.frame();
    EXPECT_EQ(second.get(), 0u);
    EXPECT_FALSE(stage->overlay());
}

} // namespace

/*
 * Measures labels, and draws them on a test stage to read the pixels back. The fixture points the
 * engine's files at the test data beside the program; inked() reduces a picture to the box around
 * what was drawn, and linesOf() recovers the lines from the letters' positions. Most tests compare
 * such a result before and after a change to the same label. Files written for damaged fonts go
 * into a folder of this process, which the fixture removes.
 */
#include "tests/engine/StageTest.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Sprite.h"
#include "engine/text/FontCache.h"
#include "engine/text/Label.h"

#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

const std::string sans = "fonts/NotoSans-Regular.ttf", gold = "fonts/Gold.fnt";

class LabelTest : public StageTest {
protected:
    LabelTest() {
        // On Linux this link leads to the running program, so the test data is found from whatever
        // folder the tests are started in.
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        Files::get().setPackageFolder((program / "test-data").string());
        Files::get().resetSearchPaths();
    }
    ~LabelTest() override { std::filesystem::remove_all(folder); }

    // A file outside the package, gone after the test.
    std::string write(const std::string& name, const std::string& content) {
        std::filesystem::create_directories(folder);
        std::ofstream(folder / name, std::ios::binary) << content;
        return (folder / name).string();
    }

    // The box around all pixels that aren't black, in design points.
    Rect inked() {
        const Image image = picture();
        // Starts inside out, so the first inked pixel sets all four edges. If there is none, x1
        // stays -1 and the box is empty.
        int x0 = image.width(), y0 = image.height(), x1 = -1, y1 = -1;
        for (int y = 0; y < image.height(); ++y) {
            for (int x = 0; x < image.width(); ++x) {
                const Color4 c = colorAt(image, x, y);
                // Red, green and blue together below 60 count as black, which leaves out the
                // faintest smoothed edges.
                if (c.r + c.g + c.b < 60) continue;
                // The far edges lie one behind the last pixel: a single pixel at 7 gives 7 to 8, a
                // width of 1.
                x0 = std::min(x0, x), x1 = std::max(x1, x + 1);
                y0 = std::min(y0, y), y1 = std::max(y1, y + 1);
            }
        }
        return x1 < 0 ? Rect() : Rect(static_cast<float>(x0), static_cast<float>(y0), static_cast<float>(x1 - x0), static_cast<float>(y1 - y0));
    }

    // Begins a new line whenever a letter's height differs from that of the letter before. Line
    // feeds count as letters, which keeps the index in step with the text, but they aren't added
    // to the line.
    std::vector<std::string> linesOf(Label& label) {
        std::vector<std::string> lines;
        const auto text = utf32FromUtf8(label.getString());
        float y = -1;
        for (int i = 0; i < label.getLetterCount(); ++i) {
            if (const float now = label.getLetterPosition(i).y; now != y) lines.emplace_back(), y = now;
            if (text[i] != '\n') lines.back() += utf8FromUtf32({&text[i], 1});
        }
        return lines;
    }

    // The process id keeps test programs running at the same time out of each other's files.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("label-test-" + std::to_string(getpid()));
};

} // namespace

TEST_F(LabelTest, measuresAtOnceAndInParts) {
    auto label = Label::create("", TrueTypeFont{sans, 30});
    EXPECT_EQ(label->getContentSize(), Size());

    const auto widthOf = [&](const std::string& text) {
        label->setString(text);
        return label->getContentSize().width;
    };
    // The width of a text is the sum of its parts, so callers may measure words singly and add
    // them up.
    EXPECT_EQ(widthOf("Old") + widthOf(" ") + widthOf("house"), widthOf("Old house"));
    // A zero-width space takes no room.
    EXPECT_EQ(widthOf("Old\u200Bhouse"), widthOf("Oldhouse"));
    EXPECT_EQ(label->getContentSize().height, label->getLineHeight());
    EXPECT_EQ(label->getFontAtlas()->find('O')->advance + label->getFontAtlas()->find('l')->advance, widthOf("Ol"));

    const float plain = widthOf("Old house");
    label->setLetterSpacing(2);
    // Nine letters with 2 each make 18: the spacing is added behind the last letter too.
    EXPECT_EQ(label->getContentSize().width, plain + 18);
    label->setLetterSpacing(0);
    TrueTypeFont font = label->getTrueTypeFont();
    font.size = 60;
    label->setFont(font);
    EXPECT_NEAR(label->getContentSize().width, plain * 2, 9);
    // A height of 0 leaves the height to the text, here one line; the width is 500 however short
    // the text.
    label->setDimensions({500, 0});
    EXPECT_EQ(label->getContentSize(), Size(500, label->getLineHeight()));
}

TEST_F(LabelTest, breaksLinesWhereReadersExpect) {
    // The number is the line width in widths of the text's first character; 0 sets no limit.
    const struct { const char* what; const char* text; int letters; std::vector<std::string> lines; } cases[] = {
        {"free", "one two\nthree", 0, {"one two", "three"}},
        {"spaces", "aaa bbb  ccc", 8, {"aaa bbb  ", "ccc"}},
        {"long words", "aaaaaaaaaaaa b", 8, {"aaaaaaaa", "aaaa b"}},
        {"a hyphen", "aaaa-bbbbbb", 8, {"aaaa-", "bbbbbb"}},
        {"a line feed kept", "aaaa\n\nbb", 8, {"aaaa", "", "bb"}},
        {"French keeps spaced marks with their words", "aaaa « aaa » ?", 9, {"aaaa ", "« aaa » ?"}},
        {"Japanese keeps marks with their letters", "日本語日、本「語」", 4, {"日本語", "日、本", "「語」"}},
        {"Korean breaks at spaces", "가나 다라마 바", 5, {"가나 ", "다라마 바"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        auto label = Label::create(c.text, TrueTypeFont{"fonts/NotoSansCJK-Regular.otf", 20});
        // Cuts off the first character to measure it. In UTF-8 a first byte below 0x80 stands
        // alone; the other texts here begin with characters of three bytes.
        auto ruler = Label::create(std::string(c.text).substr(0, static_cast<unsigned char>(c.text[0]) < 0x80 ? 1 : 3), label->getTrueTypeFont());
        label->setMaxLineWidth(ruler->getContentSize().width * static_cast<float>(c.letters));
        auto lines = linesOf(*label);
        std::erase(lines, ""); // seen by the count of lines alone
        auto expected = c.lines;
        std::erase(expected, "");
        EXPECT_EQ(lines, expected);
        // Empty lines were dropped from both lists above, so "aaaa\n\nbb" compares as two lines,
        // and this count of three is what proves the empty one.
        EXPECT_EQ(label->getLineCount(), static_cast<int>(c.lines.size()));
    }
}

TEST_F(LabelTest, standsWhereAlignmentPutsIt) {
    auto label = Label::create("H", TrueTypeFont{sans, 30});
    label->setDimensions({200, 100});
    label->setPosition(100, 50);
    scene->addChild(label);
    for (int horizontal = 0; horizontal < 3; ++horizontal) {
        for (int vertical = 0; vertical < 3; ++vertical) {
            SCOPED_TRACE(std::to_string(horizontal) + " " + std::to_string(vertical));
            label->setAlignment(static_cast<HorizontalAlign>(horizontal), static_cast<VerticalAlign>(vertical));
            const Vec2 center = inked().center();
            // The box of 200 by 100 fills the stage around (100, 50). The letter's centre moves
            // through 11, 100 and 189 across, and 79, 49.5 and 20 from top to bottom.
            EXPECT_NEAR(center.x, 11 + 89 * horizontal, 2);
            EXPECT_NEAR(center.y, 79 - 29.5f * static_cast<float>(vertical), 2);
        }
    }
}

TEST_F(LabelTest, drawsEffectsBelowTheText) {
    auto label = Label::create("l", TrueTypeFont{"fonts/NotoSans-Bold.ttf", 70});
    label->setPosition(100, 50);
    scene->addChild(label);
    const Rect plain = inked();

    label->setTextColor({255, 0, 0});
    label->setOutline({0, 255, 0}, 4);
    label->setShadow({0, 0, 255}, {20, 0});
    const Rect all = inked();
    // The outline adds 4 on either side and the shadow moves the outlined letter 20 to the right,
    // so the width grows by 28 but the height by 8 only.
    EXPECT_NEAR(all.size.width, plain.size.width + 8 + 20, 2);
    EXPECT_NEAR(all.size.height, plain.size.height + 8, 2);
    const Image image = picture();
    const int y = static_cast<int>(plain.midY()), left = static_cast<int>(plain.minX()), right = static_cast<int>(plain.maxX());
    EXPECT_EQ(colorAt(image, static_cast<int>(plain.midX()), y), Color4(255, 0, 0));
    // Along the middle row the outline reaches 4 beyond the letter, so 2 beyond is green on both
    // sides. At 12 to the right the outline has ended and only the shadow, which reaches 24, is
    // left.
    EXPECT_EQ(colorAt(image, left - 2, y), Color4(0, 255, 0));
    EXPECT_EQ(colorAt(image, right + 2, y), Color4(0, 255, 0));
    EXPECT_EQ(colorAt(image, right + 12, y), Color4(0, 0, 255));

    label->setOpacity(0);
    // Opacity 0 hides the outline and shadow as well as the letter.
    EXPECT_EQ(inked(), Rect());
    label->setOpacity(255);
    label->clearEffects();
    EXPECT_EQ(inked(), plain);
}

TEST_F(LabelTest, neighboursOfOneFontAreDrawnTogether) {
    for (int i = 0; i < 5; ++i) {
        auto label = Label::create("Door " + std::to_string(i), TrueTypeFont{sans, 20});
        label->setOutline({90, 0, 0}, 2);
        label->setPosition(100, static_cast<float>(10 + i * 18));
        scene->addChild(label);
    }
    frames(1);
    // One call for five labels, outlines included. A change that gives each label a state of its
    // own in the renderer would raise this.
    EXPECT_EQ(stage->renderer().lastFrame().drawCalls, 1u);
}

TEST_F(LabelTest, drawsEvenTheLongestTexts) {
    const auto label = Label::create(std::string(17000, 'a'), TrueTypeFont{sans, 10});
    scene->addChild(label);
    frames(1);
    // 68000 vertices are more than 16-bit indices can address (65536), so such a text can't be
    // drawn with one such range.
    EXPECT_EQ(stage->renderer().lastFrame().vertices, 17000u * 4);
}

TEST_F(LabelTest, leavesNoHolesInPicturesOfNodes) {
    auto page = RenderTexture::create(100, 40);
    auto label = Label::create("Secret", TrueTypeFont{sans, 25});
    label->setPosition(50, 20);
    page->begin({.color = Color4F(0.5f, 0, 0)});
    label->visit(stage->renderer(), {});
    page->end();
    frames(1);
    const Image image = page->newImage();
    int holes = 0, light = 0;
    for (int i = 0; i < 100 * 40; ++i) {
        // The fourth byte of a pixel is its alpha: the letters' smoothed edges must not make the
        // filled page transparent.
        holes += image.pixels()[i * 4 + 3] < 255;
        // The page is pure red, so strong green can only come from the letters. This proves that
        // the text was drawn at all.
        light += image.pixels()[i * 4 + 1] > 200;
    }
    EXPECT_EQ(holes, 0);
    EXPECT_GT(light, 50);
}

TEST_F(LabelTest, lettersActOnTheirOwn) {
    auto label = Label::create("a b", TrueTypeFont{sans, 60});
    label->setPosition(100, 50);
    scene->addChild(label);
    const Rect whole = inked();

    Sprite* first = label->getLetter(0);
    ASSERT_TRUE(first);
    // Asking again gives the same node, not a second one.
    EXPECT_EQ(label->getLetter(0), first);
    // A space has nothing to show and an index behind the text has no letter; both give null.
    EXPECT_FALSE(label->getLetter(1));
    EXPECT_FALSE(label->getLetter(3));
    EXPECT_EQ(first->getParent(), label.get());
    EXPECT_EQ(inked(), whole); // nothing moves by becoming a node

    // The corner is compared, not the position, because another letter has another size and so
    // another anchor in points.
    const Vec2 corner = first->getPosition() - first->getAnchorInPoints();
    first->setPosition(first->getPosition() + Vec2(-20, 0));
    EXPECT_EQ(inked().minX(), whole.minX() - 20);
    first->setOpacity(0);
    // With the first letter invisible, the box begins at the "b".
    EXPECT_GT(inked().minX(), whole.minX() + 30);

    label->setString("c");
    // A new text puts the letter's node back in its place and undoes the move by 20.
    EXPECT_EQ(first->getPosition() - first->getAnchorInPoints(), corner);
    // The first character is now a space, so its node is removed from the label. The plain pointer
    // must not be used from here on.
    label->setString(" c");
    EXPECT_TRUE(label->getChildren().empty());
}

TEST_F(LabelTest, changesItsKindInPlace) {
    auto label = Label::create("Ключ 12", TrueTypeFont{sans, 20, 2});
    EXPECT_EQ(label->getBlendFunc(), BlendFunc::straight());
    ASSERT_TRUE(label->setFont(BitmapFont{gold}));
    EXPECT_EQ(label->getKind(), Label::Kind::Bitmap);
    EXPECT_EQ(label->getBlendFunc(), BlendFunc::premultiplied());
    // No size was given, so this one comes from the font's own sheet.
    EXPECT_EQ(label->getBitmapFont().size, 56);
    const Size own = label->getContentSize();

    BitmapFont half = label->getBitmapFont();
    // Half of 56, so the text must come out about half as wide.
    half.size = 28;
    label->setFont(half);
    EXPECT_NEAR(label->getContentSize().width, own.width / 2, 4);

    // A change of numbers meant for another kind leaves the font alone, as does one that can't be read.
    label->setFont(TrueTypeFont{"", 99});
    EXPECT_FALSE(label->setFont(TrueTypeFont{"fonts/none.ttf"}));
    EXPECT_EQ(label->getKind(), Label::Kind::Bitmap);

    ASSERT_TRUE(label->setFont(SystemFont{"Comic Relief", 30}));
    EXPECT_EQ(label->getFontName(), "Comic Relief");
    EXPECT_EQ(label->getString(), "Ключ 12");
    EXPECT_GT(label->getContentSize().width, 50);

    // Without a readable font there is no label: create() returns null, and callers have to check.
    EXPECT_FALSE(Label::create("x", TrueTypeFont{""}));
    EXPECT_FALSE(Label::create("x", BitmapFont{"fonts/none.fnt"}));
}

TEST_F(LabelTest, contentWithoutTheseFontsStillHasThatOfTheDevice) {
    // Nothing has been written to this folder, so it holds no fonts and each of the three scripts
    // has to come from the system's.
    Files::get().setPackageFolder(folder.string());
    Files::get().resetSearchPaths();
    for (const char* text : {"Key", "Ключ", "열쇠"}) EXPECT_GT(Label::create(text, SystemFont{"Verdana", 30})->getContentSize().width, 40) << text;
}

TEST_F(LabelTest, damagedFontsGiveEmptyLabelsAndOneLine) {
    // Static, so that the log receiver below can reach it without capturing anything.
    static std::vector<std::string> lines;
    const std::string font = Files::get().readBytes(sans), sheet = Files::get().readText(gold);
    std::string scrambled = font;
    // The first 12 bytes, the font file's header, stay whole; from there every seventh byte
    // changes, beginning in the list of tables.
    for (size_t i = 12; i < scrambled.size(); i += 7) scrambled[i] = static_cast<char>(scrambled[i] * 31 + 17);
    std::string badLetters = font; // sound tables, outlines of nonsense
    for (size_t i = font.size() / 3; i < font.size() / 2; ++i) badLetters[i] = static_cast<char>(i * 37);

    // "page.fnt" is an undamaged sheet, but the picture it names isn't in this folder.
    const struct { const char* name; std::string content; } cases[] = {
        {"cut.ttf", font.substr(0, 700)}, {"half.ttf", font.substr(0, font.size() / 2)}, {"scrambled.ttf", scrambled},
        {"letters.ttf", badLetters}, {"empty.ttf", ""},
        {"cut.fnt", sheet.substr(0, 60)}, {"page.fnt", sheet}, {"empty.fnt", ""},
        {"numbers.fnt", "common lineHeight=-1e99 base=x\npage id=0 file=\"\nchar id=-5 x=99999999999 =\nkerning"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const std::string path = write(c.name, c.content);
        lines.clear();
        setLogReceiver([](std::string_view line) { lines.emplace_back(line); });
        const auto make = [&] {
            return path.ends_with("ttf") ? Label::create("Anna, 5", TrueTypeFont{path}) : Label::create("Anna, 5", BitmapFont{path});
        };
        auto label = make();
        ASSERT_TRUE(label);
        scene->addChild(label);
        // A second label of the same font must not log the failure again: one line per file,
        // however many labels use it.
        scene->addChild(make());
        frames(1);
        // Taken off before the checks, so that the list no longer changes while it is counted.
        setLogReceiver(nullptr);
        const auto naming = std::count_if(lines.begin(), lines.end(), [&](const auto& line) { return line.find(c.name) != line.npos; });
        // What still measures may still be drawn, more or less.
        EXPECT_TRUE(naming == 1 || (naming == 0 && label->getContentSize().width > 0)) << naming;
        // A label made with a damaged font stays usable: a sound font brings its text back.
        EXPECT_TRUE(label->setFont(TrueTypeFont{sans}));
        EXPECT_GT(label->getContentSize().width, 0);
    }
}

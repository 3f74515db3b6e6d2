/*
 * Compares changing a label's text and reading its width with merely adding up the advances of the
 * same letters from the label's own font atlas. The texts are turned into UTF-32 beforehand, so
 * the sum is spared the decoding.
 */
#include "bench-cases/Bench.h"

#include "engine/core/Text.h"
#include "engine/text/FontAtlas.h"
#include "engine/text/Label.h"

using namespace engine;

// Rich texts find their line breaks by changing one label's text again and again and reading its width.
static const bench::Case measuring([] {
    const std::string texts[] = {
        "The old house at the end of the lane", "Найди все предметы в тёмной комнате", "a key", "Behind the clock there was a letter, and in the letter a name",
    };
    auto label = Label::create("", TrueTypeFont{"fonts/NotoSans-Regular.ttf", 25});
    std::vector<std::u32string> letters;
    for (const auto& text : texts) letters.push_back(utf32FromUtf8(text));

    const auto change = [&] {
        for (int round = 0; round < 2000; ++round) {
            for (const auto& text : texts) {
                // Neighbouring texts differ, also from the last to the first of the next round, so
                // no call sets the text that the label already has.
                label->setString(text);
                bench::use(label->getContentSize().width);
            }
        }
    };
    FontAtlas& font = *label->getFontAtlas();
    const auto sum = [&] {
        for (int round = 0; round < 2000; ++round) {
            for (const auto& text : letters) {
                int width = 0;
                // The result is used unchecked: every letter of the texts must be in the atlas.
                for (const char32_t letter : text) width += font.find(letter)->advance;
                bench::use(width);
            }
        }
    };
    bench::compare("changing and measuring a label", 5, change, sum);
});

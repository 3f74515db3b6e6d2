/*
 * Checks how texts and labels follow the chosen language, from language codes and string files to
 * labels on the screen, rich text and the files an editor saves. The usual test adds a language to
 * the string manager, sets it up and then looks at the strings, the label configurations or the
 * nodes that use them. That manager can be replaced in the middle of a test, and listeners and
 * labels made earlier must go on working with the new one.
 */
#include "tests/corvel/FrameworkTest.h"

#include "corvel/nodes/BRichText.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/BGDView.h"
#include "corvel/view/NModuleLabelConfig.h"
#include "engine/core/Log.h"
#include "engine/text/Label.h"

using engine::Label;
using engine::RefPtr;
using enum LanguageType;

namespace {

constexpr LanguageType spoken[] = {ENGLISH, FRENCH, RUSSIAN, KOREAN};

// Joins the codes it is told into one text, so that a single comparison checks the number of calls
// and their order.
struct Hearer : BStringManagerListener {
    std::string heard;
    void onBStringManagerLanguageChanged(LanguageType, const std::string& code) override { heard += code + ";"; }
};

class TextTest : public FrameworkTest {
protected:
    // Adds the language first, because setting up one that was never added tells nobody, as Dutch
    // shows in the listener test.
    void speak(LanguageType language) {
        strings().addSupportedLanguage(language, "", "", "");
        strings().setupLanguage(language, false);
    }
    // Asks the manager on each call instead of keeping a reference, since some tests replace the
    // string manager halfway.
    static BStringManager& strings() { return *manager().getStringManager(); }
    static std::string textIn(const std::string& path) { return engine::Files::get().readText(path); }
};

} // namespace

// The codes differ from ISO 639: Dutch is du, Korean kr and Ukrainian ua. The ISO code nl is
// therefore unknown here and falls back to English.
TEST(Languages, codesAndNamesAreTheFrameworksOwn) {
    const struct { const char* code; LanguageType language; } codes[] = {
        {"en", ENGLISH}, {"du", DUTCH}, {"kr", KOREAN}, {"ua", UKRAINIAN}, {"bg", BULGARIAN}, {"nl", ENGLISH}, {"EN", ENGLISH}, {"eng", ENGLISH}, {"", ENGLISH}};
    for (const auto& c : codes) EXPECT_EQ(BStringManager::getLanguageTypeFromLanguageCode(c.code), c.language) << c.code;
    for (const LanguageType language : BStringManager::getEngineSupportedLanguages()) {
        EXPECT_EQ(BStringManager::getLanguageTypeFromLanguageCode(BStringManager::getLanguageCodeFromLanguageType(language)), language);
        EXPECT_EQ(BStringManager::getLanguageTypeFromString(BStringManager::getStringFromLanguageType(language)), language);
    }
    for (const int outside : {-1, 19}) EXPECT_EQ(BStringManager::getLanguageCodeFromLanguageType(LanguageType(outside)), "en");
    EXPECT_EQ(BStringManager::getLabelTypeFromString("TTF_FONT"), LT_TTF_FONT);
    EXPECT_EQ(BStringManager::getLabelTypeFromString("ttf_font"), LT_NONE);
    EXPECT_EQ(BStringManager::getStringFromLabelType(eLabelType(7)), "NONE");
}

// The arguments are the same for each text: Keys, 2 and 3.5. A place that cannot be filled stays
// as it is written, so %n is left alone and uses up no argument, and the fourth and fifth places
// in a text for three arguments remain.
TEST(Languages, textsAreFilledWhateverTranslatorsWrite) {
    // In the row with %05i the argument is Keys, which is no number and reads as 0, so five zeros
    // come out. In %1$2$d the first position counts and gives 0 for Keys, not 2. The huge width is
    // not carried out, so a text cannot ask for gigabytes.
    const struct { const char* text; const char* filled; } cases[] = {
        {"%s: %d of %.1f", "Keys: 2 of 3.5"}, {"%2$d %1$s", "2 Keys"}, {"%05i%%", "00000%"},
        {"100% sure, 50%", "100% sure, 50%"}, {"%n%s", "%nKeys"}, {"%s %d %f %s %d", "Keys 2 3.500000 %s %d"},
        {"%9$d %0$s %1$2$d %$", "%9$d %0$s 0 %$"}, {"%2000000000s", "%2000000000s"}, {"", ""},
    };
    for (const auto& c : cases) EXPECT_EQ(BStringManager::fillText(c.text, {"Keys", 2, 3.5}), c.filled) << c.text;
}

// b.str includes c.str, which includes b.str again and itself, so a reader that kept no record of
// the files it has read would never end. Three files define KEY, and the text from a.str wins.
TEST_F(TextTest, filesThatIncludeEachOtherAreReadOnceInOrder) {
    write("b.str", R"({"meta": {"includes": ["c.str", "d.str", 5]}, "keys": {"KEY": "main", "MAIN": "here"}} stray bytes)");
    write("c.str", R"({"meta": {"includes": ["b.str", "a.str", "c.str"]}, "keys": {"KEY": "c"}})");
    // Without meta the top level itself holds the strings. Entries whose value is not a text are
    // passed over, here keys and NUMBER.
    write("a.str", R"({"KEY": "a", "keys": {"x": 1}, "NUMBER": 3, "PLAIN": "plain"})");
    write("d.str", R"({"meta": 1})");
    strings().init(true);
    strings().addSupportedLanguage(ENGLISH, "b.str", "none.lconf", "");
    strings().setupLanguage(ENGLISH, false);
    // The one that sorts before the others waited for a second walk, so its text is the last.
    EXPECT_EQ(strings().getStringsMap(), (BStringManager::Strings{{"KEY", "a"}, {"MAIN", "here"}, {"PLAIN", "plain"}}));
    const auto& files = strings().getSupportedLanguages().at(ENGLISH).stringFiles;
    EXPECT_EQ(files.size(), 4u);
    EXPECT_EQ(files.at("a.str").keys, (std::vector<std::string>{"KEY", "PLAIN"}));
    // Asking for a missing key must not insert it; the size checked next would then be 4.
    EXPECT_EQ(strings().getString("MISSING"), "");
    EXPECT_EQ(strings().getStringsMap().size(), 3u);
}

TEST_F(TextTest, damagedFilesAreNamedAndSkipped) {
    const std::string whole = R"({"meta": {"includes": ["good.str"]}, "keys": {"A": "a", "B": "b"}})";
    write("good.str", R"({"GOOD": "still here"})");
    write("main.lconf", R"({"LC": {"type": 3, "string_id": "GOOD"}, "ODD": 5, "WRONG": {"type": [1], "font_id": {}, "params": 7}})");
    strings().addSupportedLanguage(ENGLISH, "main.str", "main.lconf", "");
    // The whole text has 66 characters. Length 20 ends before the includes are listed, and 66 - 20
    // = 46 ends right behind the brace that opens the keys, where the include is already complete.
    for (const size_t length : {size_t(0), size_t(1), size_t(20), whole.size() - 20, whole.size()}) {
        write("main.str", whole.substr(0, length));
        const int errors = engine::errorsLogged();
        strings().setupLanguage(ENGLISH, false);
        EXPECT_EQ(strings().getString("A"), length == whole.size() ? "a" : "");
        EXPECT_EQ(engine::errorsLogged() - errors, length == whole.size() ? 1 : 2) << length; // one of them about the labels
    }
    EXPECT_EQ(strings().getString("GOOD"), "still here");
    EXPECT_EQ(strings().getLabelConfig("LC")->type, LT_TTF_FONT);
    EXPECT_FALSE(strings().getLabelConfig("ODD"));

    // A label file that breaks off does not take away what was read before, so LC is still known.
    write("main.lconf", "{\"LC\": {");
    strings().setupLanguage(ENGLISH, false);
    EXPECT_TRUE(strings().getLabelConfig("LC"));
}

TEST_F(TextTest, listenersHearOfEveryChangeOfLanguage) {
    Hearer hearer;
    strings().addBStringManagerListener(&hearer);
    speak(ENGLISH);
    speak(ENGLISH);
    speak(FRENCH);
    speak(FRENCH);
    // The setup is ignored: the listener hears nothing and the French texts stay.
    strings().setupLanguage(DUTCH, false); // never added
    EXPECT_EQ(hearer.heard, "en;en;fr;fr;");
    EXPECT_EQ(strings().getString("MENU_CONTINUE"), "Continuer");
    // The listener is not registered with the new string manager and still hears of Russian, so
    // registrations have to survive the change.
    manager().createStringManager(false);
    speak(RUSSIAN);
    EXPECT_EQ(hearer.heard, "en;en;fr;fr;ru;");
    // The hearer lives on this test's stack and was registered by its address, so it has to be
    // removed before it goes.
    strings().delBStringManagerListener(&hearer);
}

// --- Labels

TEST_F(TextTest, everyLanguageOfTheSampleSaysEverything) {
    speak(ENGLISH);
    const auto english = strings().getStringsMap();
    // Empty maps would let the loops below pass without checking anything.
    ASSERT_FALSE(english.empty() || strings().getLabelConfigsMap().empty());
    for (const LanguageType language : spoken) {
        SCOPED_TRACE(BStringManager::getStringFromLanguageType(language));
        speak(language);
        // The same size and a text for each English key together mean the same set of keys, since
        // a missing key reads as an empty text.
        EXPECT_EQ(strings().getStringsMap().size(), english.size());
        for (const auto& [key, text] : english) EXPECT_NE(strings().getString(key), "") << key;
        for (const auto& [id, config] : strings().getLabelConfigsMap()) {
            EXPECT_NE(strings().getString(config.stringId), "") << id;
            EXPECT_TRUE(config.type == LT_RICH_TEXT ? bool(strings().createRichText(id)) : bool(strings().createLabel(id, config.type))) << id;
        }
    }
}

// The view is built once, in English, and never again, so new texts and fonts can reach its labels
// only through the change of language.
TEST_F(TextTest, labelsOnTheScreenChangeWithTheLanguage) {
    views->loadSingleViewInfo("", "data/views/languages.json", false);
    speak(ENGLISH);
    const auto view = BGDView::create("languages", "");
    ASSERT_TRUE(view);
    auto* title = dynamic_cast<Label*>(view->getChildByName("title"));
    auto* play = dynamic_cast<Label*>(view->getChildByName("continue"));
    auto* story = dynamic_cast<BRichText*>(view->getChildByName("story"));
    ASSERT_TRUE(title && play && story);
    const float titleSize = title->getFontSize(), playSize = play->getFontSize();
    const std::string english = title->getFontName();
    // English comes back after Korean, and Korean a second time, so the font and letter spacing
    // that Korean brings have to be undone and set again.
    for (const LanguageType language : {KOREAN, RUSSIAN, ENGLISH, KOREAN}) {
        speak(language);
        EXPECT_EQ(title->getString(), strings().getString("TITLE"));
        EXPECT_EQ(play->getString(), strings().getString("MENU_CONTINUE"));
        EXPECT_EQ(story->getString(), strings().getString("STORY_NIGHT"));
        EXPECT_EQ(title->getFontName() == english, language != KOREAN);
        EXPECT_EQ(title->getFontSize(), titleSize);
        EXPECT_EQ(play->getFontSize(), playSize);
        // What the configuration says overrides the view.
        EXPECT_EQ(title->getLetterSpacing(), language == KOREAN ? 8 : 0);
    }
    // A language without this label, and one that knows it again.
    write("bare.lconf", "{}");
    strings().addSupportedLanguage(FRENCH, "", "bare.lconf", "");
    strings().setupLanguage(FRENCH, false);
    // The label turns empty, yet its configuration stays known, and the label finds its text again
    // when Russian is set up.
    EXPECT_EQ(play->getString(), "");
    EXPECT_TRUE(strings().getLabelConfig("LC_MENU_CONTINUE"));
    speak(RUSSIAN);
    EXPECT_EQ(play->getString(), "Продолжить");
}

TEST_F(TextTest, labelsGoBackIntoTheirFileAsTheyCame) {
    views->loadSingleViewInfo("", "data/views/languages.json", false);
    speak(ENGLISH);
    sBGDViewInfo& info = *views->getViewInfo("languages");
    // Holds info by reference, so the second call sees what gathering has written into it.
    const auto written = [&] {
        rapidjson::Document document;
        BGDManagerHelper::writeBGDViewInfo(document, document.GetAllocator(), info);
        return BGDManagerHelper::fileTextOf(document);
    };
    const std::string before = written();
    const auto view = BGDView::create("languages", "");
    BGDManagerHelper::gatherNodeInfoWithChildren(view.get(), &info.nodeInfo, "");
    EXPECT_EQ(written(), before);
}

TEST_F(TextTest, labelsOutliveTheirConfigurationsAndTheirManager) {
    speak(ENGLISH);
    auto label = strings().createLabel("LC_MENU_CONTINUE", LT_TTF_FONT), gone = strings().createLabel("LC_LANGUAGE", LT_TTF_FONT);
    ASSERT_TRUE(label && gone);
    const auto* module = BGDHelper::getModuleLabelConfig(label.get(), false);
    // This label dies first, so the language setup further down must not reach for it.
    gone = nullptr;

    sLabelConfig config = *strings().getLabelConfig("LC_MENU_CONTINUE");
    config.stringId = "MENU_NEW_GAME";
    // Changes id and text in one step. The label shows the new text at once, and its module
    // answers with the new id.
    strings().updateLabelConfig("LC_MENU_CONTINUE", "LC_OTHER", config);
    EXPECT_EQ(label->getString(), "New game");
    EXPECT_EQ(module->getLabelConfigID(), "LC_OTHER");
    strings().delLabelConfig("LC_OTHER");
    strings().cleanupLanguagesMaps();
    EXPECT_EQ(module->getLabelConfig()->stringId, "MENU_NEW_GAME");

    // The id ties the label to the new string manager: LC_OTHER is added again, and setting up a
    // language brings its text to the label.
    manager().createStringManager(false);
    strings().addLabelConfig("LC_OTHER", config);
    strings().addString("MENU_NEW_GAME", "Again");
    strings().setupLanguage(DUTCH, true);
    EXPECT_EQ(label->getString(), "Again");
}

TEST_F(TextTest, theKindAskedForDecides) {
    speak(ENGLISH);
    const struct { const char* id; eLabelType kind; bool made; } cases[] = {
        {"LC_TITLE", LT_BM_FONT, true}, {"LC_TITLE", LT_NONE, false}, {"LC_TITLE", LT_SYS_FONT, false}, {"LC_TITLE", LT_RICH_TEXT, false}, {"NOTHING", LT_TTF_FONT, false}};
    for (const auto& c : cases) EXPECT_EQ(bool(strings().createLabel(c.id, c.kind)), c.made) << c.id << c.kind;
    EXPECT_FALSE(strings().createRichText("LC_TITLE"));
    EXPECT_TRUE(strings().createRichText("LC_STORY_NIGHT"));
}

TEST_F(TextTest, richTextFlowsWordByWord) {
    speak(ENGLISH);
    auto text = strings().createRichText("LC_STORY_NIGHT");
    // Writes the layout as text: a slash where the height changes between words, a star for bold,
    // an underscore for italic. It starts from the full content height, so the first line is
    // expected exactly there. The cast throws if a child is not a label.
    const auto words = [&] {
        std::string all;
        float line = text->getContentSize().height;
        for (const auto& child : text->getChildren()) {
            const auto& word = dynamic_cast<const Label&>(*child);
            if (word.getPositionY() != line) all += "/ ";
            line = word.getPositionY();
            all += std::string(word.isBold() ? "*" : "") + (word.isItalic() ? "_" : "") + word.getString() + " ";
        }
        return all;
    };
    text->setContentSize({10000, 100});
    // Blanks run together, and a tag ends a word, so x and y become two labels. Inside two bold
    // tags c is bold, behind the first closing tag d is plain, and behind the second e is bold
    // again.
    text->setString("a  <b>bold <i>both</i></b> x<u>y</u> &amp; <b><b>c</b> d</b> e");
    EXPECT_EQ(words(), "a *bold *_both x y & *c d *e ");
    text->setString("Tom & Anna &#38; more&more; &");
    EXPECT_EQ(words(), "Tom & Anna & more&more; & ");
    // A line break is a child of its own on the line that it ends, so an empty line shows as a
    // lone break between two slashes.
    text->setString("one <i>two</i>\nthree\n\nfour");
    EXPECT_EQ(words(), "one _two \n / three \n / \n / four ");
    text->setString("one two three");
    // Child 2 is the word three, so this is the x where it stands. With a width one less it moves
    // to the next line, while one and two still fit.
    const float two = text->getChildren()[2]->getPositionX();
    text->setContentSize({two - 1, 100});
    EXPECT_EQ(words(), "one two / three ");
    text->setFontSize(text->getFontSize() * 2);
    EXPECT_EQ(words(), "one / two / three ");
    text->setString("");
    EXPECT_TRUE(text->getChildren().empty());
    const int errors = engine::errorsLogged();
    // A tag left open is logged once and the text is shown all the same. The narrow width and
    // doubled font still apply, hence two lines.
    text->setString("lost <b>end");
    EXPECT_EQ(engine::errorsLogged(), errors + 1);
    EXPECT_EQ(words(), "lost / *end ");
    auto bare = BRichText::create();
    bare->setString("no font yet");
    EXPECT_TRUE(bare->getChildren().empty());
}

// --- Editing

TEST_F(TextTest, savedFilesAreThoseThatWereRead) {
    manager().createStringManager(true);
    speak(ENGLISH);
    strings().saveStringsFiles(); // nowhere yet
    for (const LanguageType language : spoken) strings().addSupportedLanguage(language, "", "", "");
    strings().setIsMultiLanguageMode(true);
    strings().setSaveFolderPath(folder + "saved");
    strings().saveStringsFiles();
    strings().saveLabelConfigsFiles();
    // The saved texts lack the line break at the end of the originals, so one is added to compare.
    // An included file such as story.str must come back as a file of its own.
    for (const char* path : {"strings/en.str", "strings/en/story.str", "strings/kr.str", "strings/ru/story.str", "labels/en.lconf", "labels/kr.lconf"})
        EXPECT_EQ(textIn(folder + "saved/locale/" + path) + "\n", textIn("locale/" + std::string(path))) << path;
}

TEST_F(TextTest, editsReachTheRightLanguages) {
    strings().init(true);
    strings().addSupportedLanguage(ENGLISH, "", "", "");
    strings().addSupportedLanguage(FRENCH, "", "", "");
    strings().setIsMultiLanguageMode(true);
    strings().setupLanguage(ENGLISH, false);

    // A new string reaches French as well. Renaming TITLE changes English alone, and updating a
    // key that does not exist creates nothing.
    strings().addString("NEW", "new");
    strings().updateString("TITLE", "HEADING", strings().getString("TITLE"));
    strings().updateString("ABSENT", "NOTHING", "x");
    // updateLabelConfig also writes to the object it is given: the NT_NODE entry put in here is
    // replaced by the parameters already stored.
    sLabelConfig config;
    config.params[NT_NODE][0] = 5;
    strings().updateLabelConfig("LC_TITLE", "LC_TITLE", config);
    EXPECT_TRUE(config.params.contains(NT_LABEL) && !config.params.contains(NT_NODE)); // those stored before stay
    EXPECT_EQ(strings().getString("HEADING"), "The Lantern of Tollmere");
    EXPECT_EQ(strings().getString("NOTHING"), "");
    strings().setupLanguage(FRENCH, false);
    EXPECT_EQ(strings().getString("NEW"), "new");
    EXPECT_EQ(strings().getString("TITLE"), "La lanterne de Tollmere");

    // A new language begins as a copy, in files of its own.
    strings().addSupportedLanguage(DUTCH, "", "", "");
    strings().cloneLanguageConfigs(FRENCH, DUTCH);
    strings().setSaveFolderPath(folder + "saved/deep/");
    strings().saveStringsFiles();
    EXPECT_NE(textIn(folder + "saved/deep/locale/strings/du/story.str").find("Vous êtes en retard"), std::string::npos);
    EXPECT_NE(textIn(folder + "saved/deep/locale/strings/du.str").find("locale/strings/du/story.str"), std::string::npos);

    // From saved/deep these paths all lead to saved/outside.str, so one look shows that none of
    // them got out of the save folder.
    for (const char* path : {"../outside.str", "a/../../outside.str", "/../outside.str"}) strings().saveStringsToFile(path, strings().getStringsMap());
    EXPECT_FALSE(std::filesystem::exists(folder + "saved/outside.str"));
}

TEST_F(TextTest, textsComeBackFromTabbedLines) {
    // d and e hold slashes in front of n and t, which must not come back as line breaks or tabs.
    const std::map<std::string, std::string> all{{"a", "x"}, {"b", "x"}, {"c", "two\nlines\tand a tab"}, {"d", "data/new/table"}, {"e", "http://next//\n/"}, {"f", ""}};
    for (const bool grouped : {false, true}) {
        BGDManagerHelper::writeStringMapToTSVFile(folder + "tables/all.tsv", all, grouped);
        // The old entry has to vanish, since reading replaces the map instead of adding to it.
        std::map<std::string, std::string> read{{"old", "gone"}};
        BGDManagerHelper::parseTSVFileToStringMap(folder + "tables/all.tsv", read);
        EXPECT_EQ(read, all);
    }
    EXPECT_NE(textIn(folder + "tables/all.tsv").find("a|b|\tx\n"), std::string::npos);
    // b has no bar behind it and is not taken as a key, the first text for a wins, and a line
    // without a tab is skipped. Only the first tab separates, so c keeps its second. The slash in
    // plain/path stays, while /r and the carriage return vanish.
    write("hand.tsv", "a|b\tone/rtwo\r\na\tsecond\nno tab\nc\tleft\tright\nd\tplain/path");
    std::map<std::string, std::string> read;
    BGDManagerHelper::parseTSVFileToStringMap("hand.tsv", read);
    EXPECT_EQ(read, (std::map<std::string, std::string>{{"a", "onetwo"}, {"c", "left\tright"}, {"d", "plain/path"}}));
}

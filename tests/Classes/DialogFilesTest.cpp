#include "Classes/Story/DialogsDataManager.h"
#include "tests/corvel/FrameworkTest.h"

#include <nlohmann/json.hpp>

namespace {

class DialogFilesTest : public FrameworkTest {
protected:
    DialogFilesTest() { dialogs.setResourcesRootPath(folder + "edited"); }
    std::string pathOf(const std::string& name) const { return folder + "edited/data/dialogs/en/" + name; }
    std::string textOf(const std::string& name) const { return engine::Files::get().readText(pathOf(name)); }
    nlohmann::json read(const std::string& name) const { return nlohmann::json::parse(textOf(name), nullptr, false); }

    DialogsDataManager dialogs;
};

TEST_F(DialogFilesTest, aDialogIsWrittenWithoutWhatIsAsByDefault) {
    ASSERT_TRUE(dialogs.addNewDialog("DLG_CH3_12"));
    EXPECT_EQ(textOf("ch3_12.json"), "{\n    \"DLG_CH3_12\": {\n        \"ed_size\": \"0.00 0.00\",\n        \"speeches\": {}\n    }\n}");

    sDialogInfo& dialog = *dialogs.getDialogInfoEditable("DLG_CH3_12");
    dialog.firstSpeechID = 0;
    dialog.scrollDisabled = true;
    sDialogSpeechInfo& speech = dialog.speeches[0];
    speech.text = "Well?";
    speech.showTime = 0.3f;
    speech.localDelay = 2;
    speech.choices = {{"YES", "Yes.", "AGREED", "", "", 1}, {"NO", "", "", "", "", -1}};
    ASSERT_TRUE(dialogs.saveDialog("DLG_CH3_12"));
    EXPECT_EQ(nlohmann::ordered_json::parse(textOf("ch3_12.json")).dump(),
              R"({"DLG_CH3_12":{"first":0,"ed_size":"0.00 0.00","is_scroll_disabled":true,"speeches":{"0":{"str_id":"Well?","avatar_side":"left",)"
              R"("show_time":0.30000001192092896,"local_delay":2.0,"ed_pos":"0.00 0.00","choices":{"YES":{"str_id":"Yes.","dependent":"AGREED","next":1},"NO":{}}}}}})");
}

TEST_F(DialogFilesTest, changingOneDialogLeavesTheRestOfItsFile) {
    ASSERT_TRUE(dialogs.addNewDialog("DLG_A"));
    const std::string other = R"("DLG_B": {"note": 1}, )";
    write("edited/data/dialogs/en/a.json", "{" + other + R"("DLG_A": {"speeches": {"0": {"str_id": "old", "note": 2}}}})");
    sDialogSpeechInfo& speech = dialogs.getDialogInfoEditable("DLG_A")->speeches[0];
    speech.text = "new";
    speech.emotion = DSCE_SAD;
    EXPECT_TRUE(dialogs.saveAllStrIDs());
    EXPECT_EQ(read("a.json"), nlohmann::json::parse("{" + other + R"("DLG_A": {"speeches": {"0": {"str_id": "new", "note": 2}}}})"));

    EXPECT_TRUE(dialogs.changeDialogNameAndFile("DLG_A", "DLG_C"));
    EXPECT_EQ(read("a.json"), nlohmann::json::parse(R"({"DLG_B": {"note": 1}})"));
    EXPECT_EQ(read("c.json")["DLG_C"]["speeches"]["0"]["str_id"], "new");
    EXPECT_TRUE(dialogs.delDialog("DLG_C"));
    EXPECT_FALSE(std::filesystem::exists(pathOf("c.json")));
}

TEST_F(DialogFilesTest, aRenameThatCantBeWrittenLosesNothing) {
    ASSERT_TRUE(dialogs.addNewDialog("DLG_A") && dialogs.addNewDialog("DLG_TAKEN"));
    std::filesystem::create_directories(pathOf("blocked.json/inside"));
    for (const char* id : {"DLG_BLOCKED", "DLG_../../ESCAPE", "TALK", "DLG_", "DLG_TAKEN"}) {
        SCOPED_TRACE(id);
        EXPECT_FALSE(dialogs.addNewDialog(id));
        EXPECT_FALSE(dialogs.changeDialogNameAndFile("DLG_A", id));
        EXPECT_TRUE(dialogs.isDialogExists("DLG_A") && read("a.json").contains("DLG_A"));
    }
    EXPECT_FALSE(dialogs.isDialogExists("DLG_BLOCKED"));
}

} // namespace

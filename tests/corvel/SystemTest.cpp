#include "corvel/game/BSystem.h"
#include "tests/engine/JavaMachineForTests.h"

#include <gtest/gtest.h>

namespace {

struct Hearer : BSystem::BSystemListener {
    Hearer() { BSystem::getInstance()->addBSystemListener(this); }
    ~Hearer() override { BSystem::getInstance()->delBSystemListener(this); }
    void onAlertWindowButtonClicked(int tag, int button) override { heard += std::to_string(tag) + ":" + std::to_string(button) + " "; }
    void onSystemVideoFinished() override { heard += "video "; }
    std::string heard;
};

TEST(System, anAlertIsShownOnceUntilItIsAnswered) {
    startJava();
    BSystem& system = *BSystem::getInstance();
    Hearer hearer;
    system.showSystemAlertWindow({{"tag", "3"}, {"title", "Update"}, {"btn0", "Now"}, {"btn1", "Later"}});
    EXPECT_TRUE(system.isDidPresentedAlertWindowByTag(3));
    system.showSystemAlertWindow({{"tag", "3"}, {"btn0", "Again"}});
    for (int i = 0; i < 20; ++i) passTime(0.1);
    EXPECT_EQ(hearer.heard, "3:0 ");
    EXPECT_FALSE(system.isDidPresentedAlertWindowByTag(3));

    system.playVideo("intro.mp4", {{"skip_text", "Skip"}});
    for (int i = 0; i < 20; ++i) passTime(0.1);
    EXPECT_EQ(hearer.heard, "3:0 video ");
}

TEST(System, foldersAndDeviceFactsComeFromJava) {
    startJava();
    setJava("inset.left", "44");
    BSystem& system = *BSystem::getInstance();
    EXPECT_EQ(system.getSafeInsetLeft(), 44);
    EXPECT_EQ(system.getSystemValue(SV_PLATFORM), "Android");
    EXPECT_EQ(system.getSystemValue(eSystemValue(9)), "");
    EXPECT_TRUE(system.getSystemValue(SV_OS_VERSION).starts_with("Android "));
    EXPECT_GT(system.getDiagonalInInches(), 0);
    EXPECT_TRUE(system.isEnoughSpace(1, SD_DOCUMENTS));

    const std::string folder = engine::Files::get().writableFolder() + "listed/";
    std::filesystem::create_directories(folder + "deep");
    for (const char* name : {"a.json", "b.json"}) engine::Files::get().write("{}", folder + name);
    std::string listed;
    const auto note = [&](const std::string& name, bool isFolder) {
        listed += name + (isFolder ? "+" : "") + " ";
        return name != "b.json";
    };
    EXPECT_FALSE(BSystem::enumerateFolder(engine::Files::get().writableFolder(), "listed/", note));
    EXPECT_EQ(listed, "a.json b.json ");
    EXPECT_EQ(BSystem::getFileExtension("archive.tar.gz"), "gz");
    EXPECT_EQ(BSystem::getFileExtension("plain"), "");
}

} // namespace

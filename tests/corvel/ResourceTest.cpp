#include "tests/corvel/FilesTest.h"
#include "tests/corvel/FrameworkTest.h"

#include "corvel/files/BTCacheWrapper.h"
#include "corvel/nodes/BTPSprite.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BShaderManager.h"
#include "corvel/view/NModuleShader.h"
#include "engine/render/Program.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"

using engine::Sprite;

namespace {

// --- The database

using ResourceTest = FilesTest;

TEST_F(ResourceTest, listsOverrideThoseThatIncludeThem) {
    write("a.json", R"({"meta": {"includes": ["b.json", 5, "a.json", "missing.json"]}, "keys": {
        "DOOR": {"path": "old.png", "type": "VIDEO", "params": {"x": 1}}, "KEY": {"path": "key.png", "type": "TEXTURE"}, "BAD": 5, "WORSE": {"path": 1}}} trailing)");
    write("b.json", R"({"meta": {"includes": ["a.json"]}, "keys": {"DOOR": {"path": "new.png"}}})");
    BResourceManager resources;
    resources.loadResFile("a.json");
    EXPECT_EQ(resources.getResPath("DOOR"), "new.png");
    EXPECT_EQ(resources.getResType("DOOR"), RT_VIDEO);
    EXPECT_EQ(resources.getResParams("DOOR").at("x").getInt(), 1);
    EXPECT_EQ(resources.getResType("KEY"), RT_UNDEFINED);
    EXPECT_FALSE(resources.isResIDExists("BAD") || resources.isResIDExists("WORSE"));
    EXPECT_EQ(resources.getResIDByResPathSlow("new.png"), "DOOR");

    for (const char* wrong : {R"({"keys": {"X": {"path": "x"}}})", R"({"meta": 1, "keys": {"X": {"path": "x"}}})", R"([{"meta": {}}])", R"({"meta": {}, "keys": )"}) {
        write("wrong.json", wrong);
        resources.loadResFile("wrong.json");
        EXPECT_FALSE(resources.getResFileMeta("wrong.json")) << wrong;
    }
}

TEST_F(ResourceTest, typesAreKnownByTheirPaths) {
    write("dance.xml", R"(<?xml version="1.0"?><animation numFaces="3"><frame/></animation>)");
    write("other.xml", "<settings/>");
    const struct { const char* path; eResourceType type; } cases[] = {
        {"fx/ptc/fire.plist", RT_PTC_PLIST}, {"ui/atlas.plist", RT_TEX_PACK}, {"a/b.PNG", RT_TEX}, {"README", RT_UNDEFINED}, {"a.frag", RT_SH_FRAG},
        {"a.vsh", RT_SH_VERT}, {"dance.xml", RT_VAO}, {"other.xml", RT_UNDEFINED}, {"a.webp", RT_TEX}, {"a.skel", RT_SP_SKEL}};
    for (const auto& c : cases) EXPECT_EQ(BResourceManager::detecteResourceType(c.path), c.type) << c.path;
    EXPECT_EQ(BResourceManager::getStringFromResourceType(RT_PTC_PLIST), "");
    for (int type = RT_UNDEFINED; type <= RT_SH_VERT; ++type) {
        const auto kind = static_cast<eResourceType>(type);
        EXPECT_EQ(BResourceManager::getResourceTypeFromString(BResourceManager::getStringFromResourceType(kind)), kind);
    }
}

TEST_F(ResourceTest, editedListsReadBackAndGoTogether) {
    BResourceManager editor;
    editor.init(true);
    editor.setSaveFolderPath(folder.string());
    editor.createResFile("lists/a.json", true);
    editor.createResFile("lists/b.json", true);
    editor.addIncludes("lists/a.json", "lists/b.json");
    editor.addIncludes("lists/b.json", "lists/a.json");
    editor.addRes("DOOR", {"door.png", RT_TEX, BValue::Map{{"w", 5}}}, "lists/a.json");
    editor.addRes("KEY", {"key.png", RT_TEX, {}}, "lists/a.json");
    editor.changeResOwner("KEY", "lists/b.json", "lists/a.json");
    editor.saveAllResFiles();
    while (!editor.getResFilesMetaMap().empty()) EXPECT_TRUE(editor.clearResMetaByPath(editor.getResFilesMetaMap().rbegin()->first));
    EXPECT_FALSE(editor.isResIDExists("DOOR"));

    BResourceManager reader;
    reader.init(true);
    reader.loadResFile("lists/a.json");
    EXPECT_EQ(reader.getResParams("DOOR").at("w").getInt(), 5);
    EXPECT_EQ(reader.getResFileMeta("lists/b.json")->resources, std::vector<std::string>{"KEY"});
    EXPECT_TRUE(reader.removeResFile("lists/a.json", true, true, true));
    EXPECT_FALSE(reader.isResIDExists("DOOR") || reader.isResIDExists("KEY"));
    EXPECT_TRUE(std::filesystem::is_empty(folder / "lists"));
}

// --- Texture packs

class PackTest : public FrameworkTest, protected BTCacheWrapperListener {
protected:
    PackTest() {
        BTCacheWrapper::forceSharedInstance(&packs);
        packs.addListener(this);
        write("pictures/sheet.png", engine::Image(4, 4).encodePng());
    }
    ~PackTest() override { BTCacheWrapper::forceSharedInstance(new BTCacheWrapper); }

    void writePack(const std::string& name, const std::string& frames, const std::string& texture) {
        std::string entries;
        for (const char frame : frames)
            entries += "<key>" + std::string(1, frame) + "</key><dict><key>rect</key><array><integer>0</integer><integer>0</integer><integer>2</integer><integer>2</integer></array></dict>";
        write(name, "<plist><dict><key>frames</key><dict>" + entries + "</dict><key>metadata</key><dict><key>textureFileName</key><string>" + texture + "</string></dict></dict></plist>");
    }
    void onTexturePackAsyncLoaded(const std::string& pack) override { heard += pack + ";"; }
    void waitFor(const std::string& text) {
        for (int i = 0; i < 100000 && heard != text; ++i) frames(1, 0), std::this_thread::yield();
        EXPECT_EQ(heard, text);
    }

    std::string heard;
    BTCacheWrapper& packs = *new BTCacheWrapper;
};

TEST_F(PackTest, packsStayWhileSomethingShowsThem) {
    writePack("room-0.plist", "ab", "pictures/sheet.png");
    EXPECT_EQ(packs.loadMultiPack("room"), std::vector<std::string>{"room-0.plist"});
    EXPECT_EQ(packs.getTextureRefCount("room-0.plist"), 3);
    {
        const auto sprite = Sprite::createWithFrameName("a");
        packs.removeUnusedPacks();
        EXPECT_EQ(packs.getCacheInfo(), "[Refs: 4] [Frames: 2] \"room-0.plist\"\n");
    }
    EXPECT_TRUE(packs.getFramesNamesForFile("never.plist").empty());
    EXPECT_EQ(packs.getLoadedPacksVec().size(), 2u);
    packs.removeUnusedPacks();
    EXPECT_TRUE(packs.getLoadedPacksVec().empty());
    EXPECT_FALSE(stage->frames().find("a"));
}

TEST_F(PackTest, aPackThatGoesTakesOnlyItsOwnFrames) {
    writePack("room-0.plist", "ab", "pictures/sheet.png");
    writePack("hall-0.plist", "bc", "pictures/sheet.png");
    packs.loadTexturePackFile("room-0.plist");
    packs.loadTexturePackFile("hall-0.plist");
    packs.freeTexturePackFile("room-0.plist");
    EXPECT_FALSE(stage->frames().find("a"));
    EXPECT_TRUE(stage->frames().find("b"));
}

TEST_F(PackTest, packSpritesShowFramesOfTheirOwnPackOnly) {
    struct Hearer : BTPSpriteListener {
        void onBTPSpriteFrameChanged(BTPSprite*, const std::string& frame) override { frames += frame; }
        std::string frames;
    } hearer;
    writePack("room-0.plist", "ab", "pictures/sheet.png");
    writePack("hall-0.plist", "c", "pictures/sheet.png");
    packs.loadTexturePackFile("hall-0.plist");
    const auto sprite = BTPSprite::create("room-0.plist", "a");
    sprite->setBTPSpriteListener(&hearer);
    for (const char* frame : {"a", "b", "b", "c"}) sprite->setSpriteFrame(frame);
    EXPECT_EQ(hearer.frames, "b");
    EXPECT_EQ(sprite->getCurrentFrameID(), "b");
    EXPECT_EQ(sprite->getTextureRect(), stage->frames().find("b")->getRect());
}

TEST_F(PackTest, packsOfEqualPicturesLoadSideBySideInTheBackground) {
    writePack("one.plist", "a", "pictures/sheet.png");
    writePack("two.plist", "b", "pictures/sheet.png");
    writePack("off.plist", "c", "pictures/sheet.png");
    write("pictures/broken.png", "no picture");
    writePack("broken.plist", "d", "pictures/broken.png");
    packs.loadTexturePackFileAsync("broken.plist", "room");
    packs.loadTexturePackFileAsync("one.plist", "room");
    packs.loadTexturePackFileAsync("two.plist", "room");
    packs.loadTexturePackFileAsync("off.plist", "hall");
    packs.cancelTexturePackAsyncLoadByTag("hall");
    waitFor("one.plist;two.plist;");
    EXPECT_TRUE(stage->frames().find("a") && stage->frames().find("b"));
    EXPECT_FALSE(stage->frames().find("c") || stage->frames().find("d"));
    EXPECT_EQ(packs.getLoadedPacksVec().size(), 2u);
}

// --- Shaders

class ShaderTest : public FrameworkTest {
protected:
    ~ShaderTest() override { engine::ProgramCache::get().clear(); }

    BShaderManager* shaders = manager().getShaderManager();
};

TEST_F(ShaderTest, programsComeFromTheResourcesOfTheDatabase) {
    EXPECT_FALSE(shaders->getProgram("PTC_nMVP", "SH_LATER", ""));
    manager().getResourceManager()->addRes("SH_LATER", {"data/shaders/old-photo.fsh", RT_SH_FRAG, {}}, "");
    EXPECT_TRUE(shaders->getProgram("PTC_nMVP", "SH_LATER", ""));
    engine::Program* program = shaders->getProgram("PTC_nMVP", "SH_OLD_PHOTO", "");
    ASSERT_TRUE(program);
    EXPECT_EQ(shaders->getProgram("PTC_nMVP", "SH_OLD_PHOTO", ""), program);
    const engine::Program* variant = shaders->getProgram("PTC_nMVP", "SH_OLD_PHOTO", "other");
    EXPECT_TRUE(variant && variant != program);
    EXPECT_TRUE(shaders->getProgram("SH_SWAY", "SH_WINDOW_PANE", ""));
    EXPECT_FALSE(shaders->getProgram("SH_OLD_PHOTO", "SH_OLD_PHOTO", ""));
    EXPECT_EQ(shaders->reloadProgram("PTC_nMVP", "SH_OLD_PHOTO", ""), program);
    EXPECT_FALSE(shaders->reloadProgram("PTC", "", ""));
}

TEST_F(ShaderTest, nodesAreDrawnWithTheShaderOfTheirDescription) {
    const auto sprite = Sprite::create("pictures/garden.png");
    ASSERT_TRUE(sprite);
    sprite->setPosition(100, 50);
    sprite->setScale(200 / sprite->getContentSize().width);
    scene->addChild(sprite);
    const engine::Image plain = picture();

    NModuleShader* module = BGDHelper::getModuleShader(sprite.get(), true);
    sShaderProgramInfo& info = *module->getShaderProgramInfoEditable();
    info = sShaderProgramInfo();
    info.vert = "PTC_nMVP";
    info.frag = "SH_WINDOW_PANE";
    info.uniforms = {{"behind", {TEX_UNI, "GARDEN_MANOR"}}, {"clearness", {FLOAT_UNI, 1.0f}}, {"waves", {VEC2_UNI, engine::Vec2(0.01f, 0)}},
                     {"nothing", {INT_UNI, BValue()}}, {"map", {INT_UNI, BValue::Map()}}};
    module->applyShader();
    const engine::Image shown = picture();
    EXPECT_NE(colorAt(shown, 100, 50), colorAt(plain, 100, 50));
    EXPECT_EQ(sprite->getProgramState()->getUniform("behind")->textureResourceID, "GARDEN_MANOR");

    info.frag = "SH_MISSING";
    module->applyShader();
    EXPECT_EQ(colorAt(picture(), 100, 50), colorAt(shown, 100, 50));
}

} // namespace

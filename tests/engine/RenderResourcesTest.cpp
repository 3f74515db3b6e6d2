#include "tests/engine/StageTest.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"

#include <png.h>

#include <filesystem>
#include <random>
#include <thread>

using namespace engine;

namespace {

class RenderResourcesTest : public StageTest {
protected:
    RenderResourcesTest() {
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        Files::get().setPackageFolder((program / "test-data").string());
        Files::get().resetSearchPaths();
        std::filesystem::create_directories(folder);
    }
    ~RenderResourcesTest() override { std::filesystem::remove_all(folder); }

    // Loading happens elsewhere: gives it time, none of it on the stage.
    void framesUntil(const std::function<bool()>& done) {
        for (int i = 0; i < 2000 && !done(); ++i) {
            stage->frame(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(done());
    }

    int newErrors() {
        const int before = std::exchange(errors, errorsLogged());
        return errors - before;
    }

    int errors = 0;
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("render-test-" + std::to_string(getpid()));
    const std::string key = "pictures/item-key.png", book = "pictures/item-book.png", pack = "pictures/items.plist";
};

TEST_F(RenderResourcesTest, packedPicturesLookLikeTheirSources) {
    ASSERT_TRUE(stage->frames().addFromFile(pack));
    for (const std::string name : {"item-key", "item-candle", "item-mask", "item-feather"}) {
        SCOPED_TRACE(name);
        Image pictures[2];
        for (const bool packed : {false, true}) {
            const auto sprite = packed ? Sprite::createWithFrameName(name) : Sprite::create("pictures/" + name + ".png");
            ASSERT_TRUE(sprite);
            EXPECT_EQ(sprite->getContentSize(), Size(96, 96));
            sprite->setPosition(100, 50);
            scene->addChild(sprite);
            pictures[packed] = picture();
            sprite->removeFromParent();
        }
        const size_t size = 200 * 100 * 4;
        int furthest = 0;
        for (size_t i = 0; i < size; ++i) furthest = std::max(furthest, std::abs(pictures[0].pixels()[i] - pictures[1].pixels()[i]));
        EXPECT_LE(furthest, 2);
    }
}

TEST_F(RenderResourcesTest, everyUserOfATextureCountsOnce) {
    stage->frames().addFromFile(pack);
    TextureCache& textures = stage->textures();
    const Texture* texture = textures.find("items.webp");
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture, textures.find("pictures/items.webp"));
    EXPECT_EQ(textures.getPath(*texture), "assets/pictures/items.webp");
    EXPECT_EQ(texture->referenceCount(), 8 + 1);
    auto sprite = Sprite::createWithFrameName("item-key");
    scene->addChild(sprite);
    stage->frame(0);
    EXPECT_EQ(texture->referenceCount(), 8 + 2);
    EXPECT_TRUE(textures.getDescription().starts_with("\"assets/pictures/items.webp\" "));
    EXPECT_TRUE(textures.getDescription().ends_with("1 textures, " + std::to_string(texture->getPixelsWide() * texture->getPixelsHigh() / 256) + " KB\n"));

    stage->frames().removeFile(pack);
    textures.removeUnusedTextures();
    EXPECT_TRUE(textures.find("items.webp"));
    sprite->removeFromParent();
    sprite = nullptr;
    textures.removeUnusedTextures();
    EXPECT_FALSE(textures.find("items.webp"));
}

TEST_F(RenderResourcesTest, picturesLoadOnTheSide) {
    std::vector<std::string> heard;
    TextureCache& textures = stage->textures();
    const auto load = [&](const std::string& path, const std::string& name) {
        textures.addImageAsync(path, [&, name](Texture* texture) {
            heard.push_back(name + (texture ? "" : " failed"));
            if (name == "first") textures.unbindImageAsync("called off by the first");
        }, name);
    };
    load(key, "first");
    load(key, "called off by the first");
    load(key, "second");
    load(book, "called off");
    textures.unbindImageAsync("called off");
    load("pictures/none.png", "missing");
    EXPECT_TRUE(heard.empty());
    framesUntil([&] { return heard.size() >= 3; });
    frames(3, 0);
    std::sort(heard.begin(), heard.end());
    EXPECT_EQ(heard, (std::vector<std::string>{"first", "missing failed", "second"}));
    EXPECT_FALSE(textures.find(book));

    // One that is there already answers too, though not at once, and even if the cache drops it meanwhile.
    const Texture* known = textures.find(key);
    heard.clear();
    load(key, "again");
    EXPECT_TRUE(heard.empty());
    textures.removeUnusedTextures();
    stage->frame(0);
    EXPECT_EQ(heard, std::vector<std::string>{"again"});
    EXPECT_EQ(textures.find(key), known);
}

TEST_F(RenderResourcesTest, picturesThatWereOnlyMeasuredArePaintedOnceSomebodyLooks) {
    const auto show = [&] {
        const auto sprite = Sprite::create(key);
        sprite->setPosition(100, 50);
        scene->addChild(sprite);
        return sprite;
    };
    show();
    const Image whole = picture();
    scene->removeAllChildren();
    stage->textures().clear();

    stage->textures().setOnlyMeasures(true);
    const auto sprite = show();
    EXPECT_EQ(sprite->getContentSize(), Size(96, 96));
    stage->textures().setOnlyMeasures(false);
    const Image painted = picture();
    EXPECT_TRUE(std::equal(whole.pixels(), whole.pixels() + 200 * 100 * 4, painted.pixels()));
}

TEST_F(RenderResourcesTest, damagedFilesGiveOneLineAndNoPicture) {
    newErrors();
    EXPECT_FALSE(stage->textures().addImage("pictures/none.png"));
    EXPECT_EQ(newErrors(), 1);

    const Image image = *Image::decode(Files::get().readBytes(key));
    const std::string packText = Files::get().readText(pack);
    const struct { std::string name, bytes; } files[] = {
        {"a.png", Files::get().readBytes(key)},
        {"a.jpg", image.encodeJpg()},
        {"a.webp", Files::get().readBytes("pictures/items.webp")},
    };
    std::mt19937 random(3);
    for (const auto& [name, bytes] : files) {
        SCOPED_TRACE(name);
        const std::string path = (folder / name).string();
        for (int i = 0; i < 24; ++i) {
            std::string damaged = bytes;
            // Cut ones are always refused, scrambled ones may still show something.
            if (i % 2) damaged.resize(random() % bytes.size());
            else for (int hits = 0; hits < 4; ++hits) damaged[random() % bytes.size()] = static_cast<char>(random());
            Files::get().write(damaged, path);
            newErrors();
            const Texture* texture = stage->textures().addImage(path);
            EXPECT_EQ(newErrors(), texture ? 0 : 1);
            EXPECT_TRUE(i % 2 == 0 || !texture) << damaged.size() << " of " << bytes.size();
            stage->textures().clear();
        }
    }

    Files::get().write(files[2].bytes, (folder / "items.webp").string());
    const std::string path = (folder / "items.plist").string();
    for (int i = 0; i < 40; ++i) {
        std::string damaged = packText;
        if (i % 2) damaged.resize(random() % packText.size());
        else for (int hits = 0; hits < 8; ++hits) damaged[random() % packText.size()] = "0<>/-9e"[random() % 7];
        Files::get().write(damaged, path);
        newErrors();
        const bool added = stage->frames().addFromFile(path);
        EXPECT_LE(newErrors(), 1);
        EXPECT_TRUE(i % 2 == 0 || !added);
        if (const auto sprite = Sprite::createWithFrameName("item-key")) scene->addChild(sprite);
        stage->frame(0);
        scene->removeAllChildren();
        stage->frames().clear();
    }
}

TEST_F(RenderResourcesTest, picturesSurviveBeingSaved) {
    Image image(2, 1, {200, 100, 50, 128, 10, 20, 30, 255});
    image.premultiply();
    image.unpremultiply();
    ASSERT_TRUE(image.save((folder / "saved.PNG").string()));
    const auto read = Image::decode(Files::get().readBytes((folder / "saved.PNG").string()));
    ASSERT_TRUE(read);
    EXPECT_NEAR(read->pixel(0, 0)[0], 200, 1);
    EXPECT_EQ(read->pixel(0, 0)[3], 128);
    EXPECT_EQ(read->pixel(1, 0)[2], 30);
}

} // namespace

TEST(Image, sixteenBitsAChannelReadAsEightDo) {
    for (const int interlace : {PNG_INTERLACE_NONE, PNG_INTERLACE_ADAM7}) {
        SCOPED_TRACE(interlace);
        constexpr int side = 8;
        std::string file;
        png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
        png_infop info = png_create_info_struct(png);
        const auto append = [](png_structp to, png_bytep bytes, size_t size) { static_cast<std::string*>(png_get_io_ptr(to))->append(bytes, bytes + size); };
        png_set_write_fn(png, &file, append, nullptr);
        png_set_IHDR(png, info, side, side, 16, PNG_COLOR_TYPE_GRAY, interlace, PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
        std::vector<png_byte> grey(side * 2, 128);
        std::vector<png_bytep> rows(side, grey.data());
        png_set_rows(png, info, rows.data());
        png_write_png(png, info, PNG_TRANSFORM_IDENTITY, nullptr);
        png_destroy_write_struct(&png, &info);

        const auto image = Image::decode(file);
        ASSERT_TRUE(image);
        for (int i = 0; i < side * side * 4; ++i) ASSERT_EQ(image->pixels()[i], i % 4 == 3 ? 255 : 128) << "byte " << i;
    }
}

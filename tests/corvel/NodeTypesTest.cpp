#include "tests/corvel/FrameworkTest.h"

#include "corvel/nodes/BClippingNode.h"
#include "corvel/view/BGDErrorNode.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/NModuleGraphs.h"
#include "corvel/view/NModuleVisualization.h"
#include "corvel/view/adapters/NAUIScrollView.h"
#include "engine/render/Image.h"
#include "engine/ui/Widget.h"

using engine::Node;
using engine::Size;
using engine::Vec2;

namespace {

// A picture of 100 x 50 points, as a file and as a resource.
constexpr const char* file = R"("plate.png")";
constexpr const char* plate = R"({"Texture": {"res_id": "PLATE"}})";
constexpr const char* button = R"({"Normal": {"res_id": "PLATE"}, "Pressed": {"res_id": "PLATE", "frame_id": ""}})";
constexpr const char* box = R"({"Background": {"res_id": "PLATE"}, "FrontCross": {"res_id": "PLATE"}})";
constexpr const char* bar = R"({"ImageBar": {"res_id": "PLATE"}})";
constexpr const char* slider = R"({"SlideBall": {"res_id": "PLATE"}, "Background": {"res_id": "PLATE"}})";

class NodeTypesTest : public FrameworkTest {
protected:
    NodeTypesTest() {
        write("plate.png", engine::Image(100, 50).encodePng());
        manager().getResourceManager()->addRes("PLATE", {"plate.png", RT_TEX, {}}, "");
        manager().getResourceManager()->addRes("LOST_FILE", {"lost.ogv", RT_VIDEO, {}}, "");
        scene->setContentSize({2000, 1000});
    }

    engine::RefPtr<Node> build(const std::string& type, const std::string& creation, const std::string& params = "{}") {
        rapidjson::Document document;
        EXPECT_TRUE(BGDManagerHelper::parseText(R"({"type_id": ")" + type + R"(", "name": "it", "creation": )" + creation + R"(, "params": )" + params + "}", document));
        info = {};
        BGDManagerHelper::parseBGDNodeInfo(document, info);
        return views->getFactory()->createNode({}, info, "", scene.get());
    }

    // Parameters are called "Adapter.key".
    std::pair<NAdapter*, int> find(const std::string& param) const {
        const size_t dot = param.find('.');
        NAdapter* adapter = views->getAdapter(param.substr(0, dot));
        return {adapter, adapter->getParamKeyFromString(param.substr(dot + 1))};
    }
    BValue get(Node& node, const std::string& param) const {
        const auto [adapter, id] = find(param);
        BValue value;
        EXPECT_TRUE(adapter->fillParam(id, value, &node)) << param;
        return value;
    }

    std::string stored(Node& node) {
        BGDManagerHelper::gatherNodeInfo(&node, &info, false);
        std::string names;
        for (const auto& [type, params] : info.params) {
            NAdapter* adapter = views->getAdapter(BGDHelper::getNodeTypeID(type), type);
            for (const auto& [id, value] : params) names += adapter->getStringTypeID() + "." + adapter->getParamStringFromKey(id) + " ";
        }
        return names;
    }

    sBGDNodeInfo info;
};

// A file leaves out what is at its default, so a fresh node must stand at all of them but those its picture decides.
TEST_F(NodeTypesTest, freshNodesStandAtTheDefaultsOfTheirType) {
    const struct { const char *type, *creation, *stored; } cases[] = {
        {"Node", "null", ""},
        {"Sprite", file, "Node.rcs_height Node.rcs_width "},
        {"Scale9Sprite", file, "Node.rcs_height Node.rcs_width "},
        {"BGDView", "null", "BGDView.view_split_skins "},
        {"DrawNode", "null", ""},
        {"ClippingNode", "null", ""},
        {"CatcherNode", "null", ""},
        {"UIWidget", "null", ""},
        {"UIImageView", plate, "Node.rcs_height Node.rcs_width UIImageView.rcap_inset_w UIImageView.rcap_inset_h "},
        {"UIButton", button, "Node.rcs_height Node.rcs_width UIButton.rnormal_crw UIButton.rnormal_crh UIButton.rpress_crw UIButton.rpress_crh "},
        {"UICheckBox", box, "Node.rcs_height Node.rcs_width "},
        {"UILayout", "null", ""},
        {"UIScrollView", "null", ""},
        {"UILoadingBar", bar, "Node.rcs_height Node.rcs_width UILoadingBar.rcap_inset_w UILoadingBar.rcap_inset_h "},
        {"UISlider", slider, "Node.rcs_height Node.rcs_width UISlider.rback_crw UISlider.rback_crh "},
        {"ShimmerSprite", file, "Node.rcs_height Node.rcs_width Animation.state "},
        {"Spine", R"({"Atlas": {"res_id": "CAT_ATLAS"}, "Skeleton": {"res_id": "CAT"}})", "Node.rcs_height Node.rcs_width Animation.track Animation.state "},
        {"VAO", R"({"Animation": {"res_id": "FLAG"}})", "Node.rcs_height Node.rcs_width Animation.state VAO.fps "},
        {"Video", R"({"Video": {"res_id": "LOST_FILE"}})", "Animation.state "},
        {"MagicParticles", R"({"MagicPTC": {"res_id": "CANDLE"}})", "Node.rcs_height Node.rcs_width Animation.track Animation.state "},
        {"SysLabel", "null", "SysLabel.rfont_size "},
        {"BMLabel", "null", ""},
        {"RichText", "null", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        const auto node = build(c.type, c.creation);
        ASSERT_TRUE(node);
        EXPECT_FALSE(dynamic_cast<BGDErrorNode*>(node.get()));
        EXPECT_EQ(stored(*node), c.stored);
        const auto* widget = dynamic_cast<engine::Widget*>(node.get());
        EXPECT_FALSE(widget && widget->isTouchEnabled());
    }
}

TEST_F(NodeTypesTest, nodesAreBuiltOnlyFromWhatTheirTypeNeeds) {
    const struct { const char *type, *creation; bool built; } cases[] = {
        {"Sprite", "5", true}, {"Sprite", R"({"Texture": {"res_id": "LOST"}})", false}, {"Sprite", R"({"Texture": 5})", false}, {"Scale9Sprite", "5", false},
        {"UIImageView", file, true}, {"UIImageView", "5", false}, {"UIButton", "5", true}, {"UIButton", R"({"Normal": {"res_id": "LOST"}})", false},
        {"UICheckBox", file, true}, {"UICheckBox", "5", false}, {"UICheckBox", R"({"Background": {"res_id": "PLATE"}, "FrontCross": {"res_id": "LOST"}})", true},
        {"UILoadingBar", file, false}, {"UISlider", "{}", true}, {"UILayout", R"({"Image": {"res_id": "LOST"}})", true}, {"UIScrollView", "5", true},
        {"Spine", R"({"Atlas": {"res_id": "CAT_ATLAS"}, "Skeleton": {"res_id": "LOST"}})", false}, {"BGDView", R"({"view_id": "lost"})", true},
        {"UIAbstrCheckBtn", "null", false}, {"Blending", "null", false},
    };
    for (const auto& c : cases) {
        const auto node = build(c.type, c.creation);
        EXPECT_EQ(node && !dynamic_cast<BGDErrorNode*>(node.get()), c.built) << c.type << " " << c.creation;
    }
}

TEST_F(NodeTypesTest, parametersActOnEachOtherAsTheirTypeSays) {
    const struct { const char *type, *creation, *params, *set; BValue value; const char* read; float result; } cases[] = {
        {"Node", "null", R"({"Node": {"tcolor_g": 20}})", "Node.tcolor_r", 128, "Node.tcolor_g", 20},
        {"Node", "null", R"({"Node": {"pos_x": 7.0, "rpos_x": 0.5}})", "Node.pos_y", 3, "Node.pos_x", 1000},
        {"Sprite", file, "{}", "Sprite.rtex_rect_w", 0.5f, "Sprite.tex_rect_w", 50},
        {"Scale9Sprite", file, R"({"Scale9Sprite": {"inset_right": 30.0}})", "Scale9Sprite.inset_left", 80, "Scale9Sprite.inset_left", 70},
        {"Scale9Sprite", file, "{}", "Scale9Sprite.inset_top", -5, "Scale9Sprite.inset_top", 0},
        {"UIImageView", plate, R"({"UIImageView": {"rcap_inset_x": 0.1, "rcap_inset_w": 0.8}})", "UIImageView.inset_left", 12, "UIImageView.inset_right", 8},
        // Its picture's size until then.
        {"UIImageView", plate, R"({"Node": {"rcs_height": 0.2, "rcs_width": 0.15}})", "UIImageView.s9_enable", true, "Node.cs_height", 200},
        {"UIButton", button, R"({"UIButton": {"rpress_crx": 0.1, "rpress_crw": 0.8}})", "UIButton.normal_il", 20, "UIButton.press_ir", 10},
        {"UICheckBox", box, R"({"UIAbstrCheckBtn": {"rback_crx": 0.1, "rback_crw": 0.8}})", "UIAbstrCheckBtn.back_il", 20, "UIAbstrCheckBtn.back_ir", 10},
        {"UILayout", "null", "{}", "UILayout.back_col_g", 300, "UILayout.back_col_g", 44},
        {"UIScrollView", "null", R"({"UIScrollView": {"isize_width": 2000.0, "isize_height": 800.0}})", "UIScrollView.isize_width", 1500, "UIScrollView.isize_height", 800},
        {"UISlider", slider, R"({"UISlider": {"percent": 150, "max_percent": 200}})", "UISlider.zoom_scale", 1, "UISlider.percent", 150},
        {"DrawNode", "null", R"({"DrawNode": {"dcolor_g": 0.25}})", "DrawNode.dcolor_a", 0.5f, "DrawNode.dcolor_g", 0.25f},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.type) + " " + c.set);
        const auto node = build(c.type, c.creation, c.params);
        const auto [adapter, id] = find(c.set);
        EXPECT_TRUE(adapter->setParam(id, c.value, node.get()));
        EXPECT_NEAR(get(*node, c.read).getFloat(), c.result, 0.001f);
    }
}

// Packs hold it turned, and without its clear borders.
TEST_F(NodeTypesTest, aPictureOfAPackStaysAsItIsWhereItsWholeSizeIsGivenToo) {
    const auto node = build("Sprite", R"("pictures/item-key.png")", R"({"Node": {"pos_x": 100.0, "pos_y": 50.0}})");
    auto& sprite = static_cast<engine::Sprite&>(*node);
    sprite.setSpriteFrame(engine::SpriteFrame::create(engine::RefPtr(sprite.getTexture()), {10, 20, 40, 60}, true, {15, -5}, {90, 80}));
    const std::string before = picture().encodePng();
    const auto [adapter, id] = find("Sprite.or_size_w");
    adapter->setParam(id, 90, node.get());
    EXPECT_TRUE(picture().encodePng() == before);
}

TEST_F(NodeTypesTest, theTypeOfANodeDecidesWhatIsStoredOfIt) {
    const struct { const char *type, *creation, *params, *adapter; ParamIds ids; } cases[] = {
        {"UIScrollView", "null", "{}", "UIWidget", {0, 1, 2, 3, 4, 5}},
        {"UIButton", button, "{}", "UIWidget", {0, 1, 2}},
        {"UILayout", "null", "{}", "UIWidget", {0, 1, 2}},
        {"UIButton", button, "{}", "UIButton", {4, 5, 6, 7, 12, 13, 14, 15, 24, 26, 25}},
        {"UILayout", "null", "{}", "UILayout", {0, 1, 2, 3, 4, 18, 17}},
        {"DrawNode", "null", R"({"DrawNode": {"dtype": 1}})", "DrawNode", {8, 6, 5, 4, 3, 2, 1, 0}},
        {"DrawNode", "null", R"({"DrawNode": {"dtype": 2}})", "DrawNode", {8, 6, 5, 4, 3, 2, 1, 0, 7}},
    };
    for (const auto& c : cases) {
        const auto node = build(c.type, c.creation, c.params);
        ParamIds ids;
        views->getAdapter(c.adapter)->fillParamsVecForSave(ids, views->getAdapter(c.type), node.get());
        EXPECT_EQ(ids, c.ids) << c.type << " " << c.adapter;
    }
}

// A kind of the game's.
struct LongList : engine::ScrollView {};
struct LongListAdapter : NAUIScrollView {
    eNodeType getTypeID() const override { return NT_CUSTOM; }
    int getIntTypeID() const override { return 1001; }
    std::string getStringTypeID() const override { return "LongList"; }
    engine::RefPtr<engine::ScrollView> createScrollView() override { return engine::make<LongList>(); }
};

TEST_F(NodeTypesTest, allKindsOfScrollViewsHaveTheSameParameters) {
    views->addAdapter([] { return new LongListAdapter; });
    views->updateAdapters();
    const auto node = build("LongList", "null", R"({"LongList": {"direction": 2}, "UILayout": {"back_col_g": 5}})");
    ASSERT_TRUE(dynamic_cast<LongList*>(node.get()));
    EXPECT_EQ(get(*node, "LongList.direction"), BValue(2));
    EXPECT_EQ(stored(*node), "UILayout.back_col_g LongList.direction ");
}

TEST_F(NodeTypesTest, valuesOfListsGoByTheirNames) {
    const struct { const char *param, *name; int value; } cases[] = {
        {"Blending.blend_dst", "GL_ONE_MINUS_SRC_ALPHA", 771}, {"UIWidget.bright_style", "HIGHLIGHT", 1}, {"UILayout.clip_type", "SCISSOR", 1},
        {"CatcherNode.type", "DIALOG", 6}, {"UILoadingBar.direction", "RIGHT", 1}, {"UIScrollView.direction", "BOTH", 3}};
    for (const auto& c : cases) {
        const auto [adapter, id] = find(c.param);
        BValue value = 99;
        adapter->fillParamValueForListString(id, "Nobody", value);
        EXPECT_EQ(adapter->getListStringForParamValue(id, value), "") << c.param;
        adapter->fillParamValueForListString(id, c.name, value);
        EXPECT_EQ(value, BValue(c.value)) << c.param;
        EXPECT_EQ(adapter->getListStringForParamValue(id, value), c.name);
    }
}

TEST_F(NodeTypesTest, clippingNodesLoseOnlyWhatWasPutIntoThem) {
    const auto node = build("ClippingNode", "null", R"({"Node": {"cs_width": 50.0, "cs_height": 50.0}, "DrawNode": {"dtype": 1}, "ClippingNode": {"is_clipping": true}})");
    const auto one = Node::create(), other = Node::create();
    node->addChild(one);
    node->addChild(other);
    node->removeChild(one.get());
    EXPECT_EQ(node->getChildren().size(), 1u);
    node->removeAllChildren();
    EXPECT_TRUE(node->getChildren().empty());
    EXPECT_TRUE(static_cast<BClippingNode&>(*node).isClippingEnabled());
    node->addChild(one);
    EXPECT_EQ(node->getChildren().size(), 1u);
}

TEST_F(NodeTypesTest, numbersThatNoListKnowsAreKept) {
    const struct { const char *type, *creation, *param; } cases[] = {
        {"ShimmerSprite", file, "Animation.state"}, {"DrawNode", "null", "DrawNode.dtype"}, {"CatcherNode", "null", "CatcherNode.type"}};
    for (const auto& c : cases) {
        const auto node = build(c.type, c.creation);
        const auto [adapter, id] = find(c.param);
        adapter->setParam(id, -1, node.get());
        EXPECT_EQ(get(*node, c.param).getInt(), -1) << c.param;
    }
}

// --- What can be shown of a node

TEST_F(NodeTypesTest, theOverlayOfANodeFollowsIt) {
    const auto node = build("Node", "null", R"({"Node": {"cs_width": 100.0, "cs_height": 50.0}})");
    auto* overlay = BGDHelper::getModuleVisualization(node.get(), true);
    ASSERT_EQ(node->getChildren().size(), 1u);
    const auto& shown = node->getChildren()[0]->getChildren();
    overlay->setNameEnabled(true);
    overlay->setNameEnabled(true);
    ASSERT_EQ(shown.size(), 2u); // the drawing and one label
    const auto label = [&] { return shown[shown[0]->getLocalZ() == 0 ? 0 : 1]; };
    EXPECT_EQ(label()->getPosition(), Vec2(50, 25));
    overlay->setCustomIDEnabled(true);
    EXPECT_EQ(label()->getPosition(), Vec2(50, 33));
    node->setContentSize({200, 100});
    EXPECT_EQ(label()->getPosition(), Vec2(100, 66));

    auto* graphs = BGDHelper::getModuleGraphs(node.get(), true);
    graphs->addGraph("way");
    graphs->addGraphNode("way")->pos = {10, 50};
    graphs->addGraphNode("way")->pos = {190, 50};
    graphs->addGraphNodesLink("way", 0, 1);
    overlay->setNameEnabled(false);
    overlay->setCustomIDEnabled(false);
    overlay->setGraphEnabled(true);
    const engine::Image image = picture();
    EXPECT_EQ(colorAt(image, 100, 50), engine::Color4(255, 255, 255));
    EXPECT_EQ(colorAt(image, 15, 50), engine::Color4(255, 255, 255));
    EXPECT_EQ(colorAt(image, 100, 80), engine::Color4(0, 0, 0));

    node->removeAllChildren();
    node->setContentSize({50, 50});
    BGDHelper::cleanupModuleVisualization(node.get());
    EXPECT_FALSE(BGDHelper::getModuleVisualization(node.get(), false));
    node->setContentSize({60, 60});
}

} // namespace

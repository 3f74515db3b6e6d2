/*
 * Checks the way of a view from its JSON description to nodes on the screen and back into the
 * file. A description is parsed into an info that the view manager keeps by id; the factory builds
 * nodes from it through adapters, and gathering writes the state of the nodes into the info again.
 * Many tests compare the written text before and after, others compare nodes with numbers worked
 * out from the description. Around this path come skins, action tracks, types added by the game,
 * damaged input and helpers for texts and positions.
 */
#include "tests/corvel/FrameworkTest.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/view/ATableAdapter.h"
#include "corvel/view/BGDErrorNode.h"
#include "corvel/view/BGDFactory.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/BGDView.h"
#include "corvel/view/NEdCanvas.h"
#include "corvel/view/NTableAdapter.h"
#include "corvel/view/adapters/NANode.h"

using engine::Node;
using engine::Size;
using engine::Vec2;

namespace {

class ViewTest : public FrameworkTest {
protected:
    // Stores the info under its own view_id, replacing one with the same id, and returns a
    // reference into the manager's map. BGDView::create finds the view by that id, so a change
    // through the reference changes what is built next.
    sBGDViewInfo& read(const std::string& text) {
        rapidjson::Document document;
        EXPECT_TRUE(BGDManagerHelper::parseText(text, document));
        sBGDViewInfo info;
        BGDManagerHelper::parseBGDViewInfo(document, info);
        return views->getViewInfoMap()[info.viewId] = info;
    }
    // Comparing this text covers the whole description at once, including parts that no node
    // shows.
    static std::string written(const sBGDViewInfo& info) {
        rapidjson::Document document;
        BGDManagerHelper::writeBGDViewInfo(document, document.GetAllocator(), info);
        return BGDManagerHelper::fileTextOf(document);
    }
};

// A view with a game type nobody knows, a label whose font and text are lost, skins, a polygon, a graph and a track.
constexpr const char* room = R"({
    "view_id": "room",
    "type_id": "BGDView",
    "name": "room",
    "params": {"BGDView": {"rview_width": 0.5, "rview_height": 0.5, "view_split_skins": false}},
    "children": {"nodes": {
        "door": {
            "type_id": "Node",
            "name": "door",
            "custom_id": "exit",
            "polies": {"tap": "0.0000,0.0000,1.0000,0.0000,1.0000,1.0000"},
            "graphs": {"way": {"top_id": 1, "nodes": {"0": {"str_id": "a", "weight": 1.5, "layer": 2, "pos_x": 0.5, "pos_y": 0.25, "links": [1]}, "1": {"str_id": "b", "weight": 0.0, "layer": 0, "pos_x": 0.0, "pos_y": 0.0}}}},
            "tracks": {"open": [
                {"act_id": 1, "il": [2, 3], "ilc": -1, "int_id": 30, "ol": -1, "str_id": "Sequence"},
                {"act_id": 2, "il": [], "ilc": 0, "int_id": 14, "ol": 1, "str_id": "MoveTo", "params": {"FiniteTime": {"duration": 1.0}, "MoveTo": {"rpos_x": 0.25, "rpos_y": 0.5}}},
                {"act_id": 3, "il": [], "ilc": 0, "int_id": 25, "ol": 1, "str_id": "DelayTime", "params": {"FiniteTime": {"duration": 0.5}}}]},
            "params": {"Node": {"rpos_y": 0.5, "rpos_x": 0.25}}
        },
        "lamp": {"type_id": "GlowLamp", "name": "lamp", "params": {"GlowLamp": {"glow": 0.5}, "Node": {"rcs_width": 0.015}}},
        "sign": {"type_id": "TTFLabel", "name": "sign", "creation": {"lc_id": "LOST"}, "params": {"Node": {"anc_x": 0.0}, "Label": {"aligh_h": 2}, "TTFLabel": {"rfont_size": 40.0}}}
    }},
    "skins": {"night": {"children": {"nodes": {}, "path": "room/night.json"}}}
})";

// The first writing may order or format things differently from room, so it is compared with a
// second round and not with room itself. The list below then catches what both rounds would lose
// alike, such as the type nobody knows and its parameter.
TEST_F(ViewTest, aViewReadAndWrittenIsTheSameFile) {
    const std::string first = written(read(room));
    const std::string again = written(read(first));
    EXPECT_EQ(first, again);
    for (const char* kept : {"GlowLamp", "\"glow\": 0.5", "room/night.json", "\"weight\": 1.5", "1.0000,0.0000", "DelayTime"})
        EXPECT_NE(BCommonHelper::replaceString(first, "\n", " ").find(kept), std::string::npos) << kept;
}

TEST_F(ViewTest, numbersThatFilesCannotHoldDontCutThem) {
    // 1e39 is beyond the range of a float, about 3.4e38, and JSON cannot write infinity. The text
    // must still be whole: pos_x comes back empty and pos_y as 7.
    const std::string text = written(read(R"({"view_id": "far", "type_id": "BGDView", "params": {"Node": {"pos_x": 1e39, "pos_y": 7.0}}})"));
    const BGDParams& params = read(text).nodeInfo.params;
    EXPECT_EQ(params, (BGDParams{{NT_NODE, {{NP_POS_X, {}}, {NP_POS_Y, 7.0f}}}}));
}

TEST_F(ViewTest, aFileReadAgainIsTheSameView) {
    write("room.json", room);
    views->loadSingleViewInfo("", "room.json", false);
    const std::string first = written(*views->getViewInfo("room"));
    // Loading over a view already held must replace it; children or actions added to the old ones
    // would show in the text.
    views->loadSingleViewInfo("", "room.json", false);
    EXPECT_EQ(written(*views->getViewInfo("room")), first);
}

TEST_F(ViewTest, whatIsOnTheScreenGoesBackIntoTheFile) {
    const std::string before = written(read(room));
    sBGDViewInfo& info = *views->getViewInfo("room");
    const auto view = BGDView::create("room", "");
    scene->addChild(view);
    // Nothing has moved yet, so gathering must not change a number or add a default.
    BGDManagerHelper::gatherNodeInfoWithChildren(view.get(), &info.nodeInfo, "");
    EXPECT_EQ(written(info), before);

    Node* door = view->getChildByName("door");
    // The view is 1000 wide, so x = 500 is kept as the relative 0.5. A y of 0 leaves no entry,
    // although the file had 0.5, and the opacity is added as a new one.
    door->setPositionX(500);
    door->setOpacity(100);
    door->setPositionY(0);
    // A node that the description does not know is not written into it, so three children remain.
    view->addChild(Node::create(), 0, "stranger");
    BGDManagerHelper::gatherNodeInfoWithChildren(view.get(), &info.nodeInfo, "");
    const auto& params = info.nodeInfo.children.nodes["door"].params[NT_NODE];
    EXPECT_EQ(params, (std::map<int, BValue>{{NP_RPOS_X, 0.5f}, {NP_OPACITY, 100}}));
    EXPECT_EQ(info.nodeInfo.children.nodes.size(), 3u);
}

TEST_F(ViewTest, childrenOfASkinGoBackIntoTheirSkin) {
    read(R"({"view_id": "hall", "type_id": "BGDView", "children": {"nodes": {"wall": {"type_id": "Node", "name": "wall", "skin_id": "night",
        "children": {"nodes": {"moon": {"type_id": "Node", "name": "moon"}}},
        "skins": {"night": {"children": {"nodes": {"moon": {"type_id": "Node", "name": "moon"}}}}}}}}})");
    const auto view = BGDView::create("hall", "");
    // The wall wears the skin night, so the changed layer belongs to the moon of that skin. The
    // moon of the same name among the plain children must stay without parameters.
    view->getChildByName("wall")->getChildByName("moon")->setLocalZ(7);
    sBGDNodeInfo& info = views->getViewInfo("hall")->nodeInfo;
    BGDManagerHelper::gatherNodeInfoWithChildren(view.get(), &info, "");
    sBGDNodeInfo& wall = info.children.nodes["wall"];
    EXPECT_EQ(wall.skins["night"].nodes["moon"].params[NT_NODE], (std::map<int, BValue>{{NP_LAYER, 7}}));
    EXPECT_TRUE(wall.children.nodes["moon"].params.empty());
}

TEST_F(ViewTest, nodesStandWhereTheirDescriptionSays) {
    read(room);
    const auto view = BGDView::create("room", "");
    ASSERT_TRUE(view);
    // Half of 2000 by 1000. The door's 0.25 and 0.5 are parts of the view itself, giving 250 of
    // 1000 and 250 of 500, while the lamp's width of 0.015 is taken of 2000 and gives 30.
    EXPECT_EQ(view->getContentSize(), Size(1000, 500));
    Node* door = view->getChildByName("door");
    ASSERT_TRUE(door);
    EXPECT_EQ(door->getPosition(), Vec2(250, 250));
    EXPECT_EQ(door->getCustomID(), "exit");
    auto* lamp = dynamic_cast<BGDErrorNode*>(view->getChildByName("lamp"));
    ASSERT_TRUE(lamp);
    EXPECT_EQ(lamp->getContentSize().width, 30);
}

TEST_F(ViewTest, whatCannotBeBuiltIsARedBoxWithItsName) {
    read(R"({"view_id": "lost", "type_id": "BGDView", "children": {"nodes": {"lamp": {"type_id": "GlowLamp", "name": "lamp", "params": {"Node": {"cs_width": 180.0, "cs_height": 80.0, "pos_x": 10.0, "pos_y": 10.0}}}}}})");
    scene->addChild(BGDView::create("lost", ""));
    const engine::Image image = picture();
    // The box begins at (10, 10) and is 180 by 80, so x = 10 lies on its bright edge and (14, 14)
    // in its dark filling.
    EXPECT_EQ(colorAt(image, 10, 50), engine::Color4(255, 0, 0));
    EXPECT_EQ(colorAt(image, 14, 14), engine::Color4(38, 0, 0));
    // Counts bright points in one row inside the box, which finds the written name without
    // depending on the exact shape of its letters.
    int lit = 0;
    for (int x = 20; x < 180; ++x) lit += colorAt(image, x, 60).r > 150;
    EXPECT_GT(lit, 5);

    // Whoever takes it for the missing node may clear it and go on.
    Node* lamp = scene->getChildren()[0]->getChildByName("lamp");
    // These calls carry no expectations; the test passes if size and name can still be changed
    // once the children are gone.
    lamp->removeAllChildren();
    lamp->setContentSize({50, 50});
    lamp->setName("lantern");
}

// Collects the names of finished tracks, so an empty text means that no end was reported.
struct Hearer : engine::NodeExtListener {
    std::string completed;
    void onNodeExtActionTrackCompleted(engine::NodeExt*, const std::string& track) override { completed += track + ";"; }
};

TEST_F(ViewTest, tracksPlayByNameAndTellWhenTheyAreOver) {
    read(room);
    const auto view = BGDView::create("room", "");
    scene->addChild(view);
    Node* door = view->getChildByName("door");
    Hearer hearer;
    door->setNodeExtListener(&hearer);
    EXPECT_TRUE(views->playActionTrack(door, "open"));
    EXPECT_FALSE(views->playActionTrack(door, "shut"));
    // The track is one second of MoveTo and half a second of DelayTime. Eight frames of 0.125
    // finish the move, whose target of 0.25 and 0.5 is taken of 2000 by 1000 and not of the door's
    // parent. The end is reported after the delay, which five more frames cover.
    frames(1);
    frames(8, 0.125);
    EXPECT_EQ(door->getPosition(), Vec2(500, 500));
    EXPECT_EQ(hearer.completed, "");
    frames(5, 0.125);
    EXPECT_EQ(hearer.completed, "open;");

    // A stopped track cannot be stopped again, and another 2.5 seconds bring no report of its end.
    views->playActionTrack(door, "open");
    EXPECT_TRUE(views->stopActionTrack(door, "open"));
    EXPECT_FALSE(views->stopActionTrack(door, "open"));
    frames(20, 0.125);
    EXPECT_EQ(hearer.completed, "open;");
    EXPECT_FLOAT_EQ(AAdapter::getActionTrackDuration("open", &views->getViewInfo("room")->nodeInfo.children.nodes["door"].tracks["open"], door), 1.5f);
}

// A view met again inside itself is created but stays empty, which ends the recursion after one
// level.
TEST_F(ViewTest, aViewThatHoldsItselfEnds) {
    read(R"({"view_id": "mirror", "type_id": "BGDView", "children": {"nodes": {"inner": {"type_id": "BGDView", "name": "inner", "creation": {"view_id": "mirror"}}}}})");
    const auto view = BGDView::create("mirror", "");
    ASSERT_TRUE(view && view->getChildByName("inner"));
    EXPECT_TRUE(view->getChildByName("inner")->getChildren().empty());

    // Another of its skins is another view.
    read(R"({"view_id": "panel", "type_id": "BGDView", "skins": {
        "large": {"children": {"nodes": {"inner": {"type_id": "BGDView", "name": "inner", "creation": {"view_id": "panel", "skin_id": "small"}}}}},
        "small": {"children": {"nodes": {"knob": {"type_id": "Node", "name": "knob"}}}}}})");
    // The skin counts in that comparison: small inside large has the same view id and is still
    // built.
    EXPECT_TRUE(BGDView::create("panel", "large")->getChildByName("inner")->getChildByName("knob"));
}

// Each of its actions names the next one twice.
TEST_F(ViewTest, aTrackThatDoublesWithEachActionEnds) {
    std::string actions;
    // Actions 1 to 59 are sequences and action 60 is a delay. Unrolled in full, the delay would
    // occur 2 to the 59th times, so plain unrolling would not end in any useful time. The field ol
    // holds the id of the action that lists this one, here id - 1.
    for (int id = 1; id < 60; ++id) {
        const std::string next = std::to_string(id + 1);
        actions += R"({"act_id": )" + std::to_string(id) + R"(, "il": [)" + next + ", " + next + R"(], "ilc": -1, "int_id": 30, "ol": )" + std::to_string(id - 1) + R"(, "str_id": "Sequence"}, )";
    }
    actions += R"({"act_id": 60, "il": [], "ilc": 0, "int_id": 25, "ol": 59, "str_id": "DelayTime"})";
    read(R"({"view_id": "echo", "type_id": "BGDView", "tracks": {"call": [)" + actions + "]}}");
    const auto view = BGDView::create("echo", "");
    scene->addChild(view);
    EXPECT_TRUE(views->playActionTrack(view.get(), "call"));
}

TEST_F(ViewTest, damagedFilesGiveWhatTheyCan) {
    const std::string whole = room;
    // Cuts the file at every seventh length. Nothing is expected except that parsing ends without
    // a crash, and what parseText refuses goes no further.
    for (size_t length = 0; length < whole.size(); length += 7) {
        rapidjson::Document document;
        sBGDViewInfo info;
        if (BGDManagerHelper::parseText(whole.substr(0, length), document)) BGDManagerHelper::parseBGDViewInfo(document, info);
    }
    // Valid JSON with values of the wrong kind. parseText must accept both texts, so it is up to
    // the parser of the view and the factory to cope with them.
    for (const char* wrong : {R"({"type_id": 5, "params": [1], "children": 3, "skins": {"a": 1}, "polies": {"a": 1}, "graphs": {"a": []}, "tracks": {"a": {"b": 1}}, "shader": 1})",
                              R"({"type_id": "Node", "params": {"Node": {"pos_x": {}, "nothing": 1}}, "children": {"nodes": {"a": 5, "b": null}}, "tracks": {"a": [1, {"act_id": "x", "il": 5, "params": 3}]}})"}) {
        rapidjson::Document document;
        ASSERT_TRUE(BGDManagerHelper::parseText(wrong, document));
        sBGDViewInfo info;
        BGDManagerHelper::parseBGDViewInfo(document, info);
        views->getFactory()->createView(info, "", scene.get());
    }
    rapidjson::Document document;
    // A parser that goes one call deeper for each bracket could run out of stack here, so such a
    // depth must be refused.
    EXPECT_FALSE(BGDManagerHelper::parseText(std::string(100000, '[') + "}", document));
}

// --- The factory

// Hears of every node, and of those that are left out.
struct HearingFactory : BGDFactory {
    // The end of the path is the name of the parent. The result decides whether the children of a
    // node left out are visited too.
    bool bgdFactoryNodeSkipped(const Path& path, sBGDNodeInfo& info, const std::string&) override {
        heard += "no " + path.back() + "/" + info.name + ";";
        return goesOn;
    }
    // Children are reported before their parent, so d is heard before c, and hall comes last.
    void bgdFactoryNodeConstructed(Node* node) override { heard += node->getName() + ";"; }
    std::string heard;
    bool goesOn = true;
};

TEST_F(ViewTest, nodesAreLeftOutUnlessTheyAreAskedFor) {
    // The test keeps this pointer to read what was heard and does not delete the factory itself.
    auto* factory = new HearingFactory;
    views->setFactory(factory, true);
    sBGDViewInfo& info = read(R"({"view_id": "hall", "type_id": "BGDView", "children": {"nodes": {
        "a": {"type_id": "Node", "name": "a", "params": {"Node": {"create": false}}, "children": {"nodes": {"b": {"type_id": "Node", "name": "b"}}}},
        "c": {"type_id": "Node", "name": "c", "children": {"nodes": {"d": {"type_id": "Node", "name": "d"}}}}}}})");
    const auto view = BGDView::create("hall", "");
    EXPECT_FALSE(view->getChildByName("a"));
    // The exchange empties the record, so the next creation starts from nothing. b is reported
    // along with a because goesOn is true.
    EXPECT_EQ(std::exchange(factory->heard, {}), "no hall/a;no a/b;d;c;hall;");
    factory->goesOn = false;
    BGDView::create("hall", "");
    EXPECT_EQ(std::exchange(factory->heard, {}), "no hall/a;d;c;hall;");

    // The first entry under a name stays, so the second call changes nothing and b and a are made.
    // a is built in spite of its create flag, because it is asked for by name, and afterwards the
    // factory must still use the flag.
    factory->addNodeInfoToCache("later", info.nodeInfo.children.nodes["a"], "");
    factory->addNodeInfoToCache("later", info.nodeInfo.children.nodes["c"], "");
    EXPECT_FALSE(views->createNodeFromCache("never", nullptr));
    EXPECT_TRUE(views->createNodeFromCache("later", view.get()));
    EXPECT_EQ(factory->heard, "b;a;");
    EXPECT_TRUE(factory->isUseAutoCreateFlag());
}

// A type of the game's, known only after its views have been read.
const NTypeInfo lampInfo{.type = NT_CUSTOM, .name = "GlowLamp", .schema = {1001, NT_NODE}, .edit = {0}, .save = {0}, .crossTarget = {0}};
// Keeps the glow in the node's tag as hundredths: 0.5 is stored as 50 and read back as 0.5.
const std::vector<NParam<Node>> lampParams{
    {"glow", PK_FLOAT, 0.0f, [](Node& n, const BValue& v) { n.setTag(int(v.getFloat() * 100)); return true; }, [](Node& n) { return BValue(float(n.getTag()) / 100); }},
};
struct LampAdapter : NTableAdapter<Node> {
    LampAdapter() : NTableAdapter(lampInfo, lampParams) {}
    // The same number has to stand in the schema of lampInfo, because it ties the adapter to its
    // parameters.
    int getIntTypeID() const override { return 1001; }
    engine::RefPtr<Node> createTargetInternal(const BValue&) override { return Node::create(); }
};

TEST_F(ViewTest, typesOfTheGameComeToLifeOnceTheyAreKnown) {
    const std::string before = written(read(room));
    EXPECT_TRUE(dynamic_cast<BGDErrorNode*>(BGDView::create("room", "")->getChildByName("lamp")));
    // Adding the same adapter twice must do no harm. The view is not read again afterwards, so the
    // glow has to come out of the info that was read while the type was unknown.
    for (int i = 0; i < 2; ++i) views->addAdapter([] { return new LampAdapter; });
    views->updateAdapters();
    const auto view = BGDView::create("room", "");
    Node* lamp = view->getChildByName("lamp");
    EXPECT_EQ(lamp->getTag(), 50);
    EXPECT_EQ(lamp->getTypeID(), 1001);
    EXPECT_TRUE(BGDHelper::checkNodeTypeID(lamp, NT_CUSTOM));
    BGDManagerHelper::gatherNodeInfoWithChildren(view.get(), &views->getViewInfo("room")->nodeInfo, "");
    // Knowing the type must not change the file: the text equals the one written before the
    // adapter was added.
    EXPECT_EQ(written(*views->getViewInfo("room")), before);
}

const AType bellType{.type = AT_CUSTOM, .name = "RingBell", .schema = {AT_ACTION}, .params = {{"bell", PK_STRING, "small"}}, .edit = {0}, .save = {0}};
struct BellAdapter : ATableAdapter {
    BellAdapter() : ATableAdapter(bellType) {}
    int getIntTypeID() const override { return 1001; }
};

TEST_F(ViewTest, newActionsOfTheGameStartWithTheirDefaults) {
    views->addActionAdapter([] { return new BellAdapter; });
    views->updateAdapters();
    sBGDActionInfo info;
    // The default of bell lands under the action's own id 1001 at index 0, while AT_ACTION, named
    // in the schema, gets an entry without values.
    views->getActionAdapter("RingBell")->fillDefaultAdapterValues(info);
    EXPECT_EQ(info.intTypeId, 1001);
    EXPECT_EQ(info.params, (BGDParams{{AT_ACTION, {}}, {1001, {{0, "small"}}}}));
}

TEST_F(ViewTest, skinsAreSavedInFilesOfTheirOwn) {
    read(R"({"view_id": "hall", "type_id": "BGDView", "params": {"BGDView": {"view_split_skins": true}}, "skins": {
        "day": {"children": {"nodes": {"sun": {"type_id": "Node", "name": "sun"}}}}, "night": {"children": {"nodes": {"moon": {"type_id": "Node", "name": "moon"}}}}}})").fileName = "hall.json";
    views->saveViewInfo(folder, "hall");
    // Found paths and the infos in memory are dropped, so what follows has to come from the saved
    // files. The view then loads without the nodes of its skins: night is loaded by its own call,
    // day is not.
    engine::Files::get().forgetFoundPaths();
    views->clearViewInfoMap();
    views->loadSingleViewInfo("", "hall.json", false);
    EXPECT_TRUE(views->getViewInfo("hall")->nodeInfo.skins["night"].nodes.empty());
    views->loadSingleViewSkin("hall", "night");
    EXPECT_TRUE(BGDView::create("hall", "night")->getChildByName("moon"));
    EXPECT_FALSE(BGDView::create("hall", "day")->getChildByName("sun"));
    EXPECT_TRUE(views->getNodeInfo("hall", "moon", "night"));
}

TEST_F(ViewTest, onlySkinsThatCanComeBackAreDropped) {
    write("hall/night.json", R"({"children": {"nodes": {"moon": {"type_id": "Node", "name": "moon"}}}})");
    read(R"({"view_id": "hall", "type_id": "BGDView", "skins": {"day": {"children": {"nodes": {"sun": {"type_id": "Node", "name": "sun"}}}},
        "night": {"children": {"nodes": {}, "path": "hall/night.json"}}}})");
    views->loadViewInfoSkins("hall", true);
    EXPECT_TRUE(views->getNodeInfo("hall", "moon", "night"));
    // night names a file and can be read again, so it is dropped. day exists only in memory and
    // would be lost, so it stays.
    views->clearViewSkins("hall");
    EXPECT_FALSE(views->getNodeInfo("hall", "moon", "night"));
    EXPECT_TRUE(views->getNodeInfo("hall", "sun", "day"));
}

TEST_F(ViewTest, anEditorHasOneCanvasAtATime) {
    struct Canvas : NEdCanvas {
        void onCanvasClosed() override { setTag(1); }
    };
    struct Controller : NEdCanvasController {
        Size getEditorCanvasSize() override { return {50, 40}; }
        std::string getEditorCanvasID() override { return "params"; }
        bool setCanvasNodeAdapterParamInternal(int, int, const BValue&) override { return true; }
    };
    // Both pointers live outside the block, so that a canvas can outlast its controller.
    engine::RefPtr<NEdCanvas> first, canvas;
    {
        Controller controller;
        const auto make = [] { return engine::RefPtr<Canvas>::adopt(new Canvas); };
        first = controller.createEditorCanvas(make);
        scene->addChild(first);
        // Making the second canvas closes the first, which sets its tag in onCanvasClosed and
        // leaves the scene.
        canvas = controller.createEditorCanvas(make);
        EXPECT_EQ(first->getTag(), 1);
        EXPECT_FALSE(first->getParent());
        EXPECT_TRUE(canvas->setNodeAdapterParam(NT_NODE, NP_POS_X, 5));
    }
    // The controller is gone by now, and the canvas has to answer false instead of calling into
    // it.
    EXPECT_FALSE(canvas->setNodeAdapterParam(NT_NODE, NP_POS_X, 5));
}

// --- Texts

TEST_F(ViewTest, textsByKeyReadBackWhateverTheyHold) {
    // a and c share a text, which matters when grouped. b holds slashes in front of a t that must
    // not come back as a tab.
    const std::map<std::string, std::string> texts{{"a", "data/new/room"}, {"b", "two\nlines\tand //t"}, {"c", "data/new/room"}, {"d", ""}};
    for (const bool grouped : {false, true}) {
        BGDManagerHelper::writeStringMapToTSVFile(folder + "texts.tsv", texts, grouped);
        std::map<std::string, std::string> again{{"old", "gone"}};
        BGDManagerHelper::parseTSVFileToStringMap(folder + "texts.tsv", again);
        EXPECT_EQ(again, texts);
    }
}

TEST_F(ViewTest, relativePlacesFollowTheEars) {
    BConfiguration& configuration = *BGameManager::getInstance()->getConfiguration();
    configuration.setGameDesignSize({3326, 1536});
    configuration.setGLViewDesignSize({3326, 1536});
    const Size wide(4000, 1536);
    // The screen is 4000 - 3326 = 674 wider than the design. With this policy the relative place 1
    // ends at the design width when the last argument is true, and at the full width when it is
    // false.
    configuration.setResolutionEarsPolicy(REP_SIDES);
    EXPECT_EQ(BCommonHelper::absolutePos({1, 1}, wide, true), Vec2(3326, 1536));
    EXPECT_EQ(BCommonHelper::absolutePos({1, 1}, wide, false), Vec2(4000, 1536));
    // The size is given in thousandths of the design height: 1536 * 0.05 = 76.8.
    EXPECT_NEAR(BCommonHelper::absoluteFontSize(50), 76.8f, 0.001f);
    configuration.setResolutionEarsPolicy(REP_NONE);
    // A width of 0 cannot divide, so x stays 50, while y becomes 20 / 100.
    EXPECT_EQ(BCommonHelper::percentPos({50, 20}, Size(0, 100), false), Vec2(50, 0.2f));
}

TEST(CommonHelper, textsAreSplitReplacedAndRead) {
    // A replacement that contains the searched text is not searched again, and an empty searched
    // text changes nothing; either could otherwise run forever.
    const struct { const char *text, *searched, *replacement, *result; } cases[] = {
        {"aaa", "a", "b", "bbb"}, {"aa", "a", "abc", "abcabc"}, {"abab", "ab", "", ""}, {"x", "", "y", "x"}};
    for (const auto& c : cases) EXPECT_EQ(BCommonHelper::replaceString(c.text, c.searched, c.replacement), c.result);
    // The comma at the end makes an empty third part, which the extra argument drops.
    EXPECT_EQ(BCommonHelper::getSplitStringsVecWithSeparator("a,b,", ",").size(), 3u);
    EXPECT_EQ(BCommonHelper::getSplitStringsVecWithSeparator("a,b,", ",", true).size(), 2u);
    EXPECT_EQ(BCommonHelper::vec2FromString("3.5 -2"), Vec2(3.5f, -2));
    const auto square = BCommonHelper::getPolyFromString("0,0,10,0,10,10,0,10");
    EXPECT_TRUE(BCommonHelper::pnpoly(square, {5, 5}));
    EXPECT_FALSE(BCommonHelper::pnpoly(square, {15, 5}));
}

} // namespace

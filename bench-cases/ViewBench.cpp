/*
 * Times the reading of a view, the building of its nodes and the playing of an action track, each
 * beside a plainer way to do similar work. A fresh game manager is set up first, then a generated
 * JSON text is parsed into a view info, and that info goes into the manager's map under "hall"
 * before a view of that name is created. The track part comes last and uses the same manager. The
 * checks inside the timed code print a line when the work did not happen, so a quick failure
 * doesn't pass for a good time.
 */
#include "bench-cases/Bench.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/BGDView.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/actions/ActionManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/scene/Stage.h"

#include <cstdio>

namespace {

// A room of 2,000 nodes, half of them inside others.
std::string largeView() {
    // Three objects stay open at the end of this text: the root, "children" and "nodes". The
    // return closes them with three braces.
    std::string text = R"({"view_id": "hall", "type_id": "BGDView", "name": "hall", "params": {"BGDView": {"rview_width": 1.0, "rview_height": 1.0, "view_split_skins": false}}, "children": {"nodes": {)";
    for (int i = 0; i < 1000; ++i) {
        const std::string number = std::to_string(i), name = "item_" + number, inner = "glint_" + number;
        // The comma goes before every item but the first, so the last has none after it, which
        // JSON forbids. For i = 7 this gives item_7 on layer 7 with glint_7 inside.
        text += (i ? ",\n" : "\n") + ('"' + name) + R"(": {"type_id": "Node", "name": ")" + name + R"(", "custom_id": "find )" + number +
                R"(", "params": {"Node": {"rpos_x": 0.25, "rpos_y": 0.5, "scale_x": 0.75, "scale_y": 0.75, "opacity": 200, "layer": )" + number +
                R"(}}, "children": {"nodes": {")" + inner + R"(": {"type_id": "Node", "name": ")" + inner +
                R"(", "params": {"Node": {"rpos_x": 0.5, "rpos_y": 0.5, "rcs_width": 0.1, "rcs_height": 0.05, "anc_x": 0.5, "anc_y": 0.5}}}}}})";
    }
    return text + "\n}}}";
}

// Ten steps of a dance, each eased, with a move, a turn and a fade at once: fifty actions inside a sequence.
constexpr int steps = 10;
// In seconds: ten steps make a dance of 2 seconds.
constexpr float stepLength = 0.2f;

// Id 1 is the sequence, and step i takes the five ids from 2 + 5 * i: easing, spawn, move, turn,
// fade. The first step has 2 to 6, the last 47 to 51. Links are written at both ends, so a change
// of numbering must touch inputs and takers alike.
BGDTrack dance() {
    BGDTrack track;
    const auto add = [&](int id, eActionType type, BGDParams params, std::vector<int> inputs, int taker) {
        sBGDActionInfo& info = track[id];
        info.actId = id;
        info.actionType = info.intTypeId = type;
        info.params = std::move(params);
        // Counted before the vector is moved away in the next line.
        info.inLinksCount = static_cast<int>(inputs.size());
        info.inLinks = std::move(inputs);
        info.outLink = taker;
    };
    const std::map<int, BValue> duration{{0, stepLength}};
    std::vector<int> all;
    for (int i = 0; i < steps; ++i) {
        const int id = 2 + i * 5;
        all.push_back(id);
        add(id, AT_EASING, {{AT_EASING, {{0, 12}}}}, {id + 1}, 1);
        add(id + 1, AT_SPAWN, {}, {id + 2, id + 3, id + 4}, id);
        add(id + 2, AT_MOVE_BY, {{AT_FINITE_TIME, duration}, {AT_MOVE_BY, {{2, 0.1f}, {3, 0.1f}}}}, {}, id + 1);
        add(id + 3, AT_ROTATE_BY, {{AT_FINITE_TIME, duration}, {AT_ROTATE_BY, {{0, 90.0f}, {1, 90.0f}}}}, {}, id + 1);
        add(id + 4, AT_FADE_TO, {{AT_FINITE_TIME, duration}, {AT_FADE_TO, {{0, 100}}}}, {}, id + 1);
    }
    // Added after the loop, when the ids of all ten easings are known. Nothing takes the sequence,
    // hence -1.
    add(1, AT_SEQUENCE, {}, all, -1);
    return track;
}

// The same shape of eased spawns in a sequence, made without the manager or a track.
engine::RefPtr<engine::Action> danceByHand() {
    engine::Sequence::Actions all;
    for (int i = 0; i < steps; ++i)
        all.push_back(engine::eased(engine::Ease::QuadraticIn, engine::Spawn::create({engine::moveBy(stepLength, {200, 100}), engine::rotateBy(stepLength, 90), engine::fadeTo(stepLength, 100)})));
    return engine::Sequence::create(all);
}

void compareTracks(BGDManager& manager) {
    engine::Stage& stage = engine::Stage::get();
    const auto scene = engine::Scene::create();
    stage.run(scene);
    stage.frame(0);
    BGDHelper::getModuleActionTracks(scene.get(), true)->addActionTrack("dance", dance());
    const auto play = [&](engine::RefPtr<engine::Action> action) {
        scene->runAction(std::move(action));
        // Ticks go straight to the action manager, without whole stage frames. At 1/60 a second
        // the dance needs about 120 of them: fewer than 100 means that it broke off or never
        // began, and 1000 is where the loop gives up.
        int frames = 0;
        while (scene->getNumberOfRunningActions() > 0 && ++frames < 1000) stage.actions().tick(1.0 / 60);
        if (frames < 100 || frames == 1000) std::puts("The dance wasn't danced");
    };
    bench::compare("building and playing a track of 50 actions", 2, [&] { play(manager.createActionTrack(scene.get(), "dance")); }, [&] { play(danceByHand()); });
}

const bench::Case views([] {
    struct Fresh : BGameManager {};
    // Comes before the first getInstance(), so that the calls below reach this manager.
    BGameManager::forceSharedInstance(new Fresh);
    BGameManager::getInstance()->create();
    BGDManager& manager = *BGameManager::getInstance()->createBGDManager();

    const std::string text = largeView();
    const auto parse = [&] {
        rapidjson::Document document;
        document.Parse(text.data(), text.size());
        bench::use(document.HasParseError());
    };
    sBGDViewInfo info;
    const auto read = [&] {
        rapidjson::Document document;
        BGDManagerHelper::parseText(text, document);
        // The info outlives a pass, so it is emptied for the next one to start from nothing.
        info = {};
        BGDManagerHelper::parseBGDViewInfo(document, info);
    };
    bench::compare("reading a view of 2,000 nodes, beside bare JSON", 4, read, parse);
    // Fills the info once more outside the timing, before it is copied into the map.
    read();
    manager.getViewInfoMap()["hall"] = info;
    bench::compare("building its nodes, beside bare JSON", 10, [] {
        // Items run from 0 to 999, so finding the last one and its inner node shows that the
        // building got to the end and went into the children.
        const auto view = BGDView::create("hall", "");
        const engine::Node* item = view ? view->getChildByName("item_999") : nullptr;
        if (!item || !item->getChildByName("glint_999")) std::puts("The view wasn't built");
    }, parse);
    compareTracks(manager);
});

} // namespace

/*
 * Compares one tick of the action manager over 10,000 running actions with a plain loop that does
 * the same arithmetic and calls the same kind of setters. Both work on the same nodes, in turn.
 */
#include "bench-cases/Bench.h"

#include "engine/actions/ActionManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/scene/Node.h"
#include "engine/scene/Stage.h"

using namespace engine;

// 10,000 nodes, a third each moving, fading, and moving in a sequence of two steps.
static const bench::Case actions([] {
    constexpr int count = 10000;
    // Long enough that no action ends while it is measured: 16 ticks of 0.01 come to 0.16 of 1000
    // seconds.
    constexpr double duration = 1000, step = 0.01;
    auto scene = Scene::create();
    std::vector<RefPtr<Node>> nodes;
    for (int i = 0; i < count; ++i) {
        scene->addChild(nodes.emplace_back(Node::create()));
        if (i % 3 == 0) nodes.back()->runAction(moveTo(duration, {100, 200}));
        if (i % 3 == 1) nodes.back()->runAction(fadeTo(duration, 0));
        if (i % 3 == 2) nodes.back()->runAction(sequence(moveTo(duration, {50, 0}), moveTo(duration, {0, 50})));
    }
    Stage& stage = Stage::get();
    stage.run(scene);
    stage.frame(0);

    // The same by hand, each node with its own time.
    struct Plain {
        double elapsed, duration;
        Vec2 start, delta;
    };
    // The loop takes the sequences as simple moves too, since only their first step is ever
    // reached.
    std::vector<Plain> plain(count, {0, duration, {}, {100, 200}});
    const auto byHand = [&] {
        for (int i = 0; i < count; ++i) {
            Plain& change = plain[i];
            change.elapsed += step;
            const auto p = static_cast<float>(std::min(change.elapsed / change.duration, 1.0));
            const Vec2 value = change.start + change.delta * p;
            // value.x runs from 0 to 100, so the opacity stays between 155 and 255 and fits its
            // byte.
            if (i % 3 == 1) nodes[i]->setOpacity(static_cast<uint8_t>(255 - value.x));
            else nodes[i]->setPosition(value);
        }
    };
    bench::compare("10,000 running actions", 3, [&] { stage.actions().tick(step); }, byHand);
});

#pragma once

#include "engine/host/Window.h"
#include "engine/scene/Node.h"
#include "engine/scene/Stage.h"

#include <gtest/gtest.h>

#include <optional>

// A stage of 200 x 100 points, drawn into memory pixel by pixel, with a running scene.
class StageTest : public ::testing::Test {
protected:
    StageTest() {
        engine::Window::setHeadless(true);
        // A context takes longer to make than most tests take to run: all share one.
        stage.emplace();
        if (!engine::Window::current()) engine::Window::create("test", {200, 100});
        stage->screen().setFrameSize({200, 100});
        stage->screen().setDesignSize({200, 100}, engine::ResolutionPolicy::ShowAll);
        scene = engine::Scene::create();
        stage->run(scene);
    }

    void frames(int count, double seconds = 1.0 / 60) {
        for (int i = 0; i < count; ++i) stage->frame(seconds);
    }

    // Draws a frame without time passing. Points are design points, y up.
    engine::Image picture() {
        stage->frame(0);
        return engine::Window::current()->capture();
    }
    static engine::Color4 colorAt(const engine::Image& image, int x, int y) {
        const uint8_t* p = image.pixel(x, image.height() - 1 - y);
        return {p[0], p[1], p[2], p[3]};
    }

    std::optional<engine::Stage> stage;
    engine::RefPtr<engine::Scene> scene;
};

#pragma once

#include "corvel/value/BValue.h"
#include "engine/input/Events.h"
#include "engine/scene/Node.h"

#include <string>
#include <vector>

// A screen of the game: a scene with a name and parameters, which hears the mouse and the keys.
class BScene : public engine::Scene {
public:
    using Keys = std::vector<engine::KeyCode>;

    BScene();
    virtual bool init(const BValue& params);

    void open() { onSceneOpen(params_); }
    void close();
    void registerListeners();
    void deregisterListeners();

    void setSceneName(const std::string& name) { sceneName_ = name; }
    const std::string& getSceneName() const { return sceneName_; }
    void setSceneParams(const BValue& params) { params_ = params; }
    const BValue& getSceneParams() const { return params_; }
    bool isKeyPressed(engine::KeyCode key) const;

    // Above everything else of the scene.
    void addToTopNode(engine::RefPtr<engine::Node> node, int localZ);
    void clearTopNode();

    virtual void onMouseDown(engine::MouseEvent& event) {}
    virtual void onMouseUp(engine::MouseEvent& event) {}
    virtual void onMouseMove(engine::MouseEvent& event) {}
    virtual void onMouseScroll(engine::MouseEvent& event) {}
    // Pressed: the keys held before this one. Released: those still held.
    virtual void onKeyPressed(engine::KeyCode key, engine::Event& event, const Keys& pressed) {}
    virtual void onKeyReleased(engine::KeyCode key, engine::Event& event, const Keys& pressed) {}
    virtual void onSceneClose() {}
    virtual void onSceneOpen(const BValue& params) {}
    virtual void onSceneInit(const BValue& params) {}
    virtual void onWindowDropFile(const std::vector<std::string>& paths) {}

    // Drives the framework's managers.
    void update(float seconds) override;

protected:
    ~BScene() override;

private:
    std::string sceneName_;
    BValue params_;
    engine::RefPtr<engine::Node> topNode_;
    Keys pressed_;
    engine::RefPtr<engine::MouseListener> mouseListener_;
    engine::RefPtr<engine::KeyListener> keyListener_;
    engine::RefPtr<engine::TouchListener> touchListener_;
};

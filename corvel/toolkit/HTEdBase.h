#pragma once

#include "corvel/toolkit/HTEdDelegate.h"
#include "corvel/value/BValue.h"
#include "engine/input/Events.h"
#include "engine/scene/Node.h"

class BScene;
class HTEdPanel;

// The base of a tool that has the whole screen: while it is open, no touch gets past it. It is the delegate of its base panel.
class HTEdBase : public engine::Node, public HTEdDelegate {
public:
    void open();
    // Removes all its children.
    void close();

    // Unless it has one.
    void createBasePanel(const engine::Size& size);
    HTEdPanel* getBasePanel() const { return basePanel_; }

    void setScene(BScene* scene) { scene_ = scene; }
    BScene* getScene() const { return scene_; }
    void setParam(const std::string& name, const BValue& value) { params_[name] = value; }
    const BValue& getParam(const std::string& name) { return params_[name]; }

protected:
    virtual bool onTouchBegan(engine::Touch& touch, engine::Event& event) { return true; }
    virtual void onOpen() {}
    virtual void onClose() {}

private:
    BScene* scene_ = nullptr;
    HTEdPanel* basePanel_ = nullptr; // a child
    engine::RefPtr<engine::TouchListener> touchListener_;
    BValue::UnMap params_;
};

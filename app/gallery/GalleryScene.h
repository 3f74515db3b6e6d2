#pragma once

#include "Classes/Audio/AudioManager.h"
#include "Classes/Audio/AudioProvider.h"
#include "corvel/nodes/BCatcherNode.h"
#include "corvel/scenes/BScene.h"

// What the framework can do, in a garden at night. Everything seen comes from view files; what happens when something is
// pressed stands in its custom id, as a word and what it is about.
class GalleryScene : public BScene, private BCatcherNodeListener {
public:
    void onSceneInit(const BValue& params) override;
    void onMouseMove(engine::MouseEvent& event) override;

private:
    // Words that can be pressed.
    void show(const std::string& view);
    void close(const std::string&);
    void play(const std::string& trackAndNode);
    void burst(const std::string& effect);
    void paint(const std::string& slotAndFigure);
    void undress(const std::string& slotAndFigure);
    void move(const std::string& animationAndFigure);
    void changeLanguage(const std::string&);
    void changeWeather(const std::string&);
    void run(const std::string& command);

    // Gives every node below this one what its custom id asks for, and starts what plays by itself.
    void connect(engine::Node& node);
    void connectWidget(engine::Node& node, const std::string& word, const std::string& about);
    void nameNode(engine::Node& node);
    void letDrag(engine::Node& node);
    void letRide(engine::Node& node, const std::string& place);
    engine::Node* find(const std::string& name) const;

    void onCatcherNodeTouchBegan(BCatcherNode*, const std::string&, engine::Touch*, engine::Event*) override {}
    void onCatcherNodeTouchEnded(BCatcherNode* catcher, const std::string& id, engine::Touch* touch, engine::Event* event) override { run(id); }

    struct Layer {
        engine::Node* node;
        engine::Vec2 place;
        float depth; // how far it moves when the onlooker leans
    };
    std::vector<Layer> layers_;
    AudioProvider sounds_{AudioManager::getInstance()};
    engine::Node* gallery_ = nullptr; // both belong to the scene
    engine::Node* exhibit_ = nullptr;
};

#pragma once

#include "Classes/HiddenObjects/Modes/HOSessionModeWords.h"

// Each panel asks for a pair: one object is picked, and when its twin is tapped the two are taken together.
class HOSessionModePairs : public HOSessionModeWords {
public:
    bool canReplaceMultiObjectPanels() const override { return true; }
    bool canGenerateHintsForAllSetObjects() const override { return true; }
    std::string getPresavedSetObjectID() const override;

private:
    void onSetupModeUI(engine::Node* bar) override;
    void onHiddenObjectTouchBegan(HiddenObject*, engine::Touch*, engine::Event*) override {}
    void onHiddenObjectTouchEnded(HiddenObject* object, engine::Touch*, engine::Event*) override;
    void onHiddenObjectTouchCancelled(HiddenObject*, engine::Touch*, engine::Event*) override {}
    void onPanelReplaced(sUIPanel& panel) override;
    void onSessionStateChanged(bool paused) override;
    void onHOTakenAnimEnded(const std::string& name, bool classicEnd) override;

    bool completesPair(const HiddenObject& object);
    void takePair(HiddenObject& second);
    // Lays down what was picked before; null picks nothing.
    void pick(HiddenObject* object);
    static void lightPanel(const sUIPanel* panel, bool on);
    static void updateQAAChess(const std::string& name, bool selected);

    HiddenObject* pickedObject_ = nullptr;
    bool pairPending_ = false;
};

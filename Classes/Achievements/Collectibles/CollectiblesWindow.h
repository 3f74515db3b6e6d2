#pragma once

#include "Classes/Achievements/RewardListWindow.h"
#include "Classes/Data/ById.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "engine/input/Events.h"

#include <array>
#include <set>

struct sCollectibleInfo;
struct sCollectionInfo;

// Shows the collections in tabs, pays their rewards, and lets the player track one. It has two layouts, each with a list of its own:
//     in the story    the switcher of two tabs, and the tab's collections
//     exploring       two headers; the first drops down to a switcher of three tabs, and the tab's collections
// It opens with "run_track_tutorial", or at a "start_collection_id".
class CollectiblesWindow : public RewardListWindow, private MSGTouchesLockProvider {
public:
    explicit CollectiblesWindow(const sWindowInfo& info) : RewardListWindow(info, "collection_panel") {}

    // The origin outside the tutorial.
    engine::Vec2 getTrackBtnWorldPositionForTutorial() const;

    void onSetupStartState() override;
    void onStartOpening(const BValue& params) override;
    void onStartClosing(const BValue& params) override;
    void onFinishClosing() override;
    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;

private:
    using Collections = std::vector<sCollectionInfo*>;

    enum eSwitcherState { TAB_STORY, TAB_MEMORIES, TAB_EXPLORATION };
    enum eDropDownAnimState { DD_MAKE_ROOM, DD_FADE_PART_OUT, DD_INSERT_PART, DD_REMOVE_PART, DD_END };

    struct sCachedCollectibleInfo {
        int collectionIndex, state;
        engine::RefPtr<engine::Node> node;
    };

    // --- Content
    static bool wasInExploration();
    static bool isExploring();
    static bool isExprorationTabEnable();
    static std::string getListName() { return isExprorationTabEnable() ? "scroll_panel_2" : "scroll_panel"; }
    void initContent();
    void initChapterCollectionsPacks();
    void initScrollViewContent();
    const Collections& getCurrentPack() const { return packs_[tab_]; }
    int getCurrentPackSize() const { return static_cast<int>(getCurrentPack().size()); }
    void updateNotificationMarks();
    void onTrackBtnPressed(engine::Widget& button);
    void onClaimBtnPressed(engine::Widget& button);
    static void runPanelClaimAnimation(engine::Node& panel);

    // --- Panels: CollectiblesWindow.Panels.cpp
    void initFade();
    int getPanelCount() const { return static_cast<int>(panelNodes_.size()); }
    void addPanelNodes(int index, int count);
    void removePanelNodes(int index, int count);
    void addUniqueNode(int index, engine::Node* node);
    void replacePackPanels();
    void updateInnerContainerPosition();
    void onPanelNodeSetup(engine::Node* node, int index, float) override;
    void updateCollectionPanelBackground(engine::Node& panel, const sCollectionInfo& collection);
    engine::Node* showContentOf(engine::Node& background, const sCollectionInfo& collection) const;
    void updateButtons(engine::Node& content, const sCollectionInfo& collection);
    void updateCollectibleNode(engine::Node& cell, const sCollectibleInfo& collectible, int collectionIndex);

    // --- Tabs, the drop-down and touches: CollectiblesWindow.Tabs.cpp
    void switchCollectionsTab(eSwitcherState tab);
    void switchCollections(eSwitcherState tab, const std::function<void()>& then = nullptr);
    void playSwitchAnimation(eSwitcherState tab);
    // Answers how long it takes.
    double runTransitionTrack(int index, const std::string& track);
    void switchChapterOneScrollPart();
    void updateHeaderButtons();
    void processDropDownAnim(eDropDownAnimState step);
    void runDropDownTrack(int index, int stop, bool closing);
    void enableScroller(bool enabled);
    void switchToStartCollection();
    void scrollToStartCollection();
    void scrollToFirstUntrackedCollection();
    void registerCustomTouchListeners();
    void deregisterCustomTouchListeners();
    bool onTouchBegan(const engine::Touch& touch, engine::Node& target);
    void onTouchMoved(const engine::Touch& touch, engine::Node& target);
    void onTouchEnded(const engine::Touch& touch, engine::Node& target);
    // False where the list is still beyond its ends.
    bool autoCompleteScrollIfNeeded();
    eSwitcherState getLastTab() const { return explorationLayout_ ? TAB_EXPLORATION : TAB_MEMORIES; }

    std::array<Collections, 3> packs_; // by tab
    eSwitcherState tab_ = TAB_STORY;
    bool explorationLayout_ = false, firstPartOpen_ = false, swipeSwitching_ = false;
    std::string startCollectionID_;
    std::set<std::string> claiming_; // whose energy is in the air

    // The list's panels, index for index: headers and the switcher, and for a collection the node that last showed it, if any.
    std::vector<engine::WeakPtr<engine::Node>> panelNodes_;
    int packFirstPanel_ = 0, packEndPanel_ = 0;
    engine::Vec2 savedInnerPosition_; // follows the panels that come and go
    engine::WeakPtr<engine::Node> switcher_, firstHeader_;
    ById<sCachedCollectibleInfo> cachedCollectibles_;

    bool trackTutorial_ = false;
    engine::WeakPtr<engine::Node> tutorialTrackButton_;
};

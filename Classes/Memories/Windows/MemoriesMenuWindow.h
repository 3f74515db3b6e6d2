#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Memories/MemoriesInfo.h"
#include "Classes/Nodes/QVCatcherNodeListener.h"
#include "Classes/Resources/Packs/DlcLoadViewerListener.h"
#include "Classes/Tutorials/TutorialsSystemListener.h"

class LoadingScreen;
class QVScrollView;
class SliderWithMoveLimiter;
class StatesReplacementButton;
namespace engine {
enum class ScrollEvent;
}

// The memories, side by side in a list. A strip of its acts slides out of the one that is tapped; there acts are bought and begun.
// A memory's node is named by its id, an act's by its id in small letters.
class MemoriesMenuWindow : public BaseWindow,
                           public InventorySystemListener,
                           public DlcLoadViewerListener,
                           public QVCatcherNodeListener,
                           public TutorialsSystemListener,
                           public MainSessionGuiListener,
                           public MSGTouchesLockProvider {
public:
    explicit MemoriesMenuWindow(const sWindowInfo& info);

private:
    using Name = const std::string&;
    using Widget = engine::Widget;
    enum eMemoryType { MT_NONE, MT_AVAILABLE, MT_LOCKED, MT_COMPLETED, MT_COMING_SOON };

    ~MemoriesMenuWindow() override;

    // ===== MemoriesMenuWindow.cpp: what it shows
    void onStartOpening(const BValue& params) override;
    void onStartClosing(const BValue& params) override;
    void runOpenAction() override;
    void runCloseAction() override;
    bool handleBackButtonReleaseEvent() override { return true; }
    void fadeInAllChildren(Node& node);
    void fadeOutAllChildren(Node& node);

    static eMemoryType getMemoryNodeType(Name memory);
    static std::string getMemoryStringFromType(eMemoryType type);
    static eMemActState getMemoryActState(Name memory, Name act);
    static std::string getActStringFromType(eMemActState state);
    static bool isPreviousActPurchased(Name memory, Name act);
    // The child that shows its state, and what lies in that.
    static Node* getCurrentMemoryActiveNode(Node* memory, std::string_view path = {});
    static Node* stripOf(Node* memory);
    static Node* actNodeOf(Node* memory, Name act);

    void fillList(Node& background);
    void setupMemoryNode(Widget& node, const sMemoriesInfo& memory);
    void updateMemoryFrame(Node& node);
    void setupActNodes(Node& memory);
    void setupActNode(Widget& node, const sMemoriesActInfo& act, Name memory);
    void onInventorySystemPurchaseMemoryAct(Name memory, Name act) override;

    // ===== MemoriesMenuWindow.Touches.cpp
    void enableMemoryNodes(bool enabled);
    void enableMemoryInfoButtons(bool enabled);
    // Of a memory's acts and their buttons.
    void setTouchEnabled(Node* memory, bool enabled);
    void setScrollLocked(bool locked);
    void setCatcherEnabled(bool allOff);

    void beginTouch(const Widget& widget);
    void resetScrollMove() { drag_ = {}; }
    void onMemoryWidgetEvent(Widget& node, engine::TouchPhase phase);
    void onActWidgetEvent(Widget& node, engine::TouchPhase phase);
    void playOnMemoryTapActionTrack(Node* memory, bool pressed);
    void playOnActTapActionTrack(Node& act, bool pressed);
    void startAct(Name memory, Name act);

    void onWidgetClickDown(Widget* widget) override;
    void onWidgetClickUp(Widget* widget) override;
    void onWidgetClickCanceled(Widget* widget) override;
    // Empty where the button has nothing to sell.
    std::string actSoldBy(const Widget& button) const;

    void showInfo(Node& layer);
    void hideInfo();
    static void switchInfoButtonState(Node* button);
    Widget* infoButtonAt(QVCatcherNode& catcher, const engine::Touch* touch) const;
    void onQVCatcherNodeTouchBegan(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) override;
    void onQVCatcherNodeTouchEnded(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) override;
    void onQVCatcherNodeTouchCancelled(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) override;

    // False while the pack is fetched, after which the map opens.
    bool checkMemoriesDLC();
    void onDLCLoadViewDlcGroupsFinishloading() override;
    void openMap();

    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) override;
    void onTutorialStepStart(Name id, int step) override;
    void onTutorialComplete(Name id) override;
    void onTutorialRemoved(Name id) override;

    // ===== MemoriesMenuWindow.Strips.cpp: how it moves
    void parseWindowParams();
    static float stripWidthOf(Node* memory);
    float getCorrectScrollSpeedWithDistance(float distance) const;
    // Where the list stands while this memory is open: with it at the left edge, as far as the list goes.
    float scrollPlaceOf(Node& memory) const;
    // Seconds, until the list shows this place at its left edge.
    float scrollTimeTo(float x) const;
    float scrollRange() const;
    std::vector<Node*> memoriesRightOf(const Node& memory) const;
    // Eased, and counted among the moves of the change.
    void slide(Node& node, float x, float seconds, float delay = 0);

    void switchOpenMemory(Node& tapped);
    void openMemoryActs();
    void revealStrip(float seconds);
    void closeMemoryActs(Node* next);
    void beginStripChange();
    void onOpenMemoryScrollAnimationCompleted();
    void animateMemoryMove();

    void updateBorderShadows();
    void updateSlider();
    void scrollViewMovementCallback(engine::ScrollEvent event);
    void sliderCallback();

    QVScrollView* list_ = nullptr;
    SliderWithMoveLimiter* slider_ = nullptr;
    StatesReplacementButton* playButton_ = nullptr;
    Node *leftShadow_ = nullptr, *rightShadow_ = nullptr, *openMemory_ = nullptr, *shownInfo_ = nullptr;
    engine::WeakPtr<LoadingScreen> loadingScreen_;
    bool infoButtonsDisabled_ = false, takesNoActs_ = false, firstTutorialPending_ = false;

    struct Drag {
        bool began = false, movedList = false;
        float startX = 0, distance = 0;
    } drag_;

    struct Motion {
        float openSpeed = 0, closeSpeed = 0, scrollSpeed = 0, easeRate = 0, squareCoefficient = 0, memoryGap = 0;
        std::string easeType;
        std::vector<float> activationPoints;
    } motion_;

    std::map<const Node*, float> basePositions_; // of the memories, with all strips closed
    float stripBaseX_ = 0, closedListWidth_ = 0;
    int runningAnimations_ = 0;
    bool animationRunning_ = false, sliderDragging_ = false;
    Node* closingMemory_ = nullptr; // while those to its right follow the end of its strip
};

#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Gui/Locks/LockersTracker.h"
#include "Classes/Gui/Locks/TrackedLocker.h"
#include "Classes/Inventory/InventoryBarListener.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "corvel/view/BGDInfo.h"
#include "engine/ui/Layout.h"

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class SessionWidgetsActionsController;
struct sInvItemInfo;
namespace engine {
class ScrollView;
class Sprite;
class SpriteFrame;
} // namespace engine

// The column of the player's items at the edge of the HUD. An item flies into its cell when it is taken, tells its name when
// it is touched, and is dragged out to be used. What moves the column happens one thing after another.
// The bar also presents received items, in a window that the HUD lends it.
class InventoryBar : public engine::Layout, public InventorySystemListener, public engine::NodeExtListener, public AudioProvider,
                     public LockersTracker, public KeyboardHandler {
public:
    InventoryBar();
    // Empty; whoever builds the view applies the description.
    static engine::RefPtr<InventoryBar> create(const sBGDNodeInfo& info) { return engine::make<InventoryBar>(); }

    // --- Setting up: first the descriptions of a cell and of the panel with an item's name, last the initialisation
    void setItemTemplateInfo(const sBGDNodeInfo& info) { itemTemplateInfo_ = info; }
    void setItemPanelInfo(const sBGDNodeInfo& info) { itemPanelInfo_ = info; }
    void setReceivedItemPopupNode(engine::Node* node) { receivedItemPopup_ = node; }
    void initInventoryBar();
    void setSessionWidgetsActionsController(SessionWidgetsActionsController* controller) { actionsController_ = controller; }
    void addInventoryBarListener(InventoryBarListener* listener) { listeners_.add(listener); }
    void delInventoryBarListener(InventoryBarListener* listener) { listeners_.remove(listener); }
    // Clear of a display's cut-out.
    void setHorizontalOffset(float offset) { setPositionX(baseX_ + offset); }
    // Builds all cells anew from the inventory.
    void updateInventoryBar();

    // --- The column
    // Null, or the origin, for an item without a cell.
    engine::Widget* getItemCellView(const std::string& itemID) const;
    engine::Vec2 getItemCellWorldPos(const std::string& itemID) const;
    bool isItemInVisibleArea(const std::string& itemID) const;
    // The arrow that brings the item one step nearer; null where it can be seen, or has no cell.
    engine::Widget* getArrowTowards(const std::string& itemID) const;
    void scrollItemToVisibleArea(const std::string& itemID, float seconds);
    void scrollMultipleItemsToVisibleArea(const std::vector<std::string>& itemIDs, float seconds);
    // Something scrolls, flies or is being dragged.
    bool isBusy() const { return isIBInAction_ || dragItemSprite_ || scrollLocker_.isLocksExist(); }

    // --- Dragging
    void deselectCurrentItem() { unhighlightItem(); }
    void cancelItemDragging();
    // A touch lifts the item at once, and above the tutorial's shade.
    void setIsItemDragTutorialEnabled(bool enabled) { isItemDragTutorialEnabled_ = enabled; }

    // --- The window of the newest received item
    bool isExistPickUpReceivedItem() const;
    // Whether it opens.
    bool showPickUpReceivedItemAnim();
    void closeReceivedItemWindow();
    void setIsReceivedItemWndLocked(bool locked) { isReceivedItemWndLocked_ = locked; }
    void changeItemPopupOpacity(int opacity);
    // The button that takes the item on show; null while there is none.
    engine::Widget* getReceivedItemButton() const { return rewardItemID_.empty() ? nullptr : okButton_.get(); }

    void onInventorySystemAddItem(const std::string& itemID, int count, const engine::Vec2& startPoint) override;
    void onInventorySystemAddSeveralItems(const std::map<std::string, engine::Vec2>& items) override;
    void onInventorySystemRemoveItem(const std::string& itemID) override;
    void onInventorySystemNotPaidUseItem(const std::string& itemID) override;
    void onRestoreUnhandledItemCallbacks(const std::string& itemID) override;
    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override;
    void onLocked() override { setInteractionLock(true); }
    void onUnlocked() override { setInteractionLock(false); }
    int getKeyboardHandlerPriority() const override { return KP_POPUP; }
    bool handleBackButtonReleaseEvent() override;

protected:
    ~InventoryBar() override;

private:
    enum eMoveDirection { DOWN, UP }; // towards later cells, towards earlier ones
    enum eIBTouchState { IDLE, DRAGGING, SCROLLING, PRESSED };
    enum ActionTag { UnhighlightTag, GrowTag, LiftTag, ScrollEndTag, SlideTag, ShowButtonTag };

    static constexpr float scrollTimePerCell = 0.2f, highlightTime = 0.2f;

    struct sIBItemCell {
        std::string itemId = "empty";
        const sInvItemInfo* itemInfo = nullptr; // null while the cell is free
        engine::RefPtr<engine::Widget> cellView;
    };
    // Begins a change of the column and answers its further steps, for the bar to run; null where it is done already.
    // Steps know items by their ids: the cells may be rebuilt meanwhile.
    using Steps = engine::RefPtr<engine::FiniteTimeAction>;
    using IBAction = std::function<Steps()>;

    // --- Cells
    static engine::RefPtr<engine::Node> createFromTemplate(const sBGDNodeInfo& info);
    static engine::SpriteFrame* findItemFrame(const sInvItemInfo& item);
    engine::RefPtr<engine::Widget> createItemView();
    static engine::RefPtr<engine::Sprite> createItemViewIcon(const sInvItemInfo& item);
    void cacheItemSounds(const sInvItemInfo& item);
    void fillInventoryBarItems();
    void createItemCells(int count);
    static void setupItemCell(sIBItemCell& cell, const sInvItemInfo& item);
    static void updateItemCellViewState(const sIBItemCell& cell);
    void layOutCells();
    int cellCount() const { return static_cast<int>(cells_.size()); }
    float cellPitch() const { return cellHeight_ + cellSpacing_; }
    // Counted from the top; -1 for none.
    int findCell(const std::string& itemID) const;

    // --- Scrolling
    void setupScrollView();
    void setupTouchCallbacks();
    bool onContainerTouchBegan(const engine::Touch& touch);
    void onContainerTouchMoved(const engine::Touch& touch);
    void onContainerTouchEnded(bool lifted);
    // Where the inner container rests while a cell is the topmost.
    float restingY(int topCell) const;
    int lastTopCell() const { return cellCount() - visibleCellsCount_; }
    // How many are hidden above, with the fraction.
    float scrolledCells() const;
    void recalcVisibleItemsIteratorsByPos();
    void updateArrows();
    void scrollTo(int topCell, float seconds, const std::string& lock = "IB_SCROLL_LOCK");
    void finishScrolling();
    // By as few cells as it takes; false where it can be seen already.
    bool bringIntoView(int cell, float seconds);
    Steps moveInnerContainer(eMoveDirection direction);
    Steps alignInnerContainerPos();
    void pushIBAction(IBAction action);
    void onIBActionsUpdate();
    void setInteractionLock(bool locked);

    // --- Arriving and leaving
    int getOrCreateItemCellToAddItem(const std::string& itemID);
    Steps addItem(const sInvItemInfo& item);
    Steps addItemAnimated(const sInvItemInfo& item, const engine::Vec2& startPoint);
    engine::Vec2 getFlyItemDestPos(int cell) const;
    float createAndLaunchAddingFlyItemIcon(const sInvItemInfo& item, const engine::Vec2& startPoint, const engine::Vec2& destination);
    static engine::RefPtr<engine::IntervalAction> createFlight(const engine::Vec2& start, const engine::Vec2& end);
    void notifyFlyFinish(const std::string& itemID, const engine::Vec2& end);
    void onItemLanded(const sInvItemInfo& item);
    void playUpdateItemCellViewEffect(const sIBItemCell& cell, float seconds);
    Steps deleteItemAnimated(const std::string& itemID);
    void deleteItemCellAndCompressContainer(int cell, float seconds);
    void compressInnerContainer();

    // --- The finger on an item
    void initIBItemsListener();
    bool onItemTouchBegan(const engine::Touch& touch, engine::Event& event);
    void onItemTouchMoved(const engine::Touch& touch);
    void onItemTouchEnded(const engine::Touch& touch);
    void onItemTouchCanceled();
    void releasePressedCell();
    sIBItemCell* findTouchedCell(const engine::Vec2& world) const;
    void startDragging(const engine::Touch& touch);
    engine::Vec2 calcDragItemOffsetPos(const engine::Touch& touch) const;
    void flyDraggedItemBack();
    void removeDragItem();
    void highlightItem();
    void unhighlightItem();
    void setCellHighlighted(engine::Widget& cellView, bool highlighted);
    void immediatelyHideAllItemPanels();

    // --- The received item
    void setupReceivedItemWindow();
    void setRewardItem(const std::string& itemID);
    void showReceivedItemWindow();
    void takeRewardItem();

    sBGDNodeInfo itemTemplateInfo_, itemPanelInfo_;
    engine::RefPtr<engine::ScrollView> containerView_;
    engine::WeakPtr<engine::Widget> arrowTop_, arrowBottom_;
    engine::WeakPtr<engine::Node> highlightFrame_;
    engine::Vec2 restingAnchor_; // in points
    float baseX_ = 0, panelX_ = 0, cellSpacing_ = 0, cellHeight_ = 0, moveThreshold_ = 10;

    std::vector<std::unique_ptr<sIBItemCell>> cells_; // from the top; never fewer than can be seen
    int visibleCellsCount_ = 0, topVisibleCell_ = 0;
    std::deque<IBAction> ibActions_;
    bool isIBInAction_ = false;
    TrackedLocker scrollLocker_;

    engine::RefPtr<engine::TouchListener> itemsTouchListener_;
    eIBTouchState touchState_ = IDLE;
    sIBItemCell *touchedCell_ = nullptr, *highlightedCell_ = nullptr;
    engine::RefPtr<engine::Sprite> dragItemSprite_; // until it is back in its cell
    bool isItemDragTutorialEnabled_ = false, storyActionsPending_ = false;

    engine::WeakPtr<engine::Node> receivedItemPopup_, popupBackground_;
    engine::WeakPtr<engine::Widget> okButton_;
    std::string rewardItemID_; // on show
    bool isReceivedItemWndLocked_ = false, isReceivedItemWndClosing_ = false;

    engine::ListenerList<InventoryBarListener> listeners_;
    SessionWidgetsActionsController* actionsController_ = nullptr;
};

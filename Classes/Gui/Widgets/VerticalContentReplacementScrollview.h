#pragma once

#include "Classes/Gui/Widgets/VerticalContentReplacementScrollviewListener.h"
#include "Classes/Nodes/QVScrollView.h"

#include <algorithm>
#include <utility>
#include <vector>

class SliderWithMoveLimiter;

// A long list of panels, from the top down, of which only those in view have nodes: one that leaves hands its node on to
// the next that comes. A unique panel brings a node of its own and keeps it. Positions beyond the list are ignored.
class VerticalContentReplacementScrollview : public QVScrollView {
public:
    static engine::RefPtr<VerticalContentReplacementScrollview> create() { return engine::make<VerticalContentReplacementScrollview>(); }
    VerticalContentReplacementScrollview();
    bool init() override;
    // Takes the view's event call-back (back) for itself.
    void setup();

    void setListener(VerticalContentReplacementScrollviewListener* listener) { listener_ = listener; }
    void setSlider(SliderWithMoveLimiter* slider);
    // Whether the slider follows the list; else the list follows the slider.
    void setAsScrollMaster(bool master) { scrollMaster_ = master; }
    void moveSlider(float innerHeight, float viewHeight, float y);
    // 0 at the top, and where the list fits into the view.
    static float getSliderPercent(float innerHeight, float viewHeight, float y);

    // --- The panels
    int getPanelCount() const { return static_cast<int>(panels_.size()); }
    void setupScrollWithPanelsCount(int count, float height) { setupScrollWithPanelHeights(std::vector(static_cast<size_t>(std::max(count, 0)), height)); }
    void setupScrollWithPanelHeights(const std::vector<float>& heights);
    // Unique ones.
    void setupScrollWithNodeVector(const Children& nodes);
    // From the children that it has now.
    void setupScrollWithPanelsSize();

    void insertPanelTop(float height) { insertPanelAt(0, height); }
    void insertPanelBottom(float height) { insertPanelAt(getPanelCount(), height); }
    void insertPanelAt(int position, float height) { insertPanelsAt(position, 1, height); }
    void insertPanelsAt(int position, int count, float height);
    void insertUniquePanelAt(int position, engine::RefPtr<engine::Node> node);

    void deletePanelTop() { deletePanelAt(0); }
    void deletePanelBottom() { deletePanelAt(getPanelCount() - 1); }
    void deletePanelAt(int position);
    // Without the last; their nodes are kept for others.
    void removePanelsInRange(int first, int last);
    void clearContent(bool removeNodes);

    void updateAllPanels();
    void onPanelCountChanged() { updateAllPanels(); }
    // Has the panels in view filled anew.
    void updateAllVisibleContent();
    bool isIndexInVisibleBounds(int index) const { return index >= firstVisible_ && index < endVisible_; }

    // As if the container were only as high as the panels.
    engine::Vec2 getInnerContainerRealPosition() const;
    bool isOutOfBoundary() const { return getHowMuchOutOfBoundary() != engine::Vec2(); }
    float getHowMuchOutOfBoundaryVertical(const engine::Vec2& addition = {}) const { return getHowMuchOutOfBoundary(addition).y; }

protected:
    ~VerticalContentReplacementScrollview() override;
    void handlePressLogic(engine::Touch& touch) override;
    void fitContent() override;

private:
    struct sPanelInfo {
        float height = 0;
        bool unique = false;
        engine::RefPtr<engine::Node> node = nullptr;
        float top = 0, bottom = 0; // in the container
    };

    void becomeScrollMaster();
    void movementCallback(engine::ScrollEvent event);
    void limitOverScroll();
    void onScrollPanelScrolled();
    // The first panel in view, and the one behind the last.
    std::pair<int, int> findVisibleRange() const;
    void updateInnerContainer();
    void layOutPanels();
    void resizePanels(size_t count);

    void showPanel(int index);
    void fillPanel(int index);
    void hidePanel(sPanelInfo& panel);
    void releaseNode(sPanelInfo& panel);
    void takeNode(const engine::RefPtr<engine::Node>& node);

    VerticalContentReplacementScrollviewListener* listener_ = nullptr;
    engine::WeakPtr<SliderWithMoveLimiter> slider_;
    std::vector<sPanelInfo> panels_;
    Children pool_; // hidden children; the last is used first
    int firstVisible_ = 0, endVisible_ = 0;
    float previousY_ = 0, panelsHeight_ = 0;
    bool scrollMaster_ = false;
    bool layingOut_ = false; // the container moves while it changes its size
};

#include "Classes/Nodes/QVMapLocationNode.h"
#include "Classes/Tutorials/TutorialBase.h"
#include "corvel/nodes/BDrawNode.h"
#include "corvel/nodes/BSpineAnimation.h"

namespace {

// Explains the phone's map: it zooms to the player's room, and a popup names its markers, a tap for each.
class MapExplanationTutorial : public TutorialBase {
    enum Step { Opening = 1, Zooming, Scrolling, PositionPage, NotePage, LocationPage, Closing };
    enum MapState { Overview, Zoomed };

    void onTutorialStepStart(int step) override {
        switch (step) {
        case Opening:
            if (mapOpened_) showNextStep();
            return;
        case Zooming:
            getMainGui().setFastMapOpening(false);
            return after("delay_before_zoom_map_explanation", [this] { switchMap(Zoomed, "duration_of_zoom_map_explanation"); });
        case Scrolling:
            setup();
            getMainGui().setMapSwitchingLock(true);
            return after("delay_before_scroll_map_explanation", [this] { scrollMapToLocationUnit(); });
        case PositionPage:
            updatePopupLocationPosition();
            fadeIn(positionMarker(popupLocation_), getFloatParam("duration_show_popup_pos"));
            playTrack(positionMarker(popupLocation_), "pulse");
            fadeIn(popupLocation_.get(), getFloatParam("duration_show_popup_location"));
            fadeIn(label(0), getFloatParam("duration_show_popup_label"));
            return showPopup();
        case NotePage:
            fadeIn(noteMarker(popupLocation_), getFloatParam("duration_show_popup_poi"));
            setActualLabel(1);
            return showPopup();
        case LocationPage:
            if (popupLocation_) popupLocation_->setOpacity(0);
            setActualLabel(2);
            return showPopup();
        }
    }

    // The phone opens at the same time, and may be quicker than the first step.
    void onTutorialStart() override {
        getMainGui().setFastMapOpening(true);
        swallowTouches(getTutorialElement("lock_layer"), [this](const engine::Touch&) { onTap(); });
    }
    void onPhoneGuiStartOpen() override { getMainGui().setFastMapOpening(getCurrentStep() <= Opening); }

    void onMapViewSwitchingFinish() override {
        // The lock layer doesn't keep a second finger from the map, and a zoom of the player's would leave none to wait for.
        if (!std::exchange(mapOpened_, true)) getMainGui().setMapSwitchingLock(true);
        if (getCurrentStep() == Opening || (getCurrentStep() == Zooming && std::exchange(zooming_, false))) showNextStep();
    }

    void onCustomMapScrollEnded() override { showNextStepAfterDelay("delay_before_show_first_popup"); }

    void onTap() {
        if (std::exchange(tapsLocked_, true)) return;
        const int step = getCurrentStep();
        sendMetric(step - Scrolling);
        if (step == LocationPage) return hidePopupAndUnzoom();
        const bool isFirst = step == PositionPage;
        fadeOut(popup(), getFloatParam("duration_of_fade_frist_popup_map_explanation"));
        fadeOut(isFirst ? positionMarker(popupLocation_) : noteMarker(popupLocation_), getFloatParam(isFirst ? "duration_hide_popup_pos" : "duration_hide_popup_poi"));
        showNextStepAfterDelay(isFirst ? "delay_before_show_second_popup" : "delay_before_show_third_popup");
    }

    void hidePopupAndUnzoom() {
        const float fade = getFloatParam("duration_hide_popup_before_unzoom");
        runAfter(fade + getFloatParam("duration_of_unzoom_map_explanation"), [this] { releaseTouches(getTutorialElement("lock_layer")); });
        showPointAndPosMapLocation();
        fadeOut(popup(), fade, [this] {
            switchMap(Overview, "duration_of_unzoom_map_explanation");
            showNextStep();
        });
    }

    void onPhoneGuiFinishClose() override {
        if (getCurrentStep() != Closing) return;
        sendMetric(4);
        finishTutorial();
    }

    void onCleanup() override {
        getMainGui().setFastMapOpening(false);
        getMainGui().setMapSwitchingLock(false);
        showPointAndPosMapLocation();
    }

    bool handleBackButtonReleaseEvent() override { return getCurrentStep() != Closing; }

    // --- The map, and the popup's copy of one place on it

    void setup() {
        mapLocation_ = dynamic_cast<QVMapLocationNode*>(getMainGui().getMapLocationNode("AQUA_ROOM"));
        Node* level = popup() ? popup()->getChildByName("level_container") : nullptr;
        popupLocation_ = level && mapLocation_ ? dynamic_cast<QVMapLocationNode*>(level->getChildByName("aquarium_suite")) : nullptr;
        if (!popupLocation_) return;
        level->setScale(getMainGui().getPhoneFrameScale());
        popupLocation_->setScale(getMainGui().getCommonMapScale());
        if (auto* ground = dynamic_cast<BDrawNode*>(popupLocation_->getChildByName("background"))) ground->setDrawColor(mapLocation_->getLocationBackgroundDrawColor());
    }

    void scrollMapToLocationUnit() {
        if (!popupLocation_ || !mapLocation_) return onCustomMapScrollEnded();
        getMainGui().scrollMapByOffset(placeOf(*popupLocation_) - placeOf(*mapLocation_), getFloatParam("duration_of_scroll_map_explanation"));
        after("delay_before_hide_map_poi", [this] { fadeOut(noteMarker(mapLocation_), getFloatParam("duration_hide_map_poi")); });
        after("delay_before_hide_map_pos", [this] { fadeOut(positionMarker(mapLocation_), getFloatParam("duration_hide_map_pos")); });
        markersHidden_ = true;
    }

    void showPointAndPosMapLocation() {
        if (!std::exchange(markersHidden_, false)) return;
        fadeIn(noteMarker(mapLocation_), getFloatParam("duration_show_map_poi"));
        fadeIn(positionMarker(mapLocation_), getFloatParam("duration_show_map_pos"));
    }

    void updatePopupLocationPosition() {
        if (popupLocation_ && mapLocation_) popupLocation_->getParent()->setPosition(popup()->convertToNodeSpace(placeOf(*mapLocation_)));
    }

    void showPopup() { fadeIn(popup(), getFloatParam("duration_show_popup"), [this] { tapsLocked_ = false; }); }

    void setActualLabel(int page) {
        setShown(label(page - 1), false);
        fadeIn(label(page), 0);
    }

    void switchMap(MapState state, const std::string& duration) {
        zooming_ = state == Zoomed;
        getMainGui().setMapSwitchingLock(false);
        getMainGui().customSwitchMapState(state, getFloatParam(duration));
    }

    void after(const std::string& delay, std::function<void()> function) { runAfter(getFloatParam(delay), std::move(function)); }
    void showNextStepAfterDelay(const std::string& delay) { after(delay, [this] { showNextStep(); }); }

    using Location = engine::WeakPtr<QVMapLocationNode>;
    Node* popup() const { return getTutorialElement("popup_window"); }
    Node* label(int page) const { return popup() ? popup()->getChildByName("lbl" + std::to_string(page)) : nullptr; }
    static Node* noteMarker(const Location& location) { return location ? location->getNotePoint() : nullptr; }
    static Node* positionMarker(const Location& location) { return location ? location->getPosPointAnim() : nullptr; }
    static Vec2 placeOf(const Node& node) { return node.convertToWorldSpaceFromAnchor({}); }

    Location mapLocation_, popupLocation_;
    bool tapsLocked_ = true, mapOpened_ = false, zooming_ = false, markersHidden_ = false;
};

const TutorialClass<MapExplanationTutorial> mapClass{"MAP_EXPLANATION"};

} // namespace

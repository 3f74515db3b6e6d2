#pragma once

#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Gui/MainGuiTypes.h"
#include "engine/scene/Node.h"

#include <map>
#include <string>

class MainSessionGui;
class MSGViewStateSwitcherListener;
enum eHOMode : int;

// Takes the HUD from one set of elements to another: those that leave and those that come each play a track, and the HUD
// is locked until all have ended. Requests are ignored before it is set up and while switching is locked.
class MSGViewStateSwitcher : public engine::NodeExtListener, public MSGTouchesLockProvider {
public:
    explicit MSGViewStateSwitcher(MainSessionGui& gui) : gui_(gui) {}
    ~MSGViewStateSwitcher() override;

    void setupStateSwitcher();
    void setMSGViewStateSwitcherListener(MSGViewStateSwitcherListener* listener) { listener_ = listener; }

    // A switch that is running is cut short, and the elements jump to their places.
    void switchViewStateTo(eMainGuiViewState state, const sGuiElemsActionsForSwitch& tracks = {});
    void switchViewStateToPrevious(const sGuiElemsActionsForSwitch& tracks = {}) { switchViewStateTo(switch_.previous, tracks); }
    // The phone gives way to what the scene needs by then, whatever has shown over the phone or changed beneath it.
    void switchViewToPhone(eMainGuiViewState beneath);
    void switchViewFromPhone();
    // Ignored while the custom state shows already, unless badges have asked for it. It gives way to the state that it was laid over.
    // Under the phone both only change what is there when it closes.
    void switchViewToCustomState(const MainGuiElements& elements, const sGuiElemsActionsForSwitch& tracks = {});
    void switchViewFromCustomState(const sGuiElemsActionsForSwitch& tracks = {});
    // For a scene that has changed beneath the current state, which later gives way to this one.
    void setStateBeneath(eMainGuiViewState state);
    void completeSwitch();
    void completeSwitchforcibly();
    void lockStateSwitch() { switchLocked_ = true; }
    void unlockStateSwitch() { switchLocked_ = false; }

    bool isSwitcherInProgress() const { return switch_.status == Status::Switching || interrupting_; }
    // The new state is the current one from the start of a switch.
    eMainGuiViewState getCurrentViewState() const { return switch_.current; }
    // After a dialog the HUD waits a moment before it shows.
    bool isReturningFromDialog() const { return switch_.status == Status::Switching && !interrupting_ && switch_.previous == MGVS_DIALOG; }
    eMainGuiViewState getPreviousViewState() const { return switch_.previous; }
    const MainGuiElements& getCurrentStateVisibleElements() const { return elementsOf(switch_.current); }

    // A note on the current state, which the next switch wipes.
    const std::string& getCurrentStateUniqueID() const { return switch_.uniqueID; }
    void setCurrentStateUniqueID(const std::string& id);
    void saveViewState(const std::string& key, eMainGuiViewState state);
    // The hidden state where none was saved.
    eMainGuiViewState getSavedViewState(const std::string& key) const;

    // --- Without a switch
    void updateElementsVisibilityForState(eMainGuiViewState state);
    // Locks the elements that aren't shown, and no others.
    void setupAllGuiElementsEqualToCurrentViewState();
    bool runElementAction(eMainGuiElementID element, const std::string& track);
    void runElementsActionForState(eMainGuiViewState state, const std::string& track);
    void setHOView(eHOMode mode, const std::string& name);

private:
    enum class Status { NotSetUp, Switching, Idle };

    struct RunningTrack {
        std::string name;
        engine::WeakPtr<engine::Node> node;
        engine::RefPtr<engine::Action> action;
    };

    struct sSwitchInfo {
        Status status = Status::NotSetUp;
        eMainGuiViewState previous = MGVS_HIDDEN, current = MGVS_HIDDEN;
        std::map<eMainGuiElementID, RunningTrack> running = {};
        std::string uniqueID = {};
    };

    void setupViewStatesData();
    const MainGuiElements& elementsOf(eMainGuiViewState state) const;
    void animateElements(const sGuiElemsActionsForSwitch& tracks);
    void setElementsAtOnce(const sGuiElemsActionsForSwitch& tracks);
    // Null where the element or its track is missing.
    engine::Action* startTrack(eMainGuiElementID element, const std::string& track);
    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override;
    void settleLostTracks();
    void stopRunningTracks();
    void lockElementsOutsideState(bool withInventoryBar);
    void endSwitch();

    MainSessionGui& gui_;
    MSGViewStateSwitcherListener* listener_ = nullptr;
    sSwitchInfo switch_;
    eMainGuiViewState beneathCustom_ = MGVS_HIDDEN, beneathPhone_ = MGVS_HIDDEN;
    unsigned switchesStarted_ = 0;
    bool switchLocked_ = false, interrupting_ = false;
    std::map<eMainGuiViewState, MainGuiElements> stateElements_;
    std::map<std::string, eMainGuiViewState> savedStates_;
};

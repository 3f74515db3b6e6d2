/*
 * Moves the HUD between view states, each of which is a set of elements in stateElements_. A
 * switch locks the HUD, starts a track for the elements that leave or come and keeps these tracks
 * in switch_.running; as they end, or are found lost by a scheduled check, the map empties and the
 * switch completes. All ways of ending meet in endSwitch, which unlocks the HUD and tells the
 * listener. That listener may start the next switch from inside the call, so state is stored
 * before calls go out. beneathPhone_ and beneathCustom_ remember what the phone and the custom
 * state give way to.
 */
#include "Classes/Hud/MSGViewStateSwitcher.h"

#include "Classes/Data/HOMode.h"
#include "Classes/Hud/MainSessionGui.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"

using engine::Node;

namespace {

// Only these elements are shown, hidden or locked by state. One that is added to a state but not
// to this list would be missed by the loops that run over it.
constexpr eMainGuiElementID switchableElements[] = {
    MGE_BAR_INVENTORY, MGE_BAR_HO, MGE_QUESTS, MGE_BTN_PHONE, MGE_BTN_ENERGY, MGE_BTN_HINT, MGE_BTN_MENU, MGE_BTN_BACK, MGE_BTN_SKIP, MGE_BTN_INFO,
    MGE_BTN_SOFFER, MGE_BTN_DIALOG_HISTORY, MGE_SPARE, MGE_BTN_TIMER, MGE_BTN_TIME_BOOST, MGE_BTN_HO_MEM_TIME_BOOST, MGE_BTN_HO_MEM_HINT,
    MGE_BTN_TICKET, MGE_BTN_SHARDS, MGE_BTN_PAUSE,
};

constexpr const char* trackWatch = "view_switch_watch";

BGDManager& views() { return *BGameManager::getInstance()->getBGDManager(); }

// Takes the set by value, so that the shared sets in setupViewStatesData stay as they are while a
// longer one is built from them.
MainGuiElements operator+(MainGuiElements elements, eMainGuiElementID another) {
    elements.insert(another);
    return elements;
}

} // namespace

MSGViewStateSwitcher::~MSGViewStateSwitcher() {
    // The nodes may outlive the switcher and must not report to it any more.
    for (const auto& [element, track] : switch_.running)
        if (track.node) track.node->clearNodeExtListener();
}

void MSGViewStateSwitcher::setupViewStatesData() {
    const MainGuiElements room = {MGE_BAR_INVENTORY, MGE_QUESTS, MGE_BTN_PHONE, MGE_BTN_ENERGY, MGE_BTN_HINT, MGE_BTN_MENU};
    const MainGuiElements talk = {MGE_BTN_ENERGY, MGE_BTN_MENU};
    const MainGuiElements counters = {MGE_BTN_ENERGY, MGE_BTN_HINT, MGE_BTN_BACK, MGE_BTN_TIME_BOOST, MGE_BTN_TICKET, MGE_BTN_SHARDS};
    stateElements_ = {
        {MGVS_PAUSE, {MGE_BTN_ENERGY, MGE_SPARE}},
        {MGVS_LOCATION, room + MGE_BTN_SOFFER + MGE_BTN_DIALOG_HISTORY + MGE_SPARE},
        {MGVS_CLOSEUP, room + MGE_BTN_DIALOG_HISTORY},
        {MGVS_HIDDEN_OBJECTS, {MGE_BAR_HO, MGE_BTN_ENERGY, MGE_BTN_HINT, MGE_BTN_BACK}},
        {MGVS_MEMORIES_HO, {MGE_BTN_TIMER, MGE_BTN_HO_MEM_TIME_BOOST, MGE_BTN_HO_MEM_HINT, MGE_BTN_PAUSE}},
        {MGVS_MINIGAME, {MGE_BTN_ENERGY, MGE_BTN_BACK, MGE_BTN_SKIP, MGE_BTN_INFO}},
        {MGVS_DIALOG, talk + MGE_BTN_SOFFER},
        {MGVS_DIALOG_HISTORY, talk},
        {MGVS_POPUP, room},
        {MGVS_POPUP_OVER_DIALOG, talk},
        {MGVS_POPUP_OVER_MEMORIES_MAP, counters},
        {MGVS_NO_ENERGY, room},
        {MGVS_STORE, counters},
        {MGVS_ENERGY_BANK, {MGE_QUESTS, MGE_BTN_PHONE, MGE_BTN_ENERGY, MGE_BTN_HINT, MGE_BTN_MENU, MGE_BTN_SOFFER, MGE_BTN_DIALOG_HISTORY}},
        {MGVS_INVENTORY_ONLY, {MGE_BAR_INVENTORY}},
        {MGVS_MEMORIES_MAP, counters + MGE_BTN_SOFFER},
        {MGVS_MEMORIES_MENU, {MGE_BTN_ENERGY, MGE_SPARE, MGE_BTN_TICKET, MGE_BTN_SHARDS}},
        {MGVS_STORE_OVER_MEMORIES_MAP, counters},
        {MGVS_PAUSE_FOR_STORE, {MGE_BTN_ENERGY, MGE_BTN_HINT, MGE_SPARE}},
    };
}

const MainGuiElements& MSGViewStateSwitcher::elementsOf(eMainGuiViewState state) const {
    // States without an entry, such as MGVS_HIDDEN and MGVS_PHONE, show nothing. The empty set is
    // static because a reference to it is returned.
    static const MainGuiElements none;
    const auto found = stateElements_.find(state);
    return found == stateElements_.end() ? none : found->second;
}

void MSGViewStateSwitcher::setupStateSwitcher() {
    setupViewStatesData();
    // The hidden state has no elements, so this hides all that can be switched. Only then does the
    // status let requests through.
    updateElementsVisibilityForState(MGVS_HIDDEN);
    switch_.status = Status::Idle;
}

// --- Switching

void MSGViewStateSwitcher::switchViewStateTo(eMainGuiViewState state, const sGuiElemsActionsForSwitch& tracks) {
    if (switchLocked_ || switch_.status == Status::NotSetUp) return;
    // Who hears of the end of the cut switch must not take the HUD for settled; and may yet start another.
    const bool interrupted = isSwitcherInProgress(), wasInterrupting = std::exchange(interrupting_, true);
    while (switch_.status == Status::Switching) completeSwitchforcibly();
    // Put back rather than cleared: in a nested call the outer one is still cutting a switch
    // short. The loop above also ends any switch that a listener has started meanwhile, so the
    // outer request wins.
    interrupting_ = wasInterrupting;

    // Also empties the running tracks and the unique ID. From MGVS_LOCATION to MGVS_DIALOG,
    // previous becomes the first and current the second, before anything has moved.
    switch_ = {Status::Switching, switch_.current, state};
    // The calls below may lead to another switch. The number tells this call whether it is still
    // the latest.
    const unsigned thisSwitch = ++switchesStarted_;
    lockMainGui();
    const bool withInventoryBar = elementsOf(state).contains(MGE_BAR_INVENTORY);
    if (!withInventoryBar) gui_.cancelInventoryItemDragging();
    // The inventory bar gets its lock at the start of a switch, the other elements get theirs in
    // completeSwitch.
    gui_.setGuiElementLocked(MGE_BAR_INVENTORY, !withInventoryBar);
    if (listener_ && thisSwitch == switchesStarted_) listener_->onMSGViewStateSwitcherStart(switch_.previous, state);
    // A newer switch has taken over, or this one has been ended already; its tracks must not start
    // now.
    if (thisSwitch != switchesStarted_ || switch_.status != Status::Switching) return;

    const bool isCustomAnew = switch_.previous == MGVS_CUSTOM && state == MGVS_CUSTOM; // its former elements are forgotten
    // Tracks that were cut may have left elements half-way, and a renewed custom state finds its
    // new set on both sides of the comparison. Neither gives animateElements a true starting
    // point, so all elements are set.
    interrupted || isCustomAnew ? setElementsAtOnce(tracks) : animateElements(tracks);
    // With no track to wait for, the switch ends, and the listener hears of it, before this call
    // returns.
    if (switch_.running.empty()) return completeSwitch();
    gui_.schedule(trackWatch, [this](float) { settleLostTracks(); });
}

void MSGViewStateSwitcher::switchViewToPhone(eMainGuiViewState beneath) {
    // Checked here too, or an ignored request would still change what the phone gives way to.
    if (switchLocked_) return;
    beneathPhone_ = beneath;
    switchViewStateTo(MGVS_PHONE);
}

// A dialog or a received item that has begun beneath the phone has the HUD already.
void MSGViewStateSwitcher::switchViewFromPhone() {
    if (switch_.current == MGVS_PHONE || switch_.current == MGVS_HIDDEN) switchViewStateTo(beneathPhone_);
}

void MSGViewStateSwitcher::switchViewToCustomState(const MainGuiElements& elements, const sGuiElemsActionsForSwitch& tracks) {
    const bool isUnderPhone = switch_.current == MGVS_PHONE;
    // What the scene itself is in, looking through the phone if that is open.
    const eMainGuiViewState ofScene = isUnderPhone ? beneathPhone_ : switch_.current;
    const bool isForBadges = !switch_.uniqueID.empty(); // they can do with any elements but the offer
    if (switchLocked_ || (ofScene == MGVS_CUSTOM && !isForBadges)) return;
    stateElements_[MGVS_CUSTOM] = elements;
    // Kept when one custom state replaces another, or the state would give way to itself. From
    // MGVS_LOCATION through two custom states in a row, the way back still leads to MGVS_LOCATION.
    if (ofScene != MGVS_CUSTOM) beneathCustom_ = ofScene;
    if (isUnderPhone) beneathPhone_ = MGVS_CUSTOM;
    else switchViewStateTo(MGVS_CUSTOM, tracks);
}

void MSGViewStateSwitcher::switchViewFromCustomState(const sGuiElemsActionsForSwitch& tracks) {
    if (switch_.current == MGVS_CUSTOM) switchViewStateTo(beneathCustom_, tracks);
    else if (switch_.current == MGVS_PHONE && beneathPhone_ == MGVS_CUSTOM && !switchLocked_) beneathPhone_ = beneathCustom_;
}

void MSGViewStateSwitcher::setStateBeneath(eMainGuiViewState state) {
    switch_.previous = beneathCustom_ = state;
    // If the custom state waits beneath the phone it stays there, and beneathCustom_ leads on from
    // it to the new state.
    if (beneathPhone_ != MGVS_CUSTOM) beneathPhone_ = state;
}

void MSGViewStateSwitcher::animateElements(const sGuiElemsActionsForSwitch& tracks) {
    const MainGuiElements &before = elementsOf(switch_.previous), &after = elementsOf(switch_.current);
    for (const eMainGuiElementID element : before) {
        const Node* node = gui_.getGuiElement(element);
        if (!node || after.contains(element)) continue;
        // A track may show its element again to let it be seen leaving; one that the story hasn't unlocked must not be.
        const bool seen = node->isVisible();
        // A visible element leaves with the hide track, a hidden one is only put into its hidden
        // pose by setHide.
        auto* track = dynamic_cast<engine::FiniteTimeAction*>(startTrack(element, seen ? tracks.hide : tracks.setHide));
        if (!track && seen) continue;
        // Must come before the step below, which applies the first frame of the track and may show
        // the element again.
        gui_.hideElement(element);
        if (track && track->getDuration() > 0) track->step(0); // or it would be missing for a frame
    }
    for (const eMainGuiElementID element : after) {
        // Elements that stay are left alone, except on the memories map, where they play their
        // show track again.
        const bool stays = before.contains(element) && switch_.current != MGVS_MEMORIES_MAP;
        if (!stays && startTrack(element, tracks.show)) gui_.showElement(element);
    }
}

void MSGViewStateSwitcher::setElementsAtOnce(const sGuiElemsActionsForSwitch& tracks) {
    // Visibility is set first; the set tracks then bring the elements into the pose that goes with
    // it.
    updateElementsVisibilityForState(switch_.current);
    for (const eMainGuiElementID element : switchableElements)
        startTrack(element, elementsOf(switch_.current).contains(element) ? tracks.setShow : tracks.setHide);
}

engine::Action* MSGViewStateSwitcher::startTrack(eMainGuiElementID element, const std::string& track) {
    Node* node = gui_.getGuiElement(element);
    // Without a node or a track nothing is entered in running, so the switch doesn't wait for this
    // element.
    engine::Action* action = node ? views().playActionTrack(node, track) : nullptr;
    if (!action) return nullptr;
    node->setNodeExtListener(this);
    // The node is held weakly, so a switch doesn't keep it alive. The action is held firmly, so
    // that settleLostTracks can still question it after it was stopped.
    switch_.running[element] = {track, node, action};
    return action;
}

// --- Ending

void MSGViewStateSwitcher::onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) {
    // Both node and name must match, as other tracks may end on the same node, for instance one
    // from runElementAction.
    if (std::erase_if(switch_.running, [&](const auto& entry) { return entry.second.node.get() == node && entry.second.name == track; }) == 0) return;
    node->clearNodeExtListener();
    if (switch_.running.empty()) completeSwitch();
}

// Nobody tells of a track whose node is gone, paused or listened to by another, or that was stopped. One such would lock the HUD for good.
void MSGViewStateSwitcher::settleLostTracks() {
    std::erase_if(switch_.running, [](const auto& entry) {
        const auto& [name, node, action] = entry.second;
        // A track that still plays on an active node is kept. One that plays on a paused node is
        // moved to its end by update(1), and then dropped like those that have stopped.
        const bool playing = node && action->getTarget() && !action->isDone();
        if (playing && node->isActive()) return false;
        if (!node) return true;
        // Cleared first, so that neither the jump to the end nor the stop reports back while the
        // map is being erased from.
        node->clearNodeExtListener();
        if (playing) action->update(1);
        // Asked again, because the end of the track may have removed the node.
        if (node) node->stopAction(action.get());
        return true;
    });
    if (switch_.running.empty()) completeSwitch();
}

void MSGViewStateSwitcher::stopRunningTracks() {
    // The map is emptied before the tracks are stopped, so a call that comes back from a stop
    // finds nothing left to end.
    for (const auto& [element, track] : std::exchange(switch_.running, {})) {
        if (!track.node) continue;
        track.node->clearNodeExtListener();
        views().stopActionTrack(track.node.get(), track.name);
    }
}

void MSGViewStateSwitcher::completeSwitch() {
    if (switch_.status != Status::Switching) return;
    for (const auto& [element, track] : std::exchange(switch_.running, {}))
        if (track.node) track.node->clearNodeExtListener();
    // Leaves out the inventory bar, whose lock was set when the switch began.
    lockElementsOutsideState(false);
    endSwitch();
}

void MSGViewStateSwitcher::completeSwitchforcibly() {
    if (switch_.status != Status::Switching) return;
    // Unlike completeSwitch this stops the tracks and leaves the element locks alone; when one
    // switch cuts another, the new one sets them as it completes.
    stopRunningTracks();
    endSwitch();
}

void MSGViewStateSwitcher::endSwitch() {
    // Copied, because the calls below may start a switch that overwrites switch_. The listener
    // comes last for the same reason: by then the HUD is idle and unlocked.
    const eMainGuiViewState current = switch_.current, previous = switch_.previous;
    gui_.unschedule(trackWatch);
    switch_.status = Status::Idle;
    unlockMainGui();
    if (listener_) listener_->onMSGViewStateSwitcherEnded(current, previous);
}

// --- Notes on states

void MSGViewStateSwitcher::setCurrentStateUniqueID(const std::string& id) {
    // To be set after the switch it belongs to has started, as each switch begins with an empty
    // ID.
    if (!switchLocked_) switch_.uniqueID = id;
}

void MSGViewStateSwitcher::saveViewState(const std::string& key, eMainGuiViewState state) {
    if (!switchLocked_) savedStates_[key] = state;
}

eMainGuiViewState MSGViewStateSwitcher::getSavedViewState(const std::string& key) const {
    const auto found = savedStates_.find(key);
    return found == savedStates_.end() ? MGVS_HIDDEN : found->second;
}

// --- Without a switch

void MSGViewStateSwitcher::updateElementsVisibilityForState(eMainGuiViewState state) {
    for (const eMainGuiElementID element : switchableElements) elementsOf(state).contains(element) ? gui_.showElement(element) : gui_.hideElement(element);
}

void MSGViewStateSwitcher::setupAllGuiElementsEqualToCurrentViewState() { lockElementsOutsideState(true); }

void MSGViewStateSwitcher::lockElementsOutsideState(bool withInventoryBar) {
    for (const eMainGuiElementID element : switchableElements)
        if (withInventoryBar || element != MGE_BAR_INVENTORY) gui_.setGuiElementLocked(element, !elementsOf(switch_.current).contains(element));
}

bool MSGViewStateSwitcher::runElementAction(eMainGuiElementID element, const std::string& track) {
    Node* node = gui_.getGuiElement(element);
    // The switcher doesn't listen to this track, so it neither locks the HUD nor holds up a
    // switch.
    return node && views().playActionTrack(node, track);
}

void MSGViewStateSwitcher::runElementsActionForState(eMainGuiViewState state, const std::string& track) {
    for (const eMainGuiElementID element : switchableElements)
        if (elementsOf(state).contains(element)) runElementAction(element, track);
}

void MSGViewStateSwitcher::setHOView(eHOMode mode, const std::string&) {
    // Later modes leave both panels as they are; those before HOM_MEM_SILHOUETTES use the
    // classical one.
    if (mode > HOM_MEM_SILHOUETTES) return;
    const eMainGuiElementID wanted = mode == HOM_MEM_SILHOUETTES ? MGE_SILHOUETTES_MODE : MGE_CLASSICAL_MODE;
    for (const eMainGuiElementID element : {MGE_CLASSICAL_MODE, MGE_SILHOUETTES_MODE}) {
        Node* panel = gui_.getGuiElement(element);
        if (panel) panel->setVisible(element == wanted);
        // A panel that was faded out earlier would otherwise be visible yet not seen.
        if (panel && element == wanted) panel->setOpacity(255);
    }
}

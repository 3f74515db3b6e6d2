/*
 * Shows the laptop's screens from the saved values screen and page. A tap saves the new value,
 * plays the matching animation and has updateScreen() draw everything again when it ends. The
 * security key leads from the lock screen to the desktop, from which one window at a time opens
 * and to which it closes. Tapping quest_folder among the files marks the close-up as completed and
 * returns the saved screen to Lock. The room behind follows these changes through a listener.
 */
#include "Classes/Rooms/CH16/CH16_CU_Laptop.h"

#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "engine/ui/ScrollView.h"

CH16_CU_Laptop::CH16_CU_Laptop() {
    if (hud()) hud()->addMainGuiListener(this);
    cacheCasualSoundGroup(sounds);
}

CH16_CU_Laptop::~CH16_CU_Laptop() {
    // Undoes the registration in the constructor. Otherwise the hud would keep a pointer to a
    // destroyed object.
    if (hud()) hud()->delMainGuiListener(this);
}

void CH16_CU_Laptop::onCULogicOpened(GameCloseup*) {
    updateScreen();
    // The cast gives null if the room's delegate isn't a listener, and tellListener() then does
    // nothing.
    initFilesScrollView();
    // The room isn't told of the first screen.
    if (const GameContainer* room = getContainer()->getPrevContainer()) listener_ = dynamic_cast<CH16_CU_LaptopListener*>(room->getContainerDelegate());
}

// Builds the list of files from the room's own view description, in the room's current skin, and
// puts it into the scroll view. If any part of that chain is absent, the scroll view is left as it
// was.
void CH16_CU_Laptop::initFilesScrollView() {
    auto* scroll = nodeOf<engine::ScrollView>("files_screen/files_scroll");
    const GameContainer* outer = getContainer()->getPrevContainer();
    const auto* room = outer ? dynamic_cast<const SessionLogic*>(outer->getContainerDelegate()) : nullptr;
    if (!scroll || !room || !room->getSceneModeInfo()) return;
    const std::vector<std::string> path{room->getSceneModeInfo()->viewID, "closeups", "cu_laptop", "files_screen"};
    const sBGDNodeInfo* description = sessions::views().getNodeInfo(path, "files", room->getSceneModeInfo()->skinID);
    const auto list = description ? SceneHelper::createNodeWithInfo(*description, scroll) : nullptr;
    if (!list) return;
    list->setVisible(true);
    const float height = list->getContentSize().height;
    // The inner container gets the list's full height so that all of it can be scrolled to. A list
    // 800 high is placed at 400.
    scroll->setInnerContainerSize({scroll->getContentSize().width, height});
    list->setPosition({0, height / 2});
    for (const auto& child : list->getChildren())
        if (auto* record = dynamic_cast<engine::Widget*>(child.get())) record->setClickCallback([this](Node& clicked) { onFilesItemClick(clicked); });
}

// --- What is seen

engine::Node* CH16_CU_Laptop::getScreenNode(eScreenState state) const {
    using enum eScreenState;
    const std::string name = firstOf({{state == Lock, "lock_screen"},
                                      {state == Desktop, "desktop_screen"},
                                      {state == Read, "read_screen"},
                                      {state == Files, "files_screen"},
                                      {state == Other, "other_screen"}});
    return nodeOf(name);
}

engine::Node* CH16_CU_Laptop::getPageNode(ePage which) const {
    using enum ePage;
    return nodeOf(
        firstOf({{which == Dracula, "read_screen/dracula_page"}, {which == Pofo, "read_screen/pofo_page"}, {which == Pap, "read_screen/pap_page"}}));
}

void CH16_CU_Laptop::tellListener() {
    if (listener_) listener_->onCloseupStateChanged();
}

// Brings the whole close-up in line with the saved values. It runs at the opening, after each
// animation and after BB_16_08, so it must bear being repeated.
void CH16_CU_Laptop::updateScreen() {
    using enum eScreenState;
    tellListener();
    // The desktop stays visible behind an open window: with Read, both read_screen and
    // desktop_screen are shown, while with Lock the lock screen stands alone.
    for (const eScreenState state : {Lock, Desktop, Read, Files, Other})
        setShown(getScreenNode(state), state == screen || (state == Desktop && screen != Lock));
    if (after("USB_SECURITY_KEY@USED") && keyPushedIn) show("anim_clipper/flash_drive_patch", "anim_clipper/screen_flash_drive_patch");
    updateWindows();
    if (screen == Lock) return updateLockScreen(); // which may unlock it, but the desktop isn't seen before the key has gone in
    if (screen == Desktop) updateDesktopScreen();
}

void CH16_CU_Laptop::updateLockScreen() {
    // The key may have been used on the room's table. Its insertion hasn't been seen then, and is
    // played when the close-up opens.
    if (after("USB_SECURITY_KEY@USED") && !keyPushedIn) return insertFlashDrive();
    enable("cr_consumer", "cr_lockscreen");
}

void CH16_CU_Laptop::updateDesktopScreen() {
    if (keyUsed && before("BB_16_08@END")) showStoryBBT("BB_16_08");
    // The icons wait for the end of a text. onBlackBarFinish() updates the screen after BB_16_08,
    // which is what enables them without a reopening.
    if (after("BB_16_08@END") || after("BB_16_20@END")) enable("cr_files_icon", "cr_other_icon", "cr_read_icon", "cr_this_pc_icon", "cr_sidebar");
}

// The catchers of a window that is hidden would still take the touches of the one in its place.
void CH16_CU_Laptop::updateWindows() {
    using enum eScreenState;
    const bool isPageOpen = page != ePage::None;
    // An open page keeps the screen at Read. Its own close button then replaces the catchers of
    // the window below, so a tap closes the page first and the window next.
    for (const char* catcher : {"cr_dracula", "cr_pap", "cr_pofo", "cr_close_read"}) setEnabled(catcher, screen == Read && !isPageOpen);
    setEnabled("cr_close_page", screen == Read && isPageOpen);
    setEnabled("cr_close_files", screen == Files);
    for (const char* catcher : {"cr_harbor_lights", "cr_wk", "cr_zuq", "cr_close_other"}) setEnabled(catcher, screen == Other);
    // The page is saved as well, so a close-up left with a page open shows it again.
    if (screen == Read) show(getPageNode(page));
}

// --- What moves

void CH16_CU_Laptop::animate(Node* node, Name track) {
    // The step that ends every move: the catchers and windows of the new state are set when the
    // animation is over, and input stays locked until then.
    act(node, track).locked().hudLocked().then([this] { updateScreen(); });
}

void CH16_CU_Laptop::click(Node* node, Name track) {
    if (!node) return;
    show(node);
    playCasualSound(sounds, "CU_LAPTOP_CLICK");
    animate(node, track);
}

void CH16_CU_Laptop::fadeFiles(int opacity) {
    Node* list = nodeOf("files_screen/files_scroll/files");
    // Works just while the saved screen is Files. That is why openWindow() calls it after saving
    // the new screen, and closeWindow() before.
    if (!list || screen != eScreenState::Files) return;
    list->runAction(engine::fadeTo(0.1, opacity));
    // The records are faded one by one along with their list.
    for (const auto& record : list->getChildren()) record->runAction(engine::fadeTo(0.1, opacity));
}

void CH16_CU_Laptop::insertFlashDrive() {
    // Saved before the animation, so the update at its end finds the key in place and goes on to
    // the desktop instead of inserting it again.
    keyPushedIn.set();
    screen.set(eScreenState::Desktop);
    disable("cr_consumer", "cr_lockscreen");
    animate(nodeOf("anim_clipper"), "open");
}

void CH16_CU_Laptop::openWindow(eScreenState window) {
    screen.set(window);
    click(getScreenNode(window), "show");
    fadeFiles(255);
}

void CH16_CU_Laptop::closeWindow() {
    // Fetched before the screen is saved as Desktop, since afterwards getScreenNode(screen) would
    // give the desktop and hide that. closePage() keeps the same order for its page.
    Node* window = getScreenNode(screen);
    fadeFiles(0);
    screen.set(eScreenState::Desktop);
    click(window, "hide");
}

void CH16_CU_Laptop::openPage(ePage which) {
    page.set(which);
    click(getPageNode(which), "show");
}

void CH16_CU_Laptop::closePage() {
    Node* open = getPageNode(page);
    if (!open) return;
    page.set(ePage::None);
    click(open, "hide");
}

// --- Taps, the key, texts and the hint

void CH16_CU_Laptop::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    Name name = catcher->getName();
    switch (screen) {
    // On the lock screen it doesn't matter which catcher was tapped.
    case eScreenState::Lock: return onLockScreenTouchCompleted();
    case eScreenState::Desktop: return onDesktopScreenTouchCompleted(name);
    case eScreenState::Read: return onReadScreenTouchCompleted(name);
    case eScreenState::Files: return name == "cr_close_files" ? closeWindow() : void();
    case eScreenState::Other: return onOtherScreenTouchCompleted(name);
    }
}

void CH16_CU_Laptop::onLockScreenTouchCompleted() {
    // With the key already found the text is a different one. Without it, the first tap tells the
    // story text and later ones the idle text.
    if (after("USB_SECURITY_KEY@TAKEN")) return showIdleBBT("BB_16_19");
    after("BB_16_07@END") ? showIdleBBT("BB_16_18") : showStoryBBT("BB_16_07");
}

void CH16_CU_Laptop::onDesktopScreenTouchCompleted(Name catcher) {
    if (catcher == "cr_sidebar") showStoryBBT("BB_16_22");
    if (catcher == "cr_this_pc_icon") showStoryBBT("BB_16_21");
    if (catcher == "cr_read_icon") openWindow(eScreenState::Read);
    if (catcher == "cr_files_icon") openWindow(eScreenState::Files);
    if (catcher == "cr_other_icon") openWindow(eScreenState::Other);
}

void CH16_CU_Laptop::onReadScreenTouchCompleted(Name catcher) {
    if (catcher == "cr_dracula") openPage(ePage::Dracula);
    if (catcher == "cr_pofo") openPage(ePage::Pofo);
    if (catcher == "cr_pap") openPage(ePage::Pap);
    if (catcher == "cr_close_page") closePage();
    if (catcher == "cr_close_read") closeWindow();
}

void CH16_CU_Laptop::onOtherScreenTouchCompleted(Name catcher) {
    if (catcher == "cr_zuq") showIdleBBT("BB_16_23");
    if (catcher == "cr_wk") showIdleBBT("BB_16_24");
    if (catcher == "cr_harbor_lights") showIdleBBT("BB_16_25");
    if (catcher == "cr_close_other") closeWindow();
}

void CH16_CU_Laptop::onFilesItemClick(const Node& record) {
    if (record.getName() != "quest_folder") return showIdleBBT("BB_16_29");
    completed.set();
    // Both values are saved before the room is told, as it reads them in its callback. The screen
    // isn't drawn again here, so the files window isn't swapped for the lock screen in view.
    screen.set(eScreenState::Lock);
    tellListener();
}

void CH16_CU_Laptop::noteKeyUsed() {
    // This flag makes updateDesktopScreen() show BB_16_08, so it must be set before the insertion
    // ends.
    keyUsed.set();
    completeHint("CH16_RAZORE_LAPTOP", "HT_IN_LAPTOP_CU");
}

void CH16_CU_Laptop::onInvItemConsumed(Name item, const Vec2&) {
    if (item != "USB_SECURITY_KEY") return;
    noteKeyUsed();
    insertFlashDrive();
}

void CH16_CU_Laptop::onBlackBarFinish(Name text) {
    if (text == "BB_16_08") updateScreen();
}

void CH16_CU_Laptop::generateHintComponents(Name hint, HintComponents& components) {
    if (hint != "CH16_RAZORE_LAPTOP_LAPTOP_LOGIC") return;
    const bool showsFiles = screen == eScreenState::Files;
    // Scrolls to the end of the list, so that the file the hint points at is in view.
    if (auto* scroll = nodeOf<engine::ScrollView>("files_screen/files_scroll"); scroll && showsFiles) scroll->scrollToBottom(0.2f, true);
    // The first true row wins: from Files to the record, from Desktop to the files icon. In Read
    // or Other the hint points to the exit, because the way leads back over the desktop.
    components.push_back(zoneHint(*getContainer(), firstOf({{showsFiles, "hint_radoz"}, {screen == eScreenState::Desktop, "hint_files"}, {true, "hint_exit"}})));
}

const CloseupScript<CH16_CU_Laptop> ch16Laptop{"RAZORES_ROOM", "cu_laptop"};

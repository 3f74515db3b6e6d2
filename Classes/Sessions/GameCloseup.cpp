/*
 * Runs a close-up from the time its node is set up until it asks to be closed. Setup looks up the
 * script registered for its name and scene, creates it and connects the frame to the delegate.
 * Closing goes through the container that opened it, whether it is asked for directly, after a
 * delay or with the back button. The scene id must be set before setup, since the script and its
 * save tag are chosen by it.
 */
#include "Classes/Sessions/GameCloseup.h"

#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Nodes/CUFrame.h"
#include "Classes/Sessions/Scripts/CloseupLogic.h"
#include "corvel/nodes/BDrawNode.h"
#include "engine/actions/Instants.h"

namespace {

bool isMiniID(std::string_view customID) { return customID == "MINI_CU" || customID == "MINI_CU_COLLECTIBLE"; }

} // namespace

GameCloseup::~GameCloseup() { dismantle(); }

bool GameCloseup::init() {
    KeyboardManager::getInstance().addHandlerToChain(this);
    return Layout::init();
}

bool GameCloseup::isCloseupID(std::string_view customID) { return customID == "CLOSEUP" || customID == "CLOSEUP_COLLECTIBLE" || isMiniID(customID); }

bool GameCloseup::isMini() const { return isMiniID(getCustomID()); }

void GameCloseup::onNodeSetup() {
    // This comes before the delegate is asked for, so that the frame is connected with the
    // close-up's own logic already created.
    createLogic();
    GameContainerDelegate* script = getTopDelegate();
    Node* frame = getChildByName("cu_frame");
    // The frame can be of either class, so both casts are tried; one that doesn't fit gives null
    // and is skipped.
    if (auto* square = dynamic_cast<CUFrame*>(frame)) square->setListener(script);
    if (auto* round = dynamic_cast<CURoundFrame*>(frame)) round->setListener(script);
}

void GameCloseup::createLogic() {
    const GameDirector& director = GameDirector::getInstance();
    const CloseupLogicFactory create = director.getCloseupLogicFunc(getName(), sceneID_);
    CloseupLogic* logic = create ? create(this) : nullptr;
    // A close-up without a registered script is still usable; it just has no logic of its own.
    if (!logic) return;
    if (const std::string& tag = director.getCUSaveKey(getName(), sceneID_); !tag.empty()) {
        logic->setCustomSaveTag(tag);
        restoreCatchers(); // which were built while the scene's tag still counted
    }
    // The opening call comes last, so the script starts with its save tag set and the catchers
    // restored.
    logic->onCULogicOpened(this);
}

BDrawNode* GameCloseup::getContainerClippingStencil() {
    const Node* frame = getChildByName("cu_frame");
    auto* stencil = frame ? dynamic_cast<BDrawNode*>(frame->getChildByName("clipping_stencil")) : nullptr;
    // The scale is copied on each request, so the stencil follows a close-up whose size has
    // changed since the last one.
    if (stencil) stencil->setScale(getScale());
    return stencil;
}

void GameCloseup::closeSelf(float delay) {
    // The delayed call uses the default delay of 0 and so takes the direct path below instead of
    // waiting again.
    if (delay > 0) return runActionAfter(engine::call([this] { closeSelf(); }), delay);
    if (GameContainer* opener = getPrevContainer()) opener->closeOpenedCloseup();
}

bool GameCloseup::handleBackButtonReleaseEvent() {
    // A dialog keeps the frame's own button out of reach too.
    const DialogElementsContainer* dialogs = getFirstContainer()->getDialogElementsContainer();
    if (!dialogs || !dialogs->isDialogActive()) closeSelf();
    // The result is the same when a dialog keeps the close-up open.
    return true;
}

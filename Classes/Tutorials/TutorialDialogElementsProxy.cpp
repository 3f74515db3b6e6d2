/*
 * Passes the tutorial's requests to the attached container and gives neutral answers (false, an
 * empty text, 0) while there is none. attach() switches containers and sets the link back to this
 * proxy.
 */
#include "Classes/Tutorials/TutorialDialogElementsProxy.h"

#include "Classes/Dialogs/DialogElementsContainer.h"

TutorialDialogElementsProxy::TutorialDialogElementsProxy(TutorialDialogElementsProxyListener& listener) : listener_(&listener) {}

TutorialDialogElementsProxy::~TutorialDialogElementsProxy() = default;

void TutorialDialogElementsProxy::attach(DialogElementsContainer* container) {
    // Must come before container_ changes, since the call acts on the container still attached.
    if (!historyButtonEnabled_) setDialogHistoryButtonEnable(true);
    // The former container would otherwise go on reporting to this proxy.
    if (container_) container_->setTutorialProxy(nullptr);
    container_ = container;
    if (container) container->setTutorialProxy(this);
}

void TutorialDialogElementsProxy::setDialogHistoryButtonEnable(bool enabled) {
    // Remembered even without a container, but not carried over: the next attach() sets it back to
    // true.
    historyButtonEnabled_ = enabled;
    if (container_) container_->setDialogHistoryButtonEnabled(enabled);
}

void TutorialDialogElementsProxy::hideDialogHistoryViewer() { if (container_) container_->closeDialogHistoryViewer(); }
bool TutorialDialogElementsProxy::isDialogActive() const { return container_ && container_->isDialogActive(); }
std::string TutorialDialogElementsProxy::getRunningDialogID() const { return container_ ? container_->getRunningDialogID() : ""; }
float TutorialDialogElementsProxy::getChoiceButtonsWorldPosY() const { return container_ ? container_->getChoiceButtonsWorldPosY() : 0; }

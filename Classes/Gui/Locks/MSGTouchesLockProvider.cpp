#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"

MSGTouchesLockProvider::MSGTouchesLockProvider() {
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->addLockProvider(this);
}

MSGTouchesLockProvider::~MSGTouchesLockProvider() {
    if (lockListener_) lockListener_->onLockProviderDestroyed(this);
}

void MSGTouchesLockProvider::lockMainGui() {
    ++lockingAmount_;
    if (lockListener_) lockListener_->onLockAdded(lockingAmount_);
}

void MSGTouchesLockProvider::unlockMainGui() {
    if (lockingAmount_ == 0) return;
    if (--lockingAmount_ == 0 && lockListener_) lockListener_->onLockDeleted(0);
}

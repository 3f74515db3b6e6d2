#include "Classes/Sessions/Scripts/CloseupLogic.h"

#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"

CloseupLogic::~CloseupLogic() {
    if (taggedSession_) taggedSession_->popSaveTag(saveTag_);
}

void CloseupLogic::init(GameCloseup* closeup) { setContainer(closeup); }

GameCloseup* CloseupLogic::getCloseup() const { return getContainer() ? getContainer()->asCloseup() : nullptr; }

void CloseupLogic::setCustomSaveTag(const std::string& tag) {
    if (taggedSession_ || tag.empty() || !getSession()) return;
    taggedSession_ = getSession();
    saveTag_ = tag;
    taggedSession_->pushSaveTag(tag);
}

void CloseupLogic::closeSelf(float delay) {
    if (GameCloseup* closeup = getCloseup()) closeup->closeSelf(delay);
}

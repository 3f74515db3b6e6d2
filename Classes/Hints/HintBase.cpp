#include "Classes/Hints/HintBase.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"

void HintBase::initWithParams(const BValue& params) {
    if (!params.isStringMap()) return;
    readValue(params.getValueMap(), "scene_id", sceneID_);
    readValue(params.getValueMap(), "skip_conditions", skipConditions_);
}

bool HintBase::isSkipConditionsComplete() const {
    const BValue* closeup = valueOf(skipConditions_, "opened_cu", BValue::STRING);
    return closeup ? isCUOpened(closeup->getString()) : skipConditions_.empty();
}

std::string HintBase::getUpperContainerName() { return getSession() ? getSession()->getLastContainer()->getContainerNode()->getName() : ""; }

GameSession* HintBase::getSession() {
    const SessionLogic* logic = sessions::hud() ? sessions::hud()->getSessionLogic() : nullptr;
    return logic ? logic->getSession() : nullptr;
}

#include "Classes/MiniGames/MGSessionLogic.h"

void MGSessionLogic::onMGLogicOpened(const std::string&, const BValue::Map&, GameSession*) {}
void MGSessionLogic::MGCompleteFinishCondition() {}
void MGSessionLogic::leaveMG() {}

#pragma once

#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"

// A remark that a story may do without: none where its texts don't have it.
inline bool isWritten(std::string_view textID) { return !BGameManager::getInstance()->getStringManager()->getString(textID).empty(); }

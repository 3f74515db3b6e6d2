#include "Classes/Hints/HighlightPhoneComp.h"

#include "Classes/Sessions/SessionServices.h"

engine::Vec2 HighlightPhoneComp::getElementWorldPos() const { return sessions::hud()->getPhoneBtnWorldPos(); }

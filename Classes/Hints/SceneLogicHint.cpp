/*
 * Hands the hint's name and the list to the session's top delegate; without a session or a
 * delegate the list stays untouched.
 */
#include "Classes/Hints/SceneLogicHint.h"

#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/GameContainerDelegate.h"

void SceneLogicHint::onGenerateComponents(HintComponents& components) {
    if (GameContainerDelegate* script = getSession() ? getSession()->getTopDelegate() : nullptr) script->generateHintComponents(getName(), components);
}

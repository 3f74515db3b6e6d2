#pragma once

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "engine/scene/Node.h"

#include <cfloat>

// Short names for what the sources of this folder turn to all the time. Not for headers.
namespace sessions {

// Null while there is none.
inline IMainSessionGui* hud() { return GuiManager::getInstance().getMainGui(); }
inline PlayerProfile& profile() { return PlayerProfile::getInstance(); }
inline StoryLine& story() { return StoryLine::getInstance(); }
inline BGDManager& views() { return *BGameManager::getInstance()->getBGDManager(); }
inline BConfiguration& configuration() { return *BGameManager::getInstance()->getConfiguration(); }
inline const engine::Size& screenSize() { return configuration().getGLViewDesignSize(); }

inline constexpr engine::Vec2 middle{0.5f, 0.5f};
inline engine::Vec2 middleOf(const engine::Size& size) { return size.toVec() / 2; }
// Callers say "at once" with 0 or with -1.
inline bool isDelay(float seconds) { return seconds > FLT_EPSILON; }

inline Goal storyGoal(const std::string& expression) {
    Goal goal;
    goal.setConditionsChecker(&story());
    goal.setupCheckedExpression(expression);
    return goal;
}

// Of a track that has been started; 0 where none was.
inline float durationOf(const engine::Action* action) {
    const auto* timed = dynamic_cast<const engine::FiniteTimeAction*>(action);
    return timed ? static_cast<float>(timed->getDuration()) : 0;
}

} // namespace sessions

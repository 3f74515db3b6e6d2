#include "Classes/Tutorials/TutorialsSystem.h"

TutorialsSystem& TutorialsSystem::getInstance() {
    static auto* const instance = new TutorialsSystem; // outlives all who listen to it
    return *instance;
}

void TutorialsSystem::loadTutorialsConfig(const std::string&) {}
void TutorialsSystem::loadProgress() {}
void TutorialsSystem::resetProgress() {}
void TutorialsSystem::runTutorial(const std::string&) {}
void TutorialsSystem::runDelayedTutorial() {}
void TutorialsSystem::interruptActiveTutorials() {}
void TutorialsSystem::finishCurrentTutorial() {}
std::string TutorialsSystem::getRunningTutorialID() const { return {}; }
float TutorialsSystem::getFadeActionTime() const { return 0; }
void TutorialsSystem::notifyTutorial(eTutorialNotification, const BValue::Map&) {}
void TutorialsSystem::onPlayerAction() {}
bool TutorialsSystem::isTutorialCompleted(const std::string&) const { return false; }
void TutorialsSystem::setTutorialCompleted(const std::string&, bool) {}
bool TutorialsSystem::isTutorialEnabled() const { return true; }
void TutorialsSystem::setTutorialsEnabled(bool) {}
BValue::Map TutorialsSystem::getTutorialParams(const std::string&, const BValue::Map& otherwise) const { return otherwise; }

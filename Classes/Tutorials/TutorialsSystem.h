#pragma once

#include "Classes/Hud/MainSessionGuiListener.h"
#include "Classes/Story/StoryPointDistributeHandler.h"
#include "Classes/Tutorials/TutorialsSystemListener.h"
#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"

#include <string>

// Starts the tutorials when their moment has come, one at a time, and remembers which are done.
class TutorialsSystem : public StoryPointDistributeHandler, public MainSessionGuiListener {
public:
    enum eTutorialNotification { TN_SLOT_MACHINE = 2, TN_SCENE_CLOSED = 3 };

    static TutorialsSystem& getInstance();

    void loadTutorialsConfig(const std::string& path);
    void loadProgress();
    void resetProgress();

    void addTutorialSystemListener(TutorialsSystemListener* listener) { listeners_.add(listener); }
    void removeTutorialSystemListener(TutorialsSystemListener* listener) { listeners_.remove(listener); }

    // One that no story point starts. It waits while windows or a more important one are busy.
    void runTutorial(const std::string& id);
    void runDelayedTutorial();
    void interruptActiveTutorials();
    void finishCurrentTutorial();
    // Empty where none runs.
    std::string getRunningTutorialID() const;
    float getFadeActionTime() const;
    void notifyTutorial(eTutorialNotification notification, const BValue::Map& params = {});
    void onPlayerAction();

    bool isTutorialCompleted(const std::string& id) const;
    void setTutorialCompleted(const std::string& id, bool completed);
    void terminateTutorial(const std::string& id) { setTutorialCompleted(id, true); }
    void resetTutorial(const std::string& id) { setTutorialCompleted(id, false); }
    bool isTutorialEnabled() const;
    void setTutorialsEnabled(bool enabled);
    BValue::Map getTutorialParams(const std::string& id, const BValue::Map& otherwise) const;

    int getPriority() override { return TutorialsPriority; }

private:
    engine::ListenerList<TutorialsSystemListener> listeners_;
};

#pragma once

#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Story/StoryLineListener.h"
#include "Classes/Story/StoryPointDistributeHandler.h"
#include "Classes/Tutorials/ITutorialsSystemNotifier.h"
#include "Classes/Tutorials/TutorialsSystemListener.h"
#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"

#include <memory>
#include <set>

class TutorialBase;

// Starts the tutorials when their moment has come, one at a time, and remembers which are done.
class TutorialsSystem : private ITutorialsSystemNotifier, public StoryPointDistributeHandler, public MainSessionGuiListener, public StoryLineListener {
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
    // The running one and those that wait; none counts as completed.
    void interruptActiveTutorials();
    void finishCurrentTutorial() { terminateTutorial(getRunningTutorialID()); }
    // Null, and empty, where none runs.
    const TutorialBase* getRunningTutorial() const { return running_.get(); }
    std::string getRunningTutorialID() const;
    float getFadeActionTime() const;
    void notifyTutorial(eTutorialNotification notification, const BValue::Map& params = {});
    void onPlayerAction();

    bool isTutorialCompleted(const std::string& id) const { return completed_.contains(id); }
    // Only the record: one that runs goes on.
    void setTutorialCompleted(const std::string& id, bool completed);
    void terminateTutorial(const std::string& id) { setTutorialCompleted(id, true); }
    void resetTutorial(const std::string& id) { setTutorialCompleted(id, false); }

    bool isTutorialEnabled() const { return enabled_; }
    void setTutorialsEnabled(bool enabled);
    BValue::Map getTutorialParams(const std::string& id, const BValue::Map& otherwise) const;

    int getPriority() override { return TutorialsPriority; }
    bool isStoryPointDelayed(const std::string& point) override;
    void onSotryPointRepeated(const std::string& point) override;
    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue& params) override;

private:
    enum eStartConditionEventType { STORY_POINT_REACHED, CAMERA_TEMPLATE_START, EXPLICIT_START };

    struct sTutorialInfo {
        std::string id;
        unsigned priority = 0;
        eStartConditionEventType eventType = EXPLICIT_START;
        std::string eventIdentifier;
        BValue info;
    };

    TutorialsSystem();
    ~TutorialsSystem() override;

    static eStartConditionEventType getStartConditionEventTypeByString(const std::string& text);
    const sTutorialInfo* getTutorialInfo(const std::string& id) const;
    void runTutorial(const sTutorialInfo& info);
    // The first that waits for this event, and is of that type where one is given.
    void runTutorialFor(const std::string& event, std::optional<eStartConditionEventType> type);
    void createTutorial(const sTutorialInfo& info);
    void dropRunningTutorial();
    std::string popMostPriorityTotorialFromDeferred();
    void loadCompletedTutorialsList();
    void saveCompletedTutorialsList() const;

    void onTutorialStart() override;
    void onTutorialStepStart(int step) override;
    void onTutorialComplete() override;
    void onTutorialRemove() override;
    void onTutorialInterrupt() override;

    std::vector<sTutorialInfo> infos_;
    std::set<std::string> completed_;
    std::vector<std::pair<std::string, unsigned>> deferred_; // with their priorities
    std::unique_ptr<TutorialBase> running_;
    bool enabled_ = true;
    engine::ListenerList<TutorialsSystemListener> listeners_;
};

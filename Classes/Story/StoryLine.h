#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Story/Goal.h"
#include "Classes/Story/StoryLineListener.h"
#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

class StoryPointDistributeHandler;

// The state of the story: the points that the player has reached. There are three kinds:
//     "MALLET@TAKEN"     an object in a state. States are ranked, and one counts as reached with any higher one.
//                        Each chapter has its own record; the latest that knows the object decides.
//     "GIVE_PIN@CHOICE"  a choice that was made
//     "LIGHTS_OUT"       a name that holds for the whole game
// A reported point first travels a chain of handlers, which may hold it back. Main thread only.
class StoryLine : public IConditionsChecker {
public:
    static StoryLine& getInstance();

    void notifyStoryPointReached(const std::string& point);
    bool isPointReached(std::string_view point) const;
    // Reached, or on its way through the chain.
    bool checkCondition(const std::string& condition) override;

    // Recorded at once: no handler and no listener hears of them.
    void addStoryPoint(const std::string& point);
    void addStoryPoints(const std::set<std::string>& points);
    // False where nothing was recorded for it.
    bool resetStoryPoint(const std::string& point);
    // States by object, whatever their rank; not saved.
    void updateStoryPoints(const std::string& chapterID, const BValue::Map& states);

    // For a memory that is played anew.
    void forgetChapter(const std::string& chapterID);
    // Listeners and handlers stay.
    void reset();
    // Points that were held back when the game stopped are completed now.
    void loadProgress();
    void saveAllPoints();
    void saveDelayedPoints();
    // Once for each player: gives old saves the states that were added later.
    void restoreIncompatibleStoryPoints();

    // 0 for a state without a rank.
    static int getMagicStatus(std::string_view state);
    // Object and state, at the last "@".
    static std::pair<std::string, std::string> divideSPString(std::string_view point);
    static int getStoryChaptersCount() { return 40; }

    void addStoryLineListener(StoryLineListener* listener) { listeners_.add(listener); }
    void delStoryLineListener(StoryLineListener* listener) { listeners_.remove(listener); }

    // Tutorials, then quests.
    void createDistributeHandlersChain();
    void pushDistributeSPHandlerToChain(StoryPointDistributeHandler* handler);
    // What the handler holds travels on.
    void removeDistributeSPHandlerFromChain(StoryPointDistributeHandler* handler);

private:
    using States = ById<std::string>; // by object, or by choice
    using Points = std::set<std::string, std::less<>>;
    struct TextHash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    StoryLine() = default;

    void storyPointReachedCallback(const std::string& point);
    void pushStoryPoint(const std::string& point, bool save);
    void setState(const std::string& chapterID, const std::string& object, const std::string& state);
    // The rank of the state that decides for an object; -1 where no chapter knows it.
    int getDecidingRank(std::string_view object) const;
    void forgetRecordedPoints();

    void saveStoryPointsGroup(const std::string& key, const States& states);
    void saveGlobalStoryPointsGroup();
    void loadNumberedGroups(int count);
    std::vector<std::string> loadDelayedStoryPoints() const;

    ById<States> chapterGroups_;
    // Those of "CH1", "CH2" ... once more, by object and by the chapter's number: looking back is one step, however far.
    std::unordered_map<std::string, std::map<int, int>, TextHash, std::equal_to<>> ranksByChapter_;
    Points delayedPoints_, globalPoints_;
    States choicePoints_;
    engine::ListenerList<StoryLineListener> listeners_;
    StoryPointDistributeHandler* distributeHandlersChain_ = nullptr;
};

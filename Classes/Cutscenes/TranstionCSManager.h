#pragma once

#include "Classes/Cutscenes/TranstionCSManagerListener.h"
#include "engine/core/ListenerList.h"

// The cutscenes that the story has put on the way into scenes. They are kept in the player's progress, each until it
// has been seen, and paid for before the player sets out.
class TranstionCSManager {
public:
    // Numbered as saved games know them.
    enum eTransitionType : int {
        TT_NONE = 0,
        TT_OPTIONAL = 1,  // unpaid, it refuses the move
        TT_MANDATORY = 2, // and the room lets the player do nothing else until it is paid
    };
    struct sTransitionTarget {
        std::string sceneID, modeID;
    };

    static TranstionCSManager& getInstance();

    void addTranstionCSManagerListener(TranstionCSManagerListener* listener) { listeners_.add(listener); }
    void delTranstionCSManagerListener(TranstionCSManagerListener* listener) { listeners_.remove(listener); }

    // In place of any earlier one; an empty id takes that away.
    void addTransitionCS(const std::string& sceneID, const std::string& modeID, const std::string& cutsceneID, eTransitionType type);
    // Empty where there is none, or it has been seen.
    std::string getCSForTrasition(const std::string& sceneID, const std::string& modeID) const;
    eTransitionType getTransitionType(const std::string& sceneID, const std::string& modeID) const;
    bool isTransitionCSPayed(const std::string& sceneID, const std::string& modeID) const;
    // The move that was refused last; empty where none waits.
    sTransitionTarget getLastNotCompleteTransition() const;

    // Whether the player may go there now; pays for the cutscene on the way.
    bool transitionTo(const std::string& sceneID, const std::string& modeID);

private:
    engine::ListenerList<TranstionCSManagerListener> listeners_;
};

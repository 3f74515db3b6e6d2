#pragma once

#include "Classes/Sessions/Scripts/ScriptWords.h"

// The script of one close-up, made each time it opens. Its nodes and catchers are those of the close-up.
class CloseupLogic : public ScriptWords {
public:
    ~CloseupLogic() override;

    void init(GameCloseup* closeup);
    virtual void onCULogicOpened(GameCloseup* closeup) {}

    GameCloseup* getCloseup() const;
    // Session values are saved under this tag, instead of the scene's, until the close-up has gone. The first one counts.
    void setCustomSaveTag(const std::string& tag);
    void closeSelf(float delay = 0);

private:
    engine::WeakPtr<GameSession> taggedSession_;
    std::string saveTag_;
};

#pragma once

#include "Classes/HiddenObjects/Modes/HOSessionModeWords.h"

// A list of outlines in place of names. They are the pictures of the view "HO_ITEMS_SILHOUETTES".
class HOSessionModeSihlouette : public HOSessionModeWords {
public:
    void onHOItemCreatedExternal(const std::string& name) override;
    void clearGHObjectWithRemove(const std::string& name) override;

private:
    void onHOSessionOpened(HOSessionLogic* logic) override;
    void updatePanelAndObjWithInfo(sUIPanel& panel, const sGHObjInfo& object) override;
    static void updatePanelSilhouette(sUIPanel& panel, const sGHObjInfo& object);
};

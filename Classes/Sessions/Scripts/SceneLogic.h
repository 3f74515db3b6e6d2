#pragma once

#include "Classes/Data/SceneInfo.h"

#include <string_view>
#include <vector>

class CloseupLogic;
class GameCloseup;

// A script says where it runs, with one line beside its class:
//
//     const SceneLogic<CH9_Boatshed> boatshed{"BOATSHED", {"CH9"}};
//     const CloseupScript<CU_Locker> locker{"BOATSHED", "cu_locker", "CU_LCKR"};
//
// The director collects these lines while the game's data loads. Scenes and modes that the data doesn't know are passed over.

struct SceneLogicRegistration {
    std::string_view sceneID;
    std::vector<std::string_view> modeIDs;
    SceneLogicFactory factory;

    static std::vector<SceneLogicRegistration>& all();
};

struct CloseupLogicRegistration {
    std::string_view sceneID, closeup, saveKey;
    CloseupLogic* (*factory)(GameCloseup*);

    static std::vector<CloseupLogicRegistration>& all();
};

template <class Script> struct SceneLogic {
    SceneLogic(std::string_view sceneID, std::vector<std::string_view> modeIDs) {
        SceneLogicRegistration::all().push_back({sceneID, std::move(modeIDs), create});
    }

    // The caller owns it.
    static SessionLogic* create(const sSceneInfo* scene, const sSceneModeInfo* mode) { return initialised(new Script, scene, mode); }

private:
    // Through the base class, so that a script may keep its own hooks private.
    template <class Base = SessionLogic> static Base* initialised(std::type_identity_t<Base>* logic, const sSceneInfo* scene, const sSceneModeInfo* mode) {
        logic->init(scene, mode);
        return logic;
    }
};

template <class Script> struct CloseupScript {
    // With a save key, the close-up's values are kept under that tag in place of its scene's. So are those that the room's own script
    // uses meanwhile, its onCloseupClosed included: what it must find again needs a tag, as LC_Foyer::cabinetOpen has.
    CloseupScript(std::string_view sceneID, std::string_view closeup, std::string_view saveKey = {}) {
        CloseupLogicRegistration::all().push_back({sceneID, closeup, saveKey, create});
    }

    // The caller owns it.
    static CloseupLogic* create(GameCloseup* closeup) { return initialised(new Script, closeup); }

private:
    template <class Base = CloseupLogic> static Base* initialised(std::type_identity_t<Base>* logic, GameCloseup* closeup) {
        logic->init(closeup);
        return logic;
    }
};

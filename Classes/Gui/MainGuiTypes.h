#pragma once

#include <set>
#include <string>

// The parts of the HUD. Most are the nodes of that name in the view "UI_SCENE".
enum eMainGuiElementID : int {
    MGE_NONE,
    MGE_BAR_INVENTORY,
    MGE_BAR_HO,
    MGE_CLASSICAL_MODE,
    MGE_SILHOUETTES_MODE,
    MGE_PAIRS_MODE,
    MGE_QUESTS,
    MGE_BTN_PHONE,
    MGE_BTN_ENERGY,
    MGE_BTN_HINT,
    MGE_BTN_MENU = 10,
    MGE_BTN_BACK,
    MGE_BTN_SKIP,
    MGE_BTN_INFO,
    MGE_BLACK_BAR,         // these three while they run
    MGE_SCENE_CURTAIN,
    MGE_TRANSITION_EFFECT,
    MGE_ENERGY_TIMER,
    MGE_BTN_SOFFER,
    MGE_INFO_BADGE,
    MGE_BTN_DIALOG_HISTORY = 20, // the dialog container's
    MGE_CHESS_BOARD,
    MGE_SPARE,             // view states have a place for it, the view has no node
    MGE_BTN_TIMER,
    MGE_BTN_TIME_BOOST,
    MGE_BTN_HO_MEM_TIME_BOOST,
    MGE_BTN_HO_MEM_HINT,
    MGE_BTN_TICKET,
    MGE_BTN_SHARDS,
    MGE_BTN_PAUSE = 29,
};

using MainGuiElements = std::set<eMainGuiElementID>;

// Each stands for the elements that show.
enum eMainGuiViewState : int {
    MGVS_HIDDEN = 1,
    MGVS_PAUSE,
    MGVS_EMPTY, // scenes of no known kind, and while a received item is shown
    MGVS_LOCATION,
    MGVS_CLOSEUP,
    MGVS_HIDDEN_OBJECTS,
    MGVS_MEMORIES_HO,
    MGVS_MINIGAME,
    MGVS_DIALOG,
    MGVS_PHONE = 10,
    MGVS_CUSTOM,
    MGVS_DIALOG_HISTORY,
    MGVS_POPUP,
    MGVS_POPUP_OVER_DIALOG,
    MGVS_POPUP_OVER_MEMORIES_MAP,
    MGVS_NO_ENERGY,
    MGVS_STORE,
    MGVS_ENERGY_BANK,
    MGVS_INVENTORY_ONLY,
    MGVS_MEMORIES_MAP = 20,
    MGVS_MEMORIES_MENU,
    MGVS_STORE_OVER_MEMORIES_MAP,
    MGVS_PAUSE_FOR_STORE = 23,
};

// The tracks that a switch of the view state plays. One that cuts another short plays the last two, which take no time.
struct sGuiElemsActionsForSwitch {
    std::string show = "show", hide = "hide", setShow = "set_show", setHide = "set_hide";
};

#pragma once

#include "corvel/view/BGDTypes.h"

class BGDManager;

// The game's own types of node, as Node::getTypeID answers them.
inline constexpr eNodeType NT_SLIDER_WITH_MOVE_LIMITER{1001};
inline constexpr eNodeType NT_QV_CATCHER{1002};
inline constexpr eNodeType NT_TUTORIAL_ARROW{1003};
inline constexpr eNodeType NT_SCENE_TELEPORT{1004};
inline constexpr eNodeType NT_CLOUD_ANIMATION{1005};
inline constexpr eNodeType NT_SEQ_ANIMATION{1006};
inline constexpr eNodeType NT_STORY_LINE_BBT{1007};
inline constexpr eNodeType NT_NOT_RESTRICTED_SCROLL_VIEW{1008};
inline constexpr eNodeType NT_CHAR_SCENE_AVATAR{1009};
inline constexpr eNodeType NT_CHAR_SA_SPRITE{1010};
inline constexpr eNodeType NT_CHAR_SA_ANIM{1011};
inline constexpr eNodeType NT_CS_BUBBLE_LIMITS{1012};
inline constexpr eNodeType NT_CS_BUBBLE{1013};
inline constexpr eNodeType NT_PARALLAX_SPRITE{1014};
inline constexpr eNodeType NT_PARALLAX_SPINE{1015};
inline constexpr eNodeType NT_CS_PAGE{1016};
inline constexpr eNodeType NT_DRAG_ITEM_EXT{1017};
inline constexpr eNodeType NT_CU_FRAME{1018};
inline constexpr eNodeType NT_HINT_ZONE{1019};
inline constexpr eNodeType NT_MAP_LOCATION{1020};
inline constexpr eNodeType NT_CU_ROUND_FRAME{1021};
inline constexpr eNodeType NT_CS_PARAMS{1022};
inline constexpr eNodeType NT_SPINE_ANIM_EXT{1023};
inline constexpr eNodeType NT_STORY_LINE_SPRITE{1024};
inline constexpr eNodeType NT_STORY_LINE_ANIM{1025};
inline constexpr eNodeType NT_NODE_ACTION_TRACK_EXT{1026};
inline constexpr eNodeType NT_CS_FRAME_PARAMS{1027};
inline constexpr eNodeType NT_STORY_LINE_ACTION_ANIM{1028};
inline constexpr eNodeType NT_STORY_LINE_ACTION_TRACK{1029};
inline constexpr eNodeType NT_RANDOM_ACTIONS_CONTROLLER{1030};
inline constexpr eNodeType NT_QAA_CHESS_BOARD{1031};

// Its own types of action, which are counted apart.
inline constexpr eActionType AT_CS_SOUND{1001};
inline constexpr eActionType AT_CS_AMBIENT_ON{1002};
inline constexpr eActionType AT_CS_AMBIENT_OFF{1003};
inline constexpr eActionType AT_CS_MUSIC_COLLAGE{1004};
inline constexpr eActionType AT_SOUND_ACTION{1005};
inline constexpr eActionType AT_CS_STOP_MUSIC_COLLAGE{1006};

// The keys of the modules that the game attaches to nodes.
enum eGameNodeModule {
    GNM_SPINE_TRACK_LOCK = 10,  // an AnimTrackedLockModule for a skeleton's animations
    GNM_ACTION_TRACK_LOCK = 11, // one for a node's action tracks
    GNM_SPINE_EXTENDED = 12,    // a mark: each animation of the skeleton plays the action track of its name too
};

// Teaches the view system every type of node and action that has put itself down in GameAdapters.h.
void registerGameTypes(BGDManager& views);

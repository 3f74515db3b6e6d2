#pragma once

// Why a counter changes. The numbers are fixed; the server hears the names.
// It hears nothing of NONE and AD_REWARD: what an ad gives, the server has counted by itself.

enum class eHintsOperationType {
    SETUP_START_VALUE = 0, SETUP_START_VALUE_FOR_STORY_JUMP = 1, USE_HINT = 2, RECEIVED_FROM_PACK = 3, RECEIVED_FROM_POINT = 5, SET_BY_DEBUG = 6,
    MEMORIES_PROGRES_LEVEL_UP = 7, MEMORIES_INITIAL_REWARD = 8, MEMORIES_PROGRES_LEVEL_UP_CHEAT = 9, AD_REWARD = 10,
};

enum class eShardsOperationType {
    NONE = 0, RECEIVED_FROM_POINT = 1, PURCHASE_MEMORY_ACT = 2, RECEIVED_FROM_MEMORY_HO = 3, RECEIVED_AS_BONUS_HO = 4,
    MEMORIES_PROGRES_LEVEL_UP = 5, MEMORIES_INITIAL_REWARD = 6, RECEIVED_FROM_PACK = 7, MEMORIES_PROGRES_LEVEL_UP_CHEAT = 8,
};

enum class eTimeBoosterOperationType {
    AD_REWARD = 0, USE_IN_HO = 1, MEMORIES_PROGRES_LEVEL_UP = 2, RECEIVED_FROM_PACK = 3, RECEIVED_FROM_POINT = 4, MEMORIES_INITIAL_REWARD = 5,
    MEMORIES_PROGRES_LEVEL_UP_CHEAT = 8,
};

enum class eMemoryKeysOperationType {
    NONE = 0, USE = 1, MEMORIES_PROGRES_LEVEL_UP = 2, RECEIVED_FROM_POINT = 4, MEMORIES_INITIAL_REWARD = 5,
    MEMORIES_PROGRES_LEVEL_UP_CHEAT = 6,
};

enum class eMemoryTicketOperationType {
    NONE = 0, ENTER_HO = 1, RESTORE_FOR_TIME = 2, MEMORIES_PROGRES_LEVEL_UP = 3, RECEIVED_FROM_PACK = 4, RECEIVED_FROM_POINT = 5, MEMORIES_INITIAL_REWARD = 6,
    MEMORIES_PROGRES_LEVEL_UP_CHEAT = 8,
};

enum class eProgressExperienceOperationType { NONE = 0, RECEIVE_FROM_MEMORY_HO = 1, SPEND_FOR_NEXT_LEVEL = 2, RECEIVED_FROM_POINT = 3 };

enum class eProgressLevelOperationType { NONE = 0, GAINED_FROM_EXP = 1, SET_START_LEVEL = 2 };

// What the player may run out of; each has a window that says so.
enum class eCurrencyType { NONE, ENERGY, HINTS, SHARDS, TICKETS, TIME_BOOSTERS };

#pragma once

// Milestones that services outside hear of. Numbered as callers know them.
enum eExternalProviderEventType {
    EPET_NONE = 0,
    EPET_SHOP_VISIT = 1,
    EPET_ATT_PREPOPUP = 3,
    EPET_ATT_AUTHORIZATION,
    EPET_EPISODE_START,
    EPET_DIALOGUE_3_FIRST_END,
    EPET_DIALOGUE_4_FIRST_END,
    EPET_DIALOGUE_5_FIRST_END,
    EPET_DIALOGUE_6_FIRST_END,
    EPET_DIALOGUE_7_FIRST_END,
    EPET_DIALOGUE_8_FIRST_END,
    EPET_DIALOGUE_9_FIRST_END,
    EPET_METABASE_EVENT,
};

enum eExternalProviderType { EPT_ADJUST = 1, EPT_FIREBASE = 2 };

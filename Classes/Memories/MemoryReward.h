#pragma once

// What a level of the memories gives: amounts of something up to the shards, and from there on content, which stays unlocked.
// The numbers are saved.
enum eMemoryReward : int {
    MR_NONE, MR_ENERGY, MR_HINTS, MR_TIME_BOOSTER, MR_KEYS, MR_TICKETS, MR_SHARDS,
    MR_DIFFICULT_EASY, MR_DIFFICULT_MEDIUM, MR_DIFFICULT_HARD,
    MR_SILHOUETTES, MR_PAIRS,
    MR_DOUBLER, MR_MIRROR, MR_SEQUENCE, MR_BLITZ,
    MR_DOUBLER_SEQUENCE, MR_MIRROR_SEQUENCE, MR_MIRROR_BLITZ, MR_SEQUENCE_BLITZ, MR_DOUBLER_MIRROR, MR_DOUBLER_BLITZ,
    MR_MIRROR_SEQUENCE_BLITZ, MR_DOUBLER_SEQUENCE_BLITZ, MR_DOUBLER_MIRROR_SEQUENCE, MR_DOUBLER_MIRROR_BLITZ,
    MR_ALL_MODIFIERS,
};

constexpr bool isContent(eMemoryReward reward) { return reward > MR_SHARDS; }

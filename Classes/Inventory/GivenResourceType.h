#pragma once

// What the player is given, and what flies to its counter then. Numbered as callers and reports know them.
enum class eGivenResourceType {
    NONE, ENERGY, ENERGY_BURST, TOKEN, HINTS, ENERGY_AND_HINTS, COLLECTIBLE, TOKEN_BOOST, BOOSTER,
    BOOSTER_AND_TICKETS, TICKETS, SHARDS, XP, BOOSTER_LEVEL, TICKETS_LEVEL, SHARDS_LEVEL, HINTS_LEVEL, KEY,
};

#pragma once

// The guests who follow Zivuz down into the Haven.
inline constexpr const char* havenParty[]{"CHAR_ZOD", "CHAR_KAT", "CHAR_ADMIRAL", "CHAR_BIRD", "CHAR_DIRUZO", "CHAR_Q"};

#pragma once

#include "Classes/Sessions/Scripts/Saved.h"

// What Zod and Diruzo have called their night. The next act, which forgets all else of it, goes by this.
enum class ZodsNight { Unknown, Alliance, Beginning };

inline constexpr Saved<ZodsNight> zodsNight{"ZODS_NIGHT", ZodsNight::Unknown, "MEMORIES"};

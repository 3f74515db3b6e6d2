#pragma once

// The names of the director's background tasks. The first three run once, each after the one before.
namespace LoadingTasks {

constexpr const char* configs = "LOAD_GAME_CONFIGS";
constexpr const char* views = "LOAD_VIEWS";
constexpr const char* toolset = "RES_MNG_TOOLSET_INIT";
constexpr const char* chapterViews = "LOAD_VIEWS_FOR_CHAPTER";

} // namespace LoadingTasks

#pragma once

#include <string>

// For a puzzle that ends its chapter: puts a cutscene on the way into the next one's first scene, and, with energy enough for it,
// switches the chapter, so that leaving the puzzle leads there.
void endChapterWith(const std::string& cutsceneID, const std::string& chapterID, const std::string& sceneID, const std::string& modeID);

// The same without a cutscene, and once only. A paid skip calls it at once: the game may stop before the question has closed, and
// nothing else leads on from there.
void enterChapterOnce(const std::string& chapterID);

#pragma once

// How a hidden-object scene names what is to be found: in the story, or in one of the three games of the memories.
enum eHOMode : int { HOM_WORDS, HOM_MEM_WORDS, HOM_MEM_SILHOUETTES, HOM_MEM_PAIRS };

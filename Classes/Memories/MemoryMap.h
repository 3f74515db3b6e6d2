#pragma once

#include "engine/core/Geometry.h"

#include <array>
#include <string>
#include <vector>

// The memories' map is a grid of four by four templates, numbered from 1 row by row. A round is played on a zone: two by two of them.
using eHOTemplateID = int;
using HOTemplates = std::vector<eHOTemplateID>;

struct sMemoriesHOTemplateInfo {
    eHOTemplateID templateId = 0;
    std::string backgroundId;
    engine::Vec2 backgroundPosition; // column and row, which counts upwards

    std::string getSkinStr() const { return templateId > 0 ? "1_" + std::to_string(templateId) : ""; }
};

// Zones overlap, so that each is known by its top left template.
struct MemoryZone {
    eHOTemplateID first;

    HOTemplates templates() const { return {first, first + 1, first + 4, first + 5}; }
    // "6_7_10_11"
    std::string id() const {
        std::string text;
        for (const eHOTemplateID number : templates()) text += "_" + std::to_string(number);
        return text.substr(1);
    }
};

inline constexpr std::array<MemoryZone, 9> memoryZones{{{1}, {2}, {3}, {5}, {6}, {7}, {9}, {10}, {11}}};

#pragma once

#include "corvel/view/ATableAdapter.h"

// Parameters that many types of action have, and which of a node's they change.

inline std::vector<AParam> numbers(const char* first, const char* second, float initial) { return {{first, PK_FLOAT, initial}, {second, PK_FLOAT, initial}}; }

// Points that are stored as fractions of the design size.
inline std::vector<AParam> fractions(const char* x, const char* y, const char* relativeX, const char* relativeY) {
    return {{x, PK_FLOAT, 0.0f, {}, 2}, {y, PK_FLOAT, 0.0f, {}, 3, true}, {relativeX, PK_FLOAT, 0.0f}, {relativeY, PK_FLOAT, 0.0f}};
}

inline ParamIdsByType ofNode(ParamIds ids) { return {{NT_NODE, std::move(ids)}}; }

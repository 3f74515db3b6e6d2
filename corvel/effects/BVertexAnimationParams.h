#pragma once

#include <string>

// The description of a vertex animation.
class BVertexAnimationParams {
public:
    // Whether the file is a vertex animation in its XML form.
    static bool isXmlVao(std::string path);
};

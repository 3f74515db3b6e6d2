#pragma once

// Shader sources and the programs made of them.
class BShaderManager {
public:
    virtual ~BShaderManager() = default;
};

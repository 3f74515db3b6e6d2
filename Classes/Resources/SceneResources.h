#pragma once

#include "Classes/Data/ById.h"

#include <string>
#include <vector>

// Paths of pictures, each once.
using TextureFiles = std::vector<std::string>;

// What a scene, or one of its close-ups, shows.
struct sContainerRes {
    TextureFiles spritesTextures; // of clouds
    TextureFiles packsTextures;   // of sprites
    TextureFiles spineTextures;
    ById<ById<TextureFiles>> charactersStates; // by character, then by state

    bool operator==(const sContainerRes&) const = default;
};

struct sSceneModeRes {
    sContainerRes scene;
    ById<sContainerRes> closeups;

    bool operator==(const sSceneModeRes&) const = default;
};

// By the name of the page.
using CSPagesRes = ById<TextureFiles>;

struct sResourcesMap {
    ById<ById<sSceneModeRes>> scenes; // by scene, then by mode
    ById<CSPagesRes> cutscenes;

    bool operator==(const sResourcesMap&) const = default;
};

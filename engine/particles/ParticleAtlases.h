#pragma once

#include "engine/particles/ParticleRecipe.h"

#include <deque>
#include <optional>

namespace engine {

// Finds room in atlases for the pictures of particles, and tells whoever owns the textures what to do with them.
class ParticleAtlases {
public:
    struct Change {
        enum Kind { Create, Delete, Load, Clear };
        Kind kind;
        int atlas; // as the atlases are numbered when it is this change's turn
        int x = 0, y = 0, width = 0, height = 0;
        std::shared_ptr<const ParticlePicture> picture; // to load, or to make the atlas from
    };
    struct Plan {
        int width = 1024, height = 1024;
        int gap = 1;             // pixels between two pictures
        float startScale = 1;    // of the pictures
        float scaleStep = 0.1f;  // by which one too large for an atlas shrinks until it fits
    };

    void add(const std::shared_ptr<ParticlePicture>& picture, const Plan& plan);
    // Begins all atlases anew with the same pictures.
    void rebuild(const Plan& plan);
    // Nothing when all is done. Pictures that nobody uses any more are dropped on the way.
    std::optional<Change> nextChange();

private:
    struct Spot {
        std::weak_ptr<ParticlePicture> picture;
        int x, y, width, height;
    };
    struct Atlas {
        int width, height;
        bool finished; // came as one picture
        std::vector<Spot> spots;
    };

    void addFinished(const std::shared_ptr<ParticlePicture>& sheet);
    static std::optional<Spot> findSpot(const Atlas& atlas, int width, int height, int gap);
    void put(int atlas, Spot spot, const std::shared_ptr<ParticlePicture>& picture);
    void remove(size_t atlas);
    void dropUnused();

    std::vector<Atlas> atlases_;
    std::deque<Change> changes_;
};

} // namespace engine

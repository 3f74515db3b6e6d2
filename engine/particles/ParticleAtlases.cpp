/*
 * Packs pictures of particles as rectangles into atlases and queues what must be done to the
 * textures. add scales a picture, seeks room and calls put, which writes the picture's place and
 * queues a Load. The owner of the textures takes the changes one by one with nextChange and must
 * carry them out in that order, since the atlas number of each counts on those before it. Spots
 * hold pictures weakly, so one that nobody holds any more loses its spot once the queue has run
 * empty.
 */
#include "engine/particles/ParticleAtlases.h"

#include <algorithm>

namespace engine {

void ParticleAtlases::add(const std::shared_ptr<ParticlePicture>& picture, const Plan& plan) {
    if (picture->sheet) return addFinished(picture->sheet);
    if (picture->place.atlas >= 0) return;

    float scale = plan.startScale;
    const auto scaled = [&](int length) { return std::max(1, static_cast<int>(length * scale)); };
    // With a width of 1024, a step of 0.1 and a picture 1200 wide, the scale goes from 1 to 0.9
    // (1080) and 0.8 (about 960), which fits. At twice the step or less it halves instead, so it
    // never reaches zero.
    while (scaled(picture->width) > plan.width || scaled(picture->height) > plan.height)
        scale = scale > 2 * plan.scaleStep && plan.scaleStep > 0 ? scale - plan.scaleStep : scale / 2;
    const int width = scaled(picture->width), height = scaled(picture->height);

    for (size_t i = 0; i < atlases_.size(); ++i)
        if (const auto spot = findSpot(atlases_[i], width, height, plan.gap)) return put(static_cast<int>(i), *spot, picture);
    const int atlas = static_cast<int>(atlases_.size());
    atlases_.push_back({plan.width, plan.height, false, {}});
    changes_.push_back({Change::Create, atlas, 0, 0, plan.width, plan.height, nullptr});
    put(atlas, {{}, 0, 0, width, height}, picture);
}

void ParticleAtlases::addFinished(const std::shared_ptr<ParticlePicture>& sheet) {
    if (sheet->place.atlas >= 0) return;
    const int atlas = static_cast<int>(atlases_.size());
    atlases_.push_back({sheet->width, sheet->height, true, {}});
    const bool fromFile = !sheet->file.empty();
    changes_.push_back({Change::Create, atlas, 0, 0, sheet->width, sheet->height, fromFile ? sheet : nullptr});
    put(atlas, {{}, 0, 0, sheet->width, sheet->height}, sheet);
    if (fromFile) changes_.pop_back(); // it is created with its picture
}

// The lowest place, and there the leftmost, that touches a corner of what lies there already.
std::optional<ParticleAtlases::Spot> ParticleAtlases::findSpot(const Atlas& atlas, int width, int height, int gap) {
    std::optional<Spot> best;
    const auto consider = [&](int x, int y) {
        if (x + width > atlas.width || y + height > atlas.height) return;
        if (best && std::pair(best->y, best->x) <= std::pair(y, x)) return;
        // A spot at 0 with a width of 10 and a gap of 1 refuses x = 10 and allows 11.
        for (const Spot& spot : atlas.spots)
            if (x < spot.x + spot.width + gap && spot.x < x + width + gap && y < spot.y + spot.height + gap
                && spot.y < y + height + gap) return;
        best = Spot{{}, x, y, width, height};
    };
    if (atlas.finished) return best;
    consider(0, 0);
    for (const Spot& spot : atlas.spots) {
        const int right = spot.x + spot.width + gap, below = spot.y + spot.height + gap;
        for (const auto& [x, y] : {std::pair(right, spot.y), {spot.x, below}, {right, 0}, {0, below}}) consider(x, y);
    }
    return best;
}

void ParticleAtlases::put(int atlas, Spot spot, const std::shared_ptr<ParticlePicture>& picture) {
    Atlas& into = atlases_[atlas];
    spot.picture = picture;
    const float across = 1.0f / into.width, down = 1.0f / into.height;
    // Fractions of the atlas: x 256 and width 128 in 1024 give 0.25 to 0.375.
    picture->place = {atlas, spot.x * across, spot.y * down, (spot.x + spot.width) * across, (spot.y + spot.height) * down};
    changes_.push_back({Change::Load, atlas, spot.x, spot.y, spot.width, spot.height, picture});
    into.spots.push_back(std::move(spot));
}

// Later atlases move down by one, and their pictures must learn it. Changes queued before keep
// their old numbers, which hold when their turn comes.
void ParticleAtlases::remove(size_t atlas) {
    changes_.push_back({Change::Delete, static_cast<int>(atlas)});
    atlases_.erase(atlases_.begin() + atlas);
    for (size_t i = atlas; i < atlases_.size(); ++i)
        for (const Spot& spot : atlases_[i].spots)
            if (const auto picture = spot.picture.lock()) picture->place.atlas = static_cast<int>(i);
}

void ParticleAtlases::rebuild(const Plan& plan) {
    std::vector<std::shared_ptr<ParticlePicture>> pictures, sheets;
    // From the last to the first, so that no remove has another atlas to renumber.
    for (size_t i = atlases_.size(); i-- > 0;) {
        for (const Spot& spot : atlases_[i].spots)
            if (auto picture = spot.picture.lock()) {
                // add and addFinished pass over a picture that has an atlas.
                picture->place = {};
                (atlases_[i].finished ? sheets : pictures).push_back(std::move(picture));
            }
        remove(i);
    }
    for (const auto& sheet : sheets) addFinished(sheet);
    for (const auto& picture : pictures) add(picture, plan);
}

std::optional<ParticleAtlases::Change> ParticleAtlases::nextChange() {
    if (changes_.empty()) dropUnused();
    if (changes_.empty()) return std::nullopt;
    Change change = std::move(changes_.front());
    changes_.pop_front();
    return change;
}

void ParticleAtlases::dropUnused() {
    // From the end, so that a Clear for a higher atlas is queued before the Delete that would
    // shift its number.
    for (size_t i = atlases_.size(); i-- > 0;) {
        auto& spots = atlases_[i].spots;
        const auto unused = [](const Spot& spot) { return spot.picture.expired(); };
        if (std::all_of(spots.begin(), spots.end(), unused)) {
            remove(i);
            continue;
        }
        for (const Spot& spot : spots)
            if (unused(spot)) changes_.push_back({Change::Clear, static_cast<int>(i), spot.x, spot.y, spot.width, spot.height, nullptr});
        std::erase_if(spots, unused);
    }
}

} // namespace engine

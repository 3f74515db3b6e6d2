/*
 * Keeps the particles of one emitter in parallel columns of numbers, where one index is one
 * particle, and draws them. emit finds the births in a stretch of time and give rolls the dice for
 * each. After that age only raises Lived, the share of life that has passed; sprite works out
 * place, size and turn afresh from the values of birth, for write and growBox alike. A particle
 * whose Lived has reached 1 is dead but may keep its row for a while, so whoever reads the columns
 * must skip it.
 */
#include "engine/particles/ParticleEmitter.h"

#include <cstring>
#include <new>
#include <tuple>
#include <utility>

namespace engine {
namespace {

constexpr float pi = std::numbers::pi_v<float>;

Vec2 turned(Vec2 v, float angle) {
    const float c = std::cos(angle), s = std::sin(angle);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

// Good to a thousandth, which no eye sees, at a fraction of the price.
float quickSine(float angle) {
    // Whole turns are taken off first, which leaves -0.5 to 0.5. A parabola then stands in for the
    // sine, and the last line bends it closer: for pi / 6, turns is 1/12, wave is 0.556 and the
    // result 0.5.
    float turns = angle * (0.5f / pi);
    turns -= static_cast<float>(static_cast<int>(turns + (turns < 0 ? -0.5f : 0.5f)));
    const float wave = 8 * turns - 16 * turns * std::abs(turns);
    return 0.225f * (wave * std::abs(wave) - wave) + wave;
}

} // namespace

// What all particles of an emitter share while they are looked at. A copy, since the compiler must assume
// that writing vertices changes everything else.
struct ParticleEmitter::View {
    // cos and sin carry the scale already, so turning a place also scales it; scale is declared
    // before them and is ready in time. gravity is halved, so that it needs only the age squared.
    View(const ParticleEmitter& emitter, const Stand& stand)
        : overLife(emitter.recipe_.overLife.data()), origin(stand.position + emitter.offset_), scale(stand.scale),
          cos(std::cos(emitter.turned_) * scale), sin(std::sin(emitter.turned_) * scale),
          gravity(emitter.recipe_.gravity * (scale / 2)), sway(emitter.recipe_.sway * scale), swaySpeed(emitter.recipe_.swaySpeed),
          tumble(emitter.recipe_.tumble), aligned(emitter.recipe_.aligned), turns(emitter.recipe_.turns()) {
        for (int i = 0; i < Columns; ++i) columns[i] = emitter.columns_[i].data();
    }

    std::array<const float*, Columns> columns;
    const ParticleEmitterRecipe::Moment* overLife;
    Vec2 origin;
    float scale, cos, sin;
    Vec2 gravity, sway;
    float swaySpeed, tumble;
    bool aligned, turns;
};

// A particle as it is seen: its middle, and the ways from there to its right and upper side, for a square picture.
struct ParticleEmitter::Sprite {
    Vec2 middle, right, up;
};

ParticleEmitter::ParticleEmitter(const ParticleEmitterRecipe& recipe, uint32_t firstSeed)
    : followsPosition(recipe.followsPosition), followsDirection(recipe.followsDirection), seed(firstSeed), recipe_(recipe) {
    // As many as can live at once, with spare room for the dead that age leaves: a burst of 10 and
    // a rate of 20 with lives up to 2 make 50, and 70 are reserved.
    const float atOnce = recipe.burst + recipe.rate * recipe.life.high;
    for (auto& column : columns_) column.reserve(std::min<size_t>(atOnce * 1.25f + 8, mostParticles));
}

void ParticleEmitter::clear(float direction) {
    for (auto& column : columns_) column.clear();
    due_ = 0;
    offset_ = {};
    turned_ = direction;
}

void ParticleEmitter::age(float seconds) {
    float* lived = columns_[Lived].data();
    const float* life = columns_[Life].data();
    const size_t count = columns_[Lived].size();
    for (size_t i = 0; i < count; ++i) lived[i] += seconds / life[i];

    // Closing the gaps costs more than skipping a few.
    const size_t dead = count - living();
    // Of 80 rows 10 may be dead, and the eleventh sets it off; below 8 rows one is enough.
    if (dead > count / 8) removeDead();
}

size_t ParticleEmitter::living() const {
    int count = 0;
    for (const float lived : columns_[Lived]) count += lived < 1;
    return count;
}

void ParticleEmitter::removeDead() {
    const float* lived = columns_[Lived].data();
    for (int which = Columns - 1; which >= 0; --which) { // Lived is asked by all others and goes last
        float* column = columns_[which].data();
        size_t kept = 0;
        for (size_t i = 0; i < columns_[which].size(); ++i) {
            const bool alive = lived[i] < 1;
            column[kept] = column[i];
            kept += alive;
        }
        columns_[which].resize(kept);
    }
}

// Times are within the round; ago is what has passed since end. With end 0.5 and ago 0.2, a birth
// at 0.1 is 0.6 old.
void ParticleEmitter::emit(double begin, double end, double ago, const Stand& stand) {
    const auto ageOf = [&](double birth) { return static_cast<float>(ago + end - birth); };
    // begin counts and end doesn't, so of two stretches that meet only one fires the burst.
    if (recipe_.from >= begin && recipe_.from < end && ageOf(recipe_.from) < recipe_.life.high)
        for (int i = 0; i < recipe_.burst; ++i) give(ageOf(recipe_.from), stand);

    begin = std::max<double>(begin, recipe_.from);
    const double until = std::min<double>(end, recipe_.until);
    if (recipe_.rate <= 0 || until <= begin) return;
    const double interval = 1 / recipe_.rate;
    double birth = begin + due_;
    // Those who would be gone by now needn't be born.
    const double gone = ago + end - recipe_.life.high;
    // Whole intervals are skipped, so the rhythm of births stays.
    if (birth < gone) birth += std::ceil((gone - birth) / interval) * interval;
    for (; birth < until; birth += interval) give(ageOf(birth), stand);
    // What is left of an interval goes over to the next stretch: at a rate of 10, one from 0 to
    // 0.25 bears at 0, 0.1 and 0.2 and leaves 0.05.
    due_ = birth - until;
}

void ParticleEmitter::give(float age, const Stand& stand) {
    const float life = random(recipe_.life);
    if (age >= life || columns_[Lived].size() >= mostParticles) return;

    Vec2 place(random() - 0.5f, random() - 0.5f);
    // The root spreads particles evenly over the disc: a draw of 0.25 lands at radius 0.25, half
    // way out, and a quarter of the area lies within.
    if (recipe_.round) place = turned({std::sqrt(place.x + 0.5f) / 2, 0}, place.y * 2 * pi);
    place = turned(recipe_.at + Vec2(place.x * recipe_.area.width, place.y * recipe_.area.height), stand.direction);
    // sprite turns everything by turned_, so that is taken off here and the particle appears in
    // the effect's present direction.
    place = turned(place, -turned_);
    // Born along the way, so that a fast effect draws a line and not dots.
    const Vec2 offset = followsPosition ? offset_ : offset_ + stand.velocity * age;

    const float heading = recipe_.direction + recipe_.spread * (random() - 0.5f) + stand.direction - turned_;
    // The way of a whole life, of which sprite takes the part that travel gives.
    const Vec2 way = turned({random(recipe_.speed) * life, 0}, heading);
    const float picture = std::floor(random() * recipe_.pictures.size()), tint = std::floor(random() * recipe_.colors.size());
    // Must stand in the order of Column. The last value packs tint and picture into one number; if
    // mostPictures were 16, tint 2 and picture 3 would give 35.
    const float particle[Columns] = {age / life, life, offset.x, offset.y, place.x, place.y, way.x, way.y, random(recipe_.size), random(recipe_.angle),
        random(recipe_.spin), random() * 2 * pi, tint * ParticleEmitterRecipe::mostPictures + picture};
    for (int which = 0; which < Columns; ++which) columns_[which].push_back(particle[which]);
}

void ParticleEmitter::effectMoved(Vec2 by) {
    // This cancels the effect's own step in View's origin, so those already born stay where they
    // are; newcomers store the new offset_ and start at the effect.
    if (!followsPosition) offset_ -= by;
}

void ParticleEmitter::effectTurned(float by) {
    if (followsDirection) turned_ += by;
}

// Inlined by force: handing the result through memory would cost as much as computing it.
[[gnu::always_inline]] inline ParticleEmitter::Sprite ParticleEmitter::sprite(const View& view, size_t i) {
    const auto of = [&](Column which) { return view.columns[which][i]; };
    const float lived = of(Lived), age = lived * of(Life);
    const float step = lived * ParticleEmitterRecipe::moments;
    // lived must be below 1, as the table is read at before and before + 1 and blended. If moments
    // were 10, 0.25 would fall half way between entries 2 and 3.
    const int before = static_cast<int>(step);
    const auto& a = view.overLife[before];
    const auto& b = view.overLife[before + 1];
    const float part = step - static_cast<float>(before);
    const float travel = a.travel + (b.travel - a.travel) * part;

    const Vec2 place(of(X) + of(WayX) * travel, of(Y) + of(WayY) * travel);
    Sprite sprite;
    // gravity is added after the turn, so particles fall the same way however the effect stands.
    sprite.middle = {view.origin.x - of(OffsetX) + place.x * view.cos - place.y * view.sin + view.gravity.x * age * age,
        view.origin.y - of(OffsetY) + place.x * view.sin + place.y * view.cos + view.gravity.y * age * age};
    if (view.sway != Vec2()) {
        const float swing = of(Swing) + age * view.swaySpeed;
        sprite.middle += {view.sway.x * quickSine(swing), view.sway.y * quickSine(swing * 0.7f + 1)};
    }

    const float half = of(Width) * (a.size + (b.size - a.size) * part) * view.scale / 2;
    if (view.aligned) {
        // The slope of travel per second, since the heading is the derivative of the place above;
        // hence also the 2 with the halved gravity.
        const float speed = (b.travel - a.travel) * ParticleEmitterRecipe::moments / of(Life);
        const Vec2 way(of(WayX) * speed, of(WayY) * speed);
        const Vec2 heading(way.x * view.cos - way.y * view.sin + view.gravity.x * 2 * age,
            way.x * view.sin + way.y * view.cos + view.gravity.y * 2 * age);
        sprite.right = heading.normalized() * half;
    } else if (view.turns) {
        const float angle = of(Angle) + of(Spin) * age;
        sprite.right = {quickSine(angle + pi / 2) * half, quickSine(angle) * half};
    } else {
        sprite.right = {half, 0};
    }
    sprite.up = {-sprite.right.y, sprite.right.x};
    // No two of them in step.
    if (view.tumble != 0) sprite.up *= quickSine(of(Swing) + age * view.tumble * (1 + of(Swing) / 10));
    return sprite;
}

size_t ParticleEmitter::write(
    const Stand& stand, std::byte* to, size_t stride, size_t room, std::vector<ParticleBatch>& batches) const {
    struct Face {
        ParticlePicture::Place place;
        float height = 1; // of a picture that is 1 wide
    };
    std::array<Face, ParticleEmitterRecipe::mostPictures> faces;
    for (size_t i = 0; i < recipe_.pictures.size(); ++i) {
        const ParticlePicture& picture = *recipe_.pictures[i];
        faces[i] = {picture.placeToDraw(), static_cast<float>(picture.height) / static_cast<float>(picture.width)};
    }
    const auto corner = [&](Vec2 place, uint32_t color, float u, float v) {
        new (to) ParticleVertex{place.x, place.y, color, u, v};
        to += stride;
    };

    const View view(*this, stand);
    const auto* colors = recipe_.colors.data();
    const size_t count = columns_[Lived].size();
    ParticleBatch batch{-1, recipe_.blend, recipe_.light, 0, 0};
    // first counts particles and goes on after the batches of the emitters before.
    if (!batches.empty()) batch.first = batches.back().first + batches.back().count;
    const auto finish = [&] {
        if (batch.count == 0) return;
        // An emitter that draws like the one before it shares its batch.
        if (!batches.empty() && batches.back().isLike(batch)) batches.back().count += batch.count;
        else batches.push_back(batch);
        batch.first += std::exchange(batch.count, 0);
    };
    size_t written = 0;
    for (size_t i = 0; i < count && written < room; ++i) {
        const float lived = view.columns[Lived][i];
        if (lived >= 1) continue;
        const int look = static_cast<int>(view.columns[Look][i]);
        const Face& face = faces[look % ParticleEmitterRecipe::mostPictures];
        const uint32_t color = colors[look / ParticleEmitterRecipe::mostPictures][static_cast<int>(lived * ParticleEmitterRecipe::shades)];
        if (face.place.atlas != batch.atlas) {
            finish();
            batch.atlas = face.place.atlas;
        }
        ++batch.count;
        ++written;

        const auto [middle, right, flatUp] = sprite(view, i);
        const Vec2 up = flatUp * face.height;
        corner(middle - right - up, color, face.place.left, face.place.bottom);
        corner(middle + right - up, color, face.place.right, face.place.bottom);
        corner(middle + right + up, color, face.place.right, face.place.top);
        corner(middle - right + up, color, face.place.left, face.place.top);
    }
    finish();
    return written;
}

void ParticleEmitter::growBox(const Stand& stand, Vec2& low, Vec2& high) const {
    const View view(*this, stand);
    for (size_t i = 0; i < columns_[Lived].size(); ++i) {
        if (columns_[Lived][i] >= 1) continue;
        const auto [middle, right, up] = sprite(view, i);
        // Half the diagonal of a square picture, which covers it however it is turned: a half side
        // of 10 gives 14.1.
        const float reach = right.length() * std::numbers::sqrt2_v<float>;
        low = {std::min(low.x, middle.x - reach), std::min(low.y, middle.y - reach)};
        high = {std::max(high.x, middle.x + reach), std::max(high.y, middle.y + reach)};
    }
}

// The count, due_ and then each column, as raw bytes; restore reads them in this order. offset_
// and turned_ are not kept.
void ParticleEmitter::save(std::string& to) const {
    const auto append = [&](const void* bytes, size_t size) { to.append(static_cast<const char*>(bytes), size); };
    const auto count = static_cast<uint32_t>(columns_[Lived].size());
    append(&count, sizeof count);
    append(&due_, sizeof due_);
    for (const auto& column : columns_) append(column.data(), count * sizeof(float));
}

// Takes its part off the front of from, so that the next emitter can go on there. On false the
// columns may be half filled, and the caller must clear them, as ParticleEffect does with stop.
bool ParticleEmitter::restore(std::string_view& from, float direction) {
    const auto take = [&](void* bytes, size_t size) {
        if (from.size() < size) return false;
        std::copy_n(from.data(), size, static_cast<char*>(bytes)); // an empty column has no memory at all
        from.remove_prefix(size);
        return true;
    };
    clear(direction);
    uint32_t count = 0;
    if (!take(&count, sizeof count) || count > mostParticles || !take(&due_, sizeof due_)) return false;
    // Written with a not, so that a NaN fails too.
    if (!(due_ >= 0 && due_ * recipe_.rate < 1.01)) return false; // never more than one interval
    for (auto& column : columns_) {
        column.resize(count);
        if (!take(column.data(), count * sizeof(float))) return false;
        if (!std::all_of(column.begin(), column.end(), [](float value) { return std::isfinite(value); })) return false;
    }
    for (size_t i = 0; i < count; ++i) {
        const auto [lived, life, look] = std::tuple(columns_[Lived][i], columns_[Life][i], columns_[Look][i]);
        const float tint = std::floor(look / ParticleEmitterRecipe::mostPictures);
        const float picture = look - tint * ParticleEmitterRecipe::mostPictures;
        // write takes both indices from look unchecked, and age divides by life.
        if (lived < 0 || life <= 0 || look < 0 || tint >= recipe_.colors.size() || picture >= recipe_.pictures.size()) return false;
    }
    return true;
}

} // namespace engine

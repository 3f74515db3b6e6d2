#pragma once

#include "corvel/view/NTableAdapter.h"
#include "engine/render/Scale9Sprite.h"

#include <array>

// What stretches of a widget's picture while its borders keep their width. Editors show the borders, views store the
// centre as fractions of the picture.
enum class Inset { Left, Right, Top, Bottom, X, Y, Width, Height };

// A border that moves takes the centre with it, so that the border on the other side changes too; of check buttons it stays.
enum class OtherBorder { Moves, Stays };

void setInset(engine::Scale9Sprite& sprite, Inset inset, float value, OtherBorder other);
float getInset(const engine::Scale9Sprite& sprite, Inset inset);

// Changing one border asks for the other three to be set again.
template <class Target> NParam<Target> insetParam(const char* key, Inset inset, engine::Scale9Sprite* (*sprite)(Target&), ParamIdsByType reapply = {},
                                                  float initial = 0, OtherBorder other = OtherBorder::Moves) {
    return {key, PK_FLOAT, initial,
            [=](Target& target, const BValue& value) {
                if (auto* shown = sprite(target)) setInset(*shown, inset, value.getFloat(), other);
                return true;
            },
            [=](Target& target) {
                const auto* shown = sprite(target);
                return BValue(shown ? getInset(*shown, inset) : 0.0f);
            },
            {}, {}, {}, std::move(reapply)};
}

// The eight of one of a widget's looks, in their order, from the next id on.
template <auto look, class Target>
void addInsets(std::vector<NParam<Target>>& params, eNodeType type, const std::array<const char*, 8>& keys,
                float initialSize = 0, OtherBorder other = OtherBorder::Moves) {
    const int first = static_cast<int>(params.size());
    const auto others = [=](int a, int b, int c) { return ParamIdsByType{{type, {first + a, first + b, first + c}}}; };
    const ParamIdsByType reapply[] = {others(2, 3, 1), others(2, 3, 0), others(3, 0, 1), others(2, 0, 1), {}, {}, {}, {}};
    engine::Scale9Sprite* (*const sprite)(Target&) = [](Target& target) { return target.getLook(look); };
    for (int i = 0; i < 8; ++i) params.push_back(insetParam(keys[i], static_cast<Inset>(i), sprite, reapply[i], i < 6 ? 0 : initialSize, other));
}

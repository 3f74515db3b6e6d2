#pragma once

#include "engine/core/Geometry.h"
#include "engine/scene/Node.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

// The child "visual" of a resource's button, shown as one flat picture: it sinks in under the finger, and its gauge,
// "clip", runs empty and fills again during a reload. Every part may be missing.
class ButtonVisual {
public:
    // A shine, by its name, stays out of the flat picture and lies over it.
    void attach(engine::Node& button, const std::string& shine = {});

    // By a path of names below the visual.
    engine::Node* find(std::string_view path) const;
    void setPartVisible(std::string_view path, bool visible) const;
    // Over the rest of the picture.
    void raisePart(std::string_view path) const;

    // Neither does anything twice in a row.
    void tapAction() { setTapped(true); }
    void untapAction() { setTapped(false); }

    // --- The gauge
    // How full it is while so many percent of a reload remain; nothing once the reload is over.
    static std::optional<float> fillAt(float remainingPercent);
    // In its "clip", which a view may keep hidden.
    void showGauge() const;
    void setFillPercent(float fill) const;
    // Behind the shine, as it fades in.
    void hideGauge(float delay) const;

    // --- The shine: fades in, holds, fades out
    // Answers how long it takes.
    float shine(float show, float fadeIn, float fadeOut, std::function<void()> onFadedIn = nullptr, std::function<void()> onHeld = nullptr) const;
    bool isShining() const;
    engine::Node* getShine() const { return shine_.get(); }

private:
    void setTapped(bool tapped);

    engine::WeakPtr<engine::Node> visual_, cloner_, shine_;
    engine::Vec2 restingPosition_;
    bool tapped_ = false;
};

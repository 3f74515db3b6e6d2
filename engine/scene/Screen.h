#pragma once

#include "engine/core/Geometry.h"

namespace engine {

// How the design area meets the screen where their ratios differ.
enum class ResolutionPolicy {
    ShowAll = 2,     // all of it fits, with bars beside it
    FixedHeight = 3, // it keeps its height and takes the width that the screen has when it is set
};

// The device's screen and the design area that the game is laid out in.
class Screen {
public:
    // In device pixels. The design area stays as it was set, for scenes are laid out in it: bars fill the rest.
    void setFrameSize(const Size& pixels);
    const Size& getFrameSize() const { return frame_; }

    void setDesignSize(const Size& size, ResolutionPolicy policy);
    const Size& getDesignSize() const { return design_; }

    // What effects that map design points to pixels by themselves must use: never the frame's size,
    // which letterboxing and the window's own size make something else.
    Size getWindowSizeInPixels() const { return design_ * contentScale; }
    static constexpr float contentScale = 1;

    // Where the design area lies in the frame, in device pixels from the bottom left.
    const Rect& getViewport() const { return viewport_; }
    // The part of the design space that the frame shows.
    Rect getVisibleRect() const;

    // From a position in the window, in device pixels from the top left.
    Vec2 toDesign(const Vec2& window) const;

private:
    void layOut();

    Size frame_{960, 640}, design_{960, 640};
    ResolutionPolicy policy_ = ResolutionPolicy::ShowAll;
    Rect viewport_{0, 0, 960, 640};
};

} // namespace engine

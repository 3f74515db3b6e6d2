/*
 * Holds a pair of blend factors and two abstract interfaces, one to set and read that pair, the
 * other a text.
 */
#pragma once

#include <string>

namespace engine {

// Two GL blend factors: result = picture * source + background * destination.
struct BlendFunc {
    unsigned source = 1;        // GL_ONE
    unsigned destination = 771; // GL_ONE_MINUS_SRC_ALPHA
    constexpr bool operator==(const BlendFunc&) const = default;

    // Expects colour already multiplied by alpha: at alpha 0.5, full red is stored as 0.5 and
    // added to half the background.
    static constexpr BlendFunc premultiplied() { return {1, 771}; }
    static constexpr BlendFunc straight() { return {770, 771}; }
    static constexpr BlendFunc additive() { return {770, 1}; }
};

class BlendProtocol {
public:
    virtual ~BlendProtocol() = default;
    virtual void setBlendFunc(const BlendFunc& blend) = 0;
    virtual const BlendFunc& getBlendFunc() const = 0;
};

class LabelProtocol {
public:
    virtual ~LabelProtocol() = default;
    virtual void setString(const std::string& text) = 0;
    virtual const std::string& getString() const = 0;
};

} // namespace engine

#pragma once

#include "engine/core/Color.h"
#include "engine/core/Geometry.h"
#include "engine/scene/Node.h"

#include <string>
#include <utility>
#include <vector>

// A place in a list that its members hold together themselves.
class BListableObject {
public:
    virtual ~BListableObject() = default;
    BListableObject* previous = nullptr; // towards the head
    BListableObject* next = nullptr;
};

// Conversions that everything relative rests on. The formulas for the ears are uneven on purpose:
// stored views were made with them.
class BCommonHelper {
public:
    using Poly = std::vector<engine::Vec2>;

    // Between fractions and points. The reference is a size, the design area of the screen, or a node's size.
    static engine::Vec2 absolutePos(const engine::Vec2& relative, const engine::Size& reference, bool ears);
    static engine::Vec2 absolutePos(const engine::Vec2& relative, bool ears);
    static engine::Vec2 absolutePos(const engine::Vec2& relative, const engine::Node* reference, bool ears);
    static engine::Vec2 percentPos(const engine::Vec2& absolute, const engine::Size& reference, bool ears);
    static engine::Vec2 percentPos(const engine::Vec2& absolute, bool ears);
    static engine::Vec2 percentPos(const engine::Vec2& absolute, const engine::Node* reference, bool ears);
    static engine::Size absoluteSize(const engine::Size& relative, const engine::Size& reference, bool ears);
    static engine::Size absoluteSize(const engine::Size& relative, bool ears);
    static engine::Size absoluteSize(const engine::Size& relative, const engine::Node* reference, bool ears);
    static engine::Size percentSize(const engine::Size& absolute, const engine::Size& reference, bool ears);
    static engine::Size percentSize(const engine::Size& absolute, bool ears);
    static engine::Size percentSize(const engine::Size& absolute, const engine::Node* reference, bool ears);
    static float absoluteFontSize(float relative);
    static float percentFontSize(float absolute);

    // Texts with a blank between the parts.
    static engine::Vec2 vec2FromString(const std::string& text);
    static engine::Size sizeFromString(const std::string& text);
    static std::string stringFromSize(const engine::Size& size);
    static engine::Color3 color3BFromString(const std::string& text);

    static Poly getPolyFromString(const std::string& text);
    static std::string getStringFromPoly(const Poly& poly);
    static bool pnpoly(const Poly& poly, const engine::Vec2& point);
    static bool pnpoly(const Poly* poly, float x, float y);

    static std::vector<std::string> getSplitStringsVecWithSeparator(const std::string& text, const std::string& separator, bool skipLast = false);
    static std::string replaceString(const std::string& text, const std::string& searched, const std::string& replacement);
    static void replaceString(std::string& text, const std::string& searched, const std::string& replacement);
    static std::string convertPathFormatToUnixStyle(const std::string& path) { return path; }
    // Without the search path that it begins with.
    static std::string trimSearchPath(const std::string& path);

    // Every type of the game's own counts as the custom one.
    static bool checkNodeType(const engine::Node* node, int type);
    // The node goes on with what it is doing, at the same position in its new parent.
    static void changeParentNode(engine::Node* node, engine::Node* parent);
    static void adjustNodeToSize(engine::Node* node, const engine::Size& size);
    static void adjustNodeToSizeProportionally(engine::Node* node, const engine::Size& size, bool onlyShrink);
    static std::pair<float, float> getAdjustScaleToSize(const engine::Size& size, const engine::Size& target);
    static float getAdjustScaleToSizeProportionally(const engine::Size& size, const engine::Size& target, bool onlyShrink);
    static int layerFromPos(const engine::Vec2& point, float base) { return static_cast<int>(base - point.y); }

    // A text enciphered with a key of 32 bytes, and back; empty where that fails.
    static std::string aesEncrypt(const std::string& text, const std::string& key);
    static std::string aesDecrypt(const std::string& text, const std::string& key);
};

#pragma once

#include "engine/scene/Node.h"

#include <cstdint>
#include <string>

// One piece of a rich text.
class WideRichElement : public engine::RefCounted {
public:
    enum class Type { TEXT, IMAGE, CUSTOM, NEWLINE };

    bool equalType(Type other) const { return type == other; }
    void setColor(const engine::Color3& newColor) { color = newColor; }

    const Type type;
    int tag; // the caller's own
    engine::Color3 color;
    uint8_t opacity;

protected:
    WideRichElement(Type kind, int callersTag, engine::Color3 tint, uint8_t alpha) : type(kind), tag(callersTag), color(tint), opacity(alpha) {}
};

// How a piece of text looks, besides its colour.
struct sWideRichTextStyle {
    enum Flags : uint32_t { ITALIC = 1, BOLD = 2, UNDERLINE = 4, STRIKETHROUGH = 8, LINK = 16, OUTLINE = 32, SHADOW = 64, GLOW = 128 };

    std::string fontName; // a file, or a family of the device
    float fontSize = 12;
    uint32_t flags = 0;
    // Each counts only with its flag.
    std::string url = {};
    engine::Color3 outlineColor = {};
    int outlineSize = -1;
    engine::Color3 shadowColor{0, 0, 0};
    engine::Size shadowOffset{2, -2};
    int shadowBlurRadius = 0;
    engine::Color3 glowColor = {};
};

class WideRichElementText : public WideRichElement, public sWideRichTextStyle {
public:
    static engine::RefPtr<WideRichElementText> create(int tag, engine::Color3 color, uint8_t opacity, std::string text, sWideRichTextStyle style);

    std::string text;

private:
    using WideRichElement::WideRichElement;
};

class WideRichElementImage : public WideRichElement {
public:
    static engine::RefPtr<WideRichElementImage> create(int tag, engine::Color3 color, uint8_t opacity, std::string imagePath, std::string url = {});
    void setWidth(int points) { width = points; }
    void setHeight(int points) { height = points; }
    void setUrl(const std::string& link) { url = link; }

    std::string imagePath, url;
    int width = -1, height = -1; // -1: the picture's own

private:
    using WideRichElement::WideRichElement;
};

class WideRichElementCustomNode : public WideRichElement {
public:
    static engine::RefPtr<WideRichElementCustomNode> create(int tag, engine::Color3 color, uint8_t opacity, engine::RefPtr<engine::Node> node);

    engine::RefPtr<engine::Node> customNode;

private:
    using WideRichElement::WideRichElement;
};

class WideRichElementNewLine : public WideRichElement {
public:
    static engine::RefPtr<WideRichElementNewLine> create(int tag, engine::Color3 color, uint8_t opacity);

private:
    using WideRichElement::WideRichElement;
};

#include "Classes/Gui/RichText/WideRichText.h"

#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/RichText/QVListenerComponent.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"

#include <algorithm>

using engine::Label;
using engine::Node;
using engine::RefPtr;

namespace {

constexpr std::u32string_view spaces = U" \u200B";
// Of bold text that isn't wrapped, or is cut at the end of its line.
constexpr int narrowKerning = 2;

float widthOf(Label& label, std::u32string_view text) {
    label.setString(engine::utf8FromUtf32(text));
    return label.getContentSize().width;
}

} // namespace

void WideRichText::visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) {
    if (isVisible()) formatText();
    Widget::visit(renderer, parentTransform);
}

float WideRichText::getWideRichTextHeight() {
    formatText();
    return calcWideRichTextHeight();
}

float WideRichText::calcWideRichTextHeight() const {
    float height = 0;
    for (const sLine& line : lines_) height += line.height;
    return height;
}

void WideRichText::formatText() {
    if (!std::exchange(formatDirty_, false)) return;
    for (const sLine& line : std::exchange(lines_, {}))
        for (const auto& node : line.nodes) node->removeFromParent(false);
    addNewLine();
    for (const auto& element : elements_) {
        switch (element->type) {
        case WideRichElement::Type::TEXT: handleTextRenderer(static_cast<WideRichElementText&>(*element)); break;
        case WideRichElement::Type::IMAGE: handleImageRenderer(static_cast<WideRichElementImage&>(*element)); break;
        case WideRichElement::Type::CUSTOM: handleCustomRenderer(static_cast<WideRichElementCustomNode&>(*element).customNode, *element); break;
        case WideRichElement::Type::NEWLINE: addNewLine(); break;
        }
    }
    formarRenderers();
}

// --- Lines

void WideRichText::addNewLine() {
    const bool besideRect = !isSizeFromContent() && calcWideRichTextHeight() < wrapRectSize_.y;
    lines_.emplace_back().indent = besideRect ? wrapRectSize_.x : 0;
}

float WideRichText::getLeftSpaceWidth() const { return getGivenSize().width - lines_.back().indent - lines_.back().width; }

void WideRichText::pushToContainer(RefPtr<Node> node) {
    sLine& line = lines_.back();
    line.width += node->getContentSize().width;
    line.height = std::max(line.height, node->getContentSize().height);
    line.nodes.push_back(std::move(node));
}

// The nodes of a line stand on its bottom edge.
void WideRichText::formarRenderers() {
    const bool wraps = !isSizeFromContent();
    float y = wraps ? getGivenSize().height : 0, widths = 0;
    for (const sLine& line : lines_) {
        if (wraps) y -= line.height + numberOf(KEY_VERTICAL_SPACE);
        float x = line.indent;
        for (const auto& node : line.nodes) {
            node->setAnchorPoint({0, 0});
            node->setPosition({x, y});
            node->removeFromParent(false);
            addChild(node, 1);
            x += node->getContentSize().width;
        }
        if (!wraps) y -= line.height;
        widths += line.width;
    }
    ownSize_ = {widths, calcWideRichTextHeight()};
    refreshSize();
}

// --- Text

RefPtr<Label> WideRichText::createLabel(const WideRichElementText& piece, const std::string& text, int boldKerning) {
    const RefPtr<Label> label = Label::create();
    if (engine::Files::get().exists(piece.fontName)) label->setFont(engine::TrueTypeFont{piece.fontName, piece.fontSize});
    else label->setFont(engine::SystemFont{piece.fontName, piece.fontSize});
    label->setColor(piece.color);
    label->setOpacity(piece.opacity);
    label->setItalic(piece.flags & piece.ITALIC);
    // Not every font comes in bold, but every one can be thickened.
    if (piece.flags & piece.BOLD) {
        label->setOutline(getFontColor3B(), GameDirector::getInstance().getOutlineForWideRichText());
        label->setLetterSpacing(static_cast<float>(boldKerning));
    }
    label->setUnderline(piece.flags & piece.UNDERLINE);
    label->setStrikeThrough(piece.flags & piece.STRIKETHROUGH);
    if (piece.flags & piece.LINK) makeLink(*label, piece.url);
    if (piece.flags & piece.OUTLINE) label->setOutline(piece.outlineColor, piece.outlineSize);
    if (piece.flags & piece.SHADOW) label->setShadow(piece.shadowColor, piece.shadowOffset, piece.shadowBlurRadius);
    if (piece.flags & piece.GLOW) label->setGlow(piece.glowColor);
    label->setString(text);
    return label;
}

void WideRichText::makeLink(Node& node, const std::string& url) {
    node.addComponent(QVListenerComponent::create(node, url, [text = engine::WeakPtr(this)](const std::string& link) {
        if (text) text->openUrl(link);
    }));
}

void WideRichText::handleTextRenderer(const WideRichElementText& piece) {
    if (isSizeFromContent()) return pushToContainer(createLabel(piece, piece.text, narrowKerning));
    setFontColor(stringWithColor3B(piece.color));

    const auto lines = engine::split(piece.text, '\n');
    const float height = lines.size() > 1 ? createLabel(piece, {}, 0)->getLineHeight() : 0; // also of empty ones
    for (const std::string& line : lines) {
        if (&line != &lines.front()) addNewLine();
        lines_.back().height = std::max(lines_.back().height, height);
        wrapText(piece, line);
    }
}

void WideRichText::wrapText(const WideRichElementText& piece, const std::string& text) {
    // Every round takes a letter at least, or leaves a line that holds something.
    std::u32string rest = engine::utf32FromUtf8(text);
    while (true) {
        RefPtr<Label> label = createLabel(piece, engine::utf8FromUtf32(rest), aditionalKerning_);
        if (rest.empty() || label->getContentSize().width <= getLeftSpaceWidth()) return pushToContainer(std::move(label));

        const size_t cut = getWrapMode() == WRAP_PER_WORD ? findSplitPositionForWord(*label, rest) : findSplitPositionForChar(*label, rest);
        if (cut > 0) pushToContainer(createLabel(piece, engine::utf8FromUtf32(rest.substr(0, cut)), narrowKerning));
        const bool atSpace = cut < rest.size() && spaces.find(rest[cut]) != spaces.npos;
        rest.erase(0, atSpace ? cut + 1 : cut);
        addNewLine();
    }
}

// From the end, but never at a space that ends the text. A word that is too long even for an empty line overflows it.
size_t WideRichText::findSplitPositionForWord(Label& label, const std::u32string& text) const {
    const bool lineIsEmpty = lines_.back().width == 0;
    if (text.find_first_of(spaces) == text.npos) return lineIsEmpty ? text.size() : 0;
    for (size_t candidate = text.size() - 1;;) {
        const size_t space = candidate == 0 ? text.npos : text.find_last_of(spaces, candidate - 1);
        if (space == text.npos) return lineIsEmpty ? candidate : 0;
        if (widthOf(label, text.substr(0, space)) <= getLeftSpaceWidth()) return space;
        candidate = space;
    }
}

// Only what doesn't fit a whole line is cut.
size_t WideRichText::findSplitPositionForChar(Label& label, const std::u32string& text) const {
    if (lines_.back().width > 0) return 0;
    size_t cut = 1;
    while (cut < text.size() && widthOf(label, text.substr(0, cut + 1)) <= getLeftSpaceWidth()) ++cut;
    return cut;
}

// --- Pictures and other nodes

void WideRichText::handleImageRenderer(const WideRichElementImage& image) {
    const auto sprite = engine::Sprite::create(image.imagePath);
    if (!sprite) return;
    const engine::Size own = sprite->getContentSize();
    sprite->setContentSize({image.width == -1 ? own.width : static_cast<float>(image.width), image.height == -1 ? own.height : static_cast<float>(image.height)});
    if (!isSizeFromContent() || image.width != -1 || image.height != -1) makeLink(*sprite, image.url);
    handleCustomRenderer(sprite, image);
}

void WideRichText::handleCustomRenderer(RefPtr<Node> node, const WideRichElement& element) {
    if (!node) return;
    if (isSizeFromContent()) {
        node->setColor(element.color);
        node->setOpacity(element.opacity);
    } else if (node->getContentSize().width > getLeftSpaceWidth()) {
        addNewLine();
    }
    pushToContainer(std::move(node));
}

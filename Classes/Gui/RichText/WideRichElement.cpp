#include "Classes/Gui/RichText/WideRichElement.h"

using engine::Color3;
using engine::RefPtr;

RefPtr<WideRichElementText> WideRichElementText::create(int tag, Color3 color, uint8_t opacity, std::string text, sWideRichTextStyle style) {
    auto element = RefPtr<WideRichElementText>::adopt(new WideRichElementText(Type::TEXT, tag, color, opacity));
    static_cast<sWideRichTextStyle&>(*element) = std::move(style);
    element->text = std::move(text);
    return element;
}

RefPtr<WideRichElementImage> WideRichElementImage::create(int tag, Color3 color, uint8_t opacity, std::string imagePath, std::string url) {
    auto element = RefPtr<WideRichElementImage>::adopt(new WideRichElementImage(Type::IMAGE, tag, color, opacity));
    element->imagePath = std::move(imagePath);
    element->url = std::move(url);
    return element;
}

RefPtr<WideRichElementCustomNode> WideRichElementCustomNode::create(int tag, Color3 color, uint8_t opacity, RefPtr<engine::Node> node) {
    auto element = RefPtr<WideRichElementCustomNode>::adopt(new WideRichElementCustomNode(Type::CUSTOM, tag, color, opacity));
    element->customNode = std::move(node);
    return element;
}

RefPtr<WideRichElementNewLine> WideRichElementNewLine::create(int tag, Color3 color, uint8_t opacity) {
    return RefPtr<WideRichElementNewLine>::adopt(new WideRichElementNewLine(Type::NEWLINE, tag, color, opacity));
}

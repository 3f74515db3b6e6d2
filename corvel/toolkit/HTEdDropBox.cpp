/*
 * Shows one chosen element in a clipped, bordered box and opens the full list on a click. The list
 * isn't a child of the box: it lies on a cover as large as the design, put over the scene, and
 * cover_ is set just while it is open. A click on a row sets the top element and closes the list,
 * and a click that reaches the cover closes it without a choice. Because the cover can outlive the
 * box, its callbacks hold the box weakly.
 */
#include "corvel/toolkit/HTEdDropBox.h"

#include "corvel/toolkit/HTEditHelper.h"
#include "engine/render/ClippingRectangleNode.h"
#include "engine/render/DrawNode.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

#include <algorithm>

using engine::Color3;
using engine::RefPtr;
using engine::Size;
using engine::Vec2;

RefPtr<HTEdDropBox> HTEdDropBox::create(const Size& size, const std::string& fontName, int fontSize) {
    const auto box = engine::make<HTEdDropBox>();
    box->setFontName(fontName);
    box->setFontSize(static_cast<float>(fontSize));
    box->setContentSize(size);
    return box;
}

bool HTEdDropBox::init() {
    if (!Layout::init()) return false;
    setCascadeOpacity(true);
    setBackground(Background::Solid);
    setBackgroundOpacity(40);
    setAnchorPoint({0.5f, 0.5f});
    setTouchEnabled(true);
    setClickCallback([this](Widget&) { openDropBox(); });

    const auto clipping = engine::ClippingRectangleNode::create();
    const auto border = engine::DrawNode::create(2);
    clipping->setCascadeOpacity(true);
    addChild(clipping);
    addChild(border);
    // Plain pointers will do, as the box owns both nodes as children.
    clippingNode_ = clipping.get();
    borderNode_ = border.get();
    return true;
}

void HTEdDropBox::onExit() {
    // The cover is over the scene and wouldn't leave with the box.
    closeDropBox();
    Layout::onExit();
}

// --- Elements

void HTEdDropBox::addElement(const std::string& element) {
    if (std::ranges::count(elements_, element) == 0) setElementsList({element}, false, true);
}

void HTEdDropBox::setElementsList(const std::vector<std::string>& elements, bool unique, bool sort) {
    for (const std::string& element : std::vector(elements)) { // they may be the box's own
        // Checked against the list as it grows, so a repeat within the new elements is skipped as
        // well.
        if (unique && std::ranges::count(elements_, element) > 0) continue;
        if (topElement_.empty()) setTopElement(element, false);
        elements_.push_back(element);
    }
    // Sorting comes after the top element is chosen: an empty box given "b" and "a" lists "a"
    // first but shows "b".
    if (sort) std::ranges::sort(elements_);
}

void HTEdDropBox::clearElements() {
    elements_.clear();
    // With the top empty, the next element added takes its place.
    setTopElement("", false);
}

void HTEdDropBox::setTopElement(const std::string& element, bool notify) {
    if (element == topElement_) return;
    topElement_ = element;
    // The label is made with the first text, in the font set by then, and that first text is not
    // reported even if asked for.
    const bool first = !topLabel_;
    if (first) {
        const auto label = engine::Label::create("", engine::SystemFont{fontName_, fontSize_});
        label->setAnchorPoint({0, 0});
        clippingNode_->addChild(label);
        topLabel_ = label.get();
    }
    topLabel_->setString(element);
    topLabel_->setColor(getElementColor(element));
    if (notify && !first) boxListeners_.each([this, element](HTEdDropBoxListener& listener) { listener.onHTEdDropBoxSelectElement(this, element); });
}

// --- The look

void HTEdDropBox::setElementsColor(const Color3& color) {
    elementsColor_ = color;
    if (topLabel_) topLabel_->setColor(color);
    drawBorder();
}

void HTEdDropBox::setElementsColorMap(const std::map<std::string, Color3>& colors) {
    elementsColorMap_ = colors;
    if (topLabel_ && colors.contains(topElement_)) topLabel_->setColor(colors.at(topElement_));
}

Color3 HTEdDropBox::getElementColor(const std::string& element) const {
    const auto own = elementsColorMap_.find(element);
    return own == elementsColorMap_.end() ? elementsColor_ : own->second;
}

void HTEdDropBox::setContentSize(const Size& size) {
    Layout::setContentSize(size);
    // A size can be set before init has made the nodes; there is nothing to clip or draw then.
    if (!clippingNode_) return;
    clippingNode_->setClippingRegion({{}, size});
    drawBorder();
}

void HTEdDropBox::drawBorder() {
    borderNode_->clear();
    borderNode_->drawRect({}, getContentSize().toVec(), engine::Color4(elementsColor_));
}

// --- The list

void HTEdDropBox::openDropBox() {
    // An open box stays as it is, and its listeners hear nothing.
    if (cover_) return;
    const RefPtr<Node> alive(this);
    // Told before the list is built, so elements that a listener changes now still appear in it.
    boxListeners_.each([this](HTEdDropBoxListener& listener) { listener.onHTEdDropBoxBeforeOpened(this); });

    cover_ = Layout::create();
    cover_->setContentSize(HTEditHelper::designSize());
    cover_->setTouchEnabled(true);
    cover_->setClickCallback([box = engine::WeakPtr(this)](Widget& cover) {
        // If the box is gone, nobody else would take the cover away, so it removes itself.
        if (box) box->closeDropBox();
        else cover.removeFromParent();
    });

    const auto list = createList();
    const Vec2 corner = cornerOfList(list->getContentSize());
    list->setPosition(corner);
    cover_->addChild(list);
    const auto frame = engine::DrawNode::create(2);
    frame->drawRect(corner, corner + list->getContentSize().toVec(), engine::Color4(elementsColor_));
    cover_->addChild(frame, 1);

    HTEditHelper::addOverScene(cover_, 0);
    boxListeners_.each([this](HTEdDropBoxListener& listener) { listener.onHTEdDropBoxOpened(this); });
}

// From the bottom up.
RefPtr<engine::ScrollView> HTEdDropBox::createList() {
    const auto list = engine::ScrollView::create();
    Size shown(getContentSize().width, 0);
    float height = 0;
    for (size_t i = 0; i < elements_.size(); ++i) {
        const auto text = engine::Text::create(elements_[i], fontName_, fontSize_);
        text->setAnchorPoint({0, 0});
        text->setPosition(0, height);
        text->setColor(getElementColor(elements_[i]));
        text->setTouchEnabled(true);
        text->setClickCallback([box = engine::WeakPtr(this)](Widget& chosen) {
            if (box) box->onDropElementTouch(chosen.getName());
        });
        // The element serves as the row's name, which is how the click callback knows what was
        // chosen.
        list->addChild(text, 0, elements_[i]);
        height += text->getContentSize().height;
        // The height stops growing after the visible rows, while the inner height counts them all:
        // three rows of 20 with two visible give 40 shown and 60 to scroll.
        if (i < static_cast<unsigned>(visibleElementsCount_)) shown.height = height;
        // Rows that must be scrolled to count here too, so the width doesn't depend on which are
        // in view.
        if (extendable_) shown.width = std::max(shown.width, text->getContentSize().width);
    }
    list->setAnchorPoint({0, 0});
    list->setBackground(Background::Solid);
    list->setBackgroundColor(HTEditHelper::grey);
    list->setContentSize(shown);
    list->setInnerContainerSize({shown.width, height});
    return list;
}

// Its bottom left, in the world.
Vec2 HTEdDropBox::cornerOfList(const Size& size) const {
    // The list stands on the box's top edge or hangs from its bottom: for a box 30 high with its
    // bottom at 300, a list of 120 starts at 330 or at 180.
    Vec2 corner = convertToWorldSpace({0, isTopDropEnabled_ ? getContentSize().height : 0});
    if (!isTopDropEnabled_) corner.y -= size.height;
    // A widened list is moved left to stay within the design: at 1100 with a width of 300 and a
    // design of 1280, it starts at 980.
    if (extendable_) corner.x = std::min(corner.x, HTEditHelper::designSize().width - size.width);
    return corner;
}

void HTEdDropBox::onDropElementTouch(const std::string& element) {
    // A listener that hears of the choice may let go of the box, which still has to close its
    // list.
    const RefPtr<Node> alive(this);
    setTopElement(element, true);
    closeDropBox();
}

void HTEdDropBox::closeDropBox() {
    // Emptied before the listeners are told, so a listener that closes the box again finds nothing
    // to do; the local reference keeps the cover until it is removed.
    const RefPtr<Layout> cover = std::exchange(cover_, nullptr);
    if (!cover) return;
    boxListeners_.each([this](HTEdDropBoxListener& listener) { listener.onHTEdDropBoxClosed(this); });
    cover->removeFromParent();
}

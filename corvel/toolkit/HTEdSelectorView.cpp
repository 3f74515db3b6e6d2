/*
 * Keeps a scrollable column of text elements, lays them out and tracks which are selected.
 * fullElements_ holds them in the order of adding; selectedElement_ serves single mode and
 * multiSelected_ multi mode. These are bare pointers, so none may stay behind when its element is
 * removed. A tap runs from the element's callback through onElementTouch to selectElement or
 * deselectElement, which change the selection, redraw it with updateElementSelection and then tell
 * the listener.
 */
#include "corvel/toolkit/HTEdSelectorView.h"

#include "corvel/toolkit/HTEditHelper.h"
#include "engine/render/DrawNode.h"

#include <algorithm>

using engine::Color3;
using Listener = HTEdSelectorViewListener;

bool HTEdSelectorView::init() {
    if (!ScrollView::init()) return false;
    const auto highlight = engine::DrawNode::create(2);
    // Lies above the elements, which are added at 0. updateElementSelection draws on it without a
    // null check, so init has to come before any change of selection or colour.
    addChild(highlight, 1);
    highlightNode_ = highlight.get();
    setElementsFontSize(14);
    return true;
}

// The id is a copy: the listener may delete its element.
void HTEdSelectorView::tell(void (Listener::*heard)(HTEdSelectorView*, const std::string&), std::string id) {
    // The listener may release the view, so callers either do nothing more after this or hold a
    // reference to the view.
    if (selectorListener_) (selectorListener_->*heard)(this, id);
}

// --- Elements

HTEdSelectorView::Element* HTEdSelectorView::addElement(const std::string& id, bool update) {
    const auto element = Element::create(id, "Arial", elementsFontSize_);
    // Anchored at the bottom left, so that its y is its lower edge; updateElementsPos and the
    // highlight count on that.
    element->setAnchorPoint({0, 0});
    element->setColor(elementColor_);
    element->setOpacity(200);
    element->setTouchEnabled(true);
    // Takes the view's present setting; setIsSwallowTouches passes later changes on.
    element->setSwallowingTouches(isSwallowingTouches());
    element->setTouchCallback([this](Widget& touched, engine::TouchPhase phase) {
        // Holds the view until the handler is done, in case the listener releases it.
        const engine::RefPtr<Node> alive(this);
        onElementTouch(static_cast<Element&>(touched), phase);
    });
    addChild(element, 0, id);
    fullElements_.push_back(element.get());
    // With update off many can be added cheaply, but they aren't placed until updateElementsPos is
    // called.
    if (update) updateElementsPos();
    return element.get();
}

void HTEdSelectorView::delElement(const std::string& id) {
    const auto found = std::ranges::find(fullElements_, id, &Element::getName);
    if (found == fullElements_.end()) return;
    Element* element = *found;
    // The pointers and the colour go while the element still exists. A colour left under a freed
    // address could turn up on a later element that gets the same address.
    fullElements_.erase(found);
    std::erase(multiSelected_, element);
    customColors_.erase(element);
    selectedElement_ = nullptr;
    removeChild(element);
    updateElementsPos();
}

void HTEdSelectorView::clearElements() {
    // The exchange empties the list before the elements go, so the redraw in clearSelection
    // doesn't touch a removed one.
    for (Element* element : std::exchange(fullElements_, {})) removeChild(element);
    customColors_.clear();
    clearSelection();
}

HTEdSelectorView::Element* HTEdSelectorView::getElement(const std::string& id) const {
    // Searched from the back: where several elements share an id, the one added last is found.
    const auto found = std::ranges::find(fullElements_.rbegin(), fullElements_.rend(), id, &Element::getName);
    return found == fullElements_.rend() ? nullptr : *found;
}

std::vector<std::string> HTEdSelectorView::idsOf(const Elements& elements) {
    std::vector<std::string> ids;
    for (const Element* element : elements) ids.push_back(element->getName());
    return ids;
}

// With A, B, C, D in the list and C given, before becomes A, B and after becomes D. Both vectors
// are overwritten, but stay as they were if the element isn't in the list.
void HTEdSelectorView::fillSplittedSubVec(const Element* element, Elements& before, Elements& after) const {
    const auto found = std::ranges::find(fullElements_, element);
    if (found == fullElements_.end()) return;
    before.assign(fullElements_.begin(), found);
    after.assign(found + 1, fullElements_.end());
}

// Unlike the version above, this one appends to what the vectors already hold. An element that
// isn't in the list adds nothing.
void HTEdSelectorView::fillSplittedSubVec(const Element* element, std::vector<std::string>& before, std::vector<std::string>& after) const {
    Elements earlier, later;
    fillSplittedSubVec(element, earlier, later);
    std::ranges::copy(idsOf(earlier), std::back_inserter(before));
    std::ranges::copy(idsOf(later), std::back_inserter(after));
}

// --- Layout

void HTEdSelectorView::setElementsFontSize(float size) {
    elementsFontSize_ = HTEditHelper::scaledFontSize(size);
    // Heights may change with the font, but the rows stay where they are until updateElementsPos
    // runs.
    for (Element* element : fullElements_) element->setFontSize(elementsFontSize_);
}

void HTEdSelectorView::setElementsOffsetX(float offset) {
    elementsOffsetX_ = offset;
    updateElementsPos();
}

void HTEdSelectorView::setIsFillFromTop(bool fromTop) {
    if (std::exchange(fillFromTop_, fromTop) != fromTop) updateElementsPos();
}

void HTEdSelectorView::updateElementsPos() {
    // Starts from the view's own width, so the content is at least that wide, and grows to the
    // widest element. The heights add up.
    engine::Size content(getContentSize().width, 0);
    for (const Element* element : fullElements_)
        content = {std::max(content.width, element->getContentSize().width), content.height + element->getContentSize().height};
    setInnerContainerSize(content);

    float passed = 0;
    for (Element* element : fullElements_) {
        const float height = element->getContentSize().height;
        // The height is read back from the container, so rows hang from its real top even if it
        // differs from the sum. Three rows of 20 in a container of 100 get 80, 60, 40 from the
        // top, or 0, 20, 40 from the bottom.
        element->setPosition(elementsOffsetX_, fillFromTop_ ? getInnerContainerSize().height - passed - height : passed);
        passed += height;
    }
    // The outlines are drawn at the elements' y, so moved rows need new ones.
    if (touchSelectEnabled_) updateElementSelection();
}

// --- Colours

Color3 HTEdSelectorView::getElementColor(const Element* element) const {
    const auto custom = customColors_.find(element);
    return custom == customColors_.end() ? elementColor_ : custom->second;
}

void HTEdSelectorView::setElementColor(const Color3& color) {
    elementColor_ = color;
    updateElementSelection();
}

void HTEdSelectorView::setCustomElementColor(Element* element, const Color3& color) {
    if (!element) return;
    // Remembered as well as shown, because updateElementSelection recolours the whole list and
    // would otherwise lose it.
    customColors_[element] = color;
    element->setColor(color);
}

void HTEdSelectorView::setElementSelColor(const Color3& color) {
    elementSelColor_ = color;
    updateElementSelection();
}

// --- The selection

void HTEdSelectorView::setIsSwallowTouches(bool swallow) {
    setSwallowingTouches(swallow);
    for (Element* element : fullElements_) element->setSwallowingTouches(swallow);
}

void HTEdSelectorView::setMultiSelect(bool multi) {
    // The two modes keep their selection in different places, so a real change of mode drops it.
    if (std::exchange(multiSelect_, multi) != multi) clearSelection();
}

bool HTEdSelectorView::isElementSelected(const Element* element) const {
    return element && (element == selectedElement_ || std::ranges::count(multiSelected_, element) > 0);
}

bool HTEdSelectorView::isElementSelected(const std::string& id) const {
    // In single mode names are compared, so another element with the same id counts as selected
    // too.
    return multiSelect_ ? isElementSelected(getElement(id)) : selectedElement_ && selectedElement_->getName() == id;
}

void HTEdSelectorView::onElementTouch(Element& element, engine::TouchPhase phase) {
    if (!touchSelectEnabled_ || phase != engine::TouchPhase::Ended) return;
    // In single mode with double selection on, a tap on the selected element is reported as a
    // double select; this comes before deselecting by tap.
    if (!isElementSelected(&element) || doubleSelectEnabled_) selectElement(&element);
    else if (multiSelect_ || singleDeselectEnabled_) deselectElement(element.getName(), true);
}

void HTEdSelectorView::selectElement(Element* element) {
    if (!element || (multiSelect_ && isElementSelected(element))) return;
    // Worked out before the selection changes; afterwards it would hold for a first tap as well.
    const bool again = !multiSelect_ && doubleSelectEnabled_ && isElementSelected(element->getName());
    if (multiSelect_) multiSelected_.push_back(element);
    else selectedElement_ = element;
    updateElementSelection();
    tell(again ? &Listener::onHTEdSelectorViewDoubleSelect : &Listener::onHTEdSelectorViewSelect, element->getName());
}

void HTEdSelectorView::selectElement(const std::string& id, bool notify) {
    // deselectElement may tell the listener, who may release the view while there is still work to
    // do here.
    const engine::RefPtr<Node> alive(this);
    if (multiSelect_) {
        if (!isElementExists(id) || isElementSelected(id)) return;
        multiSelected_.push_back(getElement(id));
    } else {
        // With notify on, choosing the selected id again reports a deselect and then a select. The
        // new element is looked up after this, as the listener may have changed the list.
        if (selectedElement_) deselectElement(getSelectedElementID(), notify);
        selectedElement_ = getElement(id);
    }
    updateElementSelection();
    if (notify) tell(&Listener::onHTEdSelectorViewSelect, id);
}

void HTEdSelectorView::deselectElement(const std::string& id, bool notify) {
    if (!isElementSelected(id)) return;
    std::erase(multiSelected_, getElement(id));
    selectedElement_ = nullptr;
    updateElementSelection();
    // In multi mode the listener hears of it even with notify off.
    if (notify || multiSelect_) tell(&Listener::onHTEdSelectorViewDeselect, id);
}

// Empties the stores of both modes and tells the listener nothing.
void HTEdSelectorView::clearSelection() {
    multiSelected_.clear();
    selectedElement_ = nullptr;
    updateElementSelection();
}

void HTEdSelectorView::updateElementSelection() {
    // Drawn anew from an empty node each time, so no outline outlasts its selection.
    highlightNode_->clear();
    for (Element* element : fullElements_) {
        const bool selected = isElementSelected(element);
        element->setColor(selected ? elementSelColor_ : getElementColor(element));
        if (!selected) continue;
        const engine::Size size = element->getContentSize();
        const float y = element->getPositionY();
        // With an offset of 5, an element of 60 by 20 at y 40 is outlined from 0, 40 to 66, 60:
        // from the left edge to 1 past its right side.
        highlightNode_->drawRect({0, y}, {elementsOffsetX_ + size.width + 1, y + size.height}, engine::Color4(elementSelColor_, 128));
    }
}

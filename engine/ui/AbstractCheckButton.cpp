/*
 * Shows a check button as a stack of sprites, one for each Look, of which one box and, when
 * selected, one cross are visible. Changes of picture or selection end in showState, which works
 * out the visible sprites afresh. fitContent sizes all of them to the widget.
 */
#include "engine/ui/AbstractCheckButton.h"

#include "engine/ui/Look.h"

namespace engine {

bool AbstractCheckButton::init() {
    // Made before Widget::init, so that the sprites already exist should it reach fitContent or
    // showState.
    for (auto& look : looks_) {
        look = makeLook();
        look->setScale9Enabled(true);
    }
    if (!Widget::init()) return false;
    for (const auto& look : looks_) addProtectedChild(look, lookZ);
    showState(1);
    return true;
}

bool AbstractCheckButton::setPicture(Look look, const Picture& picture) {
    const bool shown = picture.showOn(*looks_[look]);
    refreshSize();
    showState(1);
    return shown;
}

void AbstractCheckButton::setSelected(bool selected) {
    selected_ = selected;
    showState(1);
}

void AbstractCheckButton::fitContent() {
    const Size& size = getContentSize();
    const Size box = looks_[Background]->getUntrimmedSize();
    // Crosses are filled too, and keep that size if the return below is taken; it guards the
    // divisions.
    for (const auto& look : looks_) fill(*look, size);
    // The cross keeps its proportion to the box.
    if (box.width <= 0 || box.height <= 0) return;
    // With a box picture of 40 by 40 and a content size of 80 by 60, a cross of 20 by 20 becomes
    // 40 by 30.
    for (const Look look : {Cross, CrossDisabled}) {
        const Size cross = looks_[look]->getUntrimmedSize();
        looks_[look]->setContentSize({cross.width * size.width / box.width, cross.height * size.height / box.height});
    }
}

void AbstractCheckButton::showState(float zoom) {
    const bool disabled = !isBright();
    // Disabled outranks selected, but only with a picture of its own: otherwise a selected button
    // shows its selected box, greyed.
    const Look box = disabled && hasPicture(BackgroundDisabled)    ? BackgroundDisabled
                     : selected_ && hasPicture(BackgroundSelected) ? BackgroundSelected
                                                                   : Background;
    const Look cross = disabled && hasPicture(CrossDisabled) ? CrossDisabled : Cross;
    for (size_t i = 0; i < looks_.size(); ++i) {
        looks_[i]->setVisible(i == box || (selected_ && i == cross));
        looks_[i]->setScale(zoom);
        // Where there is no picture for a disabled box, the ordinary one turns grey.
        looks_[i]->setState(disabled && i != BackgroundDisabled && i != CrossDisabled ? Scale9Sprite::State::Grey : Scale9Sprite::State::Normal);
    }
}

// The other widget must be a check button, as the cast doesn't test it. showState comes last, when
// pictures and selection are both in place.
void AbstractCheckButton::copyFrom(const Widget& other) {
    const auto& button = static_cast<const AbstractCheckButton&>(other);
    for (size_t i = 0; i < looks_.size(); ++i) copyLook(*looks_[i], *button.looks_[i]);
    zoomScale_ = button.zoomScale_;
    selected_ = button.selected_;
    Widget::copyFrom(other);
    showState(1);
}

} // namespace engine

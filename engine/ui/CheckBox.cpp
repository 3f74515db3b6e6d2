#include "engine/ui/CheckBox.h"

namespace engine {

bool CheckBox::init() {
    if (!AbstractCheckButton::init()) return false;
    setTouchEnabled(true);
    return true;
}

RefPtr<CheckBox> CheckBox::create(const Picture& background, const Picture& cross) {
    auto box = create();
    if (!box->setPicture(Background, background)) return nullptr;
    box->setPicture(Cross, cross);
    return box;
}

void CheckBox::onClicked() {
    setSelected(!isSelected());
    const SelectionCallback callback = callback_;
    if (callback) callback(*this, isSelected());
}

void CheckBox::copyFrom(const Widget& other) {
    AbstractCheckButton::copyFrom(other);
    callback_ = static_cast<const CheckBox&>(other).callback_;
}

} // namespace engine

#pragma once

#include "engine/ui/AbstractCheckButton.h"

namespace engine {

// Changes its mark with every tap.
class CheckBox : public AbstractCheckButton {
public:
    using SelectionCallback = std::function<void(CheckBox&, bool selected)>;

    static RefPtr<CheckBox> create() { return make<CheckBox>(); }
    // Null where the box's picture is missing.
    static RefPtr<CheckBox> create(const Picture& background, const Picture& cross);
    bool init() override;

    // Told of the player's changes, not of those made from code.
    void setSelectionCallback(SelectionCallback callback) { callback_ = std::move(callback); }

protected:
    void onClicked() override;
    RefPtr<Widget> createEmptyClone() const override { return create(); }
    void copyFrom(const Widget& other) override;

private:
    SelectionCallback callback_;
};

} // namespace engine

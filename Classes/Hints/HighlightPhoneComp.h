#pragma once

#include "Classes/Hints/HighlightElementComp.h"

// Circles the phone's button.
class HighlightPhoneComp : public HighlightElementComp {
public:
    static constexpr char componentName[] = "PHONE_BTN_HINT";

    static engine::RefPtr<HighlightPhoneComp> create() { return engine::RefPtr<HighlightPhoneComp>::adopt(new HighlightPhoneComp); }

private:
    HighlightPhoneComp() : HighlightElementComp(HINT_COMP_HIGHLIGHT_PHONE_BTN) { setName(componentName); }

    engine::Vec2 getElementWorldPos() const override;
};

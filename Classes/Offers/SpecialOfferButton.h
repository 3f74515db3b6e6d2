#pragma once

#include "engine/ui/Button.h"

// The HUD's way to the special offer that runs, with the time it has left.
class SpecialOfferButton : public engine::Button {
public:
    void initSpecialOfferButton();
    bool canBeShown() const;
    // Clear of a display's cut-out.
    void setHorizontalOffset(float offset);

private:
    float baseX_ = 0;
};

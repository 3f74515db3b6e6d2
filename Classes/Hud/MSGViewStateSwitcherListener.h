#pragma once

#include "Classes/Gui/MainGuiTypes.h"

class MSGViewStateSwitcherListener {
public:
    virtual ~MSGViewStateSwitcherListener() = default;

    virtual void onMSGViewStateSwitcherStart(eMainGuiViewState previous, eMainGuiViewState current) {}
    // Also of a switch that another one cuts short.
    virtual void onMSGViewStateSwitcherEnded(eMainGuiViewState current, eMainGuiViewState previous) {}
};

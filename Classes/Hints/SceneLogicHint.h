#pragma once

#include "Classes/Hints/HintBase.h"

// A step for which the innermost script says what to show.
class SceneLogicHint : public HintBase {
    void onGenerateComponents(HintComponents& components) override;
};

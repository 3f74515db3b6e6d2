/*
 * Plain records for windows and for the screen between two scenes. A window owns its widgets by
 * value, and its defaults already describe a complete one: a fade of 0.3 each way and no blackout.
 */
#pragma once

#include "corvel/value/BValue.h"

#include <string>
#include <vector>

enum eWindowAnimationType { WAT_FADE, WAT_SCALE, WAT_BGD_ANIM };
enum eWindowWidgetAction { WWA_NONE, WWA_CLOSE };

struct sWindowWidgetInfo {
    std::string widgetPath, name, pressSound, releaseSound;
    // Read through jsonEnum, an unknown word leaves this at WWA_NONE.
    eWindowWidgetAction commonAction = WWA_NONE;
};

struct sWindowInfo {
    std::string id, coreViewID, nodePath;
    std::string openAnimation, closeAnimation;
    eWindowAnimationType openAnimationType = WAT_FADE, closeAnimationType = WAT_FADE;
    bool showBlackout = false;
    // Has a value even while showBlackout is false, so switching the blackout on alone gives 100.
    int blackoutOpacity = 100;
    float openTime = 0.3f, closeTime = 0.3f, scale = 0.8f;
    bool useScale = true;
    BValue params;
    std::vector<sWindowWidgetInfo> widgets;
};

// The screen between two scenes: a card with day and time, an act's start or end.
struct sTransitionEffectInfo {
    struct sSwitchValue {
        std::string labelDayOfWeek, labelTimesOfDay;
    };

    std::string id;
    float delayBeforeAnimation = 0, animationDuration = 0, delayAfterAnimation = 0;
    float fadeInTime = 0, fadeOutTime = 0;
    std::string labelDayOfWeek, labelTimesOfDay, time;
    std::vector<sSwitchValue> switchValues;
    std::string increaseValue, startSound;
    float delayBeforeSound = 0;
    std::string labelTimeText;
    int type = 0; // 1 for any that the file names
    std::string labelActStart, labelActEnd;
};

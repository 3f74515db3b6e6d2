#pragma once

#include "Classes/Tutorials/Lessons/IdlingTutorial.h"

// Its second step presents the hint button, which is then all that can be pressed, and free. Pressing it, then or earlier, ends it.
// There are two of a kind, "..._PRIMARY" and "..._SECONDARY"; whoever has seen one is spared the other.
class HintButtonTutorial : public IdlingTutorial {
protected:
    struct Kind {
        std::string primaryID, secondaryID, label;
        int primaryPressed, secondaryPressed; // metrics
    };

    HintButtonTutorial(float seconds, Kind kind) : IdlingTutorial(seconds), kind_(std::move(kind)) {}

    bool isSecondary() const { return getID() == kind_.secondaryID; }
    void onTutorialStart() override;
    void presentHintButton();
    std::string getSceneName();

private:
    void showPopupWindow();
    void onHintButtonPressed() override;
    void onCleanup() override;

    Kind kind_;
};

#pragma once

#include <string>

// Hears what a tap on a character in the scene should start.
class QVCharSAListener {
public:
    virtual ~QVCharSAListener() = default;
    virtual void onQVCharSATouched(const std::string& characterID, const std::string& state) {}
    // True when it has started; the tap then starts nothing else.
    virtual bool onQVCharSAPlayStoryDialog(const std::string& dialogID) { return false; }
    virtual void onQVCharSAPlayIdleDialog(const std::string& dialogID) {}
    virtual void onQVCharSAPlayIdleBBT(const std::string& textID) {}
};

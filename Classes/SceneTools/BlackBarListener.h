#pragma once

#include <string>

class BlackBarNode;

class BlackBarListener {
public:
    virtual ~BlackBarListener() = default;
    virtual void onBBTStarted(const std::string& textID) {}
    // The text is fully there.
    virtual void onBBTDelayStarted(const std::string& textID) {}
    virtual void onBBTFinished(BlackBarNode* bar, const std::string& textID) {}
};

/*
 * Receives the tapped node and its text id; overriding is optional.
 */
#pragma once

#include <string>

class QVStoryLineBBT;

class QVStoryLineBBTListener {
public:
    virtual ~QVStoryLineBBTListener() = default;
    virtual void onQVStoryLineBBTTriggered(QVStoryLineBBT* node, const std::string& textID) {}
};

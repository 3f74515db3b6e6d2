#pragma once

#include "corvel/toolkit/HTEdDelegate.h"
#include "engine/scene/Node.h"

class HTEdPanel;

// An overlay that lists the cached textures and packs, highlights those that only the caches hold, and frees them on request.
// It begins hidden, as one button at the top of the screen.
class TextureCacheProfiler : public engine::Node, private HTEdDelegate {
public:
    bool init() override;
    // Of the buttons' font size; before init.
    void setElemFontScale(float scale) { elemFontScale_ = scale; }

    void showProfiler();
    void hideProfiler();
    void updateTexturesList();
    // A line that begins with a quoted path, from behind the search path on.
    static std::string clearSearchPath(const std::string& line);

private:
    void setupButtonsPanel();
    void setupBasePanel();
    void setShown(bool shown);
    void listTextures(HTEdSelectorView& list);
    void listPacks(HTEdSelectorView& list);
    void onButtonClick(ID id, ID panel, engine::Text* button) override;

    HTEdPanel *basePanel_ = nullptr, *buttonsPanel_ = nullptr; // children
    float buttonFontSize_ = 1, elemFontScale_ = 0.9f;
    bool isShown_ = false;
};

/*
 * Lets a blurring node report its progress; the bodies are empty, so a listener overrides just
 * what concerns it.
 */
#pragma once

class BlurNode;

class BlurNodeListener {
public:
    virtual ~BlurNodeListener() = default;
    virtual void onBlurStarted(BlurNode* node) {}
    virtual void onUnblurStarted(BlurNode* node) {}
    virtual void onBlurFinished(BlurNode* node) {}
    // Only after a fade.
    virtual void onUnblurFinished(BlurNode* node) {}
};

#pragma once

class SessionAttentionPointerListener {
public:
    virtual ~SessionAttentionPointerListener() = default;
    virtual void onSessionAttentionPointerStarted() {}
    virtual void onSessionAttentionPointerEnded() {}
};

#pragma once

class SessionFreezerListener {
public:
    virtual ~SessionFreezerListener() = default;
    virtual void onSessionFreeze() {}
    virtual void onSessionUnfreeze() {}
};

#pragma once

#include <string>

class BMagicManager;

// The particles that an effect comes to sight with: worked out once, then taken up by every emitter of its kind.
class MP_Copy {
public:
    MP_Copy(BMagicManager& manager, int emitter);
    MP_Copy(const MP_Copy&) = delete;
    MP_Copy& operator=(const MP_Copy&) = delete;
    ~MP_Copy() { Clear(); }

    int getEmitterID() const { return emitterID_; }
    void LoadParticles(int emitter);

    // Only counted where emitters don't share the manager's copies; the last to go takes this one along.
    void IncReference(int emitter);
    void DecReference();

private:
    void Clear();

    BMagicManager& manager_;
    const int emitterID_;
    int references_ = 0;
    // One of both holds them.
    std::string path_;
    int stream_ = 0;
};

#pragma once

#include <string>

class SimpleTimer;

class SimpleTimerListener {
public:
    virtual ~SimpleTimerListener() = default;

    virtual void onTimerTick(float seconds, SimpleTimer* timer) {}
    virtual void onTimerCountdownFinish(SimpleTimer* timer) {}
};

// A countdown in the game's own time. Once it has run out it stays running, and silent, until it is reset or stopped.
class SimpleTimer {
public:
    explicit SimpleTimer(float countdown = 0) { setCountdownTime(countdown); }
    ~SimpleTimer();
    SimpleTimer(const SimpleTimer&) = delete;
    SimpleTimer& operator=(const SimpleTimer&) = delete;

    // Does nothing while it runs. Without an interval it ticks ten times a second.
    void start(const std::string& id, float tickInterval = 0);
    void stop();
    void reset() { timeLeft_ = countdown_; }
    void setPaused(bool paused) { paused_ = paused; }
    bool isRunning() const { return running_; }
    bool isPaused() const { return paused_; }

    // For the next start or reset; no time at all is ignored.
    void setCountdownTime(float seconds);
    float getCountdownTime() const { return countdown_; }
    float getTimeLeft() const { return timeLeft_; }
    const std::string& getID() const { return id_; }

    void setListener(SimpleTimerListener* listener);
    void removeListener(SimpleTimerListener* listener);

private:
    void update(float seconds);

    std::string id_;
    bool running_ = false, paused_ = true;
    float countdown_ = 0, timeLeft_ = 0;
    SimpleTimerListener* listener_ = nullptr;
};

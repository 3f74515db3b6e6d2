#pragma once

#include "engine/host/AlertBox.h"

#include <condition_variable>
#include <deque>
#include <mutex>

namespace engine {

// The system's alerts, drawn over the game, one after the other.
class Alerts {
public:
    static Alerts& get();

    // False where one of its files is missing; then, as without a look, none is drawn.
    bool setLook(const AlertLook& look);

    // Waits for the player, on any thread but the main one, which draws. Answers the number of the answer, or none
    // where there is nothing yet to draw on. Who waits when the game is left waits for ever.
    std::optional<size_t> ask(const Alert& alert);

    // On the main thread, once a frame.
    void frame();

private:
    struct Question {
        const Alert& alert;
        std::optional<size_t> answer;
    };

    std::mutex lock_;
    std::condition_variable answered_;
    std::deque<Question*> questions_; // the first is on the screen
    AlertLook look_;
    bool hasLook_ = false, isDrawing_ = false;
    RefPtr<AlertBox> box_;
};

} // namespace engine

#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <thread>

// Does work on a thread of its own, one piece after the other in the order it came. The thread begins with the first.
class BWorkQueue {
public:
    // Waits for the piece in hand; the others are forgotten.
    ~BWorkQueue();

    void post(std::function<void()> work);

    // The answer comes after everything that was posted before.
    template <class Question> auto ask(const Question& question) {
        const auto answer = std::make_shared<std::promise<decltype(question())>>();
        post([answer, &question] { answer->set_value(question()); });
        return answer->get_future().get();
    }

private:
    void run();

    std::mutex lock_;
    std::condition_variable changed_;
    std::deque<std::function<void()>> works_;
    bool ending_ = false;
    std::thread thread_;
};

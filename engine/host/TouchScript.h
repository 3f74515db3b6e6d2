#pragma once

#include <string>
#include <vector>

namespace engine {

class Application;

// Touches, keys and platform events at their times, from a text file. One event a line:
//     0.5  tap 640 300          down 0 x y, move 0 x y, up 0 x y for single fingers, in design points
//     1.2  drag 100 300 900 300 0.4
//     2.0  key Escape           text hello
//     3.0  link game://jump     token abc, registered (for notifications), background, foreground, memory
class TouchScript {
public:
    bool load(const std::string& path);
    void play(double seconds, Application& application);

private:
    struct Event {
        double time;
        std::string kind;
        std::vector<std::string> arguments;
        int line;
    };

    bool addLine(const std::string& line, int number);
    void perform(const Event& event, Application& application);

    std::vector<Event> events_;
    size_t next_ = 0;
    double time_ = 0;
};

} // namespace engine

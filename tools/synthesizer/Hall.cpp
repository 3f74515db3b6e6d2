#include "tools/synthesizer/Hall.h"

#include <cstddef>

namespace {

// A length of air, in samples, that a sound runs through.
class Air {
public:
    explicit Air(size_t length) : samples_(length) {}
    float end() const { return samples_[at_]; }
    void push(float sample) {
        samples_[at_] = sample;
        at_ = (at_ + 1) % samples_.size();
    }

private:
    std::vector<float> samples_;
    size_t at_ = 0;
};

// From wall to wall and back, a little softer and duller each time.
struct Echo {
    Air air;
    float dull = 0;

    float answer(float sample) {
        const float heard = air.end();
        dull += (heard - dull) * 0.7f;
        air.push(sample + dull * 0.9f);
        return heard;
    }
};

// Makes many small echoes of each.
struct Corner {
    Air air;

    float scatter(float sample) {
        const float heard = air.end(), held = sample + heard * 0.5f;
        air.push(held);
        return heard - held * 0.5f;
    }
};

} // namespace

void addHall(Sides& sides, float share, bool loops) {
    const size_t length = sides[0].size();
    std::vector<float> source(length);
    for (size_t i = 0; i < length; ++i) source[i] = (sides[0][i] + sides[1][i]) * share * 0.04f;
    for (size_t side = 0; side < 2; ++side) {
        const size_t wider = side * 13;
        // The lengths have no common measure, or the room would have a tone of its own.
        std::array echoes{Echo{Air(557 + wider)}, Echo{Air(593 + wider)}, Echo{Air(641 + wider)}, Echo{Air(677 + wider)}, Echo{Air(709 + wider)}, Echo{Air(743 + wider)}};
        std::array corners{Corner{Air(277 + wider)}, Corner{Air(173 + wider)}, Corner{Air(113 + wider)}};
        // A loop is played once before, so that the room is full of it.
        for (int round = loops ? 0 : 1; round < 2; ++round)
            for (size_t i = 0; i < length; ++i) {
                float answer = 0;
                for (Echo& echo : echoes) answer += echo.answer(source[i]);
                for (Corner& corner : corners) answer = corner.scatter(answer);
                if (round == 1) sides[side][i] += answer;
            }
    }
}

#include "Classes/MiniGames/Circuits/GearTrain.h"

#include <cmath>

namespace gears {

bool meshes(const Wheel& a, const Wheel& b, float toothDepth) {
    const float overlap = a.radius + b.radius - a.centre.distance(b.centre);
    return overlap > 0 && overlap < toothDepth;
}

bool collides(const Wheel& a, const Wheel& b, float toothDepth) { return a.centre.distance(b.centre) < a.radius + b.radius - toothDepth; }

std::vector<int> drive(std::span<const Wheel> wheels, size_t driver, float toothDepth) {
    std::vector<int> senses(wheels.size());
    const auto turn = [&](const auto& turnNext, size_t wheel, int sense) -> void {
        senses[wheel] = sense;
        for (size_t next = 0; next < wheels.size(); ++next)
            if (senses[next] == 0 && wheels[next].placed && meshes(wheels[wheel], wheels[next], toothDepth)) turnNext(turnNext, next, -sense);
    };
    if (driver < wheels.size()) turn(turn, driver, 1);
    return senses;
}

float remainShift(float rotation, float restAngle, float degreePerTooth) {
    const float way = restAngle - rotation;
    return way - degreePerTooth * std::floor(way / degreePerTooth + 0.5f);
}

} // namespace gears

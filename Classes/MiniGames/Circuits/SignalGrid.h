#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

// Pieces of line that can be turned, and the signal that runs through them from the left edge to the right one.
class SignalGrid {
public:
    // Bits of a piece's mask; they are saved.
    enum eDirection : unsigned { DIR_UP = 1, DIR_LEFT = 2, DIR_DOWN = 4, DIR_RIGHT = 8 };
    // Each key takes the colour before its own.
    enum eColor { COLOR_GREEN = -1, COLOR_YELLOW, COLOR_BLUE };
    enum class Fault { WrongColor, WrongDirection };
    using Place = std::pair<int, int>; // row from the top, column

    static constexpr unsigned straight = DIR_LEFT | DIR_RIGHT, corner = DIR_UP | DIR_LEFT, tee = straight | DIR_UP;
    static constexpr Place entrance{2, 0}, exit{2, 6};

    struct Piece {
        unsigned mask = 0;
        bool rotatable = false, isKey = false;
        eColor keyColor = COLOR_GREEN;
        unsigned keyDirection = 0; // the way that the signal must be going
    };
    struct Signal {
        std::map<Place, eColor> lit;
        std::set<eColor> keys; // those connected
        std::set<std::pair<Place, Fault>> refusals;
    };

    static unsigned circleShift4Bits(unsigned mask) { return mask >> 1 | (mask & 1) << 3; }
    static unsigned inverse(unsigned side) { return circleShift4Bits(circleShift4Bits(side)); }
    static Place neighbour(Place place, unsigned side);
    // From a level's code of five letters, "v_m_1" or "k_yr0", and the mask of its unturned shape.
    static Piece pieceOf(const std::string& code, unsigned shape);

    // The piece that is being turned lets nothing through.
    Signal trace(const Place* turning = nullptr) const;
    bool leaves(const Signal& signal) const;
    bool isCorrectEndConnection(const Signal& signal, eColor color) const { return leaves(signal) && signal.lit.at(exit) == color; }

    std::map<Place, Piece> pieces;

private:
    void checkConnection(Place place, eColor color, const Place* turning, Signal& signal) const;
    bool opens(Place place, unsigned side) const { return pieces.contains(place) && pieces.at(place).mask & side; }
};

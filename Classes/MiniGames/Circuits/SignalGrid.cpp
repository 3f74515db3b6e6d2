#include "Classes/MiniGames/Circuits/SignalGrid.h"

#include <string_view>

SignalGrid::Place SignalGrid::neighbour(Place place, unsigned side) {
    return {place.first + (side == DIR_DOWN) - (side == DIR_UP), place.second + (side == DIR_RIGHT) - (side == DIR_LEFT)};
}

SignalGrid::Piece SignalGrid::pieceOf(const std::string& code, unsigned shape) {
    Piece piece{.mask = shape, .rotatable = code[2] == 'm', .isKey = code[0] == 'k'};
    for (char turns = '0'; turns < code[4]; ++turns) piece.mask = circleShift4Bits(piece.mask);
    if (!piece.isKey) return piece;
    piece.keyColor = code[2] == 'y' ? COLOR_YELLOW : code[2] == 'b' ? COLOR_BLUE : COLOR_GREEN;
    if (const size_t bit = std::string_view("uldr").find(code[3]); bit != std::string_view::npos) piece.keyDirection = 1u << bit;
    return piece;
}

SignalGrid::Signal SignalGrid::trace(const Place* turning) const {
    Signal signal;
    if (opens(entrance, DIR_LEFT)) checkConnection(entrance, COLOR_GREEN, turning, signal);
    return signal;
}

bool SignalGrid::leaves(const Signal& signal) const { return signal.lit.contains(exit) && opens(exit, DIR_RIGHT) && !pieces.at(exit).isKey; }

// Depth first: the first way that reaches a piece gives it its colour.
void SignalGrid::checkConnection(Place place, eColor color, const Place* turning, Signal& signal) const {
    if (turning && *turning == place) return;
    const Piece& piece = pieces.at(place);
    if (piece.isKey) signal.keys.insert(color = piece.keyColor);
    signal.lit[place] = color;

    for (const unsigned side : {DIR_UP, DIR_LEFT, DIR_DOWN, DIR_RIGHT}) {
        const Place next = neighbour(place, side);
        if (!(piece.mask & side) || !opens(next, inverse(side)) || signal.lit.contains(next)) continue;
        const Piece& ahead = pieces.at(next);
        if (ahead.isKey && ahead.keyDirection != side) signal.refusals.emplace(next, Fault::WrongDirection);
        else if (ahead.isKey && ahead.keyColor != color + 1) signal.refusals.emplace(next, Fault::WrongColor);
        else checkConnection(next, color, turning, signal);
    }
}

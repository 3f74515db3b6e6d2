#pragma once

namespace engine {

// Numbers that other parts of the game rely on are written out.
enum class KeyCode {
    None = 0,
    Escape = 6, // the back key
    Backspace = 7,
    Tab = 8,
    LeftShift = 12,
    RightShift = 13,
    LeftCtrl = 14,
    RightCtrl = 15,
    LeftAlt = 16,
    RightAlt = 17,
    Delete = 23,
    Home = 24,
    End = 25,
    LeftArrow = 26,
    RightArrow = 27,
    UpArrow = 28,
    DownArrow = 29,
    PageUp = 30,
    PageDown = 31,
    KeypadEnter = 35,
    F1 = 47, // F2 to F12 follow
    Space = 59,
    Digit0 = 76, // 1 to 9 follow
    A = 124,     // B to Z follow
    C = 126,
    V = 145,
    Z = 149,
    Enter = 164,
};

} // namespace engine

/*
 * Turns SDL's key symbols, and the key names of touch scripts, into the engine's key codes.
 * Letters, digits and, for symbols, F1 to F12 are worked out by their distance from the first of
 * their run; the rest is searched for in one table that serves both ways. What is in neither gives
 * KeyCode::None.
 */
#include "engine/host/KeyMap.h"

#include <SDL_keycode.h>

#include <string>

namespace engine {

namespace {
// Two rows may lead to the same key, as Escape and Back do. Symbols and names must each be unique,
// for the first match wins.
constexpr struct { int symbol; std::string_view name; KeyCode key; } keys[] = {
    {SDLK_ESCAPE, "Escape", KeyCode::Escape},
    {SDLK_AC_BACK, "Back", KeyCode::Escape},
    {SDLK_BACKSPACE, "Backspace", KeyCode::Backspace},
    {SDLK_TAB, "Tab", KeyCode::Tab},
    {SDLK_RETURN, "Enter", KeyCode::Enter},
    {SDLK_KP_ENTER, "KeypadEnter", KeyCode::KeypadEnter},
    {SDLK_SPACE, "Space", KeyCode::Space},
    {SDLK_DELETE, "Delete", KeyCode::Delete},
    {SDLK_HOME, "Home", KeyCode::Home},
    {SDLK_END, "End", KeyCode::End},
    {SDLK_PAGEUP, "PageUp", KeyCode::PageUp},
    {SDLK_PAGEDOWN, "PageDown", KeyCode::PageDown},
    {SDLK_LEFT, "Left", KeyCode::LeftArrow},
    {SDLK_RIGHT, "Right", KeyCode::RightArrow},
    {SDLK_UP, "Up", KeyCode::UpArrow},
    {SDLK_DOWN, "Down", KeyCode::DownArrow},
    {SDLK_LSHIFT, "LeftShift", KeyCode::LeftShift},
    {SDLK_RSHIFT, "RightShift", KeyCode::RightShift},
    {SDLK_LCTRL, "LeftCtrl", KeyCode::LeftCtrl},
    {SDLK_RCTRL, "RightCtrl", KeyCode::RightCtrl},
    {SDLK_LALT, "LeftAlt", KeyCode::LeftAlt},
    {SDLK_RALT, "RightAlt", KeyCode::RightAlt},
};

// Counts on KeyCode listing A to Z, Digit0 to Digit9 and F1 to F12 each without a gap. SDLK_c is 2
// after SDLK_a and so gives A + 2, which is C.
KeyCode after(KeyCode first, int steps) { return static_cast<KeyCode>(static_cast<int>(first) + steps); }

} // namespace

KeyCode keyFromSdl(int symbol) {
    if (symbol >= SDLK_a && symbol <= SDLK_z) return after(KeyCode::A, symbol - SDLK_a);
    if (symbol >= SDLK_0 && symbol <= SDLK_9) return after(KeyCode::Digit0, symbol - SDLK_0);
    if (symbol >= SDLK_F1 && symbol <= SDLK_F12) return after(KeyCode::F1, symbol - SDLK_F1);
    for (const auto& key : keys)
        if (key.symbol == symbol) return key.key;
    return KeyCode::None;
}

KeyCode keyFromName(std::string_view name) {
    // Only capitals count as letters, so "a" falls through to the table and gives None.
    if (name.size() == 1 && name[0] >= 'A' && name[0] <= 'Z') return after(KeyCode::A, name[0] - 'A');
    if (name.size() == 1 && name[0] >= '0' && name[0] <= '9') return after(KeyCode::Digit0, name[0] - '0');
    for (const auto& key : keys)
        if (key.name == name) return key.key;
    return KeyCode::None;
}

} // namespace engine

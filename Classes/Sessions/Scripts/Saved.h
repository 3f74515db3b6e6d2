#pragma once

#include <array>
#include <string>
#include <type_traits>

// What a script remembers. Each is spelt once, as a constant of the script, and reads like a variable:
//
//     static constexpr Flag lidOpen{"LID_OPEN"};                      if (lidOpen) ...    lidOpen.set();
//     static constexpr Saved<int> leavesMoved{"LEAVES_MOVED", -1};    leavesMoved.set(leavesMoved + 1);
//     static constexpr Saved<Door> door{"DOOR_STATE", Door::Shut, "GLOBAL"};

namespace saved {

// Without a tag, a value of the open scene.
bool load(const char* tag, const char* name, bool otherwise);
int load(const char* tag, const char* name, int otherwise);
float load(const char* tag, const char* name, float otherwise);
std::string load(const char* tag, const char* name, const char* otherwise);
void store(const char* tag, const char* name, bool value);
void store(const char* tag, const char* name, int value);
void store(const char* tag, const char* name, float value);
void store(const char* tag, const char* name, const std::string& value);

} // namespace saved

// An int, a float, or an enumeration, which is saved as its number.
template <class T> struct Saved {
    using Stored = std::conditional_t<std::is_enum_v<T>, int, T>;

    const char* name;
    T initially{};
    const char* tag = nullptr;

    T get() const { return static_cast<T>(saved::load(tag, name, static_cast<Stored>(initially))); }
    operator T() const { return get(); }
    void set(T value) const { saved::store(tag, name, static_cast<Stored>(value)); }
};

struct SavedText {
    const char* name;
    const char* initially = "";
    const char* tag = nullptr;

    std::string get() const { return saved::load(tag, name, initially); }
    void set(const std::string& value) const { saved::store(tag, name, value); }
};

struct Flag {
    const char* name;
    bool initially = false;
    const char* tag = nullptr;

    operator bool() const { return saved::load(tag, name, initially); }
    void set(bool value = true) const { saved::store(tag, name, value); }
};

// The start or the end of a deed: the name of a flag, or Mark::point("NAME") for a story point.
class Mark {
public:
    constexpr Mark(const char* flag) : name_(flag) {}
    static constexpr Mark point(const char* name) { return {name, true}; }

    operator bool() const;
    void set() const;

private:
    constexpr Mark(const char* name, bool isPoint) : name_(name), isPoint_(isPoint) {}

    const char* name_;
    bool isPoint_ = false;
};

// An action that the player may walk away from, with the steps of a hint that are done when it is:
//
//     static constexpr Deed unlocking{"USE_KEY_STARTED", "USE_KEY_FINISHED", "CH09_BOATSHED", {"USE_KEY"}};
struct Deed {
    Mark started, finished;
    const char* interestPoint = nullptr;
    std::array<const char*, 4> hints{};
};

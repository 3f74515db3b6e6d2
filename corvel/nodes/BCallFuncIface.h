/*
 * Keeps named callbacks in a map, remembers one chosen name, and runs the callback stored under it
 * when asked.
 */
#pragma once

#include <functional>
#include <map>
#include <string>

// A node with functions that a view can choose one of by name.
class BCallFuncIface {
public:
    using CallFunc = std::function<void()>;
    virtual ~BCallFuncIface() = default;

    void addCallFuncToMap(const std::string& name, CallFunc function) { functions_[name] = std::move(function); }
    CallFunc getCallFunc(const std::string& name) const {
        const auto found = functions_.find(name);
        return found == functions_.end() ? nullptr : found->second;
    }
    std::map<std::string, CallFunc>& getCallFuncMap() { return functions_; }
    void setCallFuncName(const std::string& name) { chosen_ = name; }
    const std::string& getCallFuncName() const { return chosen_; }
    void callFuncIFRun() {
        // The lookup happens at run time, so a function may be added after its name was chosen. A
        // name without an entry gives an empty function, and nothing runs.
        if (const CallFunc function = getCallFunc(chosen_)) function();
    }

private:
    std::map<std::string, CallFunc> functions_;
    std::string chosen_;
};

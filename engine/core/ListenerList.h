#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

namespace engine {

// Listeners, each once and none owned, that may come and go while they are being called.
// One removed meanwhile is not called any more; one added waits for the next call.
template <class Listener> class ListenerList {
public:
    ListenerList() = default;
    ListenerList(const ListenerList&) = delete;
    ListenerList& operator=(const ListenerList&) = delete;
    // The list itself may go while it is being walked.
    ~ListenerList() {
        for (Walk* walk = walks_; walk; walk = walk->outer) walk->list = nullptr;
    }

    bool add(Listener* listener) {
        if (!listener || contains(listener)) return false;
        listeners_.push_back(listener);
        return true;
    }

    bool remove(Listener* listener) {
        const auto found = std::find(listeners_.begin(), listeners_.end(), listener);
        if (!listener || found == listeners_.end()) return false;
        if (walks_) {
            *found = nullptr;
            gaps_ = true;
        } else {
            listeners_.erase(found);
        }
        return true;
    }

    void clear() {
        if (!walks_) return listeners_.clear();
        std::fill(listeners_.begin(), listeners_.end(), nullptr);
        gaps_ = true;
    }

    bool contains(const Listener* listener) const {
        return listener && std::find(listeners_.begin(), listeners_.end(), listener) != listeners_.end();
    }
    bool empty() const {
        return std::all_of(listeners_.begin(), listeners_.end(), [](const Listener* l) { return !l; });
    }

    template <class Call> void each(Call&& call) {
        if (listeners_.empty()) return;
        Walk walk{this, walks_};
        walks_ = &walk;
        const size_t count = listeners_.size();
        for (size_t i = 0; i < count && walk.list; ++i)
            if (Listener* listener = listeners_[i]) call(*listener);
        if (!walk.list) return;
        walks_ = walk.outer;
        if (walks_ || !gaps_) return;
        std::erase(listeners_, nullptr);
        gaps_ = false;
    }

private:
    struct Walk {
        ListenerList* list;
        Walk* outer;
    };

    std::vector<Listener*> listeners_;
    Walk* walks_ = nullptr;
    bool gaps_ = false;
};

} // namespace engine

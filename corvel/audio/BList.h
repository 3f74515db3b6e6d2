#pragma once

#include "corvel/game/BCommonHelper.h"

// Listable objects in the order in which they came. It doesn't own them: who goes takes himself off.
template <class T> class BList {
public:
    void add(T* object) {
        object->previous = newest_;
        (newest_ ? newest_->next : oldest_) = object;
        newest_ = object;
    }
    void remove(T* object) {
        (object->previous ? object->previous->next : oldest_) = object->next;
        (object->next ? object->next->previous : newest_) = object->previous;
        object->previous = object->next = nullptr;
    }

    template <class Call> void each(const Call& call) const {
        for (BListableObject* object = oldest_; object; object = object->next) call(static_cast<T&>(*object));
    }

private:
    BListableObject *oldest_ = nullptr, *newest_ = nullptr;
};

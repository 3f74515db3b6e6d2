#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

namespace engine {

// An object that lives as long as somebody holds a reference to it.
// Counts are plain numbers: such objects belong to the main thread.
class RefCounted {
public:
    RefCounted(const RefCounted&) = delete;
    RefCounted& operator=(const RefCounted&) = delete;

    void retain() const { ++references_; }
    void release() const {
        if (--references_ == 0) destroy();
    }
    // Gives one reference up when the frame ends, so that whoever is using the object now can finish.
    void releaseLater() const;
    int referenceCount() const { return references_; }

protected:
    RefCounted() = default;
    virtual ~RefCounted();

private:
    template <class T> friend class WeakPtr;

    // Outlives the object as long as weak handles look at it.
    struct Beacon {
        bool alive = true;
        int watchers = 1;
    };
    Beacon* beacon() const;
    void destroy() const;

    mutable int references_ = 1;
    mutable Beacon* beacon_ = nullptr;
};

// Releases everything handed to releaseLater, objects that this sets free included.
void releaseDeferred();

// Holds one reference.
template <class T> class RefPtr {
public:
    RefPtr() = default;
    RefPtr(std::nullptr_t) {}
    RefPtr(T* object) : object_(object) { retain(); }
    RefPtr(const RefPtr& other) : object_(other.object_) { retain(); }
    RefPtr(RefPtr&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    template <class U> requires std::is_convertible_v<U*, T*>
    RefPtr(const RefPtr<U>& other) : object_(other.get()) { retain(); }
    template <class U> requires std::is_convertible_v<U*, T*>
    RefPtr(RefPtr<U>&& other) noexcept : object_(other.detach()) {}
    ~RefPtr() { if (object_) object_->release(); }

    RefPtr& operator=(RefPtr other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }

    // Takes over the reference that the caller holds.
    static RefPtr adopt(T* object) {
        RefPtr taken;
        taken.object_ = object;
        return taken;
    }
    // Hands the held reference to the caller.
    T* detach() { return std::exchange(object_, nullptr); }

    T* get() const { return object_; }
    T* operator->() const { return object_; }
    T& operator*() const { return *object_; }
    explicit operator bool() const { return object_ != nullptr; }

    template <class U> bool operator==(const RefPtr<U>& other) const { return object_ == other.get(); }
    bool operator==(const T* other) const { return object_ == other; }
    bool operator==(std::nullptr_t) const { return object_ == nullptr; }

private:
    void retain() const { if (object_) object_->retain(); }

    T* object_ = nullptr;
};

// Builds an object and initialises it; null when init refuses.
// Initialising calls virtual hooks, which a constructor cannot.
template <class T, class... Arguments> RefPtr<T> make(Arguments&&... arguments) {
    auto object = RefPtr<T>::adopt(new T);
    if (!object->init(std::forward<Arguments>(arguments)...)) return nullptr;
    return object;
}

template <class To, class From> RefPtr<To> refCast(const RefPtr<From>& from) {
    return RefPtr<To>(dynamic_cast<To*>(from.get()));
}

// Looks at an object without keeping it; null once the object is gone.
template <class T> class WeakPtr {
public:
    WeakPtr() = default;
    WeakPtr(std::nullptr_t) {}
    WeakPtr(T* object) : object_(object), beacon_(object ? object->beacon() : nullptr) { watch(); }
    WeakPtr(const RefPtr<T>& object) : WeakPtr(object.get()) {}
    WeakPtr(const WeakPtr& other) : object_(other.object_), beacon_(other.beacon_) { watch(); }
    WeakPtr(WeakPtr&& other) noexcept
        : object_(std::exchange(other.object_, nullptr)), beacon_(std::exchange(other.beacon_, nullptr)) {}
    ~WeakPtr() {
        if (beacon_ && --beacon_->watchers == 0) delete beacon_;
    }

    WeakPtr& operator=(WeakPtr other) noexcept {
        std::swap(object_, other.object_);
        std::swap(beacon_, other.beacon_);
        return *this;
    }

    T* get() const { return beacon_ && beacon_->alive ? object_ : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }
    bool operator==(const T* other) const { return get() == other; }

private:
    void watch() const { if (beacon_) ++beacon_->watchers; }

    T* object_ = nullptr;
    RefCounted::Beacon* beacon_ = nullptr;
};

} // namespace engine

/*
 * Keeps one texture for each key and loads missing ones, at once or on worker threads. An
 * asynchronous request joins an open one for the same file or goes to the Loader, whose worker
 * only reads and decodes; the scheduler then brings it to deliver(), which makes the texture and
 * calls those waiting. The maps and request lists are used without a lock and so belong to the
 * main thread, while the Loader's lock guards its queue and its end flag. Calling off marks a
 * request as unwanted, and both the worker and deliver() look at that mark.
 */
#include "engine/render/TextureCache.h"

#include "engine/core/Log.h"
#include "engine/core/TakeOut.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace engine {

namespace {

// What an archive serves may lie nowhere else.
std::string keyOf(std::string_view path) {
    std::string full = Files::get().fullPath(path);
    // A path that can't be resolved is its own key, so textures made from pixels can be found by
    // the name they were given.
    return full.empty() ? std::string(path) : full;
}

// The picture in the bytes, ready for drawing; null with a line in the log.
std::unique_ptr<Image> decode(const std::string& bytes, const std::string& path, bool onlyMeasured) {
    auto image = onlyMeasured ? Image::measure(bytes) : Image::decode(bytes);
    if (image) image->premultiply();
    else logError("[TextureCache::addImage] \"%s\" is %s", path.c_str(), bytes.empty() ? "missing or empty" : "damaged or no picture");
    return image;
}

} // namespace

// --- Loading at once

TextureCache::TextureCache() = default;
TextureCache::~TextureCache() = default;

Texture* TextureCache::addImage(std::string_view path) {
    const std::string key = keyOf(path);
    if (const auto known = textures_.find(key); known != textures_.end()) return known->second.get();
    const auto image = decode(Files::get().readBytes(path), std::string(path), measures_);
    return image ? addImage(*image, key) : nullptr;
}

Texture* TextureCache::addImage(const Image& image, std::string_view key) {
    auto texture = Texture::create(image);
    if (!texture) return nullptr;
    texture->setPath(std::string(key));
    // A texture already under this key is replaced and loses the cache's reference. The pointer
    // returned is borrowed: the cache holds the texture.
    return (textures_[std::string(key)] = std::move(texture)).get();
}

// --- Loading on other threads

struct TextureCache::Request {
    std::string path, key;
    std::vector<Waiting> waiting;
    // Once answered, a request takes no more waiters; asking again for the file then starts a new
    // one.
    bool answered = false, onlyMeasured = false;
    // Atomic because the main thread clears it while a worker may be reading it.
    std::atomic<bool> wanted = true;
    // What it is answered with: one that was there already, or the worker's.
    RefPtr<Texture> texture;
    // Written by the worker before it posts the answer and touched by the main thread only after
    // that, so it needs no lock.
    std::unique_ptr<Image> image;
};

class TextureCache::Loader {
public:
    ~Loader() {
        {
            // Set under the lock, or a worker that has just found nothing to do but isn't asleep
            // yet would miss the wake-up, and joining it would hang. Jobs still queued are
            // dropped.
            const std::lock_guard guard(lock_);
            ended_ = true;
        }
        changed_.notify_all();
    }

    // Calls `done` on the worker.
    void load(std::shared_ptr<Request> request, size_t threads, std::function<void(const std::shared_ptr<Request>&)> done) {
        {
            const std::lock_guard guard(lock_);
            jobs_.push_back({std::move(request), std::move(done)});
        }
        changed_.notify_one();
        // Threads start one per load until the limit is reached: with 5, the sixth load starts
        // none. A lower limit later doesn't end those already running.
        if (threads_.size() < threads) threads_.emplace_back([this] { work(); });
    }

private:
    struct Job {
        std::shared_ptr<Request> request;
        std::function<void(const std::shared_ptr<Request>&)> done;
    };

    void work() {
        while (true) {
            std::unique_lock guard(lock_);
            changed_.wait(guard, [this] { return ended_ || !jobs_.empty(); });
            if (ended_) return;
            const Job job = std::move(jobs_.front());
            jobs_.pop_front();
            // Decoding runs without the lock, so other workers can take jobs and load() doesn't
            // wait for a picture to finish.
            guard.unlock();
            Request& request = *job.request;
            // Called off while it was queued, so the file isn't even read.
            if (!request.wanted) continue;
            request.image = decode(Files::get().readBytesFromWorker(request.path), request.path, request.onlyMeasured);
            job.done(job.request);
        }
    }

    std::mutex lock_;
    std::condition_variable changed_;
    std::deque<Job> jobs_;
    bool ended_ = false;
    std::vector<std::jthread> threads_; // joined before the rest goes
};

void TextureCache::setLoadingThreads(int count) { threads_ = std::max(count, 1); }

void TextureCache::addImageAsync(std::string_view path, Callback callback, std::string_view key) {
    const std::string file = keyOf(path);
    for (const auto& request : requests_) {
        if (request->key != file || request->answered) continue;
        request->waiting.push_back({std::string(key), std::move(callback)});
        return;
    }

    auto request = std::make_shared<Request>();
    request->path = path;
    request->key = file;
    request->onlyMeasured = measures_;
    request->waiting.push_back({std::string(key), std::move(callback)});
    requests_.push_back(request);

    // The scheduler is looked up here on the calling thread, because the lambda itself may run on
    // a worker.
    const auto answer = [this, &scheduler = Stage::get().scheduler()](const std::shared_ptr<Request>& done) {
        scheduler.post([this, done] { deliver(done); });
    };
    // Even a texture that is there goes through the scheduler, so the callback never runs inside
    // this call.
    if (const auto known = textures_.find(file); known != textures_.end()) {
        request->texture = known->second;
        return answer(request);
    }
    if (!loader_) loader_ = std::make_unique<Loader>();
    loader_->load(std::move(request), static_cast<size_t>(threads_), answer);
}

void TextureCache::unbindImageAsync(std::string_view key) {
    // Keeps the callbacks until the function ends: destroying one may destroy what it captured,
    // which shouldn't happen while the lists are being walked.
    std::vector<std::vector<Waiting>> calledOff;
    for (const auto& request : requests_) {
        calledOff.push_back(takeOut(request->waiting, [&](const Waiting& waiting) { return waiting.key == key; }));
        if (request->waiting.empty()) request->wanted = false;
    }
    std::erase_if(requests_, [](const auto& request) { return !request->wanted; });
}

void TextureCache::deliver(const std::shared_ptr<Request>& request) {
    if (!request->wanted) return;
    RefPtr<Texture> texture = std::move(request->texture);
    // It may have been loaded otherwise meanwhile.
    if (const auto known = textures_.find(request->key); known != textures_.end()) texture = known->second;
    // Holding a reference keeps the texture alive through the callbacks, even if one of them
    // clears the cache.
    if (!texture && request->image) texture = RefPtr<Texture>(addImage(*request->image, request->key));
    request->image = nullptr;

    // Those called may call others off, and ask for the same file anew.
    request->answered = true;
    // Each waiter leaves the list before it is called, since its callback may change that list
    // through unbindImageAsync() or clear().
    while (!request->waiting.empty()) {
        const Waiting next = std::move(request->waiting.front());
        request->waiting.erase(request->waiting.begin());
        next.callback(texture.get());
    }
    std::erase(requests_, request);
}

void TextureCache::setOnlyMeasures(bool measures) {
    // Goes on only when measuring was on and is now taken back; other calls just store the flag.
    if (!std::exchange(measures_, measures) || measures) return;
    for (const auto& [key, texture] : textures_) {
        const std::string bytes = Files::get().readBytes(key);
        if (bytes.empty()) continue; // made from pixels
        // Painting into the existing texture keeps pointers to it valid. A picture now larger than
        // its texture is skipped, as update() refuses what doesn't fit.
        if (const auto image = decode(bytes, key, false)) texture->update(image->pixels(), 0, 0, image->width(), image->height());
    }
}

// --- What is there

Texture* TextureCache::find(std::string_view path) const {
    if (const auto found = textures_.find(path); found != textures_.end()) return found->second.get();
    if (const auto found = textures_.find(keyOf(path)); found != textures_.end()) return found->second.get();
    // The slash makes whole names match: "hero.png" finds "/ui/hero.png" but not
    // "/ui/superhero.png". Where several match, the first in key order wins.
    const std::string ending = "/" + std::string(path);
    for (const auto& [key, texture] : textures_)
        if (key.ends_with(ending)) return texture.get();
    return nullptr;
}

std::string TextureCache::getPath(const Texture& texture) const {
    const auto found = textures_.find(texture.getPath());
    // The path alone isn't enough: another texture may have taken that key since.
    return found != textures_.end() && found->second == &texture ? found->first : std::string();
}

void TextureCache::remove(std::string_view path) {
    if (const Texture* texture = find(path)) remove(*texture);
}

void TextureCache::remove(const Texture& texture) {
    // Compares addresses only, as the texture may be destroyed when its entry goes.
    std::erase_if(textures_, [&](const auto& entry) { return entry.second == &texture; });
}

void TextureCache::removeUnusedTextures() {
    // A count of 1 is the cache's own reference.
    std::erase_if(textures_, [](const auto& entry) { return entry.second->referenceCount() == 1; });
}

void TextureCache::clear() {
    textures_.clear();
    // The member is emptied before the callbacks are destroyed, so whatever they let go of finds
    // no old requests here.
    for (const auto& request : std::exchange(requests_, {})) {
        request->wanted = false;
        request->waiting.clear(); // here, not on the worker that may let go of the request last
    }
}

std::string TextureCache::getDescription() const {
    std::string lines;
    size_t bytes = 0;
    for (const auto& [key, texture] : textures_) {
        const int width = texture->getPixelsWide(), height = texture->getPixelsHigh();
        // Counts four bytes a pixel whatever the format, so 1024 x 512 gives 2048 KB. Casting
        // first keeps the product from overflowing an int.
        const size_t size = static_cast<size_t>(width) * height * 4;
        bytes += size;
        lines += "\"" + key + "\" " + std::to_string(width) + " x " + std::to_string(height) + ", " + std::to_string(size / 1024) + " KB, " +
                 std::to_string(texture->referenceCount()) + " references\n";
    }
    return lines + std::to_string(textures_.size()) + " textures, " + std::to_string(bytes / 1024) + " KB\n";
}

} // namespace engine

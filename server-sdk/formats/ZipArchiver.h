#pragma once

#include "server-sdk/device/WorkerThreads.h"
#include "server-sdk/formats/ZipArchive.h"

#include <atomic>
#include <deque>
#include <functional>

namespace VXN {
class Object;
}

namespace VXN::Utils {

// Unpacks on worker threads, four files at a time. Belongs to the main thread, where the results come too.
class ZipArchiver {
public:
    using Callback = std::function<void(ZipArchive::Result)>;

    // Breaks off what is being unpacked.
    ~ZipArchiver();

    void UnzipFile(Object* context, ZipArchive::Job job, Callback callback);

private:
    struct Request {
        Object* context;
        ZipArchive::Job job;
        Callback callback;
    };

    void StartNext();

    std::deque<Request> waiting_;
    int running_ = 0;
    std::atomic<bool> stopped_ = false;
    WorkerThreads threads_;
};

} // namespace VXN::Utils

#include "server-sdk/formats/ZipArchiver.h"

#include "server-sdk/Object.h"

namespace VXN::Utils {

namespace {

constexpr int MaxRunning = 4;

} // namespace

ZipArchiver::~ZipArchiver() {
    stopped_ = true;
    threads_.KillUnfinishedThreads();
}

void ZipArchiver::UnzipFile(Object* context, ZipArchive::Job job, Callback callback) {
    waiting_.push_back({context, std::move(job), std::move(callback)});
    StartNext();
}

void ZipArchiver::StartNext() {
    if (waiting_.empty() || running_ == MaxRunning) return;
    ++running_;
    threads_.Start([this, request = std::move(waiting_.front())] {
        const ZipArchive::Result result = ZipArchive::UnzipFile(request.job, stopped_);
        request.context->RunOnMainThread([this, result, callback = request.callback](Object*) {
            --running_;
            threads_.CleanFinishedThreads();
            callback(result);
            StartNext();
        });
    });
    waiting_.pop_front();
}

} // namespace VXN::Utils

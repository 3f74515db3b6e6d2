/*
 * Downloads files into the root folder, either through the device or through the SDK's own HTTP
 * client. Both ways draw their number from one counter, so a number identifies a download
 * whichever way it took. With the HTTP client, Download runs on a worker thread, continues from
 * whatever part of the file is on disk and returns a code, which DownloadFileCurl turns into one
 * listener call on the main thread.
 */
#include "server-sdk/Manager.h"
#include "server-sdk/context/DLC.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/network/DownloadListener.h"
#include "server-sdk/network/HttpClient.h"

#include <curl/curl.h>

#include <filesystem>
#include <limits>
#include <memory>

namespace VXN::Utils {

using Error = DownloadListener::Error;

namespace {

// Only codes from the transfer library come here, as DownloadFileCurl handles the negative one
// itself. Codes not listed, such as CURLE_WRITE_ERROR, become Unknown.
Error ErrorOf(int result) {
    switch (result) {
    case CURLE_OUT_OF_MEMORY: return Error::NoSpace;
    case CURLE_NO_CONNECTION_AVAILABLE: return Error::NoInternetConnection;
    case CURLE_OPERATION_TIMEDOUT:
    case CURLE_GOT_NOTHING: return Error::Timeout;
    case CURLE_COULDNT_CONNECT: return Error::CannotConnect;
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_RESOLVE_PROXY: return Error::UnresolvedHost;
    default: return Error::Unknown;
    }
}

// The server has another file than the part we hold, or none. From 500 on it is only in trouble.
bool MakesPartUseless(const FetchResult& result) {
    // A 404 or 416 discards the part, while a 503 keeps it for the next attempt.
    return (result.error == CURLE_HTTP_RETURNED_ERROR && result.status < 500) || result.error == CURLE_RANGE_ERROR ||
           result.error == CURLE_BAD_DOWNLOAD_RESUME;
}

// Lists have named too small a size, but not by that much.
std::uint64_t LimitFor(std::uint32_t size) {
    // A size of 1,000,000 allows 2,000,000 + 1,048,576 = 3,048,576 bytes. Widening before doubling
    // avoids a 32-bit overflow, and a size of 0 means unknown and sets no limit.
    return size ? 2 * std::uint64_t(size) + (1 << 20) : std::numeric_limits<std::uint64_t>::max();
}

std::string JoinedPath(std::string folder, std::string_view path) {
    while (!folder.empty() && (folder.back() == '/' || folder.back() == '\\')) folder.pop_back();
    while (!path.empty() && (path.front() == '/' || path.front() == '\\')) path.remove_prefix(1);
    return folder + '/' + std::string(path);
}

// Calls back at every twentieth of the way.
class ProgressSteps {
public:
    // With a total of 2000 a step is 100 bytes: 250 gives index 2 and reports, 290 gives 2 again
    // and doesn't. A jump across several steps reports once.
    bool Reached(std::uint64_t downloaded, std::uint64_t total) {
        if (step_ <= 0) step_ = static_cast<double>(total) / 20;
        const auto index = static_cast<std::uint64_t>(static_cast<double>(downloaded) / step_);
        return std::exchange(last_, index) != index;
    }

private:
    double step_ = 0;
    std::uint64_t last_ = 0;
};

} // namespace

std::int32_t Utils::DownloadFile(DownloadListenerI* listener, const std::string& url, const std::string& localPath,
                                 std::uint32_t size) {
    const std::int32_t download = ++downloadCounter_;
    device_->DownloadFile(listener, url, localPath, GetSession()->GetPlayerIdentifier(true), size, download);
    return download;
}

// The listener may be null. Otherwise it is held as a bare pointer and must live until its final
// call on the main thread.
std::int32_t Utils::DownloadFileCurl(DownloadListenerI* listener, const std::string& url, const std::string& localPath,
                                     std::uint32_t size) {
    const std::int32_t download = ++downloadCounter_;
    const std::string path = JoinedPath(GetPathToRootFolder(), localPath);
    // The path and the player's identifier are read on the caller's thread, before the worker
    // starts.
    threads_.Start([=, this, player = GetSession()->GetPlayerIdentifier(true)] {
        const int error = Download(url, path, size, download, player);
        if (!listener) return;
        RunOnMainThread([=](Object*) {
            if (error == CURLE_OK)
                listener->OnFinish(download);
            else
                listener->OnFail(download, error < 0 ? Error::NoSpace : ErrorOf(error));
        });
    });
    return download;
}

// Goes on where an earlier attempt ended. Returns the transfer library's error, or -1 where the file can't be stored.
int Utils::Download(const std::string& url, const std::string& path, std::uint32_t size, std::int32_t download,
                    const std::string& player) const {
    MakeDir(path.substr(0, path.find_last_of("/\\")));
    std::error_code missing;
    const std::uint64_t present = std::filesystem::file_size(path, missing);
    const std::uint64_t offset = missing ? 0 : present;
    // Only the missing rest needs space: with 400 of 1000 bytes present, 600 must be free. The
    // first comparison keeps the subtraction from wrapping and skips the check for an unknown
    // size.
    if (offset < size && GetFreeSpaceOnDevice() < size - offset) return -1;
    // Append mode keeps the earlier part and creates a missing file, so new bytes continue exactly
    // at the offset measured above.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(OpenFile(path, "ab"), std::fclose);
    if (!file) return -1;
    // A file that is already long enough counts as finished without a request or a progress call.
    if (size && offset >= size) return CURLE_OK;

    ProgressSteps steps;
    Fetch fetch;
    fetch.url = url;
    fetch.headers = {"Player: " + player};
    fetch.resumeFrom = offset;
    fetch.stallSeconds = GetSettings()->GetDLCTimeout() / 1000;
    fetch.failOnError = true;
    // Counting starts with the part on disk, so the limit covers the whole file and not just this
    // attempt.
    std::uint64_t written = offset;
    const std::uint64_t limit = LimitFor(size);
    fetch.onData = [&](std::string_view data) {
        written += data.size();
        return written <= limit && std::fwrite(data.data(), 1, data.size(), file.get()) == data.size();
    };
    fetch.onProgress = [&](std::uint64_t downloaded, std::uint64_t total) {
        // The transfer counts only what it fetches now, so the offset is added to both numbers:
        // after 400 earlier bytes, 100 of 600 is reported as 500 of 1000.
        if (steps.Reached(downloaded, total))
            GetDLC()->OnRegisterProgress(download, static_cast<std::int64_t>(offset + downloaded),
                                         static_cast<std::int64_t>(offset + total));
    };
    const FetchResult result = client_->Get(fetch);
    // Buffered bytes may fail to reach the disk even after a good transfer, and such a file must
    // not pass as finished.
    if (std::fflush(file.get()) != 0) return -1;
    // After other errors the part stays on disk, and the next call for the same path resumes from
    // it.
    if (MakesPartUseless(result) || written > limit) RemoveFile(path);
    return result.error;
}

} // namespace VXN::Utils

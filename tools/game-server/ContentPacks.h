#pragma once

#include "tools/game-server/Json.h"

#include <filesystem>
#include <map>
#include <memory>
#include <mutex>

namespace gameserver {

// The content files that clients download. A file "x" is offered as "x.zip" with that one entry.
class ContentPacks {
public:
    using File = std::shared_ptr<const std::string>;

    // Offers a file, in place of an earlier one of its name.
    void publish(const std::string& name, std::string_view content);
    // Offers everything in a folder and nothing else: files as they are, folders as archives.
    void publishFolder(const std::filesystem::path& folder);

    // Clients remember the list with its addresses, so a server on another port has another list.
    void setHome(std::string address) { home_ = std::move(address); }
    // Changes whenever the offer does.
    std::string identifier() const;
    // The list that tells clients what there is and where, below the given addresses.
    Json list(const Json& addresses) const;

    // The download at ".../version/x.zip"; earlier versions stay for those who are still fetching them.
    File find(std::string_view path) const;

private:
    struct Pack {
        std::string version, hash;
        size_t size, unpackedSize;
    };

    Json describe() const;

    std::string home_;
    mutable std::mutex mutex_;
    std::map<std::string, Pack> packs_; // by the name of the download
    std::map<std::string, File, std::less<>> files_; // by "version/name"
};

// A download with one entry, as content packs are.
std::string zipOf(std::string_view entry, std::string_view content);

} // namespace gameserver

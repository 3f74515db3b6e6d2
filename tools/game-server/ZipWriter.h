#pragma once

#include <string>
#include <string_view>

namespace gameserver {

// Writes a zip file in memory. Without times in it: the same contents always give the same bytes.
class ZipWriter {
public:
    ZipWriter();
    ZipWriter(const ZipWriter&) = delete;
    ~ZipWriter();

    void add(std::string_view name, std::string_view content);
    // Once; nothing can be added afterwards.
    std::string finish();

private:
    std::string path() const { return "/proc/self/fd/" + std::to_string(memory_); }

    int memory_;
    void* zip_;
};

} // namespace gameserver

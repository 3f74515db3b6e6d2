#pragma once

#include <string>
#include <string_view>

namespace gameserver {

// Writes a zip file in memory. Without times in it: the same contents always give the same bytes.
class ZipWriter {
public:
    void add(std::string_view name, std::string_view content);
    std::string finish();

private:
    std::string entries_, directory_;
    unsigned count_ = 0;
};

} // namespace gameserver

#pragma once

#include <cstdint>
#include <cstdio>
#include <memory>
#include <string_view>

namespace engine {

// A file of the app package, opened by its name without "assets/".
class PackageFile {
public:
    // Null where the package has no such file.
    static std::unique_ptr<PackageFile> open(std::string_view name);

    size_t read(void* target, size_t bytes);
    // Origins as for the C library; the new position, or -1.
    int64_t seek(int64_t offset, int origin);
    int64_t length() const { return length_; }
    int64_t remaining() const;

private:
    struct Close {
        void operator()(std::FILE* file) const { std::fclose(file); }
    };
    PackageFile(std::FILE* file, int64_t length) : file_(file), length_(length) {}

    std::unique_ptr<std::FILE, Close> file_;
    int64_t length_;
};

} // namespace engine

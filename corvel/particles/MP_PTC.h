#pragma once

#include "corvel/particles/BMagicPlatform.h"

// A particle file that is open, with the bytes that the kit reads.
class MP_PTC {
public:
    // The name is for the log.
    MP_PTC(MP_FILE_DATA bytes, const std::string& name);
    MP_PTC(const MP_PTC&) = delete;
    MP_PTC& operator=(const MP_PTC&) = delete;
    ~MP_PTC();

    int getFile() const { return file_; } // 0 or less for a damaged one

private:
    const MP_FILE_DATA bytes_;
    const int stream_, file_;
};

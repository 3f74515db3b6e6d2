#pragma once

#include <theora/theoraenc.h>

#include <cstdint>
#include <string>
#include <vector>

// Writes pictures of one size into an Ogg Theora file in memory.
class VideoWriter {
public:
    VideoWriter(int width, int height, int framesPerSecond);
    ~VideoWriter();
    VideoWriter(const VideoWriter&) = delete;
    VideoWriter& operator=(const VideoWriter&) = delete;

    // Rows from the top, in the order RGBA.
    void add(const uint8_t* pixels, bool last);
    const std::string& file() const { return file_; }

private:
    void write(int (*next)(ogg_stream_state*, ogg_page*));

    th_info info_;
    th_enc_ctx* encoder_;
    ogg_stream_state stream_;
    std::vector<uint8_t> planes_[3];
    std::string file_;
};

#pragma once

#include <theora/theoradec.h>

#include <cstdint>
#include <string>
#include <vector>

// Plays the pictures of an Ogg Theora file, which is held in memory meanwhile. Its sound is skipped.
class TheoraPlayer {
public:
    TheoraPlayer();
    ~TheoraPlayer();
    TheoraPlayer(const TheoraPlayer&) = delete;
    TheoraPlayer& operator=(const TheoraPlayer&) = delete;

    // Waits at the first picture then. False, with a log line, where there is none.
    bool load(const std::string& path);
    // From where the file stands, which is its beginning after load and stop.
    void play(bool looped);
    // Back to the first picture, to wait there. A video that has ended can be played again after it.
    void stop();
    // Decodes what has become due. The last picture stays until the next one's time.
    void update(float seconds);

    // No longer once the video has ended.
    bool IsOpen() const { return open_; }
    int GetFrameWidth() const { return static_cast<int>(info_.pic_width); }
    int GetFrameHeight() const { return static_cast<int>(info_.pic_height); }
    // Rows from the top, in the order RGBA.
    const uint8_t* GetFrameData() const { return pixels_.data(); }
    // Counts the pictures since the beginning.
    int GetCurrentFrame() const { return frame_; }

private:
    enum class Decoded { Picture, End, Damaged };

    bool readHeaders();
    bool findStream();
    void rewind();
    bool showFirst();
    bool nextPage(ogg_page& page);
    bool nextPacket(ogg_packet& packet);
    Decoded decode();
    void convert();
    void close();

    std::string path_, file_;
    size_t read_ = 0;
    ogg_sync_state sync_{};
    ogg_stream_state stream_{};
    th_info info_{};
    th_dec_ctx* decoder_ = nullptr;

    std::vector<uint8_t> pixels_;
    double clock_ = 0, due_ = 0; // due: when the next picture is
    int frame_ = 0;
    bool open_ = false, waiting_ = true, looped_ = false;
};

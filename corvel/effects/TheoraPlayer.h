#pragma once

#include "corvel/effects/BVideoPlayerIntarface.h"
#include "corvel/effects/MultiThreadingPlayer.h"

#include <theora/theoradec.h>

#include <atomic>
#include <memory>
#include <mutex>
#include <vector>

// Plays an Ogg Theora file, which is held in memory meanwhile. Its sound is skipped.
class TheoraPlayer : public BVideoPlayerIntarface, public MultiThreadingPlayerListener {
public:
    TheoraPlayer();
    ~TheoraPlayer() override;
    TheoraPlayer(const TheoraPlayer&) = delete;
    TheoraPlayer& operator=(const TheoraPlayer&) = delete;

    bool load(const std::string& path) override;
    void free();
    void play(bool looped) override;
    void stop() override;
    void restart() override;
    void pause() override { waiting_ = true; }
    void resume() override { waiting_ = false; }
    // Decodes what has become due. The last picture stays until the next one's time.
    void update(float seconds) override;
    void SetLoopMode(bool looped) override { looped_ = looped; }
    bool IsLoopMode() const override { return looped_; }

    bool IsOpen() const override { return open_; }
    int GetFrameWidth() const override { return static_cast<int>(info_.pic_width); }
    int GetFrameHeight() const override { return static_cast<int>(info_.pic_height); }
    int GetCurrentFrame() const override { return frame_; }
    double GetVideoLength() const override { return 0; }

    const uint8_t* GetFrameData() const override { return pixels_.data(); }
    void LockFrameDataBuffer() override { pixelsMutex_.lock(); }
    void UnlockFrameDataBuffer() override { pixelsMutex_.unlock(); }

    void setMultiThreadingEncodeMode() override;
    void setSynchronizationFrameMode() override { synchronized_ = true; }
    bool IsWriteToFrameBuffer() const override { return writing_; }

private:
    enum class Decoded { Picture, End, Damaged };

    void CallUpdateFromThead() override { decodeDue(); }
    // Between the two the file and the decoder are the caller's alone.
    void haltWorker();
    void startWorker();

    bool readHeaders();
    bool findStream();
    void rewind();
    bool showFirst();
    bool nextPage(ogg_page& page);
    bool nextPacket(ogg_packet& packet);
    void decodeDue();
    Decoded decode();
    void convert();

    std::string path_, file_;
    size_t read_ = 0;
    ogg_sync_state sync_{};
    ogg_stream_state stream_{};
    th_info info_{};
    th_dec_ctx* decoder_ = nullptr;
    double due_ = 0; // when the next picture is

    std::mutex pixelsMutex_;
    std::vector<uint8_t> pixels_;
    std::atomic<double> clock_ = 0;
    std::atomic<int> frame_ = 0;
    std::atomic<bool> open_ = false, waiting_ = true, looped_ = false;
    std::atomic<bool> synchronized_ = false, writing_ = false;
    std::unique_ptr<MultiThreadingPlayer> worker_; // none: decodes in update
};

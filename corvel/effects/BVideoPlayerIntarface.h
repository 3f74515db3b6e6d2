#pragma once

#include <cstdint>
#include <string>

// Plays the pictures of a video file, for a node to show them.
class BVideoPlayerIntarface {
public:
    virtual ~BVideoPlayerIntarface() = default;

    // Waits at the first picture then. False, with a log line, where there is none.
    virtual bool load(const std::string& path) = 0;
    // From where the file stands, which is its beginning after load and stop.
    virtual void play(bool looped) = 0;
    // Back to the first picture, to wait there. A video that has ended can be played again after it.
    virtual void stop() = 0;
    // Plays an open video from its beginning.
    virtual void restart() = 0;
    // The picture stays while time goes on: resumed, the video hurries after it.
    virtual void pause() = 0;
    virtual void resume() = 0;
    virtual void update(float seconds) = 0;
    virtual void SetLoopMode(bool looped) = 0;
    virtual bool IsLoopMode() const = 0;

    // No longer once the video has ended.
    virtual bool IsOpen() const = 0;
    virtual int GetFrameWidth() const = 0;
    virtual int GetFrameHeight() const = 0;
    // Counts the pictures since the beginning.
    virtual int GetCurrentFrame() const = 0;
    // In seconds; 0 where the file doesn't tell.
    virtual double GetVideoLength() const = 0;

    // Rows from the top, in the order RGBA. Lock it to read it: the picture doesn't change meanwhile.
    virtual const uint8_t* GetFrameData() const = 0;
    virtual void LockFrameDataBuffer() = 0;
    virtual void UnlockFrameDataBuffer() = 0;

    // Decodes on a thread of its own from now on.
    virtual void setMultiThreadingEncodeMode() = 0;
    // Lets IsWriteToFrameBuffer tell when a lock would have to wait for the next picture.
    virtual void setSynchronizationFrameMode() = 0;
    virtual bool IsWriteToFrameBuffer() const = 0;
};

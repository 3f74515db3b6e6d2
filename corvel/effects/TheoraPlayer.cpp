/*
 * Decodes a Theora video, held in memory as a whole, into RGBA pixels. load reads the headers and
 * shows the first picture; after play, decodeDue decodes a packet whenever clock_ has reached
 * due_. Without a worker, update does this itself; with one, it only moves the clock. free, stop
 * and restart halt the worker before they touch the decoder or the stream, and the latter two
 * start it again.
 */
#include "corvel/effects/TheoraPlayer.h"

#include "engine/core/Log.h"
#include "engine/files/Files.h"

#include <libyuv/convert_argb.h>

#include <algorithm>
#include <cstring>

namespace {

constexpr size_t chunk = 8192;
// At 4096 by 4096 the RGBA pixels alone take 64 MiB.
constexpr ogg_uint32_t longestSide = 4096;
// A player that is late catches up over a few frames rather than in one long one.
constexpr int mostAtOnce = 3;

// Subsampled colours are half as wide, and in the one kind also half as high.
int columnShift(th_pixel_fmt format) { return format == TH_PF_444 ? 0 : 1; }
int rowShift(th_pixel_fmt format) { return format == TH_PF_420 ? 1 : 0; }

// libyuv names its formats after little-endian words, so ABGR lies in memory as R, G, B, A.
auto converter(th_pixel_fmt format) {
    switch (format) {
    case TH_PF_444: return libyuv::I444ToABGR;
    case TH_PF_422: return libyuv::I422ToABGR;
    default: return libyuv::I420ToABGR;
    }
}

} // namespace

TheoraPlayer::TheoraPlayer() {
    ogg_sync_init(&sync_);
    ogg_stream_init(&stream_, 0);
    th_info_init(&info_);
}

TheoraPlayer::~TheoraPlayer() {
    free();
    ogg_stream_clear(&stream_);
    ogg_sync_clear(&sync_);
}

void TheoraPlayer::free() {
    // Comes first, as the worker might still be using the decoder and the file.
    haltWorker();
    open_ = false;
    th_decode_free(decoder_);
    decoder_ = nullptr;
    th_info_clear(&info_);
    th_info_init(&info_);
    file_.clear();
    pixels_.clear();
    frame_ = 0;
}

bool TheoraPlayer::load(const std::string& path) {
    free();
    path_ = path;
    file_ = engine::Files::get().readBytes(path);
    if (readHeaders() && showFirst()) {
        startWorker();
        return true;
    }
    engine::logError("[TheoraPlayer::load] \"%s\" is missing or no Theora video", path.c_str());
    free();
    return false;
}

void TheoraPlayer::play(bool looped) {
    clock_ = 0;
    looped_ = looped;
    // showFirst had set this to hold the video at its first picture.
    waiting_ = false;
}

void TheoraPlayer::stop() {
    // Asks for the decoder rather than open_, because a video that has ended is closed but can
    // still be rewound.
    if (!decoder_) return;
    haltWorker();
    showFirst();
    startWorker();
}

void TheoraPlayer::restart() {
    if (!open_) return;
    haltWorker();
    // Sets both clock_ and due_ to 0, so the first picture is due at once.
    rewind();
    waiting_ = false;
    startWorker();
}

void TheoraPlayer::update(float seconds) {
    if (!open_) return;
    clock_ += seconds;
    if (!worker_) decodeDue();
}

void TheoraPlayer::decodeDue() {
    if (!open_ || waiting_) return;
    bool changed = false;
    // At 25 pictures a second with due_ at 0.04 and clock_ at 0.30, three are decoded and due_
    // becomes 0.16; the rest waits for the next call. Only the last one is converted, but all must
    // be decoded, since later pictures build on earlier ones.
    for (int i = 0; i < mostAtOnce && due_ <= clock_; ++i) {
        const Decoded decoded = decode();
        if (decoded == Decoded::Picture) {
            changed = true;
            continue;
        }
        if (decoded == Decoded::Damaged) engine::logError("[TheoraPlayer::decodeDue] \"%s\" is damaged", path_.c_str());
        // Only a looped video that reached its end goes on; damage closes a looped one too. The
        // worker is told to stop without a join, as a thread can't join itself.
        open_ = decoded == Decoded::End && looped_;
        if (open_) rewind();
        else if (worker_) worker_->CloseThreadDeffered();
        break;
    }
    if (changed) convert();
}

// --- The worker

void TheoraPlayer::setMultiThreadingEncodeMode() {
    if (worker_) return;
    worker_ = std::make_unique<MultiThreadingPlayer>(*this);
    startWorker();
}

void TheoraPlayer::haltWorker() {
    if (worker_) worker_->CloseThread();
}

void TheoraPlayer::startWorker() {
    if (worker_ && open_) worker_->OpenThread();
}

// --- The file

bool TheoraPlayer::nextPage(ogg_page& page) {
    while (true) {
        const int found = ogg_sync_pageout(&sync_, &page);
        if (found > 0) return true;
        if (found < 0) continue; // damaged bytes were skipped
        // A file of 20000 bytes is fed as 8192, 8192 and 3616; then count is 0 and the file has
        // ended.
        const size_t count = std::min(chunk, file_.size() - read_);
        if (count == 0) return false;
        std::memcpy(ogg_sync_buffer(&sync_, static_cast<long>(count)), &file_[read_], count);
        ogg_sync_wrote(&sync_, static_cast<long>(count));
        read_ += count;
    }
}

bool TheoraPlayer::nextPacket(ogg_packet& packet) {
    while (true) {
        const int found = ogg_stream_packetout(&stream_, &packet);
        if (found > 0) return true;
        if (found < 0) continue; // a page is missing
        ogg_page page;
        if (!nextPage(page)) return false;
        ogg_stream_pagein(&stream_, &page); // leaves those of other streams alone
    }
}

void TheoraPlayer::rewind() {
    read_ = 0;
    ogg_sync_reset(&sync_);
    ogg_stream_reset(&stream_);
    clock_ = due_ = 0;
    frame_ = 0;
    ogg_int64_t start = 0;
    // The decoder counts pictures itself. Without this, times would go on from the old position
    // and due_ would lie far ahead of the clock. While the headers are read there is no decoder
    // yet.
    if (decoder_) th_decode_ctl(decoder_, TH_DECCTL_SET_GRANPOS, &start, sizeof start);
}

// All streams begin before any of them goes on.
bool TheoraPlayer::findStream() {
    ogg_page page;
    while (nextPage(page) && ogg_page_bos(&page)) {
        ogg_packet packet;
        // The stream takes on each first page's serial number in turn and keeps that of the first
        // Theora stream. Peeking leaves the packet in place for readHeaders.
        ogg_stream_reset_serialno(&stream_, ogg_page_serialno(&page));
        if (ogg_stream_pagein(&stream_, &page) != 0 || ogg_stream_packetpeek(&stream_, &packet) != 1) continue;
        if (packet.bytes >= 7 && std::memcmp(packet.packet, "\x80theora", 7) == 0) return true;
    }
    return false;
}

bool TheoraPlayer::readHeaders() {
    rewind();
    if (!findStream()) return false;
    th_comment comment;
    th_comment_init(&comment);
    th_setup_info* setup = nullptr;
    // Answers 0 for the first packet behind the headers.
    int result = 1;
    // If the file ends early, result stays above 0 and no decoder is made. The first picture's
    // packet is used up here; the rewind in showFirst brings it back.
    for (ogg_packet packet; result > 0 && nextPacket(packet);) result = th_decode_headerin(&info_, &comment, &setup, &packet);
    const bool fits = std::max(info_.frame_width, info_.frame_height) <= longestSide && info_.pic_width > 0 && info_.pic_height > 0;
    if (result == 0 && fits) decoder_ = th_decode_alloc(&info_, setup);
    th_setup_free(setup);
    th_comment_clear(&comment);
    return decoder_;
}

// --- Pictures

bool TheoraPlayer::showFirst() {
    rewind();
    waiting_ = true;
    open_ = decode() == Decoded::Picture;
    if (open_) convert();
    return open_;
}

TheoraPlayer::Decoded TheoraPlayer::decode() {
    ogg_packet packet;
    // After a rewind the headers come by again and are skipped.
    do if (!nextPacket(packet)) return Decoded::End;
    while (th_packet_isheader(&packet));
    ogg_int64_t position = 0;
    // Positive answers, as for a repeated frame, count as pictures too.
    if (th_decode_packetin(decoder_, &packet, &position) < 0) return Decoded::Damaged;
    // The time at which this picture ends, and so when the next one is due.
    due_ = th_granule_time(decoder_, position);
    return Decoded::Picture;
}

void TheoraPlayer::convert() {
    th_ycbcr_buffer planes;
    if (th_decode_ycbcr_out(decoder_, planes) != 0) return;
    // Only a part of what is coded, in blocks of 16, may be meant to be seen.
    const auto corner = [&](const th_img_plane& plane, int columns, int rows) {
        // The offset shrinks with the plane: for 4:2:0, a picture starting at column 16, row 8
        // starts at column 8, row 4 in the colour planes.
        return plane.data + static_cast<ptrdiff_t>(info_.pic_y >> rows) * plane.stride + (info_.pic_x >> columns);
    };
    const int columns = columnShift(info_.pixel_fmt), rows = rowShift(info_.pixel_fmt);
    const int width = GetFrameWidth(), height = GetFrameHeight();
    const std::lock_guard lock(pixelsMutex_);
    writing_ = synchronized_.load();
    pixels_.resize(static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
    converter(info_.pixel_fmt)(corner(planes[0], 0, 0), planes[0].stride, corner(planes[1], columns, rows), planes[1].stride,
                               corner(planes[2], columns, rows), planes[2].stride, pixels_.data(), width * 4, width, height);
    // Counted under the lock, so that number and pixels change together.
    ++frame_;
    writing_ = false;
}

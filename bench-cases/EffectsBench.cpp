/*
 * Makes a two-second video in memory, writes it to the temporary folder and compares playing it
 * through TheoraPlayer with decoding it by direct calls to libogg, libtheora and libyuv. Both
 * sides decode the same bytes, but the player also loads them from the file.
 */
#include "bench-cases/Bench.h"

#include "corvel/effects/TheoraPlayer.h"
#include "engine/files/Files.h"
#include "tools/video-encoder/VideoWriter.h"

#include <libyuv/convert_argb.h>

#include <filesystem>

namespace {

constexpr int width = 1280, height = 720, rate = 25, count = 50;

// Stripes that wander over a quiet ground, as in most videos of a room.
std::string wanderingStripes() {
    VideoWriter writer(width, height, rate);
    std::vector<uint8_t> pixels(width * height * 4);
    for (int frame = 0; frame < count; ++frame) {
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                uint8_t* pixel = &pixels[(y * width + x) * 4];
                const bool moves = y > height / 2;
                // Every value fits its byte: 1279 / 5 is 255 and 719 / 3 is 239.
                pixel[0] = static_cast<uint8_t>(x / 5);
                // Stripes 20 pixels wide switch between 0 and 150 and wander 7 pixels to the left
                // per frame: the edge at x = 20 in frame 0 is at 13 in frame 1.
                pixel[1] = static_cast<uint8_t>(moves ? (x + frame * 7) / 20 % 2 * 150 : y / 3);
                pixel[2] = static_cast<uint8_t>(y / 3);
            }
        writer.add(pixels.data(), frame + 1 == count);
    }
    return writer.file();
}

// The same pictures, with nothing around the decoder.
void decodePlainly(const std::string& file, std::vector<uint8_t>& pixels) {
    ogg_sync_state sync;
    ogg_sync_init(&sync);
    // The whole file goes in at once, so the page loop never has to fetch more.
    std::copy(file.begin(), file.end(), ogg_sync_buffer(&sync, static_cast<long>(file.size())));
    ogg_sync_wrote(&sync, static_cast<long>(file.size()));
    ogg_stream_state stream;
    // The serial number has to be that of the written stream, as libogg refuses pages with
    // another.
    ogg_stream_init(&stream, 1);
    th_info info;
    th_info_init(&info);
    th_comment comment;
    th_comment_init(&comment);
    th_setup_info* setup = nullptr;
    th_dec_ctx* decoder = nullptr;
    for (ogg_page page; ogg_sync_pageout(&sync, &page) == 1;) {
        ogg_stream_pagein(&stream, &page);
        for (ogg_packet packet; ogg_stream_packetout(&stream, &packet) == 1;) {
            // Headers give a positive result and are skipped. The first video packet gives 0,
            // falls through, creates the decoder and is decoded itself; after that the test isn't
            // made again.
            if (!decoder && th_decode_headerin(&info, &comment, &setup, &packet) != 0) continue;
            if (!decoder) decoder = th_decode_alloc(&info, setup);
            th_ycbcr_buffer planes;
            th_decode_packetin(decoder, &packet, nullptr);
            th_decode_ycbcr_out(decoder, planes);
            // Both sides are multiples of 16, Theora's block size (80 x 16 and 45 x 16), so the
            // decoded planes have no border to cut off.
            libyuv::I420ToABGR(planes[0].data, planes[0].stride, planes[1].data, planes[1].stride, planes[2].data, planes[2].stride,
                               pixels.data(), width * 4, width, height);
        }
    }
    th_decode_free(decoder);
    th_setup_free(setup);
    th_comment_clear(&comment);
    th_info_clear(&info);
    ogg_stream_clear(&stream);
    ogg_sync_clear(&sync);
}

const bench::Case video([] {
    const std::string path = (std::filesystem::temp_directory_path() / "bench.ogv").string();
    const std::string file = wanderingStripes();
    engine::Files::get().write(file, path);
    std::vector<uint8_t> pixels(width * height * 4);
    TheoraPlayer player;

    bench::compare("50 video frames of 1280 x 720", 1.3,
        [&] {
            player.load(path);
            // The loop below ends when the player closes the video itself. Each update moves on by
            // 0.04 seconds, one frame at this rate.
            player.play(false);
            while (player.IsOpen()) player.update(1.0f / rate);
            bench::use(player.GetFrameData());
        },
        [&] {
            decodePlainly(file, pixels);
            bench::use(pixels[0]);
        });
    engine::Files::get().remove(path);
});

} // namespace

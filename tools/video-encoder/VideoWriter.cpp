#include "tools/video-encoder/VideoWriter.h"

#include <libyuv/convert.h>

namespace {
ogg_uint32_t wholeBlocks(int length) { return static_cast<ogg_uint32_t>(length + 15) / 16 * 16; }
}

VideoWriter::VideoWriter(int width, int height, int framesPerSecond) {
    th_info_init(&info_);
    info_.pic_width = static_cast<ogg_uint32_t>(width);
    info_.pic_height = static_cast<ogg_uint32_t>(height);
    info_.frame_width = wholeBlocks(width);
    info_.frame_height = wholeBlocks(height);
    info_.fps_numerator = static_cast<ogg_uint32_t>(framesPerSecond);
    info_.fps_denominator = 1;
    info_.pixel_fmt = TH_PF_420;
    info_.quality = 48;
    info_.keyframe_granule_shift = 6;
    encoder_ = th_encode_alloc(&info_);
    ogg_stream_init(&stream_, 1);
    const size_t size = static_cast<size_t>(info_.frame_width) * info_.frame_height;
    for (auto& plane : planes_) plane.resize(&plane == planes_ ? size : size / 4);

    th_comment comment;
    th_comment_init(&comment);
    for (ogg_packet packet; th_encode_flushheader(encoder_, &comment, &packet) > 0;) {
        ogg_stream_packetin(&stream_, &packet);
        // The first header stands alone, by which players know the stream.
        if (packet.b_o_s) write(ogg_stream_flush);
    }
    write(ogg_stream_flush);
    th_comment_clear(&comment);
}

VideoWriter::~VideoWriter() {
    ogg_stream_clear(&stream_);
    th_encode_free(encoder_);
    th_info_clear(&info_);
}

void VideoWriter::add(const uint8_t* pixels, bool last) {
    const int width = static_cast<int>(info_.frame_width), height = static_cast<int>(info_.frame_height);
    th_ycbcr_buffer picture{{width, height, width, planes_[0].data()},
                            {width / 2, height / 2, width / 2, planes_[1].data()},
                            {width / 2, height / 2, width / 2, planes_[2].data()}};
    const int shownWidth = static_cast<int>(info_.pic_width), shownHeight = static_cast<int>(info_.pic_height);
    libyuv::ABGRToI420(pixels, shownWidth * 4, picture[0].data, width, picture[1].data, width / 2, picture[2].data, width / 2, shownWidth, shownHeight);
    th_encode_ycbcr_in(encoder_, picture);
    for (ogg_packet packet; th_encode_packetout(encoder_, last, &packet) > 0;) ogg_stream_packetin(&stream_, &packet);
    write(last ? ogg_stream_flush : ogg_stream_pageout);
}

void VideoWriter::write(int (*next)(ogg_stream_state*, ogg_page*)) {
    for (ogg_page page; next(&stream_, &page);) {
        file_.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
        file_.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
    }
}

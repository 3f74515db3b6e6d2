#pragma once

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <span>
#include <string>
#include <vector>

// An Ogg Vorbis file of one or more channels, all of the same length.
inline std::string oggVorbis(std::span<const std::vector<float>> channels, int frequency, float quality) {
    std::string file;
    vorbis_info info;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, static_cast<long>(channels.size()), frequency, quality);
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    const auto write = [&](int (*next)(ogg_stream_state*, ogg_page*)) {
        for (ogg_page page; next(&stream, &page);) {
            file.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
            file.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
        }
    };
    ogg_packet headers[3];
    vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
    for (ogg_packet& header : headers) ogg_stream_packetin(&stream, &header);
    write(ogg_stream_flush);

    constexpr size_t portion = 4096;
    const size_t length = channels[0].size();
    for (size_t at = 0; at <= length; at += portion) {
        // The last portion may be empty, which ends the file.
        const size_t count = std::min(portion, length - at);
        float** const buffer = vorbis_analysis_buffer(&state, portion);
        for (size_t channel = 0; channel < channels.size(); ++channel) std::copy_n(channels[channel].begin() + static_cast<std::ptrdiff_t>(at), count, buffer[channel]);
        vorbis_analysis_wrote(&state, static_cast<int>(count));
        if (count > 0 && count < portion) vorbis_analysis_wrote(&state, 0);
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);) ogg_stream_packetin(&stream, &packet);
        }
        write(at + count < length ? ogg_stream_pageout : ogg_stream_flush);
    }

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}

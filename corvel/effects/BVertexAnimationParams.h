#pragma once

#include "engine/core/Geometry.h"

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

// A textured mesh that was baked frame by frame. Artists export it as XML, which is compiled into a ".vao" file once.
class BVertexAnimationParams {
public:
    struct VertexStr {
        engine::Vec3 position, normal;
        engine::Vec2 texCoord;
    };
    using Face = std::array<VertexStr, 3>;
    // A point that other nodes can be hung on.
    struct MarkerPoint {
        engine::Vec3 position; // z tells which marker it is
        float rotation = 0;    // in degrees
        int getId() const;
    };

    std::string textureName; // without folder and ending
    int fps = 0;
    int framesCount = 0;
    int facesCount = 0;   // in each frame
    int markersCount = 0; // in each frame
    bool hasNormals = false;
    engine::Vec2 center;
    engine::Size size;
    std::vector<float> alphas;        // one a frame
    std::vector<Face> faces;          // frame after frame, in drawing order
    std::vector<MarkerPoint> markers; // frame after frame

    // Whether the file is a vertex animation in its XML form.
    static bool isXmlVao(std::string path);
    // What a ".vao" file states as its checksum, 0 where there is none. Compiling leaves it at 0 and loading doesn't ask.
    static uint32_t GetCrcFromVao(const std::string& path);
    // Whether nobody would see a difference between the two.
    static bool IsFramesSimilar(std::span<const Face> first, std::span<const Face> second);

    // All three answer false, with a log line, for what is missing or damaged, and leave nothing half done.
    bool LoadBVertexAnimationFromBinFile(const std::string& path);
    bool ParseXMLBVertexAnimation(const std::string& path);
    // Writes the ".vao" file beside its source.
    static bool CompileBVertexAnimation(const std::string& path);
};

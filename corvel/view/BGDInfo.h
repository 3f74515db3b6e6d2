#pragma once

#include "corvel/value/BValue.h"

#include <map>
#include <string>
#include <vector>

// The records that view files are read into and nodes are built from. All are plain values.

// Parameter values by the adapter that owns them (its int type id), then by parameter id.
using BGDParams = std::map<int, std::map<int, BValue>>;

struct sGraphNode {
    int id = 0;
    std::string strId;
    float weight = 0;
    int layer = 0;
    engine::Vec2 pos;        // inside the owner node; worked out, never stored
    engine::Vec2 percentPos; // as a fraction of the owner node's content size
    std::vector<int> links;
};

struct sGraphInfo {
    int topId = -1; // the highest id handed out so far
    std::string name;
    std::map<int, sGraphNode> nodes;
};

enum eShaderUniType { INT_UNI, FLOAT_UNI, VEC2_UNI, VEC3_UNI, VEC4_UNI, MAT4_UNI, TEX_UNI };

struct sShaderUniInfo {
    eShaderUniType type = INT_UNI;
    BValue value;
    virtual ~sShaderUniInfo() = default;
    sShaderUniInfo() = default;
    sShaderUniInfo(eShaderUniType t, BValue v) : type(t), value(std::move(v)) {}
    sShaderUniInfo(const sShaderUniInfo&) = default;
    sShaderUniInfo(sShaderUniInfo&&) = default;
    sShaderUniInfo& operator=(const sShaderUniInfo&) = default;
    sShaderUniInfo& operator=(sShaderUniInfo&&) = default;
};

struct sShaderProgramInfo {
    std::string vert, frag; // ids in the shader registry
    std::map<std::string, sShaderUniInfo> uniforms;
    std::string post; // tells variants of one program apart
    bool enabled = false;
    sShaderProgramInfo() = default;
    sShaderProgramInfo(const sShaderProgramInfo&) = default;
    sShaderProgramInfo(sShaderProgramInfo&&) = default;
    sShaderProgramInfo& operator=(const sShaderProgramInfo&) = default;
    sShaderProgramInfo& operator=(sShaderProgramInfo&&) = default;
    virtual ~sShaderProgramInfo() = default;
};

struct sBGDActionInfo {
    int actId = -1;
    int sizeMode = 0;
    int earsMode = 0;
    int actionType = 0;
    int intTypeId = 0;
    std::string strId;
    BGDParams params;
    int outLink = -1;         // the action of the track that takes this one
    std::vector<int> inLinks; // those that this one takes, in order
    int inLinksCount = 0;
};
using BGDTrack = std::map<int, sBGDActionInfo>;

struct sBGDNodeConstructInfo {
    BGDParams params;
    // By string type id: parameters of types that had no adapter when they were read.
    std::map<std::string, BValue> rawParams;
};

struct sBGDNodeInfo;

struct sBGDChildrenInfo {
    std::map<std::string, sBGDNodeInfo> nodes;
    std::string path; // the file that holds them, where it isn't the view's own
};

using BGDPoly = std::vector<engine::Vec2>;

struct sBGDNodeInfo : sBGDNodeConstructInfo {
    int typeId = 0;
    int intTypeId = 0;
    std::string stringTypeId;
    std::string skinId;
    std::string name;
    std::string customId;
    BValue creation;
    sBGDChildrenInfo children;
    std::map<std::string, sBGDChildrenInfo> skins;
    std::map<std::string, BGDPoly> polies; // points as fractions of the content size
    std::map<std::string, sGraphInfo> graphs;
    std::map<std::string, BGDTrack> tracks;
    sShaderProgramInfo shader;
};

struct sBGDViewInfo {
    sBGDNodeInfo nodeInfo;
    std::string viewId;
    std::string fileName; // relative to the folder that views are saved into
    std::string resFileName;
};

#pragma once

#include "corvel/view/BGDInfo.h"

#include <rapidjson/document.h>

namespace engine {
class Node;
}

// View files: the JSON form of the view records, and of the values in them.
class BGDManagerHelper {
public:
    using Json = rapidjson::Value;
    using Allocator = rapidjson::Document::AllocatorType;

    // The children of a node for a skin: the skin's own, or those that belong to none.
    static const sBGDChildrenInfo& getChildrenInfo(const sBGDNodeInfo& info, const std::string& skin);
    static sBGDChildrenInfo& getChildrenInfoEditable(sBGDNodeInfo& info, const std::string& skin);

    // Text of a file as JSON, cut after its last brace; false where it is none.
    static bool parseText(const std::string& text, rapidjson::Document& document);
    // A member; null where there is none, or no object.
    static const Json* find(const Json& object, const char* name);
    // With four blanks a level.
    static std::string fileTextOf(const Json& json);

    static void writeBValueToRapidObject(Json& json, Allocator& allocator, const BValue& value);
    static void writeBValueToRapidObjectMap(Json& object, Allocator& allocator, const std::string& name, const BValue& value);
    static void parseBValueFromRapidObject(const Json& json, BValue& value);

    static void writeBGDViewInfo(Json& json, Allocator& allocator, const sBGDViewInfo& info);
    static void parseBGDViewInfo(const Json& json, sBGDViewInfo& info);
    static void writeBGDNodeInfo(Json& json, Allocator& allocator, const sBGDNodeInfo& info);
    static void parseBGDNodeInfo(const Json& json, sBGDNodeInfo& info);
    static void writeBGDChildrenInfo(Json& json, Allocator& allocator, const sBGDChildrenInfo& info);
    static void parseBGDChildrenInfo(const Json& json, sBGDChildrenInfo& info);
    static void writeBGDNodeConstructInfo(Json& json, Allocator& allocator, const sBGDNodeConstructInfo& info);
    static void parseBGDNodeConstructInfo(const Json& json, sBGDNodeConstructInfo& info);
    // Parameters without a node around them, as label configurations store them.
    static void writeBGDNodeParamsMap(Json& json, Allocator& allocator, const BGDParams& params);
    static void parseBGDNodeParamsMap(const Json& json, BGDParams& params);
    static void writeBGDNodeActionTracksMap(Json& json, Allocator& allocator, const std::map<std::string, BGDTrack>& tracks);
    static void parseBGDNodeActionTracksMap(const Json& json, std::map<std::string, BGDTrack>& tracks);
    static void writeBGDNodeShaderInfo(Json& json, Allocator& allocator, const sShaderProgramInfo& info);
    static void parseBGDNodeShaderInfo(const Json& json, sShaderProgramInfo& info);

    // --- From live nodes back into their descriptions. Values equal to their defaults are left out.
    // Takes the parameters that files store, or those that another node would take over.
    static void gatherNodeInfo(engine::Node* node, sBGDNodeInfo* info, bool crossTarget);
    // Also the children, of the skin or of none, that the description knows.
    static void gatherNodeInfoWithChildren(engine::Node* node, sBGDNodeInfo* info, const std::string& skin);

    // --- Texts by key in a file of lines: key, tab, value. Grouped, keys with the same value share a line.
    static void writeStringMapToTSVFile(const std::string& path, const std::map<std::string, std::string>& strings, bool grouped);
    static void parseTSVFileToStringMap(const std::string& path, std::map<std::string, std::string>& strings);
};

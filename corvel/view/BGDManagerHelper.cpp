/*
 * Turns view descriptions into RapidJSON documents and back, from whole views down to single
 * values. Writers and readers come in pairs that agree on member names, and at the bottom they
 * meet in writeBValueToRapidObject and parseBValueFromRapidObject. Types and parameters go by name
 * in the file and by int id in memory, so the adapters must be registered with the game's view
 * manager before either direction runs. Much that is empty isn't written, and a missing member
 * usually leaves its target alone, so reading into a filled record merges.
 */
#include "corvel/view/BGDManagerHelper.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"

#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include <cmath>

using Json = BGDManagerHelper::Json;
using Allocator = BGDManagerHelper::Allocator;

namespace {

BGDManager& views() { return *BGameManager::getInstance()->getBGDManager(); }

// Given the allocator, RapidJSON copies the text, so the document may outlive the string. The
// explicit length keeps zero characters inside it.
Json copied(const std::string& text, Allocator& allocator) {
    return Json(text.data(), static_cast<rapidjson::SizeType>(text.size()), allocator);
}

std::string textOf(const Json& json) { return {json.GetString(), json.GetStringLength()}; }

// RapidJSON moves the value in and leaves the caller's variable null. It doesn't look for an
// earlier member of that name, so adding one twice gives two.
void add(Json& object, Allocator& allocator, const std::string& name, Json& value) {
    object.AddMember(copied(name, allocator), value, allocator);
}

constexpr auto find = &BGDManagerHelper::find;

const Json* findObject(const Json& object, const char* name) {
    const Json* member = find(object, name);
    return member && member->IsObject() ? member : nullptr;
}

BValue read(const Json& json) {
    BValue value;
    BGDManagerHelper::parseBValueFromRapidObject(json, value);
    return value;
}

// Reads a member, if it is there, as the text of whatever it holds.
void readText(const Json& object, const char* name, std::string& target) {
    // A missing member leaves the target as it was, which keeps earlier values when a record is
    // read again. Anything but a string, such as an id given as a number, goes through BValue to
    // become text.
    const Json* member = find(object, name);
    if (member) target = member->IsString() ? textOf(*member) : read(*member).getString();
}

// How the kind of a map shows in the names of its members.
struct MapMarks {
    BValue::Type type;
    size_t length; // of the mark
};

// The first name speaks for the whole map, since the writer marks all names of a map alike. "5^"
// means INT_MAP with a mark of 1, "5^&" INT_UNORDERED_MAP with 2, "size&" UNORDERED_MAP with 1 and
// "size" a plain MAP with 0. The "&" stands last, so it comes off before the "^" is looked for.
MapMarks marksOf(std::string_view firstName) {
    const bool hash = firstName.ends_with('&');
    if (hash) firstName.remove_suffix(1);
    const bool whole = firstName.ends_with('^');
    if (whole) return {hash ? BValue::INT_UNORDERED_MAP : BValue::INT_MAP, hash ? 2u : 1u};
    return {hash ? BValue::UNORDERED_MAP : BValue::MAP, hash ? 1u : 0u};
}

template <class Map, class Name> void writeMap(Json& json, Allocator& allocator, const Map& map, Name&& name) {
    json.SetObject();
    for (const auto& [key, value] : map) BGDManagerHelper::writeBValueToRapidObjectMap(json, allocator, name(key), value);
}

void readMap(const Json& json, BValue& value) {
    // Without a member there is no mark to read, so an empty map of whatever kind comes back as a
    // plain MAP.
    const MapMarks marks = json.MemberCount() ? marksOf(textOf(json.MemberBegin()->name)) : MapMarks{BValue::MAP, 0};
    value.clearWithType(marks.type);
    for (const auto& member : json.GetObject()) {
        std::string key = textOf(member.name);
        key.resize(key.size() - std::min(key.size(), marks.length));
        const auto number = [&] { return BValue(key).getInt(); };
        BValue& entry = marks.type == BValue::MAP             ? value.getValueMap()[key]
                        : marks.type == BValue::UNORDERED_MAP ? value.getValueUnMap()[key]
                        : marks.type == BValue::INT_MAP       ? value.getValueIntMap()[number()]
                                                              : value.getValueIntUnMap()[number()];
        BGDManagerHelper::parseBValueFromRapidObject(member.value, entry);
    }
}

// Parameters of one adapter, of nodes or of actions, by their names.
template <class Adapter> Json writeParams(Adapter& adapter, const std::map<int, BValue>& params, Allocator& allocator) {
    Json json(rapidjson::kObjectType);
    for (const auto& [id, value] : params) BGDManagerHelper::writeBValueToRapidObjectMap(json, allocator, adapter.getParamStringFromKey(id), value);
    return json;
}

template <class Adapter> void readParams(Adapter& adapter, const Json& json, std::map<int, BValue>& params) {
    for (const auto& member : json.GetObject()) {
        // The adapter turns names into its own ids, the reverse of getParamStringFromKey in
        // writeParams, so files don't depend on the numbers.
        const int id = adapter.getParamKeyFromString(textOf(member.name));
        BGDManagerHelper::parseBValueFromRapidObject(member.value, params[id]);
    }
}

// The manager answers an unknown type with the error-node adapter. Here that would file parameters
// under the wrong type, so it counts as no adapter.
NAdapter* known(NAdapter* adapter) { return adapter && adapter->getTypeID() != NT_ERROR_NODE ? adapter : nullptr; }
// An id from NT_CUSTOM up is looked up among the game's adapters by the id itself, a smaller one
// among the built-in ones.
NAdapter* adapterOf(int intTypeId) { return known(views().getAdapter(BGDHelper::getNodeTypeID(intTypeId), intTypeId)); }

// --- Polygons and graphs

void writePolies(Json& json, Allocator& allocator, const std::map<std::string, BGDPoly>& polies) {
    Json object(rapidjson::kObjectType);
    for (const auto& [name, poly] : polies) {
        Json text = copied(BCommonHelper::getStringFromPoly(poly), allocator);
        add(object, allocator, name, text);
    }
    add(json, allocator, "polies", object);
}

void readPolies(const Json& json, std::map<std::string, BGDPoly>& polies) {
    // Emptied first, so polygons that the member no longer lists are gone after a second reading.
    polies.clear();
    for (const auto& member : json.GetObject())
        if (member.value.IsString()) polies[textOf(member.name)] = BCommonHelper::getPolyFromString(textOf(member.value));
}

void writeGraphs(Json& json, Allocator& allocator, const std::map<std::string, sGraphInfo>& graphs) {
    Json object(rapidjson::kObjectType);
    for (const auto& [name, graph] : graphs) {
        Json graphJson(rapidjson::kObjectType), nodes(rapidjson::kObjectType);
        for (const auto& [id, node] : graph.nodes) {
            Json nodeJson(rapidjson::kObjectType);
            // Only the fractions are written. The position inside the owner follows from them and
            // its content size, so it has to be worked out again after reading.
            const std::pair<const char*, BValue> members[] = {{"str_id", node.strId}, {"weight", node.weight}, {"layer", node.layer},
                                                              {"pos_x", node.percentPos.x}, {"pos_y", node.percentPos.y}};
            for (const auto& [key, value] : members) BGDManagerHelper::writeBValueToRapidObjectMap(nodeJson, allocator, key, value);
            const BValue::Vector links(node.links.begin(), node.links.end());
            if (!links.empty()) BGDManagerHelper::writeBValueToRapidObjectMap(nodeJson, allocator, "links", links);
            add(nodes, allocator, std::to_string(id), nodeJson);
        }
        BGDManagerHelper::writeBValueToRapidObjectMap(graphJson, allocator, "top_id", graph.topId);
        add(graphJson, allocator, "nodes", nodes);
        add(object, allocator, name, graphJson);
    }
    add(json, allocator, "graphs", object);
}

void readGraphNode(const Json& json, sGraphNode& node) {
    readText(json, "str_id", node.strId);
    if (const Json* member = find(json, "weight")) node.weight = read(*member).getFloat();
    if (const Json* member = find(json, "layer")) node.layer = read(*member).getInt();
    if (const Json* member = find(json, "pos_x")) node.percentPos.x = read(*member).getFloat();
    if (const Json* member = find(json, "pos_y")) node.percentPos.y = read(*member).getFloat();
    // Links are appended below, which gives no doubles on a second reading because readGraphs has
    // emptied the graphs before.
    const Json* links = find(json, "links");
    if (!links || !links->IsArray()) return;
    for (const auto& link : links->GetArray())
        if (link.IsNumber()) node.links.push_back(read(link).getInt());
}

void readGraphs(const Json& json, std::map<std::string, sGraphInfo>& graphs) {
    graphs.clear();
    for (const auto& member : json.GetObject()) {
        if (!member.value.IsObject()) continue;
        sGraphInfo& graph = graphs[textOf(member.name)];
        graph.name = textOf(member.name);
        if (const Json* topId = find(member.value, "top_id")) graph.topId = read(*topId).getInt();
        const Json* nodes = findObject(member.value, "nodes");
        if (!nodes) continue;
        for (const auto& node : nodes->GetObject()) {
            const int id = BValue(textOf(node.name)).getInt();
            // The member's name decides the id. A node whose value is no object is still made,
            // with default members.
            graph.nodes[id].id = id;
            if (node.value.IsObject()) readGraphNode(node.value, graph.nodes[id]);
        }
    }
}

// --- Actions

Json writeAction(int id, const sBGDActionInfo& info, Allocator& allocator) {
    // actionType is left out, since readAction works it out from int_id again.
    const BValue members(BValue::Map{{"act_id", id}, {"il", BValue::Vector(info.inLinks.begin(), info.inLinks.end())}, {"ilc", info.inLinksCount},
                                     {"int_id", info.intTypeId}, {"ol", info.outLink}, {"str_id", info.strId}});
    Json json;
    BGDManagerHelper::writeBValueToRapidObject(json, allocator, members);
    if (info.params.empty()) return json;
    Json params(rapidjson::kObjectType);
    for (const auto& [type, values] : info.params) {
        AAdapter* adapter = views().getActionAdapter(BGDHelper::getActionTypeID(type), type);
        if (!adapter) continue;
        Json written = writeParams(*adapter, values, allocator);
        add(params, allocator, adapter->getStringTypeID(), written);
    }
    add(json, allocator, "params", params);
    return json;
}

void readAction(const Json& json, BGDTrack& track) {
    const Json* actId = json.IsObject() ? find(json, "act_id") : nullptr;
    if (!actId) return;
    const int id = read(*actId).getInt();
    // The id comes from act_id and not from the place in the array. Inputs are appended further
    // down, so an action that is already in the track would get its inputs twice.
    sBGDActionInfo& info = track[id];
    info.actId = id;
    if (const Json* member = find(json, "int_id")) {
        info.intTypeId = read(*member).getInt();
        // The raw id is kept beside the capped one: whatever lies from AT_CUSTOM up gives
        // AT_CUSTOM here, and only intTypeId tells such types apart.
        info.actionType = BGDHelper::getActionTypeID(info.intTypeId);
    }
    readText(json, "str_id", info.strId);
    // A name alone will do.
    if (AAdapter* adapter = info.intTypeId == 0 ? views().getActionAdapter(info.strId) : nullptr) {
        info.intTypeId = adapter->getIntTypeID();
        info.actionType = adapter->getTypeID();
    }
    if (const Json* member = find(json, "ol")) info.outLink = read(*member).getInt();
    if (const Json* member = find(json, "ilc")) info.inLinksCount = read(*member).getInt();
    if (const Json* links = find(json, "il"); links && links->IsArray())
        for (const auto& link : links->GetArray()) info.inLinks.push_back(read(link).getInt());
    const Json* params = findObject(json, "params");
    if (!params) return;
    for (const auto& member : params->GetObject()) {
        AAdapter* adapter = views().getActionAdapter(textOf(member.name));
        if (adapter && member.value.IsObject()) readParams(*adapter, member.value, info.params[adapter->getIntTypeID()]);
    }
}

} // namespace

const sBGDChildrenInfo& BGDManagerHelper::getChildrenInfo(const sBGDNodeInfo& info, const std::string& skin) {
    // An empty skin id and an unknown one both end at end(), which stands for the node's plain
    // children.
    const auto found = skin.empty() ? info.skins.end() : info.skins.find(skin);
    return found == info.skins.end() ? info.children : found->second;
}

sBGDChildrenInfo& BGDManagerHelper::getChildrenInfoEditable(sBGDNodeInfo& info, const std::string& skin) {
    // The cast is allowed because the record came in as non-const. This way both versions share
    // one rule for choosing the children.
    return const_cast<sBGDChildrenInfo&>(getChildrenInfo(info, skin));
}

namespace {

// Builds a document while it is read, but not one that only nests: files come from downloads too, and it would
// exhaust the stack of all who walk it.
class BoundedBuilder {
public:
    using Ch = char;
    explicit BoundedBuilder(rapidjson::Document& document) : document_(document) {}

    // The depth is counted before the document hears of the bracket, and a false makes the reader
    // stop with an error. Objects and arrays count alike: 500 may be open at once, and the 501st
    // ends the reading.
    bool StartObject() { return enter() && document_.StartObject(); }
    bool EndObject(rapidjson::SizeType count) { return leave() && document_.EndObject(count); }
    bool StartArray() { return enter() && document_.StartArray(); }
    bool EndArray(rapidjson::SizeType count) { return leave() && document_.EndArray(count); }
    bool Key(const char* text, rapidjson::SizeType length, bool copy) { return document_.Key(text, length, copy); }
    bool String(const char* text, rapidjson::SizeType length, bool copy) { return document_.String(text, length, copy); }
    // The reader calls this only when told to keep numbers as text, which parseText doesn't do,
    // but a handler must have it.
    bool RawNumber(const char* text, rapidjson::SizeType length, bool copy) { return document_.RawNumber(text, length, copy); }
    bool Null() { return document_.Null(); }
    bool Bool(bool value) { return document_.Bool(value); }
    bool Int(int value) { return document_.Int(value); }
    bool Uint(unsigned value) { return document_.Uint(value); }
    bool Int64(int64_t value) { return document_.Int64(value); }
    bool Uint64(uint64_t value) { return document_.Uint64(value); }
    bool Double(double value) { return document_.Double(value); }

private:
    static constexpr int deepest = 500;
    bool enter() { return ++depth_ <= deepest; }
    bool leave() { return --depth_ >= 0; }

    rapidjson::Document& document_;
    int depth_ = 0;
};

} // namespace

bool BGDManagerHelper::parseText(const std::string& text, rapidjson::Document& document) {
    // What follows the last brace is cut off, as the reader would take it for an error: of
    // {"a":1}## only {"a":1} is parsed. Text without a closing brace can't hold an object.
    const size_t end = text.rfind('}');
    if (end == std::string::npos) return false;
    // Populate returns the document and not the outcome, and after a failure the document keeps
    // its former content. IsObject alone could therefore be true for an old one.
    bool sound = false;
    const auto read = [&](rapidjson::Document& target) {
        rapidjson::MemoryStream stream(text.data(), end + 1);
        // Skips a UTF-8 byte order mark, which the reader would refuse as the start of a value.
        rapidjson::EncodedInputStream<rapidjson::UTF8<>, rapidjson::MemoryStream> input(stream);
        BoundedBuilder builder(target);
        sound = !rapidjson::Reader().Parse(input, builder).IsError();
        return sound;
    };
    document.Populate(read);
    return sound && document.IsObject();
}

const Json* BGDManagerHelper::find(const Json& object, const char* name) {
    if (!object.IsObject()) return nullptr;
    const auto member = object.FindMember(name);
    return member == object.MemberEnd() ? nullptr : &member->value;
}

std::string BGDManagerHelper::fileTextOf(const Json& json) {
    rapidjson::StringBuffer buffer;
    rapidjson::PrettyWriter writer(buffer);
    json.Accept(writer);
    return {buffer.GetString(), buffer.GetSize()};
}

// --- Values

void BGDManagerHelper::writeBValueToRapidObject(Json& json, Allocator& allocator, const BValue& value) {
    // Kinds without a case, and numbers that aren't finite, leave json untouched, which makes them
    // null in a fresh one.
    switch (value.getType()) {
    case BValue::BYTE:
    case BValue::INT: json.SetInt(value.getInt()); break;
    // Both kinds go through float, and the reader uses GetFloat in turn. RapidJSON writes a whole
    // double with its point, 2.0 and not 2, so it comes back as a float and not as an int.
    case BValue::FLOAT:
    case BValue::DOUBLE:
        if (std::isfinite(value.getFloat())) json.SetDouble(value.getFloat()); // a file would end at any other
        break;
    case BValue::BOOL: json.SetBool(value.getBool()); break;
    case BValue::STRING: json = copied(value.getString(), allocator); break;
    case BValue::VECTOR:
        json.SetArray();
        for (const BValue& element : value.getValueVector()) {
            Json item;
            writeBValueToRapidObject(item, allocator, element);
            json.PushBack(item, allocator);
        }
        break;
    case BValue::MAP: writeMap(json, allocator, value.getValueMap(), [](const std::string& key) { return key; }); break;
    case BValue::UNORDERED_MAP: writeMap(json, allocator, value.getValueUnMap(), [](const std::string& key) { return key + "&"; }); break;
    case BValue::INT_MAP: writeMap(json, allocator, value.getValueIntMap(), [](int key) { return std::to_string(key) + "^"; }); break;
    case BValue::INT_UNORDERED_MAP: writeMap(json, allocator, value.getValueIntUnMap(), [](int key) { return std::to_string(key) + "^&"; }); break;
    default: break; // not carried
    }
}

// The target must be an object already and the name new to it, as add doesn't replace a member.
void BGDManagerHelper::writeBValueToRapidObjectMap(Json& object, Allocator& allocator, const std::string& name, const BValue& value) {
    Json json;
    writeBValueToRapidObject(json, allocator, value);
    add(object, allocator, name, json);
}

// The kind of the JSON decides the kind of the value, whatever it held before. Null matches no
// branch and leaves the value as it was.
void BGDManagerHelper::parseBValueFromRapidObject(const Json& json, BValue& value) {
    if (json.IsObject()) return readMap(json, value);
    if (json.IsArray()) {
        // Emptied first, or reading over an old list would append to it.
        value.clearWithType(BValue::VECTOR);
        value.getValueVector().reserve(json.Size());
        for (const auto& item : json.GetArray()) parseBValueFromRapidObject(item, value.getValueVector().emplace_back());
    } else if (json.IsString()) {
        value = textOf(json);
    } else if (json.IsBool()) {
        value = json.GetBool();
    } else if (json.IsDouble()) {
        value = json.GetFloat();
    } else if (json.IsNumber()) {
        // Numbers beyond int keep their low 32 bits: 4294967295, the unsigned form of -1, becomes
        // -1. Negative numbers aren't Uint64 and come in through Int64.
        value = static_cast<int>(json.IsUint64() ? json.GetUint64() : static_cast<uint64_t>(json.GetInt64()));
    }
}

// --- Views and nodes

void BGDManagerHelper::writeBGDViewInfo(Json& json, Allocator& allocator, const sBGDViewInfo& info) {
    // The root node's members go into this same object beside view_id, which works because
    // writeBGDNodeInfo doesn't reset what is an object already.
    json.SetObject();
    writeBValueToRapidObjectMap(json, allocator, "view_id", info.viewId);
    if (!info.resFileName.empty()) writeBValueToRapidObjectMap(json, allocator, "res_file_name", info.resFileName);
    writeBGDNodeInfo(json, allocator, info.nodeInfo);
}

void BGDManagerHelper::parseBGDViewInfo(const Json& json, sBGDViewInfo& info) {
    if (!json.IsObject()) return;
    readText(json, "view_id", info.viewId);
    readText(json, "res_file_name", info.resFileName);
    parseBGDNodeInfo(json, info.nodeInfo);
    // Set after the node is read, as a view's root has this type whatever its type_id says. The
    // member must still be there, since parseBGDNodeInfo reads nothing without it.
    info.nodeInfo.typeId = info.nodeInfo.intTypeId = NT_BGD_VIEW;
    info.nodeInfo.name = info.viewId;
}

void BGDManagerHelper::writeBGDNodeInfo(Json& json, Allocator& allocator, const sBGDNodeInfo& info) {
    if (!json.IsObject()) json.SetObject();
    // The adapter's name wins over the one that was read. Without an adapter that text is written
    // again, so a node of an unknown type keeps its type through loading and saving.
    const NAdapter* adapter = known(views().getAdapter(static_cast<eNodeType>(info.typeId), info.intTypeId));
    const std::pair<const char*, std::string> names[] = {{"type_id", adapter ? adapter->getStringTypeID() : info.stringTypeId},
                                                         {"skin_id", info.skinId}, {"name", info.name}, {"custom_id", info.customId}};
    for (const auto& [key, text] : names)
        if (!text.empty()) writeBValueToRapidObjectMap(json, allocator, key, text);
    if (!info.creation.checkType(BValue::NONE)) writeBValueToRapidObjectMap(json, allocator, "creation", info.creation);
    if (!info.polies.empty()) writePolies(json, allocator, info.polies);
    if (!info.graphs.empty()) writeGraphs(json, allocator, info.graphs);
    writeBGDNodeActionTracksMap(json, allocator, info.tracks);
    writeBGDNodeShaderInfo(json, allocator, info.shader);
    writeBGDNodeConstructInfo(json, allocator, info);
    if (!info.children.nodes.empty()) writeBGDChildrenInfo(json, allocator, info.children);
    if (info.skins.empty()) return;

    Json skins(rapidjson::kObjectType);
    for (const auto& [id, children] : info.skins) {
        Json skin(rapidjson::kObjectType);
        writeBGDChildrenInfo(skin, allocator, children);
        add(skins, allocator, id, skin);
    }
    add(json, allocator, "skins", skins);
}

void BGDManagerHelper::parseBGDNodeInfo(const Json& json, sBGDNodeInfo& info) {
    const Json* type = json.IsObject() ? find(json, "type_id") : nullptr;
    // A node without a type is ignored as a whole, children included.
    if (!type) return;
    info.stringTypeId = read(*type).getString();
    // For an unknown type both ids keep their former values, 0 in a new record, and only the text
    // tells what the node was.
    if (const NAdapter* adapter = known(views().getAdapter(info.stringTypeId))) {
        info.typeId = adapter->getTypeID();
        info.intTypeId = adapter->getIntTypeID();
    }
    readText(json, "skin_id", info.skinId);
    readText(json, "name", info.name);
    readText(json, "custom_id", info.customId);
    if (const Json* member = find(json, "creation")) parseBValueFromRapidObject(*member, info.creation);
    if (const Json* member = findObject(json, "polies")) readPolies(*member, info.polies);
    if (const Json* member = findObject(json, "graphs")) readGraphs(*member, info.graphs);
    if (const Json* member = findObject(json, "tracks")) {
        // Read over what is there, each action would take its inputs twice.
        info.tracks.clear();
        parseBGDNodeActionTracksMap(*member, info.tracks);
    }
    if (const Json* member = findObject(json, "shader")) parseBGDNodeShaderInfo(*member, info.shader);
    if (const Json* member = findObject(json, "params")) parseBGDNodeConstructInfo(*member, info);
    if (const Json* member = findObject(json, "children")) parseBGDChildrenInfo(*member, info.children);
    const Json* skins = findObject(json, "skins");
    if (!skins) return;
    for (const auto& member : skins->GetObject()) {
        // Made even where the member holds no children, so that the record knows the skin's id.
        sBGDChildrenInfo& skin = info.skins[textOf(member.name)];
        const Json* children = member.value.IsObject() ? findObject(member.value, "children") : nullptr;
        if (children) parseBGDChildrenInfo(*children, skin);
    }
}

// Puts the nodes by name under "nodes", perhaps a "path" beside them, and all of it into a member
// "children". The same form serves a node, a skin inside it and a skin's own file.
void BGDManagerHelper::writeBGDChildrenInfo(Json& json, Allocator& allocator, const sBGDChildrenInfo& info) {
    Json children(rapidjson::kObjectType), nodes(rapidjson::kObjectType);
    for (const auto& [name, node] : info.nodes) {
        Json nodeJson(rapidjson::kObjectType);
        writeBGDNodeInfo(nodeJson, allocator, node);
        add(nodes, allocator, name, nodeJson);
    }
    add(children, allocator, "nodes", nodes);
    // Nodes in memory are written in full and without the path, so a loaded skin that is saved
    // this way becomes part of the view's own file.
    if (info.nodes.empty() && !info.path.empty()) writeBValueToRapidObjectMap(children, allocator, "path", info.path);
    add(json, allocator, "children", children);
}

// Takes what lies inside the member "children". Nodes are merged by name: known ones are read
// over, and those that the JSON doesn't list stay.
void BGDManagerHelper::parseBGDChildrenInfo(const Json& json, sBGDChildrenInfo& info) {
    if (!json.IsObject()) return;
    if (const Json* nodes = findObject(json, "nodes"))
        for (const auto& member : nodes->GetObject()) parseBGDNodeInfo(member.value, info.nodes[textOf(member.name)]);
    if (const Json* path = find(json, "path"); path && path->IsString()) info.path = textOf(*path);
}

// --- Parameters

void BGDManagerHelper::writeBGDNodeConstructInfo(Json& json, Allocator& allocator, const sBGDNodeConstructInfo& info) {
    // Comes first, as it makes the params member even where there is nothing to put in, and the
    // lookup below needs that member.
    writeBGDNodeParamsMap(json, allocator, info.params);
    // Types without an adapter go back as they came.
    Json& params = json["params"];
    // The game's types stand in both maps. Those with entries in params have been written by now,
    // and the test for the name keeps their copy from going in as a second member.
    for (const auto& [type, value] : info.rawParams)
        if (!params.HasMember(type.c_str())) writeBValueToRapidObjectMap(params, allocator, type, value);
}

void BGDManagerHelper::parseBGDNodeConstructInfo(const Json& json, sBGDNodeConstructInfo& info) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject()) {
        if (!member.value.IsObject()) continue;
        const std::string type = textOf(member.name);
        NAdapter* adapter = known(views().getAdapter(type));
        if (!adapter) {
            // Kept whole under its name, for writeBGDNodeConstructInfo to give back.
            parseBValueFromRapidObject(member.value, info.rawParams[type]);
            continue;
        }
        readParams(*adapter, member.value, info.params[adapter->getIntTypeID()]);
        if (adapter->getTypeID() != NT_CUSTOM) continue;
        // The game's types keep a copy by name beside.
        BValue& raw = info.rawParams[adapter->getStringTypeID()];
        raw.clearWithType(BValue::MAP);
        for (const auto& param : member.value.GetObject()) parseBValueFromRapidObject(param.value, raw.getValueMap()[textOf(param.name)]);
    }
}

void BGDManagerHelper::writeBGDNodeParamsMap(Json& json, Allocator& allocator, const BGDParams& params) {
    Json object(rapidjson::kObjectType);
    for (const auto& [type, values] : params) {
        NAdapter* adapter = adapterOf(type);
        if (!adapter) continue;
        Json written = writeParams(*adapter, values, allocator);
        add(object, allocator, adapter->getStringTypeID(), written);
    }
    add(json, allocator, "params", object);
}

// Unlike parseBGDNodeConstructInfo, it has no place for types without an adapter and passes them
// over.
void BGDManagerHelper::parseBGDNodeParamsMap(const Json& json, BGDParams& params) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject()) {
        NAdapter* adapter = known(views().getAdapter(textOf(member.name)));
        if (adapter && member.value.IsObject()) readParams(*adapter, member.value, params[adapter->getIntTypeID()]);
    }
}

// --- Tracks and shader

void BGDManagerHelper::writeBGDNodeActionTracksMap(Json& json, Allocator& allocator, const std::map<std::string, BGDTrack>& tracks) {
    if (tracks.empty()) return;
    Json object(rapidjson::kObjectType);
    for (const auto& [name, track] : tracks) {
        Json actions(rapidjson::kArrayType);
        for (const auto& [id, info] : track) actions.PushBack(writeAction(id, info, allocator), allocator);
        add(object, allocator, name, actions);
    }
    add(json, allocator, "tracks", object);
}

// Adds to the tracks that are there. A caller that reads again must empty them first, as
// parseBGDNodeInfo does, since readAction appends inputs.
void BGDManagerHelper::parseBGDNodeActionTracksMap(const Json& json, std::map<std::string, BGDTrack>& tracks) {
    if (!json.IsObject()) return;
    for (const auto& member : json.GetObject()) {
        BGDTrack& track = tracks[textOf(member.name)];
        if (!member.value.IsArray()) continue;
        for (const auto& action : member.value.GetArray()) readAction(action, track);
    }
}

void BGDManagerHelper::writeBGDNodeShaderInfo(Json& json, Allocator& allocator, const sShaderProgramInfo& info) {
    // The flag itself isn't stored: a member that names both vert and frag means enabled when it
    // is read.
    if (!info.enabled) return;
    Json shader(rapidjson::kObjectType);
    writeBValueToRapidObjectMap(shader, allocator, "vert", info.vert);
    writeBValueToRapidObjectMap(shader, allocator, "frag", info.frag);
    if (!info.post.empty()) writeBValueToRapidObjectMap(shader, allocator, "post", info.post);
    if (!info.uniforms.empty()) {
        // Types go as text, so files don't depend on the order of the enum.
        BValue::Map uniforms;
        for (const auto& [name, uniform] : info.uniforms)
            uniforms[name] = BValue::Map{{"t", BGDHelper::getStrFromShaderUniType(uniform.type)}, {"v", uniform.value}};
        writeBValueToRapidObjectMap(shader, allocator, "uni", uniforms);
    }
    add(json, allocator, "shader", shader);
}

void BGDManagerHelper::parseBGDNodeShaderInfo(const Json& json, sShaderProgramInfo& info) {
    if (!json.IsObject()) return;
    const std::pair<const char*, std::string*> texts[] = {{"vert", &info.vert}, {"frag", &info.frag}, {"post", &info.post}};
    for (const auto& [name, target] : texts)
        if (const Json* member = find(json, name); member && member->IsString()) *target = textOf(*member);
    // Raised here and never lowered, so a caller that reuses a record has to reset it first, as
    // loadSingleViewInfo does for a view's root.
    if (!info.vert.empty() && !info.frag.empty()) info.enabled = true;
    const Json* uniforms = findObject(json, "uni");
    if (!uniforms) return;
    for (const auto& member : uniforms->GetObject()) {
        const Json* type = member.value.IsObject() ? find(member.value, "t") : nullptr;
        const Json* value = type ? find(member.value, "v") : nullptr;
        // A uniform needs both its type and its value; without either it is skipped and leaves no
        // entry.
        if (!value || !type->IsString()) continue;
        sShaderUniInfo& uniform = info.uniforms[textOf(member.name)];
        uniform.type = BGDHelper::getShaderUniTypeFromStr(textOf(*type));
        parseBValueFromRapidObject(*value, uniform.value);
    }
}

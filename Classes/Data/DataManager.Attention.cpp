/*
 * Reads two small pieces of a scene's data: a list of ids packed into one text, and the action of
 * an attention point.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Data/JsonFields.h"

// "A|B" gives A and B. An empty piece between two bars is kept, but one after the last bar is not,
// so "A|" gives just A.
std::vector<std::string> DataManager::parseCatcherCustomIDs(std::string_view customID) {
    std::vector<std::string> ids;
    for (size_t end = customID.find('|'); end != std::string_view::npos; end = customID.find('|')) {
        ids.emplace_back(customID.substr(0, end));
        customID.remove_prefix(end + 1);
    }
    if (!customID.empty()) ids.emplace_back(customID);
    return ids;
}

void DataManager::parseAttentionPointAction(const Json& json, sSceneAttentionPoint& point) {
    const Json* id = memberOf(json, "action_id");
    // Asked for when "action_id" is missing, not when it is there with another kind of value.
    if (!id) id = memberOf(json, "bbt_id");
    if (!id || !id->IsString()) return;

    const char* type = textOf(json, "action_type");
    // Without a type the action counts as a black bar text; an unknown word still adds an action,
    // as SAT_UNKNOWN.
    const std::string_view word = type ? type : "BBT";
    point.actions.push_back({word == "BBT"      ? SAT_BLACK_BAR_TEXT
                             : word == "PHOTO"  ? SAT_PHOTO
                             : word == "DIALOG" ? SAT_DIALOG
                                                : SAT_UNKNOWN,
                             id->GetString()});
}

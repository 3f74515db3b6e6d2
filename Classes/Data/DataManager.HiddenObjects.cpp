/*
 * Builds the hidden object data of a scene from the parameters that its description already
 * carries, without reading a file. The scene's own parameters give the objects, and each of its
 * modes gives one template with the objects to use and their sets. The small readers above the
 * method each turn one value into one record, and are passed on for the elements of lists.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"

namespace {

// Fills in what the value tells; the id isn't among it, since it is the key in the map, and the
// caller sets it.
void readObject(const BValue& value, sHiddenObjInfo& object) {
    if (!value.isStringMap()) return;
    const BValue::Map& fields = value.getValueMap();
    readValue(fields, "str_id", object.strID);
    readValue(fields, "pickup_sound_id", object.pickupSoundID);
    readValue(fields, "pickup_sound_ids", object.pickupSoundIDs);
    readValue(fields, "ho_items_silhouettes", object.silhouettes);
}

void readSet(const BValue& value, sTemplateHOSet& set) {
    if (!value.isStringMap()) return;
    const BValue::Map& fields = value.getValueMap();
    readValue(fields, "set_name", set.name);
    readValue(fields, "set_str_id", set.strID);
    readValues(fields, "objects", set.objects, readText);
}

void readRelated(const BValue& value, std::vector<std::string>& objects) {
    if (!value.checkType(BValue::VECTOR)) return;
    const BValue::Vector& names = value.getValueVector();
    // Sized first, so each name lands at the same index as in the data and an earlier, longer list
    // is cut.
    objects.resize(names.size());
    for (size_t i = 0; i < names.size(); ++i) readText(names[i], objects[i]);
}

} // namespace

void DataManager::createHiddenInfo(const sSceneInfo& scene) {
    // Finds or makes the record, so a second call for the same scene writes into the one that is
    // there.
    sHiddenInfo& info = hiddens_[scene.id];
    info.id = scene.id;
    if (const BValue* additional = valueOf(scene.params, "ho_additional_info", BValue::MAP)) info.additionalInfo = *additional;
    if (const BValue* objects = valueOf(scene.params, "object_infos", BValue::MAP)) {
        for (const auto& [id, value] : objects->getValueMap()) {
            sHiddenObjInfo& object = info.objects[id];
            object.id = id;
            readObject(value, object);
        }
    }
    // Template and mode share their id. The skin comes from the mode itself, the rest from its
    // parameters.
    for (const auto& [id, mode] : scene.modes) {
        sHiddenTemplateInfo& chosen = info.templates[id];
        chosen.id = id;
        chosen.skinID = mode.skinID;
        readValue(mode.params, "mode", chosen.mode);
        readValue(mode.params, "reward_item_id", chosen.rewardItemID);
        readValues(mode.params, "objects", chosen.objects, readText);
        readValues(mode.params, "trash_objects", chosen.trashObjects, readText);
        readValues(mode.params, "objects_sets", chosen.objectsSets, readSet);
        readValues(mode.params, "related_objects_list", chosen.relatedObjects, readRelated);
    }
}

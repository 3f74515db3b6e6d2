#include "Classes/Data/DataManager.h"
#include "Classes/Data/DataSurroundings.h"
#include "Classes/Data/ValueFields.h"

namespace {

void readFinishAction(const BValue& value, sMinigameAdditionalAction& action) {
    if (!value.isStringMap()) return;
    const BValue::Map& fields = value.getValueMap();
    if (value.at("type") == BValue("PAY_FOR_CUTSCENE")) action.type = MAA_PAY_FOR_CUTSCENE;
    readValue(fields, "params", action.params);
}

// By the number of the screen's class.
constexpr const char* positionKeys[] = {"", "RATIO4X3", "RATIO4X3", "RATIO16X9", "RATIO19_5X9", "RATIO19_5X9", "RATIO19_5X9"};

} // namespace

void DataManager::parseMinigameInfo(const std::string& sceneID, BValue::Map& params) {
    if (params.empty()) return;
    sMinigameInfo& game = minigames_[sceneID];
    readValue(params, "reward_item_id", game.rewardItemID);
    readValue(params, "info_header_id", game.infoHeaderID);
    readValue(params, "info_description_id", game.infoDescriptionID);
    readValues(params, "additional_actions_on_finish", game.finishActions, readFinishAction);
    if (const BValue* lock = valueOf(params, "create_lock_layer_on_mg_not_paid", BValue::BOOL)) game.lockLayerWhenNotPaid = lock->getBool();
    if (const BValue* config = valueOf(params, "mg_config", BValue::MAP)) game.config = *config;

    const size_t ratio = static_cast<size_t>(surroundings_->nearestScreenRatio());
    BValue::Map positions, position;
    readValue(params, "info_custom_position", positions);
    if (ratio < std::size(positionKeys)) readValue(positions, positionKeys[ratio], position);
    if (const BValue* x = valueOf(position, "pos_x", BValue::DOUBLE)) game.infoPosition.x = x->getFloat();
    if (const BValue* y = valueOf(position, "pos_y", BValue::DOUBLE)) game.infoPosition.y = y->getFloat();

    params.clear(); // they are the game's, not the session's
}

#pragma once

#include <functional>
#include <string>
#include <vector>

class SessionLogic;
namespace engine {
class Node;
class ScrollView;
class Widget;
} // namespace engine

// The security system's list of the guests' doors: a row for each of the room's "characters_rooms". An active row has a slider.
class DoorRecords {
public:
    struct sRoomInfo {
        std::string characterId, locationName;
        bool isInactive = true;
        engine::Widget* recordNode = nullptr;
    };

    // Fills an empty list with copies of the "record_sample" at that path of the room's view. False where there is no list.
    bool build(const SessionLogic& room, engine::Node* list, std::vector<std::string> samplePath);
    bool isBuilt() const { return list_; }

    const std::vector<sRoomInfo>& records() const { return rooms_; }
    std::vector<engine::Node*> activeRows() const;

    void showStates(bool isOpened, const std::function<void(bool isInactive)>& onRowTapped) const;
    void scrollTo(const std::string& characterId) const;
    void freeze() const;

private:
    void loadRoomsInfos(const SessionLogic& room);
    void buildRows(const SessionLogic& room, std::vector<std::string> samplePath);

    engine::ScrollView* list_ = nullptr;
    std::vector<sRoomInfo> rooms_;
};

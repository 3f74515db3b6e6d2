#pragma once

#include "server-sdk/context/BaseData.h"

#include <cstdint>
#include <string>
#include <vector>

namespace VXN::Context {

// A message for the player, with buttons. The server hears which one was pressed.
class Message : public BaseData {
public:
    struct Button {
        std::int32_t identifier;
        std::string name;
    };

    using BaseData::BaseData;

    std::string GetIdentifier() const { return TextOf(GetRootData(), "mid"); }
    std::string GetTitle() const { return TextOf(GetRootData(), "title"); }
    std::string GetBody() const { return TextOf(GetRootData(), "body"); }
    std::vector<Button> GetButtons() const;

    bool Click(const Button& button) { return Report(button.identifier); }
    bool Close() { return Report(-1); }

private:
    bool Report(std::int32_t button);
};

} // namespace VXN::Context

#pragma once

#include "server-sdk/Dispatcher.h"
#include "server-sdk/context/BaseData.h"

#include <string>
#include <string_view>

namespace VXN::Context {

// A named run of bytes that the client keeps on the server. It travels as Base64 text.
class Blob : public BaseData {
public:
    Blob(const Object* parent, std::string name, bool compressed, bool cached);

    // Encodes new contents and, for a registered blob, sends them with the next request.
    bool Update(std::string_view bytes);
    // Sends again what the server sent last.
    bool Update();
    bool Remove();
    // Takes contents from the server or from the cache; anything but a text empties the blob.
    bool Parse(const Json& value, bool fromCache);
    void Clear() override { data_.clear(); }

    const std::string& GetName() const { return name_; }
    const std::string& GetData() const { return data_; }     // as received last
    const std::string& GetBuffer() const { return buffer_; } // the text as encoded last
    bool IsCached() const { return cached_; }

    using OnEvent = Utils::Dispatcher<Blob*, bool /* from the cache */>;
    OnEvent& GetOnDataUpdateDispatcher() { return onDataUpdate_; }
    OnEvent& GetOnSuccessDispatcher() { return onSuccess_; }
    OnEvent& GetOnFailDispatcher() { return onFail_; }

private:
    void Queue();

    std::string name_, data_, buffer_;
    bool compressed_, cached_;
    OnEvent onDataUpdate_, onSuccess_, onFail_;
};

} // namespace VXN::Context

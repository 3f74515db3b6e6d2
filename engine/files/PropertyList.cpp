#include "engine/files/PropertyList.h"

#include "engine/core/Text.h"
#include "engine/files/Xml.h"

namespace engine {

namespace {

constexpr size_t deepest = 64;

class Builder : public XmlDelegate {
public:
    std::optional<Value> result;
    bool tooDeep = false;

    void startElement(const char* name, const char**) override {
        text_.clear();
        const std::string_view kind = name;
        if (kind != "dict" && kind != "array") return;
        tooDeep = tooDeep || open_.size() >= deepest;
        open_.push_back({kind == "dict", {}, {}, {}});
    }

    void textHandler(const char* text, size_t length) override { text_.append(text, length); }

    void endElement(const char* name) override {
        const std::string_view kind = name;
        if (kind == "key") {
            if (!open_.empty()) open_.back().key = text_;
        } else if (kind == "string") {
            store(text_);
        } else if (kind == "integer" || kind == "real") {
            store(toDouble(text_));
        } else if (kind == "true" || kind == "false") {
            store(kind == "true");
        } else if ((kind == "dict" || kind == "array") && !open_.empty()) {
            Container done = std::move(open_.back());
            open_.pop_back();
            store(done.isMap ? Value(std::move(done.map)) : Value(std::move(done.list)));
        }
        text_.clear();
    }

private:
    struct Container {
        bool isMap;
        std::string key;
        Value::Map map;
        Value::List list;
    };

    void store(Value value) {
        if (open_.empty()) result = std::move(value);
        else if (open_.back().isMap) open_.back().map.insert_or_assign(open_.back().key, std::move(value));
        else open_.back().list.push_back(std::move(value));
    }

    std::vector<Container> open_;
    std::string text_;
};

} // namespace

std::optional<Value> parsePropertyList(std::string_view text) {
    Builder builder;
    if (!parseXml(text, builder) || builder.tooDeep) return std::nullopt;
    return builder.result;
}

} // namespace engine

#pragma once

#include "corvel/toolkit/HTEdDelegate.h"
#include "engine/scene/Node.h"

class HTEdPanel;
class HTEdWndSelect;
namespace engine {
class DrawNode;
}

// After the last two the window removes itself.
class HTEdWndSelectListener {
public:
    virtual ~HTEdWndSelectListener() = default;
    virtual void onHTEdWndSelectElementPicked(HTEdWndSelect* window, const std::string& id) {}
    virtual void onHTEdWndSelectClosed(HTEdWndSelect* window) {}
    virtual void onHTEdWndSelectElementSelected(HTEdWndSelect* window, const std::string& id) = 0;
};

// The tools' window for choosing one of many strings. Its search finds only what is written in capitals, without spaces.
class HTEdWndSelect : public engine::Node, private HTEdDelegate {
public:
    // The kind is the word after "Select".
    static engine::RefPtr<HTEdWndSelect> create(const std::vector<std::string>& entries, const std::string& title, const std::string& kind);

    void addHTEdWndSelectListener(HTEdWndSelectListener* listener) { selectListeners_.add(listener); }
    void delHTEdWndSelectListener(HTEdWndSelectListener* listener) { selectListeners_.remove(listener); }

    // Drops the pick.
    void updateListWithFilter(const std::string& filter);
    bool isInElementsVec(const std::string& id) const;

private:
    using Node::init;
    void setTexts(const std::string& title, const std::string& kind);
    void init(const std::vector<std::string>& entries);
    void buildPanel();
    void pick(const engine::Text& button);

    void onButtonClick(ID id, ID panel, engine::Text* button) override;
    void onEditUpdateText(ID, ID, HTEdTextEdit*, const std::string& text) override { updateListWithFilter(text); }

    engine::ListenerList<HTEdWndSelectListener> selectListeners_;
    HTEdPanel* panel_ = nullptr; // a child
    engine::DrawNode* highlight_ = nullptr;
    std::string title_, kindText_, chosenId_;
    std::vector<std::string> entries_;
};

#pragma once

#include "engine/core/Color.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Node.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {

// What the system, not the game, asks the player.
struct Alert {
    std::string title, message;
    std::vector<std::string> answers;
};

// What alerts are drawn with: files of the app package. The pictures stretch between their corners.
struct AlertLook {
    std::string panel, firstButton, otherButton;
    std::string titleFont, textFont;
    Color4 titleColor, textColor;
    std::string scenery; // fills the screen while no scene has begun to run
};

// An alert on the screen. It darkens what lies behind and keeps all touches and keys from it.
// Arrows and Tab choose an answer, Enter and the space bar give it. The back key is no answer.
class AlertBox : public Node, public SoleListener {
public:
    static RefPtr<AlertBox> create(const Alert& alert, const AlertLook& look);

    // The number of the answer, once it is given.
    std::optional<size_t> getAnswer() const { return answer_; }

    void onTouch(TouchPhase phase, long device, const Vec2& location) override;
    void onKey(KeyCode key, bool pressed) override;
    void onEnter() override;
    void onExit() override;

private:
    void lay(const Alert& alert, const AlertLook& look);
    void addButtons(Node& place, const Alert& alert, const AlertLook& look, float width);
    std::optional<size_t> buttonAt(const Vec2& location) const;
    void showState();

    std::vector<Node*> buttons_;
    std::optional<size_t> answer_, pressed_, chosen_;
    std::optional<long> finger_; // the one that is down
};

} // namespace engine

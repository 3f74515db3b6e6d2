#pragma once

#include "Classes/Gui/NodeHelper.h"
#include "engine/actions/Action.h"
#include "engine/ui/Widget.h"

class BaseWindow;

// What windows, the phone and offers do to their nodes again and again. Paths are NodeHelper's; what is missing is passed over.
namespace gui {

// Answers how long it takes.
double playTrack(engine::Node* node, const std::string& track);
// For a banner whose listener hears of the track's end: it hears of it at once where the view has no such track.
void playTrackOrEnd(engine::Node* node, const std::string& track, engine::NodeExtListener& listener);
void stopTrack(engine::Node* node, const std::string& track);
void show(engine::Node* root, std::string_view path, bool shown = true);
void setText(engine::Node* root, std::string_view path, const std::string& text);
inline void setNumber(engine::Node* root, std::string_view path, int number) { setText(root, path, std::to_string(number)); }
void setEnabled(engine::Node* root, std::string_view path, bool enabled);
void setTouchable(engine::Node* root, std::string_view path, bool touchable);
void remove(engine::Node* root, std::string_view path);
// Sounds when it is pressed, and acts when it is let go.
void onTap(engine::Node* root, std::string_view path, std::function<void()> action);
void playTapSound();
// For windows that hear of every widget: only buttons sound.
void playButtonSound(const engine::Widget& widget);
void after(engine::Node& node, double seconds, std::function<void()> action, int tag = engine::Action::noTag);

// The text of a key; and a text from the data with a number in its place.
const std::string& translated(std::string_view key);
std::string filled(std::string_view text, int number);

// Builds a child of a view into the parent, in the skin of the screen. Null where there is none.
engine::Node* buildPart(const std::string& viewID, const std::string& name, engine::Node* parent);
void centreIn(engine::Node& node, const engine::Node& frame);
// On "timer_day" from a day up, else on "timer".
void showCountdown(engine::Node* root, uint64_t seconds);

// A window's opening and closing, for one that grows a popup of its own to a scale. Both end in the window's finish.
void scaleIn(BaseWindow& window, engine::Node* popup, float scale);
void scaleOut(BaseWindow& window, engine::Node* popup, float scale);
engine::RefPtr<engine::IntervalAction> curvedFlight(double seconds, const engine::Vec2& from, const engine::Vec2& to, const engine::Vec2& scale, float easingRate);

} // namespace gui

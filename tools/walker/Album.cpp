#include "tools/walker/Album.h"

#include "Classes/Cutscenes/CSPlayer.h"
#include "Classes/Cutscenes/Nodes/QVCSBubble.h"
#include "Classes/Dialogs/DialogNode.h"
#include "Classes/SceneTools/BlackBarNode.h"
#include "Classes/Sessions/GameContainer.h"
#include "corvel/game/BGameManager.h"
#include "corvel/text/BStringManager.h"
#include "engine/core/Text.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <fstream>
#include <sstream>

namespace walker {

namespace {

struct Text {
    std::string id, words;
};

// What can be read now: pages and boxes come and go by degrees.
Text textInSight() {
    if (const CSPlayer* comic = sight::comic()) {
        const auto* bubble = dynamic_cast<const QVCSBubble*>(comic->getCurrentBubble());
        if (!bubble || !bubble->isVisible() || bubble->getOpacity() < 255) return {};
        return {bubble->getLabelConfigID(), BGameManager::getInstance()->getStringManager()->getString(bubble->getLabelConfigID())};
    }
    if (const DialogNode* dialog = sight::dialog(); dialog && dialog->isVisible()) {
        const sDialogSpeechInfo* speech = dialog->getCurrentSpeechInfo();
        if (!speech || dialog->getActionCount() > 0) return {};
        const char* part = dialog->checkDialogState(DialogNode::DS_CHOICES) ? "_choices" : "";
        return {dialog->getDialogID() + "_" + std::to_string(speech->id) + part, sight::wordsOn(*dialog)};
    }
    BlackBarNode* bar = sight::blackBar();
    return bar && bar->isRunning() && !bar->isFadingIn() ? Text{bar->getStringID(), sight::wordsOn(*bar)} : Text();
}

// Empty between two scenes.
std::string place() { return sight::sceneID() + (sight::isInCloseup() ? "." + sight::innermost()->getContainerNode()->getName() : ""); }

} // namespace

Album::Album(Player& player, const std::filesystem::path& folder) : player_(player), folder_(folder) { std::filesystem::create_directories(folder); }

bool Album::operator()() {
    const Text text = textInSight();
    if (text.id.empty() || text.id == last_) return false;
    last_ = text.id;
    const std::string name = (place().empty() ? "" : place() + "@") + text.id + ".png";
    if (list(name, text.words)) player_.game().savePicture(folder_ / name);
    return false;
}

// False where it is listed already.
bool Album::list(const std::string& name, const std::string& words) const {
    const int lock = open(folder_.c_str(), O_RDONLY | O_CLOEXEC);
    flock(lock, LOCK_EX);
    const std::filesystem::path table = folder_ / "texts.tsv";
    std::stringstream listed;
    listed << '\n' << std::ifstream(table).rdbuf();
    const bool isNew = listed.str().find("\n" + name + "\t") == std::string::npos;
    std::string line = name + "\t" + std::string(engine::trimmed(words));
    std::ranges::replace(line, '\n', ' ');
    if (isNew) std::ofstream(table, std::ios::app) << line << '\n';
    close(lock);
    return isNew;
}

} // namespace walker

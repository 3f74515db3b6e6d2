/*
 * Presents a new level: one picture for what it unlocks and up to three groups for the resources
 * it gives. Opening spreads the rewards over the groups, centres them and remembers them in
 * shownRewards_, from which a claim starts the flights. The rewards are given right after the
 * flights begin, and the first flight to finish closes the popup. At the second level a tutorial
 * can take over the buttons and lead the player to the info window.
 */
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Inventory/ResourceAnimator.h"
#include "Classes/Memories/Windows/KeyButton.h"
#include "Classes/Memories/Windows/MemoriesMapWindow.h"
#include "Classes/Memories/Windows/MemoryWindows.h"

using namespace memoryWindows;
using engine::Node;

namespace {

// In the order of eMemoryReward: the resources, and what is unlocked from the first mode on.
constexpr eGivenResourceType flights[] = {eGivenResourceType::NONE, eGivenResourceType::ENERGY, eGivenResourceType::HINTS_LEVEL, eGivenResourceType::BOOSTER_LEVEL,
                                          eGivenResourceType::KEY, eGivenResourceType::TICKETS_LEVEL, eGivenResourceType::SHARDS_LEVEL};
// Indexed by the distance from MR_SILHOUETTES, so it needs one entry for each value up to
// MR_ALL_MODIFIERS, in the enum's order.
constexpr const char* pictures[] = {"mode_silhouettes", "mod_para", "mod_2time", "mode_mirror", "mod_sequence", "mode_blitz",
                                    "mod_comb2_v2", "mod_comb2_v1", "mod_comb2_v3", "mod_comb2_v4", "mod_comb2_v5", "mod_comb2_v6",
                                    "mod_comb3_v1", "mod_comb3_v2", "mod_comb3_v3", "mod_comb3_v4", "mod_comb4_v1"};

// Rewards outside the range, the resources among them, answer "not_found", which keeps the index
// inside the table.
std::string getModeNodeID(int reward) { return reward >= MR_SILHOUETTES && reward <= MR_ALL_MODIFIERS ? pictures[reward - MR_SILHOUETTES] : "not_found"; }

// Content has no flight of its own and must be sorted out before the lookup, for the table ends
// with the resources.
eGivenResourceType getResTypeFromMemoryRewardString(const std::string& name) {
    const eMemoryReward reward = MemoriesProgress::getMemoryRewardFromString(name);
    return isContent(reward) ? eGivenResourceType::NONE : flights[reward];
}

// The content size leaves out the node's own scale, which the layout has to count.
float widthOf(const Node& node) { return node.getContentSize().width * node.getScaleX(); }

// Announces a new level with what it unlocks and what it gives, and hands that out. It is opened with "level" and "mode_reward".
class MemoriesLevelUpPopup : public BaseWindow, public ResourceAnimationListener, public TutorialsSystemListener {
public:
    explicit MemoriesLevelUpPopup(const sWindowInfo& info) : BaseWindow(info) { tutorials().addTutorialSystemListener(this); }

private:
    using Amounts = std::map<std::string, int>; // by the reward's name

    Node* frame() const { return findPart("frame"); }

    // --- What it shows

    void onStartOpening(const BValue& params) override {
        level_ = params.at("level").getInt();
        claimed_ = false;
        setNumber(frame(), "lbl_level", level_);
        // Hides the pictures left from an earlier opening. Starting at MR_NONE covers the
        // "not_found" node as well.
        for (int reward = MR_NONE; reward <= MR_ALL_MODIFIERS; ++reward) show(frame(), getModeNodeID(reward), false);
        show(frame(), getModeNodeID(params.at("mode_reward").getInt()));
        setupRewardNodes();
    }

    void setupRewardNodes() {
        shownRewards_.clear();
        const sMemoryLevelInfo* level = progress().getLevelInfo(level_);
        if (!level || !frame()) return;
        Amounts amounts;
        // What is unlocked is already shown as the picture, so just the resources are collected
        // here.
        for (const auto& [reward, amount] : level->levelRewards)
            if (reward != MR_NONE && !isContent(reward)) amounts[MemoriesProgress::getMemoryRewardStringFromType(reward)] = amount;
        // The narrow group chooses first, or the others could take the small amounts and leave it
        // one that is too wide. From a 150, b 3 and c 1 it takes b; then the first group gets a
        // and the third c.
        setRewardsInPopup("rewards_v2", amounts, 99); // the middle one is narrow
        setRewardsInPopup("rewards_v1", amounts, INT_MAX);
        setRewardsInPopup("rewards_v3", amounts, INT_MAX);
        updateRewardsPosition();
    }

    // Takes the first that fits.
    void setRewardsInPopup(const std::string& groupName, Amounts& amounts, int most) {
        Node* group = frame()->getChildByName(groupName);
        if (!group) return;
        // The map is sorted by name, so among the amounts that fit the first name wins.
        const auto taken = std::ranges::find_if(amounts, [&](const auto& amount) { return amount.second <= most; });
        // If nothing fits, the whole group is hidden, and its width becomes 0 in
        // updateRewardsPosition().
        for (const auto& child : group->getChildren()) child->setVisible(taken != amounts.end() && child->getName() == taken->first);
        if (taken == amounts.end()) return;
        const auto& [name, amount] = *taken;
        if (Node* node = group->getChildByName(name)) {
            setNumber(node, "lbl_" + name, amount);
            shownRewards_[name] = {node, amount};
        }
        // Comes last, since name and amount refer into the erased entry. Without it the next group
        // would take the same reward again.
        amounts.erase(taken);
    }

    // Side by side, in the middle of the frame. The distance counts around an empty group, too.
    void updateRewardsPosition() {
        const BValue& distance = getWindowParams().at("rewards_distance");
        const float spacing = distance.checkType(BValue::DOUBLE) ? distance.getFloat() : 0;
        std::vector<Node*> groups;
        // Starts one distance below zero, as there is one gap fewer than groups. Widths of 100, 0
        // and 80 with a distance of 20 make 220; in a frame of 400 the groups then begin at 90,
        // 210 and 230.
        float total = -spacing;
        // Walks rewards_v1, rewards_v2 and so on until a number is missing, so the groups must be
        // numbered without a hole.
        while (Node* group = frame()->getChildByName("rewards_v" + std::to_string(groups.size() + 1))) {
            float x = 0;
            for (const auto& reward : group->getChildren())
                if (reward->isVisible()) x = layOutReward(*reward, x);
            group->setContentSize({x, group->getContentSize().height});
            groups.push_back(group);
            total += x + spacing;
        }
        float x = (frame()->getContentSize().width - total) / 2;
        for (Node* group : groups) {
            group->setPositionX(x);
            x += group->getContentSize().width + spacing;
        }
    }

    // The label keeps its distance from the icon. Answers where it ends.
    static float layOutReward(Node& reward, float x) {
        Node *icon = reward.getChildByName("icon_" + reward.getName()), *label = reward.getChildByName("lbl_" + reward.getName());
        if (!icon || !label) return x;
        // Measured before either part is moved. A later layout finds the same gap again, whatever
        // the new number's width.
        const float gap = label->getBoundingBox().minX() - icon->getBoundingBox().maxX();
        for (Node* part : {icon, label}) {
            // With the anchor on the left edge, the position is where the part begins. From 0, an
            // icon 40 wide, a gap of 5 and a label 30 wide put the label at 45 and the end at 75.
            part->setAnchorPoint({0, part->getAnchorPoint().y});
            part->setPositionX(part == label ? x += gap : x);
            x += widthOf(*part);
        }
        reward.setContentSize({x, reward.getContentSize().height});
        return x;
    }

    // --- Buttons

    bool handleBackButtonReleaseEvent() override { return true; }

    void onWidgetClickUp(engine::Widget* widget) override {
        if (claimed_) return;
        if (widget->getName() == "btn_info") return openMemInfoWindow();
        if (widget->getName() != "btn_close" && widget->getName() != "btn_claim") return;
        // Set before the flights start, because onResAnimFinished() closes the popup only when it
        // is true.
        claimed_ = true;
        const bool flies = runClaimAnimation();
        // Closing and claiming both pay out, so the reward can't be lost by the wrong button. The
        // check keeps a level that is no longer waiting from being paid again.
        if (memories().isLevelRewardWaiting(level_)) progress().giveRewardsForLevelUp(level_, false);
        if (!flies) closeThisWindow();
    }

    bool runClaimAnimation() {
        ResourceAnimator* animator = hud() ? hud()->getResourceAnimator() : nullptr;
        if (!animator) return false;
        const MemoriesMapWindow* map = MemoriesMapWindow::find();
        for (const auto& [name, reward] : shownRewards_) {
            const eGivenResourceType type = getResTypeFromMemoryRewardString(name);
            const engine::Vec2 end = type == eGivenResourceType::KEY && map ? worldMiddleOf(map->getKeyButton()) : engine::Vec2(); // the rest know their way
            animator->runAnimation(this, true, type, reward.amount == 1, worldMiddleOf(reward.node->getChildByName("icon_" + name)), end);
        }
        // True leaves the closing to onResAnimFinished(). With no reward shown there is no flight
        // to wait for, and the click handler closes the popup.
        return !shownRewards_.empty();
    }

    void onResAnimStarted(eGivenResourceType type) override {
        // The notification set by hand on the map ends when the key takes off.
        if (MemoriesMapWindow* map = MemoriesMapWindow::find(); map && type == eGivenResourceType::KEY) map->setManualKeyNotification(false);
    }

    // A late one of the last level's flights must not close the next level's popup.
    void onResAnimFinished(eGivenResourceType) override {
        if (claimed_) closeThisWindow();
    }

    eScrollToElement getStartingScrollElement() const { return getID() == modeLevelPopup ? STE_MODES : STE_MODIFIERS; }

    void openMemInfoWindow() {
        // Kept in a variable, as onPlayerAction() comes between the checks and may move the
        // tutorial on.
        const bool isTaught = isTutorialRunning(infoTutorial);
        if (isTaught) tutorials().onPlayerAction();
        if (isTaught && hud()) hud()->lockGuiElements();
        if (isTaught) setTouchable(frame(), "btn_info", false); // a second tap would count as having read the rules
        after(*this, isTaught ? 0.1 : 0, [this] {
            // The popup stays open beneath the info window; onWindowClosed() lifts it up again.
            setLocalZ(underInfoZ);
            windows().openMemoriesInfoWindow(getStartingScrollElement(), false);
        });
    }

    void onWindowClosed(const std::string& windowID) override {
        if (windowID == infoWindow) setLocalZ(topZ);
    }

    // --- The tutorial of the first modifier

    void onFinishOpening() override {
        if (level_ == 2 && getID() != plainLevelPopup && getID() != maxLevelPopup) tutorials().runTutorial(infoTutorial);
        // Asked again rather than assumed, since the call above may not have run, or the tutorial
        // may have been running before.
        if (isTutorialRunning(infoTutorial)) setButtonsTouchable(false);
    }

    // The first step blocks the three buttons and the fourth frees just the info button, so that
    // the player can only go where the tutorial points. Its removal frees them all.
    void onTutorialStepStart(const std::string& id, int step) override {
        if (id == infoTutorial && step == 1) setButtonsTouchable(false);
        if (id == infoTutorial && step == 4) setTouchable(frame(), "btn_info", true);
    }

    void onTutorialRemoved(const std::string& id) override {
        if (id == infoTutorial) setButtonsTouchable(true);
    }

    void setButtonsTouchable(bool touchable) {
        for (const char* button : {"btn_close", "btn_claim", "btn_info"}) setTouchable(frame(), button, touchable);
    }

    struct ShownReward {
        // Not owned: it belongs to the popup's view, and the map is rebuilt at each opening.
        Node* node;
        int amount;
    };

    int level_ = 0;
    bool claimed_ = false;
    std::map<std::string, ShownReward> shownRewards_;
};

const WindowClass<MemoriesLevelUpPopup> levelUpClass{isLevelUpPopup};

} // namespace

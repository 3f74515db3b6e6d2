#include "Classes/HiddenObjects/Rooms/Laboratory/HOLaboratory.h"

#include "Classes/HiddenObjects/Ring.h"
#include "engine/scene/Node.h"

namespace {

constexpr Saved<int> currentPhoto{"CUR_PHOTO"};
const std::string photosPath = "screen_photos/photos", leftArrow = "screen_photos/arrow_l", rightArrow = "screen_photos/arrow_r";

} // namespace

void HOLaboratory::addCloseupProps() {
    if (cd.saved) galleryOn.set();
    whenOpened("cu_laptop", [this] {
        initLaptopPhotos();
        showLaptopScreen();
    });
    whenOpened("cu_device", [this] { showWindows(); });

    add(container, cd);
    add(Drag{.in = "cu_analysis", .catcher = "cr_hammer_drag", .part = "hammer", .carried = "hammer_move", .opens = &container,
             .remark = "cr_container_bbt", .liftSound = "HAMMER_UP", .backSound = "HAMMER_BACK"},
        Drag{.in = "cu_laptop", .catcher = "cr_cd_drag", .part = "cd_1", .carried = "cd_move", .opens = &cd, .remark = "cr_cd_bbt", .liftSound = "CD_UP",
             .backSound = "CD_BACK"});
    showWindows();
}

void HOLaboratory::onCloseupBeforeClosed(Name name, GameCloseup* closeup) {
    HORoom::onCloseupBeforeClosed(name, closeup);
    if (name == "cu_analysis" && isMoving(&container)) stopSound("HAMMER_USED");
}

void HOLaboratory::showContainer() {
    setShown("cu_syring_op", isOpen(container));
    setShown("cu_syring_cl", !isOpen(container));
    setShown("cu_hammer", !container.saved);
    setShown("syringe", isOpen(container) && isToBeSeen("syringe"));
    if (!isHOTaken("syringe")) hide(cu("syringe")); // the container's skeleton draws it
}

// --- The laptop

void HOLaboratory::showCD() {
    setShown("cu_cd_cl", cd.saved);
    setShown("cu_cd_op", !cd.saved);
    if (!isOpen(cd) || galleryOn) return;
    galleryOn.set();
    disable(cu("cr_screen_bbt"));
    stop(cu("screen_insert_cd"), "blink");
    act(cu("screen_insert_cd"), "close").then([this] { showLaptopScreen(); });
}

// The view says what is in which photo.
void HOLaboratory::initLaptopPhotos() {
    const Node* gallery = nodeOf(cu(photosPath));
    if (!gallery || !photos_.empty()) return;
    for (const auto& photo : gallery->getChildren()) {
        photos_.push_back({photo->getName(), {}});
        for (const auto& child : photo->getChildren())
            if (child->getCustomID() == "HIDDEN") photos_.back().objects.push_back(child->getName());
    }
}

void HOLaboratory::showLaptopScreen() {
    if (!checkCUName("cu_laptop")) return;
    setTouchable(cu("cr_screen_bbt"), !galleryOn);
    setShown(cu("screen_insert_cd"), !galleryOn);
    setShown(cu("screen_photos"), galleryOn);
    for (const char* catcher : {"cr_left", "cr_right"}) setTouchable(cu(catcher), galleryOn);
    showPhoto(currentPhoto);
    if (!galleryOn) return restartTrack("screen_insert_cd", "blink");
    for (Name arrow : {leftArrow, rightArrow}) restartTrack(arrow, "action");
}

void HOLaboratory::showPhoto(int index) {
    currentPhoto.set(index);
    for (int i = 0; const sLaptopPhoto& photo : photos_) {
        const bool isShown = i++ == index && galleryOn;
        setShown(cu(photosPath + "/" + photo.name), isShown);
        setGatherable(photo.objects, isShown);
    }
}

void HOLaboratory::restartTrack(Name node, Name track) {
    stop(cu(node), track);
    act(cu(node), track);
}

void HOLaboratory::browse(int step) {
    Name arrow = step > 0 ? rightArrow : leftArrow;
    interruptAllHints();
    stop(cu(arrow), "action");
    act(cu(arrow), "click").locked().then([this, step] {
        currentPhoto.set(ring::step(currentPhoto, step, static_cast<int>(photos_.size())));
        showLaptopScreen();
    });
}

// --- The device

void HOLaboratory::showWindows() {
    const auto isGone = [](const sWindow& window) { return window.closed && !window.isClosing; };
    for (const sWindow& window : windows_) {
        const bool isCovered = &window == &windows_[0] && !isGone(windows_[1]);
        setTouchable(cu(catcherOf(window.node)), !window.closed && !isCovered);
        setGatherable(window.objects, isGone(window));
        setShown(cu(window.node), !isGone(window));
        setShown("cu_" + window.node, !window.closed);
    }
}

void HOLaboratory::closeWindow(sWindow& window) {
    window.closed.set();
    window.isClosing = true;
    showWindows();
    act(cu(window.node), "close").then([this, &window] {
        window.isClosing = false;
        showWindows();
    });
}

// --- Hints

HORoom::HintRules HOLaboratory::closeupHints(Name closeup) {
    if (closeup == "cu_analysis") return {{true, {"cr_hammer_drag", "cr_container_bbt"}, "OPEN_LITTLE_BOX_IN_ANALYSIS"}};
    if (closeup == "cu_laptop") return laptopHints();
    if (closeup != "cu_device") return {};
    return {{isAnyLeft(windows_[1].objects) || isAnyLeft(windows_[0].objects), {"cr_w2"}, "CLOSE_SECOND_WINDOW"},
            {isAnyLeft(windows_[0].objects), {"cr_w1"}, "CLOSE_FIRST_WINDOW"},
            {isAnyLeft(windows_[2].objects), {"cr_w3"}, "CLOSE_THIRD_WINDOW"}};
}

HORoom::HintRules HOLaboratory::laptopHints() const {
    auto wanted = std::ranges::find_if(photos_, [this](const sLaptopPhoto& photo) { return isAnyListed(photo.objects); });
    if (wanted == photos_.end()) wanted = std::ranges::find_if(photos_, [this](const sLaptopPhoto& photo) { return isAnyLeft(photo.objects); });
    const int index = static_cast<int>(wanted - photos_.begin());
    const bool mustBrowse = wanted != photos_.end() && index != currentPhoto;
    return {{true, {"cr_cd_drag", "cr_cd_bbt"}, "INSERT_CD"},
            {mustBrowse && ring::isNearerForward(currentPhoto, index, static_cast<int>(photos_.size())), {"cr_right"}, "SHOW_NEXT_PICTURE"},
            {mustBrowse, {"cr_left"}, "SHOW_PREVIOUS_PICTURE"}};
}

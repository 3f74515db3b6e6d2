// A template has the printer finish a spaceship, or print a head for the elk. A print is saved as done when it starts.

#include "Classes/HiddenObjects/Rooms/CreativeHub/HOCreativeHub.h"

#include "Classes/HiddenObjects/Ring.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Action.h"
#include "engine/scene/Node.h"
#include "engine/scene/Protocols.h"

#include <cmath>

namespace {

constexpr int modelCount = 3, elkModel = 1;
const std::string models[modelCount]{"helmet_icon", "elk_icon", "starship_icon"};
constexpr Saved<int> currentModel{"MODEL_ON_SCREEN"};

constexpr float spaceshipBegun = 0.7f;
const std::string fillerPath = "screen/progress_bar_clipper/filler", labelUpdate = "PROGRESS_LABEL_UPDATE";
const std::string headPath = "anim_clipper/elk_head_print", headShadowPath = "anim_clipper/elk_head_print_s", headTopPath = headPath + "/elk_head_part1";

} // namespace

void HOCreativeHub::addPrinter() {
    add(elkHead, Drag{.in = "cu_printer", .catcher = "cr_elk_drag", .part = headPath, .carried = "elk_head_drag", .shadows = {headShadowPath},
                      .liftSound = "DEER_HEAD_UP", .backSound = "DEER_HEAD_BACK", .onDrop = [this] { move(elkHead, ElkHead::Fixed, "action"); }});
    updateCUPrinter();
    whenOpened("cu_printer", [this] { updateCUPrinter(); });
}

void HOCreativeHub::updateCUPrinter() {
    const bool isPrinted = isTemplateHO("spaceship") ? bool(spaceshipPrinted) : isTemplateHO("elk") && elkHead.saved != ElkHead::None;
    setScreen(isPrinted ? Screen::Finished : screen);
    showSpaceship();
    showElk();
}

void HOCreativeHub::onPrinterTap(Name catcher) {
    if (catcher == "cr_play") return startPrint();
    if (catcher != "cr_arrow_up" && catcher != "cr_arrow_down") return;
    playSound("3D_PRINTER_ARROW");
    stopHint(cu(catcher));
    currentModel.set(ring::step(currentModel, catcher == "cr_arrow_up" ? 1 : -1, modelCount));
    setScreen(screen);
}

// --- Printing

void HOCreativeHub::startPrint() {
    const bool isSpaceship = isTemplateHO("spaceship");
    if (isSpaceship ? !pay(Price::Interaction) : !isTemplateHO("elk")) return;
    if (!isSpaceship && currentModel != elkModel) return showIdleBBT("BB_26_HO_2_04");

    isPrinting_ = true;
    if (isSpaceship) spaceshipPrinted.set();
    else elkHead.saved.set(ElkHead::Printed);
    playSound("3D_PRINTER_ARROW");
    playSound(isSpaceship ? "3D_PRINTER_PRINT_STARSHIP" : "3D_PRINTER_PRINT_HEAD");
    showSpaceship();
    setScreen(Screen::Printing);
    act(cu("anim_clipper/anim_3d_print"), isSpaceship ? "spaceship_create" : "elk_create");
}

void HOCreativeHub::runProgress() {
    const bool isSpaceship = isTemplateHO("spaceship");
    // A view may have a head of its own for the time of the printing.
    if (!isSpaceship) {
        show(cu("elk_head_print"), cu("elk_head_print_s"));
        hide(cu("elk_head_print/elk_head_part1"));
    }
    Node* filler = nodeOf(cu(fillerPath));
    engine::Action* fill = playActionTrack(filler, "fill");
    if (!fill) return;
    if (isSpaceship) fill->setElapsed(sessions::durationOf(fill) * spaceshipBegun);
    filler->schedule(labelUpdate, [this, filler](float) { showProgress(*filler); });
    Playing(*this, filler, "fill", fill).then([this] {
        if (Node* full = nodeOf(cu(fillerPath))) full->unschedule(labelUpdate);
        setScreen(Screen::Finished);
    });
}

void HOCreativeHub::finishPrint() {
    isPrinting_ = false;
    updateCUPrinter();
}

// --- The screen

void HOCreativeHub::setScreen(Screen state) {
    screen.set(state);
    showScreenOnScene();
    if (!checkCUName("cu_printer")) return;

    const bool isChoosing = state == Screen::Choosing, canStart = isChoosing || state == Screen::Ready;
    setShown(cu("screen"), state != Screen::Off);
    for (int i = 0; i < modelCount; ++i) setShown(cu("screen/" + models[i]), isChoosing && i == currentModel);
    for (const std::string arrow : {"arrow_up", "arrow_down"}) {
        setShown(cu("screen/" + arrow), isChoosing);
        setTouchable(cu("cr_" + arrow), isChoosing);
    }
    setTouchable(cu("cr_play"), canStart);
    setShown(cu("screen/play"), canStart);
    setShown(cu("screen/pause"), state == Screen::Printing);
    setShown(cu("screen/end"), state == Screen::Finished);
    for (const char* node : {"screen/progress_bar", "screen/progress_bar_clipper", "screen/progress_bar_label"}) setShown(cu(node), !isChoosing);

    if (Node* filler = nodeOf(cu(fillerPath))) {
        filler->setScaleX(state == Screen::Finished ? 1 : isTemplateHO("spaceship") ? spaceshipBegun : 0);
        showProgress(*filler);
    }
}

void HOCreativeHub::showScreenOnScene() {
    const Screen state = screen;
    const bool isUnderWay = state == Screen::Ready || state == Screen::Printing;
    setShown("printer_on", state == Screen::Printing);
    setShown("printer_off", state != Screen::Printing);
    setShown("printer_screen", state != Screen::Off);
    for (int i = 0; i < modelCount; ++i) setShown("printer_screen/" + models[i], state == Screen::Choosing && i == currentModel);

    const std::pair<const char*, bool> signs[]{{"play", state == Screen::Choosing || state == Screen::Ready},
                                               {"pause", state == Screen::Printing},
                                               {"end", state == Screen::Finished},
                                               {"0", isUnderWay && !isTemplateHO("spaceship")},
                                               {"70", isUnderWay && isTemplateHO("spaceship")},
                                               {"100", state == Screen::Finished}};
    for (const auto& [sign, shown] : signs) setShown(std::string("printer_screen/") + sign, shown);
}

void HOCreativeHub::showProgress(Node& filler) {
    if (auto* label = nodeOf<engine::LabelProtocol>(cu("screen/progress_bar_label")))
        label->setString(std::to_string(std::lround(filler.getScaleX() * 100)) + "%");
}

// --- What comes out

void HOCreativeHub::showSpaceship() {
    const bool isDone = spaceshipPrinted && !(isPrinting_ && isTemplateHO("spaceship"));
    setGatherable({"spaceship"}, isDone);
    setShown("spaceship_n", !isDone);
    setShown("spaceship", isDone && isHOCanBeTaken("spaceship"));
    setShown(cu("spaceship_part1"), !isDone);
    setShown(cu("spaceship"), isDone && isToBeSeen("spaceship"));
    setTouchable(cu("cr_spaceship_bbt"), isTemplateHO("spaceship") && !spaceshipPrinted);
}

void HOCreativeHub::showElk() {
    const bool isFixed = isAt(elkHead, ElkHead::Fixed), liesInPrinter = elkHead.saved == ElkHead::Printed && !isPrinting_;
    setGatherable({"elk"}, isFixed);
    setShown("elk_1", !isFixed);
    setShown("elk_head", liesInPrinter);
    setShown("elk", isFixed && isToBeSeen("elk"));
    if (!checkCUName("cu_printer")) return;

    for (Name node : {headPath, headShadowPath, headTopPath}) setShown(cu(node), liesInPrinter);
    setShown(cu("anim_deer"), !isFixed || isHOCanBeTaken("elk"));
    setShown(cu("elk/head"), isFixed);
    if (Node* elk = nodeOf(cu("elk")); elk && !isHOTaken("elk")) elk->setOpacity(0); // the deer's skeleton draws it
    setTouchable(cu("cr_elk_bbt"), isTemplateHO("elk") && !isFixed);
    setTouchable(cu("cr_elk_drag"), isTemplateHO("elk") && liesInPrinter);
}

HORoom::HintRules HOCreativeHub::printerHints() const {
    if (isTemplateHO("spaceship")) return {{true, {"cr_play"}, "PRINT_STARSHIP"}};
    if (!isHOCanBeTaken("elk")) return {};
    return {{true, {"cr_elk_drag", "elk"}, "DRAG_ELK_HEAD_TO_THE_BODY"},
            {currentModel == elkModel, {"cr_play"}, "PRINT_ELK_HEAD"},
            {ring::isNearerForward(currentModel, elkModel, modelCount), {"cr_arrow_up"}, "TAP_PRINTER_TOP_ARROW"},
            {true, {"cr_arrow_down"}, "TAP_PRINTER_DOWN_ARROW"}};
}

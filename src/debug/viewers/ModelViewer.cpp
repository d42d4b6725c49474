/*
 * Runs the viewer's screen: one of two viewers is active at a time, and the root passes it the
 * updates and, while the GUI is on, the GUI calls. created() puts the asset cache in its singleton
 * and makes the list of modes; started() then sets up both viewers and subscribes to that list, so
 * that choose() can swap them. A viewer moves its camera with keys and mouse, and its GUICollider
 * tells whether the pointer is clear of windows. Loading state goes up to the root, which draws a
 * pulsing text for it.
 */
#include "debug/viewers/ModelViewer.h"
#include "app/Configs.h"
#include "app/RegularGarbageCollector.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "debug/viewers/AvatarBuilderViewer.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/machine/Screen.h"
#include <cmath>

COMPONENT(Sandbox::MirelViewer::MirelViewer)

namespace Sandbox::MirelViewer {

using engine::Gui, engine::Input, engine::Key, engine::Rect, engine::Vector3;

// --- free space

void GUICollider::setActive(const std::string& name, bool on) {
    if (const auto place = places_.find(name); place != places_.end()) place->second.isActive = on;
}
void GUICollider::setActiveAll(bool on) {
    for (auto& [name, place] : places_) place.isActive = on;
}
bool GUICollider::isEnableInput() const {
    // The mouse counts y from the bottom and the places from the top, so y is turned round: on a
    // screen 720 high, 700 becomes 20. Places that are switched off don't block.
    const engine::Vector2 pointer = Input::mousePosition();
    return std::none_of(places_.begin(), places_.end(), [&](const auto& place) {
        return place.second.isActive &&
               place.second.rect.contains({pointer.x, float(engine::Screen::height()) - pointer.y});
    });
}

// --- what both viewers do

void ViewerElem::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("cameraDefPos_", cameraDefPos_);
}

void ViewerElem::setup(MirelViewer& parent) {
    parent_ = &parent;
    root_ = engine::Object::create("root");
    root_->transform()->setParent(transform(), false);
}

void ViewerElem::setActive(bool on) {
    object()->setActive(on);
    if (on) resetCamera();
}

void ViewerElem::resetCamera() {
    camera_->transform()->setPosition(cameraDefPos_);
    if (root_) root_->transform()->setRotation({});
}

void ViewerElem::update() {
    Vector3 move;
    const bool isFree = guiCollider_.isEnableInput();
    // The wheel counts only by its direction: 0.1 for an update, however far it was turned.
    if (isFree && Input::wheel() != 0) move.z = Input::wheel() > 0 ? -0.1f : 0.1f;
    if (!Gui::isTyping()) {
        move.y = 0.1f * float(Input::key(Key::DownArrow) - Input::key(Key::UpArrow));
        move.x = 0.1f * float(Input::key(Key::RightArrow) - Input::key(Key::LeftArrow));
    }
    // Button 1 may start a drag anywhere, the others only over free space. Letting go of one ends
    // the drag, even if another is still held.
    for (int button = 0; button < 3; ++button) {
        if (Input::mouseButtonUp(button)) enableMouseDrag_ = false;
        if (!Input::mouseButtonDown(button) || (!isFree && button != 1)) continue;
        enableMouseDrag_ = true;
        mousePos_ = Input::mousePosition();
    }
    if (enableMouseDrag_) {
        // mousePos_ was set to the present position when the button went down, so a drag begins
        // without a jump. After that, 100 pixels to the right move the camera by 0.45 with button
        // 1, or turn root_ by -10 about y with button 0.
        const engine::Vector2 way = Input::mousePosition() - std::exchange(mousePos_, Input::mousePosition());
        if (Input::mouseButton(1)) move += Vector3(way.x, -way.y, 0) * 0.0045f;
        if (Input::mouseButton(0) && root_)
            root_->transform()->setLocalRotation(root_->transform()->localRotation() *
                                                 engine::Quaternion::euler({0, way.x * -0.1f, 0}));
    }
    camera_->transform()->setLocalPosition(camera_->transform()->localPosition() + move);
}

std::unique_ptr<ViewerElem::List> ViewerElem::list(Rect place, const char* title, const std::vector<NamedElem>& all,
                                                   GUIElementWindow::Options options) const {
    auto made = std::make_unique<List>(place, title, all, options);
    made->showNames(isNamedMenu_);
    return made;
}

// A list that hasn't been made yet may be passed as null. It gets the current setting from list()
// when it is made.
void ViewerElem::showNameButton(const std::vector<GUIElementWindow*>& lists) {
    if (!Gui::button(Rect{10, 70, 100, 20}, isNamedMenu_ ? "ID表示" : "名前表示")) return;
    isNamedMenu_ = !isNamedMenu_;
    for (GUIElementWindow* list : lists)
        if (list) list->showNames(isNamedMenu_);
}

void ViewerElem::showCameraButton(Rect place) {
    if (Gui::button(place, "カメラリセット") || (!Gui::isTyping() && Input::keyDown(Key::R))) resetCamera();
}

// Both flags change together: loading_ is the viewer's own, while Loadging makes the root draw its
// text.
void ViewerElem::setLoading(bool on) { loading_ = parent_->Loadging = on; }
void ViewerElem::fail(std::exception_ptr error) {
    engine::report(error, "the model viewer");
    setLoading(false);
}

// --- frames a second

void FPSMenu::setup() {
    // The rate is applied once no new value has come for 10 frames, so dragging the slider doesn't
    // set every rate on its way.
    change_ = fps_.stream().debounceFrames(10).subscribe([](int fps) {
        Configs::setTargetFrameRate(float(fps));
        engine::Time::setTargetFrameRate(fps);
    });
}

void FPSMenu::onGUI(engine::Vector2 place) {
    // The GUI can be called several times in a frame for different events, so only drawing adds to
    // the time.
    if (Gui::event().kind == engine::GuiEventKind::Draw) time_ += engine::Time::delta();
    if (time_ >= 0.5f) {
        // The number shown is that of a single frame, not an average: a delta of 0.02 gives 50.
        frame_ = 1 / engine::Time::delta();
        time_ = 0;
    }
    Gui::label(Rect{place.x, place.y, 140, 20}, base::format("FPS : {0:0.0}", frame_));
    Gui::label(Rect{place.x, place.y + 20, 100, 20}, base::format("MaxFPS : {0}", fps_.value()));
    fpsSlider_ = Gui::horizontalSlider(Rect{place.x + 106, place.y + 22, 85, 16}, fpsSlider_, 0, 1);
    // The slider's starting value of 0.25 gives 10 + 80 * 0.25 = 30. Fractions are cut off.
    fps_.set(int(MIN_FPS + (MAX_FPS - MIN_FPS) * fpsSlider_));
}

// --- the root

void MirelViewer::fields(engine::Fields& f) {
    f("avatarViewer_", avatarViewer_);
    f("partsViewer_", partsViewer_);
}

void MirelViewer::created() {
    engine::Screen::setAntiAliasing(4);
    engine::Screen::setVerticalSync(false); // else nobody asks for the wanted rate
    using Cache = Common::Avatar::AvatarAssetsCache;
    Singleton<Cache>::set(std::make_shared<AvatarAssetsCacheViewer>());
    fps_.setup();
    using Element = SelectElement<Mode>;
    modeView_ = std::make_unique<GUISelectScrollWindow<Mode>>(
        Rect{1100, 530, 140, 75}, "ViewMode",
        std::vector{Element{Mode::Avatar, "アバターモード", ""}, Element{Mode::Parts, "パーツモード", ""}});
}

void MirelViewer::started() {
    for (ViewerElem* viewer : {avatarViewer_.get(), partsViewer_.get()}) viewer->setup(*this);
    // currentMode_ starts as Avatar, so the other viewer has to be hidden here; later on choose()
    // switches both.
    partsViewer_->setActive(false);
    modeChange_ = modeView_->onChangedAsObservable().subscribe([this](Mode mode) { choose(mode); });
    cleaning_ =
        engine::interval(1, 1).subscribe([](int64_t) { RegularGarbageCollector::unloadResources().subscribe(); });
}

void MirelViewer::destroyed() { Singleton<Common::Avatar::AvatarAssetsCache>::clear(); }

void MirelViewer::choose(Mode mode) {
    if (mode == currentMode_) return;
    // current() goes by currentMode_, so the old viewer must be switched off before the change and
    // the new one on after it.
    current().setActive(false);
    currentMode_ = mode;
    current().setActive(true);
}

void MirelViewer::eachUpdate() { current().update(); }

void MirelViewer::immediateGui() {
    // This button comes before the test of enableGUI_, so it can bring the windows back. The
    // places are switched along with it, or hidden windows would still hold back the mouse.
    if (Gui::button(Rect{10, 45, 100, 20}, enableGUI_ ? "GUI : True" : "GUI : False")) {
        enableGUI_ = !enableGUI_;
        avatarViewer_->setActiveGUI(enableGUI_);
        partsViewer_->setActiveGUI(enableGUI_);
    }
    if (!Loadging) guiLoadingCnt_ = 0;
    if (Loadging) {
        if (Gui::event().kind == engine::GuiEventKind::Draw) guiLoadingCnt_ += engine::Time::delta();
        engine::GuiStyle style = Gui::skin().label;
        style.fontSize = 20;
        // The opacity swings between 0.1 and 1, with a full cycle in about 1.33 seconds (2 pi /
        // 4.712389). The count restarts when nothing loads, so each wait begins at 0.55.
        style.colour.a = 0.55f + 0.45f * std::sin(guiLoadingCnt_ * 4.712389f);
        const engine::Vector2 middle = engine::Screen::size() / 2;
        Gui::label(Rect{middle.x - 75, middle.y, 250, 30}, "----- ロード中 -----", &style);
    }
    fps_.onGUI({4, 0});
    if (!enableGUI_) return;
    current().onGUI();
    modeView_->onGUI();
}

}

/*
 * Connects the controls of each grading page to what they set: an effect, the camera's roll, the
 * resolution scale or the shine flags. On the first begin, firstBegin() puts the defaults in and
 * fx2view() copies the current values to the controls. From then on update() copies from the
 * controls in each frame and tells whether something changed. A reset restores the values and then
 * calls fx2view(), or the next update() would write the old ones back. The object a page works on
 * has to be set before beginCore(), since these methods use it.
 */
#include "battle/photo/editor/Pages.h"
#include "app/Configs.h"
#include "base/Convert.h"
#include "battle/cameras/UnitGearBlinkCtrl.h"
#include "battle/cameras/UnitShiningCtrl.h"
#include "battle/photo/CamRTMngr.h"
#include "battle/photo/CameraCtrl.h"
#include "ui/controls/TwoStateBtn.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"
#include <cmath>

COMPONENT(BattleSnapMode::PostFx::UI::Brightness)
COMPONENT(BattleSnapMode::PostFx::UI::Bloom)
COMPONENT(BattleSnapMode::PostFx::UI::HighPassFilter)
COMPONENT(BattleSnapMode::PostFx::UI::FilmGrain)
COMPONENT(BattleSnapMode::PostFx::UI::Vignette)
COMPONENT(BattleSnapMode::PostFx::UI::MinCol)
COMPONENT(BattleSnapMode::PostFx::UI::MaxCol)
COMPONENT(BattleSnapMode::PostFx::UI::HSModify)
COMPONENT(BattleSnapMode::PostFx::UI::Posture)
COMPONENT(BattleSnapMode::PostFx::UI::Other)

namespace BattleSnapMode::PostFx::UI {

using engine::Colour, engine::Vector2;

// --- what all pages do

void Base::fields(engine::Fields& f) { f("resetBtn_", resetBtn_); }

void Base::setup() {
    hide(true, true);
    if (!resetBtn_) return;
    // After reset() the controls and their targets agree, so update() would see no change;
    // isReset_ makes it report one.
    resetBtn_->onClick.add([this] {
        reset();
        resetBtn_->setInteractable(false);
        isReset_ = true;
    });
}

// A page that is shown or fading in isn't started again. Mind the order: showCore() and hideCore()
// take the two flags the other way round.
void Base::show(bool dir, bool isImmediate) {
    const FadingState state = CurrentFadingState();
    if (state != FadingState::FadeIn && state != FadingState::Idle) showCore(isImmediate, dir, 0);
}
void Base::hide(bool dir, bool isImmediate) { hideCore(isImmediate, dir, 0); }

// Pages that set something other than effects restore it first and then call this, so that
// fx2view() reads the restored values.
void Base::reset() {
    for (PostFx::Base* fx : FxList()) fx->release();
    fx2view();
}

// On later calls the controls keep what the player set, and a slider page's next update() writes
// that to its effect. The page ends up hidden either way; show() comes later.
void Base::beginCore() {
    if (std::exchange(isFirst_, false)) {
        firstBegin();
        fx2view();
    }
    hide(true, true);
}

// A pending reset keeps the button disabled for this call even if the page is dirty. It is then
// cleared, so it is reported just once.
bool Base::updateCore(bool isDirty) {
    if (resetBtn_ && isDirty && !isReset_) resetBtn_->setInteractable(true);
    return isDirty | std::exchange(isReset_, false);
}

// --- slider lines

template <class Fx>
void SliderPage<Fx>::fields(engine::Fields& f) {
    Base::fields(f);
    for (Line& line : lines_) f(line.field, line.handler);
}

// setup() makes the slider, so it has to come before DefaultValue(). The slider's default replaces
// what the effect held.
template <class Fx>
void SliderPage<Fx>::firstBegin() {
    for (size_t i = 0; i < lines_.size(); ++i) {
        lines_[i].handler->setup(Configs::getMessageStr(lines_[i].title));
        write(i, lines_[i].handler->DefaultValue());
    }
}
template <class Fx>
void SliderPage<Fx>::fx2view() {
    for (size_t i = 0; i < lines_.size(); ++i) lines_[i].handler->Value(read(i));
}
// Compares before writing, or no change would be seen. Plain != is enough, because a slider
// returns exactly the number that fx2view() gave it.
template <class Fx>
bool SliderPage<Fx>::update() {
    bool isChanged = false;
    for (size_t i = 0; i < lines_.size(); ++i) {
        const float value = lines_[i].handler->Value();
        isChanged |= value != read(i);
        write(i, value);
    }
    return updateCore(isChanged);
}

// Each entry holds a handler that fields() fills in, its field name, the key of its title and the
// effect's member. The position in the list is the line number that read(), write() and
// coverSecond() go by.
Brightness::Brightness()
    : SliderPage({{{}, "sldAddBright_", "SNAPMODE_MSG_PAGE_BRIGHTNESS_ADDBRIGHT", &PostFx::Brightness::addBright},
                  {{}, "sldContrast_", "SNAPMODE_MSG_PAGE_BRIGHTNESS_CONTRAST", &PostFx::Brightness::contrast},
                  {{}, "sldGamma_", "SNAPMODE_MSG_PAGE_BRIGHTNESS_GAMMA", &PostFx::Brightness::gamma}}) {}
Bloom::Bloom()
    : SliderPage({{{}, "sldInten_", "SNAPMODE_MSG_PAGE_BLOOM_INTENSITY", &PostFx::Bloom::intensity},
                  {{}, "sldThresh_", "SNAPMODE_MSG_PAGE_BLOOM_THRESHOLD", &PostFx::Bloom::threshold}}) {}
HighPassFilter::HighPassFilter()
    : SliderPage({{{}, "sldInten_", "SNAPMODE_MSG_PAGE_HPFILTER_INTENSITY", &PostFx::HighPassFilter::intensity},
                  {{}, "sldThresh_", "SNAPMODE_MSG_PAGE_HPFILTER_THRESHOLD", &PostFx::HighPassFilter::threshold}}) {}
FilmGrain::FilmGrain()
    : SliderPage({{{}, "sldInten_", "SNAPMODE_MSG_PAGE_FILMGRAIN_INTENSITY", &PostFx::FilmGrain::intensity}}) {}
Vignette::Vignette()
    : SliderPage(
          {{{}, "sldSize_", "SNAPMODE_MSG_PAGE_VIGNETTE_SIZE", &PostFx::Vignette::intensity},
           {{}, "sldAlpha_", "SNAPMODE_MSG_PAGE_VIGNETTE_ALPHA", nullptr},
           {{}, "sldChromaticAb_", "SNAPMODE_MSG_PAGE_VIGNETTE_CHROMATICAB", &PostFx::Vignette::chromaticAberration},
           {{}, "sldBlur_", "SNAPMODE_MSG_PAGE_VIGNETTE_BLUR", &PostFx::Vignette::blur}}) {}

// The second line says nothing while the first one is at rest.
template <class Lines>
static void coverSecond(const Lines& lines) {
    lines[1].handler->setBlackOut(lines[0].handler->Value() < 0.0001f);
}
bool Bloom::update() {
    const bool isChanged = SliderPage::update();
    coverSecond(lines_);
    return isChanged;
}
bool HighPassFilter::update() {
    const bool isChanged = SliderPage::update();
    coverSecond(lines_);
    return isChanged;
}
// Only the alpha line is covered; chromatic aberration and blur stay open even at size 0.
bool Vignette::update() {
    const bool isChanged = SliderPage::update();
    coverSecond(lines_);
    return isChanged;
}

// The sign picks the mask's colour and the size becomes its alpha: 0.3 is white at alpha 0.3, and
// -0.3 is black at alpha 0.3. fx2sld_alpha() turns this back without loss, so update() sees no
// false change; 0 comes back as -0, which compares equal.
Colour Vignette::sld2fx_alpha(float value) {
    return (value > 0 ? Colour::white() : Colour::black()).withAlpha(std::abs(value));
}
float Vignette::fx2sld_alpha(Colour mask) { return mask.r > 0.5f ? mask.a : -mask.a; }
float Vignette::read(size_t line) const { return line == 1 ? fx2sld_alpha(fx_->maskColor) : SliderPage::read(line); }
void Vignette::write(size_t line, float value) {
    if (line == 1)
        fx_->maskColor = sld2fx_alpha(value);
    else
        SliderPage::write(line, value);
}

// --- the darkest and the brightest colour

void MinNaxColBase::fields(engine::Fields& f) {
    Base::fields(f);
    f("colPicker_", colPicker_);
    f("sldInten_", sldInten_);
}
void MinNaxColBase::begin(PostFx::MinMaxCol* fx) {
    fx_ = fx;
    beginCore();
}
// Puts the default into the effect; beginCore() then calls fx2view(), which sets the intensity
// slider from its alpha.
void MinNaxColBase::firstBegin() {
    sldInten_->setup(Configs::getMessageStr(IntenLblKey()));
    TgtCol() = TgtColDefault();
    colPicker_->RGB(TgtCol());
}
void MinNaxColBase::fx2view() {
    colPicker_->RGB(TgtCol());
    sldInten_->Value(TgtCol().a);
}
// The picker is updated first, so its colour is this frame's. It gives red, green and blue, and
// the slider gives alpha. A distance below 0.00001 over all four isn't reported as a change, but
// the colour is written anyway.
bool MinNaxColBase::update() {
    colPicker_->update();
    const Colour colour = colPicker_->RGB().withAlpha(sldInten_->Value()), way = colour - TgtCol();
    const bool isChanged = way.r * way.r + way.g * way.g + way.b * way.b + way.a * way.a >= 1e-10f;
    TgtCol() = colour;
    return updateCore(isChanged);
}

// --- hue and saturation

void HSModify::fields(engine::Fields& f) {
    Base::fields(f);
    f("pic_", pic_);
    f("pinRTs_", pinRTs_);
    f("hsCircleR_", hsCircleR_);
    f("triLine_", triLine_);
    f("modeBtns_", modeBtns_);
}

// A button's index is cast to Mode, so the buttons have to stand in the order of its values.
void HSModify::created() {
    Base::created();
    rtt_.emplace(pic_->rectTransform());
    for (size_t i = 0; i < modeBtns_.size(); ++i) modeBtns_[i]->onClick.add([this, i] { changeMode(Mode(i)); });
}

// The button of the current mode is the one that can't be pressed. fx_ is set before beginCore(),
// as firstBegin() uses it.
void HSModify::begin(PostFx::HSModify* fx) {
    fx_ = fx;
    draggingPinId_ = -1;
    mode_ = Mode::All;
    for (size_t i = 0; i < modeBtns_.size(); ++i) modeBtns_[i]->setInteractable(i != size_t(Mode::All));
    beginCore();
}

// A pin is kept as its hue in turns (x) and its saturation as a share of hsCircleR_ (y); its place
// on screen is derived from these.
void HSModify::setHS(size_t pin, Vector2 hs) {
    pins_[pin] = hs;
    pinRTs_.at(pin)->setAnchoredPosition(posOf(pin));
}
// With a radius of 100, hue 0.25 and saturation 1 give (0, 100).
Vector2 HSModify::posOf(size_t pin) const {
    const float angle = pins_[pin].x * 2 * float(M_PI), length = pins_[pin].y * hsCircleR_;
    return {length * std::cos(angle), length * std::sin(angle)};
}
// atan2() gives hues from -0.5 to 0.5, so the lower half is negative: with a radius of 100, (0,
// -100) becomes hue -0.25 and saturation 1. A finger 300 away is held at 1.5.
void HSModify::setPos(size_t pin, Vector2 position) {
    setHS(pin, {std::atan2(position.y, position.x) / 6.2831855f, std::min(position.length() / hsCircleR_, 1.5f)});
}

// The order red, green, blue, centre has to match the band that update() builds from the pins.
void HSModify::load(const PostFx::HSModify::Band& band) {
    const Vector2 all[] = {band.r, band.g, band.b, band.centre};
    for (size_t i = 0; i < pins_.size(); ++i) setHS(i, all[i]);
    refreshTriangle();
}
void HSModify::refreshTriangle() { triLine_->setPos(posOf(0), posOf(1), posOf(2)); }

// Mode::All shows the upper band. Changing the mode writes nothing to the effect; that waits until
// a pin is dragged.
void HSModify::changeMode(Mode mode) {
    mode_ = mode;
    for (size_t i = 0; i < modeBtns_.size(); ++i) modeBtns_[i]->setInteractable(i != size_t(mode));
    load(mode == Mode::Lower ? fx_->ParamLwr() : mode == Mode::Middle ? fx_->ParamMdl() : fx_->ParamUpr());
}

void HSModify::firstBegin() {
    fx_->setParamAll({}); // makes the maps on the first change only
}
void HSModify::fx2view() { load(fx_->ParamUpr()); }

// The search starts at 30, so a pin has to be closer than that, and -1 means none is. Distances of
// 12, 8 and 40 give pin 1. Pin 3, the centre, is left out because drag() works it out from the
// others.
int HSModify::pinAt(Vector2 place) const {
    int nearest = -1;
    float best = 30;
    for (int i = 0; i < 3; ++i)
        if (const float length = (posOf(size_t(i)) - place).length(); length < best) {
            best = length;
            nearest = i;
        }
    return nearest;
}

void HSModify::drag(Vector2 screen, bool isFirst) {
    const Vector2 place = rtt_->screenToLocal(screen);
    // Chosen at the first step only, so a pin stays held while it passes another, and a drag begun
    // away from the pins moves nothing until it ends.
    if (isFirst) draggingPinId_ = pinAt(place);
    if (draggingPinId_ < 0) return;
    const size_t pin = size_t(draggingPinId_);
    setPos(pin, place);
    const int hue = base::toInteger<int>(pins_[pin].x * 100), saturation = base::toInteger<int>(pins_[pin].y * 100);
    // % keeps the sign, so 100 is added to bring negative hues into 0 to 99: -25 is shown as 75.
    Unit::Tooltip::tell(tooltipHdl_, rtt_->screenToWorld(screen),
                        std::to_string((hue % 100 + 100) % 100) + ", " + std::to_string(saturation));
    // The centre follows as the mean of the three places, so it is set after the dragged pin.
    setPos(3, (posOf(0) + posOf(1) + posOf(2)) * (1.f / 3));
    refreshTriangle();
}

bool HSModify::update() {
    fInput_.update(pic_->IsPointerInside());
    if (fInput_.IsLastDragged) {
        if (!rtt_->IsEnable()) rtt_->reset(pic_->rectTransform());
        drag(fInput_.LastDraggedParam.dstPos, fInput_.LastDraggedParam.isFirst);
    } else {
        draggingPinId_ = -1;
    }
    if (draggingPinId_ < 0) {
        tooltipHdl_ = nullptr;
        // Called even without a drag, because it passes on a pending reset.
        return updateCore(false);
    }
    const PostFx::HSModify::Band band{pins_[0], pins_[1], pins_[2], pins_[3]};
    switch (mode_) {
    case Mode::All: fx_->setParamAll(band); break;
    case Mode::Upper: fx_->setParamUpr(band); break;
    case Mode::Middle: fx_->setParamMdl(band); break;
    case Mode::Lower: fx_->setParamLwr(band); break;
    }
    // Reports a change in every frame in which a pin is held, even if the finger rests.
    return updateCore(true);
}

// --- the camera's tilt

void Posture::fields(engine::Fields& f) {
    Base::fields(f);
    f("sldRoll_", sldRoll_);
    f("lblRoll_", lblRoll_);
}
void Posture::begin(BattleSnapMode::CameraCtrl* camera) {
    cam_ = camera;
    beginCore();
}
// The slider's default replaces the camera's roll the first time.
void Posture::firstBegin() { cam_->Rolling(sldRoll_->DefaultValue()); }
void Posture::fx2view() {
    sldRoll_->Value(cam_->Rolling());
    lblRoll_->setText(sldRoll_->DispValueStr());
}
bool Posture::update() {
    const float value = sldRoll_->Value();
    const bool isChanged = value != cam_->Rolling();
    cam_->Rolling(value);
    lblRoll_->setText(sldRoll_->DispValueStr());
    return updateCore(isChanged);
}
// The roll is set first, because Base::reset() ends in fx2view(), which reads it from the camera.
void Posture::reset() {
    cam_->Rolling(0);
    Base::reset();
}

// --- shine and size

void Other::fields(engine::Fields& f) {
    Base::fields(f);
    f("tglGBlink_", tglGBlink_);
    f("sldResoScale_", sldResoScale_);
}
// Both flags are static and hold beyond this page, which is why end() lifts them.
static void allowShine(bool isAllowed) {
    UnitGearBlinkCtrl::forceDisable_g = UnitShiningCtrl::forceDisable_g = !isAllowed;
}

void Other::begin(BattleSnapMode::CamRTMngr* manager) {
    camRTMngr_ = manager;
    beginCore();
}
// The largest scale comes from the manager and replaces the maximum of both ranges; the other
// numbers stay as set in the line.
void Other::firstBegin() {
    tglGBlink_->setup(true, nullptr);
    const float most = BattleSnapMode::CamRTMngr::MaxResolutionScale();
    sldResoScale_->setup(Configs::getMessageStr("SNAPMODE_MSG_PAGE_OTHER_RESOSCALE"),
                         {.maxValue = most, .maxDispValue = most});
}
void Other::fx2view() {
    tglGBlink_->setVal(!UnitGearBlinkCtrl::forceDisable_g, false, false);
    sldResoScale_->Value(camRTMngr_->ResolutionScale());
}
bool Other::update() {
    const bool isShining = tglGBlink_->Current(), isDragged = sldResoScale_->Slider()->IsDragging();
    // The toggle and the flag have opposite senses, so being equal means that they disagree.
    bool isChanged = isShining == UnitGearBlinkCtrl::forceDisable_g;
    allowShine(isShining);
    if (!isDragged) { // drawn anew once the knob is let go
        isChanged |= sldResoScale_->Value() != camRTMngr_->ResolutionScale();
        camRTMngr_->setResolutionScale(sldResoScale_->Value());
    }
    return updateCore(isChanged);
}
// Both are restored before Base::reset(), whose fx2view() copies them to the controls.
void Other::reset() {
    allowShine(true);
    camRTMngr_->setResolutionScale(1);
    Base::reset();
}
// The toggle keeps its state, so the first update() after the next begin() applies it again.
void Other::end() { allowShine(true); }

}

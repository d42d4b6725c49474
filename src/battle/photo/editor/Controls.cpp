/*
 * Lets a player set numbers and colours for a photo with sliders and a colour picker. A slider
 * works in places from 0 to 1: the knob's raw place is snapped, and the result is mapped onto one
 * range for the program and another for display, both cached until the knob moves. The picker
 * turns finger places in its two areas into hue, saturation and value. All controls share one
 * label: whoever drags holds a handle to it, and dropping the handle hides the label unless
 * another control has shown it since.
 */
#include "battle/photo/editor/Controls.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "ui/controls/SliderEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"
#include <cmath>

COMPONENT(BattleSnapMode::PostFx::UI::Unit::Tooltip)
COMPONENT(BattleSnapMode::PostFx::UI::Unit::RichSlider)
COMPONENT(BattleSnapMode::PostFx::UI::Unit::SliderLine::Body)
COMPONENT(BattleSnapMode::PostFx::UI::Unit::SliderLine::Handler)
COMPONENT(BattleSnapMode::PostFx::UI::Unit::ColorPicker)

namespace BattleSnapMode::PostFx::UI::Unit {

using engine::clamp01, engine::Vector2, engine::Vector3;

// --- the label under the finger

void Tooltip::fields(engine::Fields& f) {
    f("rootCG_", rootCG_);
    f("label_", label_);
}
void Tooltip::created() {
    instance_g = this;
    hide();
}

// The caller has to keep the handle, since its destructor hides the label again. current_ moves on
// to the new handle, so an older one that is dropped later no longer hides what is shown now.
Tooltip::HandlePtr Tooltip::show(Vector3 position, const std::string& text) {
    rootCG_->setAlpha(1);
    refresh(position, text);
    auto handle = std::make_unique<Handle>(this);
    current_ = handle.get();
    return handle;
}
void Tooltip::refresh(Vector3 position, const std::string& text) {
    transform()->setPosition(position);
    label_->setText(text);
}
void Tooltip::hide() {
    current_ = nullptr;
    rootCG_->setAlpha(0);
}
// Without a Tooltip the handle stays empty, and the next call tries again.
void Tooltip::tell(HandlePtr& handle, Vector3 position, const std::string& text) {
    if (handle)
        handle->refresh(position, text);
    else if (Tooltip* tooltip = Instance())
        handle = tooltip->show(position, text);
}
void Tooltip::Handle::refresh(Vector3 position, const std::string& text) const {
    if (parent_) parent_->refresh(position, text);
}
void Tooltip::Handle::Dispose() {
    if (parent_ && parent_->current_ == this) parent_->hide();
}

// --- sliders

void RichSlider::Setting::fields(engine::Fields& f) {
    f("minValue_", value.min);
    f("maxValue_", value.max);
    f("defValue_", value.def);
    f("defaultPosType_", defaultPosType);
    f("minDispValue_", disp.min);
    f("maxDispValue_", disp.max);
    f("defDispValue_", disp.def);
    f("tooltipFormat_", tooltipFormat);
}
void RichSlider::fields(engine::Fields& f) { setting_.fields(f); }

using PosType = RichSlider::DefaultPosType;

// On a slider 200 wide h is 0.05. With Center, raw places from 0.45 to 0.55 then count as 0.5 and
// the rest is stretched to fill 0 to 1: 0.225 gives 0.25 and 0.82 gives 0.8. Left and Right have
// half a zone, at their end. Center needs h below 0.5, or the divisor is no longer positive.
float RichSlider::snapped(PosType type, float u, float h) {
    switch (type) {
    case PosType::Left: return u < h ? 0 : (u - h) / (1 - h);
    case PosType::Right: return u > 1 - h ? 1 : u / (1 - h);
    case PosType::Center: break;
    }
    return u < 0.5f - h ? u / (1 - 2 * h) : u <= 0.5f + h ? 0.5f : (u - 2 * h) / (1 - 2 * h);
}

// The inverse of snapped() outside the zone. The default place stands for the whole zone and goes
// to its middle, or to the very end with Left and Right. With Center and h = 0.05, 0.8 gives 0.82.
float RichSlider::unsnapped(PosType type, float p, float h) {
    switch (type) {
    case PosType::Left: return p <= 0 ? 0 : h + (1 - h) * p;
    case PosType::Right: return p >= 1 ? 1 : (1 - h) * p;
    case PosType::Center: break;
    }
    return p < 0.5f ? (1 - 2 * h) * p : p == 0.5f ? 0.5f : 2 * h + (1 - 2 * h) * p;
}

// With Center the default sits in the middle and each half has its own scale: for 0 to 4 with
// default 1, place 0.25 gives 0.5 and place 0.75 gives 2.5. At 0.5 the default is returned without
// rounding, so the == in onDragged() holds. Left and Right don't read range.def.
float RichSlider::valueAt(PosType type, float place, const Range& range) {
    const float t = clamp01(place);
    const auto between = [](float a, float b, float x) { return a + (b - a) * x; };
    if (type != PosType::Center) return between(range.min, range.max, t);
    return t < 0.5f    ? between(range.min, range.def, 2 * t)
           : t == 0.5f ? range.def
                       : between(range.def, range.max, 2 * (t - 0.5f));
}

float RichSlider::placeOf(PosType type, float v, const Range& range) {
    // The ends are settled first, so the division is reached only when max is above min.
    if (type != PosType::Center)
        return v <= range.min ? 0 : v >= range.max ? 1 : clamp01((v - range.min) / (range.max - range.min));
    // Also keeps 0 / 0 out of the last line when the default is the maximum.
    if (v == range.def) return 0.5f;
    return v < range.def ? std::clamp((v - range.min) / (range.def - range.min) * 0.5f, 0.f, 0.5f)
                         : std::clamp((v - range.def) / (range.max - range.def) * 0.5f + 0.5f, 0.5f, 1.f);
}

// The width counts as at least 1, so an empty rectangle doesn't divide by zero.
float RichSlider::half() const { return DEF_SNAP_WIDTH / std::max(1.f, rectTransform()->rect().width) / 2; }
float RichSlider::place() const { return snapped(setting_.defaultPosType, body_->value(), half()); }
void RichSlider::setPlace(float place) { body_->value(unsnapped(setting_.defaultPosType, place, half())); }

void RichSlider::rebuild(Setting setting) {
    setting_ = std::move(setting);
    isInitialized_ = false;
    setup();
}

// Runs once for each rebuild(), which clears the flag. A created() that comes after a rebuild()
// returns at once and doesn't put the value back to the default.
void RichSlider::setup() {
    if (std::exchange(isInitialized_, true)) return;
    body_ = get<::UI::SliderEx>();
    body_->minValue(0);
    body_->maxValue(1);
    // The setter returns early for a cached value. Without this, a rebuild with the same default
    // would leave the knob at its place in the old range.
    valueCache_.reset();
    Value(setting_.value.def);
    // Otherwise each rebuild would add one more listener.
    body_->onValueChanged().removeAll();
    body_->onValueChanged().add([this](float) { onDragged(); });
}

float RichSlider::Value() const {
    if (!valueCache_) valueCache_ = valueAt(setting_.defaultPosType, place(), setting_.value);
    return *valueCache_;
}
// The number is cached as given, after the knob has moved, so Value() returns exactly this and not
// a result worked out from the rounded place. SliderPage::update() compares with != and relies on
// that.
void RichSlider::Value(float value) {
    if (valueCache_ == value) return;
    setPlace(placeOf(setting_.defaultPosType, value, setting_.value));
    valueCache_ = value;
    dispValueCache_.reset();
    strCache_.reset();
}
float RichSlider::DispValue() const {
    if (!dispValueCache_) dispValueCache_ = valueAt(setting_.defaultPosType, place(), setting_.disp);
    return *dispValueCache_;
}
// Places the knob by the display range; Value() is then worked out from the knob on demand.
void RichSlider::DispValue(float value) {
    if (dispValueCache_ == value) return;
    setPlace(placeOf(setting_.defaultPosType, value, setting_.disp));
    valueCache_.reset();
    dispValueCache_ = value;
    strCache_.reset();
}
// The reference holds until the slider changes next, which empties strCache_.
const std::string& RichSlider::DispValueStr() const {
    const float value = DispValue();
    if (!strCache_) strCache_ = base::format("{0:" + setting_.tooltipFormat + "}", value);
    return *strCache_;
}

bool RichSlider::Interactable() const { return body_->interactable(); }
void RichSlider::Interactable(bool on) { body_->interactable(on); }
bool RichSlider::IsDragging() const { return body_->IsDragging(); }

// Also called when the program moves the knob.
void RichSlider::onDragged() {
    // When a setter moves the knob, the setter itself looks after the caches.
    if (!IsDragging()) return;
    lastDragged_ = true;
    valueCache_.reset();
    dispValueCache_.reset();
    strCache_.reset();
    // With Center this is true in the whole snap zone, so the label goes away there.
    if (DispValue() == setting_.disp.def)
        tooltipHdl_ = nullptr;
    else
        Tooltip::tell(tooltipHdl_, body_->handleRect()->position(), DispValueStr());
}

// Acts once, in the first late update after the finger lets go: while the drag lasts, exchange()
// isn't reached and lastDragged_ stays set.
void RichSlider::eachLateUpdate() {
    if (IsDragging() || !std::exchange(lastDragged_, false)) return;
    const float value = Value();
    // Without this the setter would find the same value cached and not move the knob. Let go at
    // 0.47 with Center and h = 0.05, it goes to 0.5.
    valueCache_.reset();
    Value(value); // the knob jumps onto the default if it was let go near it
    tooltipHdl_ = nullptr;
}

// --- their lines

void SliderLine::Body::fields(engine::Fields& f) {
    f("slider_", slider_);
    f("titleLbl_", titleLbl_);
    f("value_", value_);
    f("blackCurtain_", blackCurtain_);
}
void SliderLine::Body::setup(const std::string& title, RichSlider::Setting setting, bool isBlackOut) {
    titleLbl_->setText(title);
    slider_->rebuild(std::move(setting));
    blackCurtain_->setActive(isBlackOut);
}
void SliderLine::Body::setBlackOut(bool isBlackOut) {
    blackCurtain_->setActive(isBlackOut);
    slider_->Interactable(!isBlackOut);
}
void SliderLine::Body::eachLateUpdate() { value_->setText(slider_->DispValueStr()); }

void SliderLine::Handler::fields(engine::Fields& f) {
    f("bodyTemplate_", bodyTemplate_);
    setting_.fields(f);
    f("isBlackOut_", isBlackOut_);
}
// The first call makes the line from the template and later calls reuse it. Value() and the other
// accessors use body_ untested, so this has to come first. Overrides are laid over a copy:
// setting_ stays as it was, and a later call doesn't inherit them.
void SliderLine::Handler::setup(const std::string& title, const Overrides& o) {
    if (!body_) body_ = engine::instantiate(bodyTemplate_.get(), transform());
    RichSlider::Setting setting = setting_;
    setting.value = {o.minValue.value_or(setting_.value.min), o.maxValue.value_or(setting_.value.max),
                     o.defValue.value_or(setting_.value.def)};
    setting.disp = {o.minDispValue.value_or(setting_.disp.min), o.maxDispValue.value_or(setting_.disp.max),
                    o.defDispValue.value_or(setting_.disp.def)};
    body_->setup(title, std::move(setting), isBlackOut_);
}

// --- the picker of colours

void ColorPicker::fields(engine::Fields& f) {
    f("svSquare_", svSquare_);
    f("ctrlAreaSV_", ctrlAreaSV_);
    f("ctrlAreaH_", ctrlAreaH_);
}
// The hue area is fixed in x, so its pin only moves up and down and the hue is read from y.
void ColorPicker::created() {
    ctrlAreaSV_.setup(false, false);
    ctrlAreaH_.setup(true, false);
}

void ColorPicker::CtrlArea::fields(engine::Fields& f) {
    f("pic_", pic_);
    f("pin_", pin_);
    f("rect_", rect_);
}
void ColorPicker::CtrlArea::setup(bool fixX, bool fixY) {
    fixX_ = fixX;
    fixY_ = fixY;
    rtt_.emplace(rect_.get());
    setValue(value_);
}
void ColorPicker::CtrlArea::setValue(Vector2 value) {
    value_ = {fixX_ ? 0.5f : value.x, fixY_ ? 0.5f : value.y};
    pin_->setAnchors(value_, value_);
}

// Takes the finger's place as a share of the area, clamped so that a drag beyond it keeps the pin
// on the edge: in an area of 200 by 100, (50, 120) from the corner gives (0.25, 1). Returns
// nothing while no finger drags. Needs setup(), which fills rtt_.
std::optional<Vector2> ColorPicker::CtrlArea::update(Tooltip::HandlePtr& tooltip) {
    fInput_.update(pic_->IsPointerInside());
    if (!fInput_.IsLastDragged) return {};
    if (!rtt_->IsEnable()) rtt_->reset(rect_);
    Vector2 size, corner;
    rtt_->getSizeAndOffsetPosOfScreen(size, corner);
    const Vector2 at = fInput_.LastDraggedParam.dstPos - corner;
    setValue({clamp01(at.x / size.x), clamp01(at.y / size.y)});
    const auto percent = [](float v) {
        return std::to_string(std::clamp(base::toInteger<int>(v * 100 + 0.5f), 0, 100));
    };
    const std::string x = percent(value_.x), y = percent(value_.y);
    Tooltip::tell(tooltip, pin_->position(), fixX_ ? y : fixY_ ? x : x + ", " + y);
    return value_;
}

// Both areas share one handle, which is dropped only when neither is dragged.
void ColorPicker::update() {
    Vector3 hsv = hsv_;
    const auto sv = ctrlAreaSV_.update(tooltipHdl_), h = ctrlAreaH_.update(tooltipHdl_);
    if (sv) hsv = {hsv.x, sv->x, sv->y};
    if (h) hsv.x = h->y;
    if (!sv && !h) tooltipHdl_ = nullptr;
    HSV(hsv);
}

// Compares the squared distance: less than 0.00001 apart counts as the same.
static bool isSame(Vector3 a, Vector3 b) { return dot(a - b, a - b) < 1e-10f; }

void ColorPicker::HSV(Vector3 hsv) {
    if (!isSame(hsv, hsv_)) {
        hsv_ = hsv;
        rgb_ = PMath::Statics::hsv2rgb({hsv.x, hsv.y, hsv.z, 1});
    }
    ctrlAreaSV_.setValue({hsv_.y, hsv_.z});
    ctrlAreaH_.setValue({0, hsv_.x});
    // Setting the hue marks the square's vertices, so it is done only on a change.
    if (svSquare_->Hue() != hsv_.x) svSquare_->Hue(hsv_.x);
}

// A colour equal to rgb_ leaves hsv_ alone. Black and greys have no hue, so converting the
// picker's own black back would lose the hue the player chose. For a new colour hsv_ is set before
// HSV() is called, which then sees no change, keeps rgb_ exactly as given and just moves the pins.
void ColorPicker::RGB(engine::Colour colour) {
    if (!isSame({colour.r, colour.g, colour.b}, {rgb_.r, rgb_.g, rgb_.b})) {
        rgb_ = colour.withAlpha(1);
        const engine::Vector4 hsv = PMath::Statics::rgb2hsv(rgb_);
        hsv_ = {hsv.x, hsv.y, hsv.z};
    }
    HSV(hsv_);
}

}

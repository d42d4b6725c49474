/*
 * Carries values between the controls of the photo editor and what they change: an effect's
 * parameters, the camera's tilt or the size of the picture. A page gets its target through
 * begin(), whose parameter differs from page to page, so it is not part of Base. Base keeps the
 * fades and the first-time and reset state, and leaves update(), FxList(), firstBegin() and
 * fx2view() to the pages. SliderPage and MinNaxColBase each serve several pages with one body, and
 * their subclasses fill in a table or a few answers.
 */
#pragma once
#include "battle/photo/editor/Controls.h"
#include "battle/photo/effects/Manager.h"
#include "ui/motion/FadeIORootBase.h"
#include <array>

namespace UI {
class UIButtonEx;
}
namespace Common::UI {
class TwoStateBtn;
}
namespace BattleSnapMode {
class CamRTMngr;
class CameraCtrl;
}

// The pages that grade a photo. Each one writes what its controls say into what it edits, in every frame, and tells
// whether that was something new.
namespace BattleSnapMode::PostFx::UI {

class Base : public Common::PageLayout::FadeIORootBase {
public:
    virtual void setup();
    virtual bool update() = 0;
    virtual void reset();
    virtual void end() {} // photo mode closes
    void show(bool dir, bool isImmediate);
    void hide(bool dir, bool isImmediate);

    void fields(engine::Fields& f) override;

protected:
    // The effects this page edits. Posture and Other return an empty list because their targets
    // are not effects, and each brings its own reset().
    virtual std::vector<PostFx::Base*> FxList() const = 0;
    virtual void firstBegin() = 0;
    virtual void fx2view() = 0;
    void beginCore();
    bool updateCore(bool isDirty);

    // Both fades last 0.25, but the way in is 190 long and the way out 80, so a page arrives more
    // than twice as fast as it leaves.
    float FadeInLength() const override { return 190; }
    float FadeOutLength() const override { return 80; }
    float FadeInTimeLength() const override { return 0.25f; }
    float FadeOutTimeLength() const override { return 0.25f; }
    engine::Vector2 FadeDirection() const override { return {-1, 0}; }
    bool UseMask() const override { return false; }
    // A hidden page stays alive, so isFirst_ and the references to its controls are still there
    // when it is shown again.
    bool DestroyWhenHidden() const override { return false; }

private:
    engine::Ref<::UI::UIButtonEx> resetBtn_; // a page may have none
    bool isFirst_ = true, isReset_ = false;
};

// Slider lines, each with a value of one effect.
template <class Fx>
class SliderPage : public Base {
public:
    // fx_ is set before beginCore() because FxList(), read() and write() all go through it.
    void begin(Fx* fx) {
        fx_ = fx;
        beginCore();
    }
    bool update() override;

protected:
    struct Line {
        engine::Ref<Unit::SliderLine::Handler> handler;
        const char *field, *title;
        // Names a member, not an object, so one table holds for whichever effect begin() was
        // given. It fits float members alone: Bloom::blurIterations, an int, can't be a line.
        float Fx::* value;
    };
    explicit SliderPage(std::vector<Line> lines) : lines_(std::move(lines)) {}
    std::vector<PostFx::Base*> FxList() const override { return {fx_}; }
    void firstBegin() override;
    void fx2view() override;
    void fields(engine::Fields& f) override;
    // The index is not checked and has to be below lines_.size(), with fx_ already set. A page
    // whose slider shows something other than the raw member overrides this together with write(),
    // and the two must undo each other.
    virtual float read(size_t line) const { return fx_.get()->*lines_[line].value; }
    virtual void write(size_t line, float value) { fx_.get()->*lines_[line].value = value; }

    engine::Ref<Fx> fx_;
    std::vector<Line> lines_;
};

// The constructor's table is all this page adds; the rest is SliderPage's.
class Brightness : public SliderPage<PostFx::Brightness> {
public:
    Brightness();
};
class Bloom : public SliderPage<PostFx::Bloom> {
public:
    Bloom();
    bool update() override;
};
class HighPassFilter : public SliderPage<PostFx::HighPassFilter> {
public:
    HighPassFilter();
    bool update() override;
};
class FilmGrain : public SliderPage<PostFx::FilmGrain> {
public:
    FilmGrain();
};
class Vignette : public SliderPage<PostFx::Vignette> {
public:
    Vignette();
    bool update() override;

    // One number for the mask: above 0 white, below black, as dense as it is far from 0.
    static engine::Colour sld2fx_alpha(float value);
    // The way back from sld2fx_alpha(): a white mask gives a number above 0, a black one a number
    // below. The two have to agree, or the slider would jump when the page is filled from the
    // effect.
    static float fx2sld_alpha(engine::Colour mask);

protected:
    // The mask is a Colour, which no Line can point to, so the Vignette page needs its own way
    // between slider and effect.
    float read(size_t line) const override;
    void write(size_t line, float value) override;
};

// A colour, and how much of it.
class MinNaxColBase : public Base {
public:
    // MinCol and MaxCol take the same kind of effect and each edits one of its two colours. What
    // is done to the effect as a whole reaches both: MinMaxCol::release() sets minCol and maxCol
    // alike.
    void begin(PostFx::MinMaxCol* fx);
    bool update() override;
    void fields(engine::Fields& f) override;

protected:
    // A reference into fx_, so assigning to it changes the effect itself. It can't be called
    // before begin() has set fx_.
    virtual engine::Colour& TgtCol() const = 0;
    virtual engine::Colour TgtColDefault() const = 0;
    virtual const char* IntenLblKey() const = 0;
    std::vector<PostFx::Base*> FxList() const override { return {fx_}; }
    void firstBegin() override;
    void fx2view() override;

    engine::Ref<PostFx::MinMaxCol> fx_;

private:
    engine::Ref<Unit::ColorPicker> colPicker_;
    engine::Ref<Unit::SliderLine::Handler> sldInten_;
};
class MinCol : public MinNaxColBase {
protected:
    engine::Colour& TgtCol() const override { return fx_->minCol; }
    // The same black that MinMaxCol starts with and release() restores; change them together, as
    // with the white of MaxCol.
    engine::Colour TgtColDefault() const override { return engine::Colour::black(); }
    const char* IntenLblKey() const override { return "SNAPMODE_MSG_PAGE_MINCOL_INTENSITY"; }
};
class MaxCol : public MinNaxColBase {
protected:
    engine::Colour& TgtCol() const override { return fx_->maxCol; }
    engine::Colour TgtColDefault() const override { return engine::Colour::white(); }
    const char* IntenLblKey() const override { return "SNAPMODE_MSG_PAGE_MAXCOL_INTENSITY"; }
};

// Three pins on the wheel of colours, for all colours or for one band.
class HSModify : public Base {
public:
    enum class Mode { All, Upper, Middle, Lower };

    void begin(PostFx::HSModify* fx);
    bool update() override;
    void changeMode(Mode mode);
    void created() override;
    // Lets go of the tooltip, so that a disabled page doesn't hold on to one.
    void disabled() override { tooltipHdl_ = nullptr; }
    void fields(engine::Fields& f) override;

protected:
    std::vector<PostFx::Base*> FxList() const override { return {fx_}; }
    void firstBegin() override;
    void fx2view() override;

private:
    void setHS(size_t pin, engine::Vector2 hs);
    void setPos(size_t pin, engine::Vector2 position);
    engine::Vector2 posOf(size_t pin) const;
    void load(const PostFx::HSModify::Band& band);
    void refreshTriangle();
    int pinAt(engine::Vector2 place) const;
    void drag(engine::Vector2 screen, bool isFirst);

    engine::Ref<::UI::UIGraphicPointerInsideChecker> pic_;
    std::vector<engine::Ref<engine::RectTransform>> pinRTs_; // red, green, blue, the middle
    float hsCircleR_ = 50;                                   // where a colour is full
    engine::Ref<Unit::TriangleLine> triLine_;
    std::vector<engine::Ref<::UI::UIButtonEx>> modeBtns_;
    engine::Ref<PostFx::HSModify> fx_;
    // Indexed like pinRTs_, so 3 is the middle in both. A hue of 0.25 is a quarter of the way
    // round, and a saturation of 1 lies hsCircleR_ from the centre.
    std::array<engine::Vector2, 4> pins_{}; // hue in turns, saturation
    InputSystem::FingerInput fInput_{false};
    // An index into pins_, or -1 while no pin is held; that is why it is signed, unlike the pin
    // arguments above.
    int draggingPinId_ = -1;
    Mode mode_ = Mode::All;
    std::optional<::UI::RectTransTransformer> rtt_;
    Unit::Tooltip::HandlePtr tooltipHdl_;
};

// How the camera is tilted.
class Posture : public Base {
public:
    void begin(BattleSnapMode::CameraCtrl* camera);
    bool update() override;
    void reset() override;
    void fields(engine::Fields& f) override;

protected:
    std::vector<PostFx::Base*> FxList() const override { return {}; }
    void firstBegin() override;
    void fx2view() override;

private:
    engine::Ref<Unit::RichSlider> sldRoll_;
    engine::Ref<::UI::UITextEx> lblRoll_;
    engine::Ref<BattleSnapMode::CameraCtrl> cam_;
};

// Whether gear shines, and how large the picture is.
class Other : public Base {
public:
    void begin(BattleSnapMode::CamRTMngr* manager);
    bool update() override;
    void reset() override;
    void end() override;
    // A page can be destroyed without photo mode having closed first, so end() runs from here too.
    // It may therefore run twice, or on a page that was never begun.
    void destroyed() override { end(); }
    void fields(engine::Fields& f) override;

protected:
    std::vector<PostFx::Base*> FxList() const override { return {}; }
    void firstBegin() override;
    void fx2view() override;

private:
    engine::Ref<Common::UI::TwoStateBtn> tglGBlink_;
    engine::Ref<Unit::SliderLine::Handler> sldResoScale_;
    engine::Ref<BattleSnapMode::CamRTMngr> camRTMngr_;
};

}

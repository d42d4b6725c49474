#pragma once
#include "core/ComponentEx.h"
#include "engine/widgets/Graphic.h"
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"
#include <optional>

namespace UI {
class ISliderEx;
class UIGraphicPointerInsideChecker;
class UITextEx;
}
namespace engine {
class CanvasGroup;
}

// The controls of the pages that grade a photo.
namespace BattleSnapMode::PostFx::UI::Unit {

// The one label that tells what a control under the finger says. Who showed it last owns it.
class Tooltip : public ComponentEx {
public:
    class Handle {
    public:
        explicit Handle(Tooltip* parent) : parent_(parent) {}
        Handle(const Handle&) = delete;
        ~Handle() { Dispose(); }
        void refresh(engine::Vector3 position, const std::string& text) const;
        void Dispose();

    private:
        engine::Ref<Tooltip> parent_;
    };
    using HandlePtr = std::unique_ptr<Handle>;

    static Tooltip* Instance() { return instance_g; } // null: there is none
    HandlePtr show(engine::Vector3 position, const std::string& text);
    void refresh(engine::Vector3 position, const std::string& text);
    void hide();
    // Shows it for whoever holds this handle, also where he holds none yet.
    static void tell(HandlePtr& handle, engine::Vector3 position, const std::string& text);

    void created() override;
    void fields(engine::Fields& f) override;

private:
    static inline engine::Ref<Tooltip> instance_g;
    engine::Ref<engine::CanvasGroup> rootCG_;
    engine::Ref<::UI::UITextEx> label_;
    const Handle* current_ = nullptr;
};

// A slider that snaps to its default, with one range for the program and one for the player.
class RichSlider : public ComponentEx {
public:
    static constexpr float DEF_SNAP_WIDTH = 20;
    enum class DefaultPosType { Left, Center, Right };
    struct Range {
        float min = 0, max = 1, def = 0;
    };
    struct Setting {
        Range value, disp;
        DefaultPosType defaultPosType = DefaultPosType::Center;
        std::string tooltipFormat = "0.##";
        void fields(engine::Fields& f);
    };

    void rebuild(Setting setting);
    void setup();
    float Value() const;
    void Value(float value);
    float DefaultValue() const { return setting_.value.def; }
    float DispValue() const;
    void DispValue(float value);
    const std::string& DispValueStr() const;
    bool Interactable() const;
    void Interactable(bool on);
    bool IsDragging() const;

    // The knob's raw place and where it counts as, given the snap zone's half as a share of the width.
    static float snapped(DefaultPosType type, float raw, float half);
    static float unsnapped(DefaultPosType type, float place, float half);
    static float valueAt(DefaultPosType type, float place, const Range& range);
    static float placeOf(DefaultPosType type, float value, const Range& range);

    void created() override { setup(); }
    void eachLateUpdate() override;
    void disabled() override { tooltipHdl_ = nullptr; }
    void fields(engine::Fields& f) override;

private:
    float half() const;
    float place() const;
    void setPlace(float place);
    void onDragged();

    Setting setting_;
    ::UI::ISliderEx* body_ = nullptr; // on the same object
    bool isInitialized_ = false, lastDragged_ = false;
    mutable std::optional<float> valueCache_, dispValueCache_;
    mutable std::optional<std::string> strCache_;
    Tooltip::HandlePtr tooltipHdl_;
};
ENUM_NAMES(RichSlider::DefaultPosType, {"Left", 0}, {"Center", 1}, {"Right", 2})

// A slider with its title and its value.
namespace SliderLine {

class Body : public ComponentEx {
public:
    void setup(const std::string& title, RichSlider::Setting setting, bool isBlackOut);
    void setBlackOut(bool isBlackOut);
    RichSlider* Slider() const { return slider_; }
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<RichSlider> slider_;
    engine::Ref<::UI::UITextEx> titleLbl_, value_;
    engine::Ref<engine::Object> blackCurtain_; // over a line that changes nothing now
};

// Where a page wants such a line, with its settings.
class Handler : public ComponentEx {
public:
    struct Overrides {
        std::optional<float> minValue, maxValue, defValue, minDispValue, maxDispValue, defDispValue;
    };
    void setup(const std::string& title, const Overrides& overrides);
    void setup(const std::string& title) { setup(title, {}); }
    float Value() const { return body_->Slider()->Value(); }
    void Value(float value) { body_->Slider()->Value(value); }
    float DefaultValue() const { return body_->Slider()->DefaultValue(); }
    RichSlider* Slider() const { return body_->Slider(); }
    void setBlackOut(bool isBlackOut) { body_->setBlackOut(isBlackOut); }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> bodyTemplate_, body_;
    RichSlider::Setting setting_;
    bool isBlackOut_ = false;
};

}

// --- what colours are picked from; all of it is drawn by code

class PickerGraphic : public engine::Graphic {
public:
    bool isHit(engine::Vector2, const engine::Camera*) const override { return !forceCutoffRaycast; }
    void fields(engine::Fields& f) override;

protected:
    bool forceCutoffRaycast = true;
    static engine::Colour32 hsv(float hue, float saturation, float value);
};

// Saturation to the right, value upwards.
class SVSquare : public PickerGraphic {
public:
    float Hue() const { return hue_; }
    void Hue(float hue) {
        hue_ = hue;
        markVertices();
    }

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    float hue_ = 0;
};

class HueBar : public PickerGraphic {
public:
    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    bool direction_ = true; // along x, else along y
};

// Hues around it, red at the right; white in the middle, and a ring of full colours outside.
class HSCircle : public PickerGraphic {
public:
    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    float overSRate_ = 1.5f;
};

class TriangleLine : public engine::Graphic {
public:
    void setPos(engine::Vector2 pos0, engine::Vector2 pos1, engine::Vector2 pos2); // from the middle
    bool isHit(engine::Vector2, const engine::Camera*) const override { return false; }

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    engine::Vector2 pos_[3];
};

class CrossMark : public engine::Graphic {
public:
    bool isHit(engine::Vector2, const engine::Camera*) const override { return false; }
    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    float width_ = 0.1f; // of a bar, as a share of the rectangle
};

// A square for saturation and value, and a bar for the hue.
class ColorPicker : public ComponentEx {
public:
    void update();
    engine::Vector3 HSV() const { return hsv_; }
    void HSV(engine::Vector3 hsv);
    engine::Colour RGB() const { return rgb_; }
    void RGB(engine::Colour colour); // its alpha doesn't count

    void created() override;
    void disabled() override { tooltipHdl_ = nullptr; }
    void fields(engine::Fields& f) override;

private:
    class CtrlArea {
    public:
        void setup(bool fixX, bool fixY);
        void setValue(engine::Vector2 value);
        std::optional<engine::Vector2> update(Tooltip::HandlePtr& tooltip);
        void fields(engine::Fields& f);

    private:
        engine::Ref<::UI::UIGraphicPointerInsideChecker> pic_;
        engine::Ref<engine::RectTransform> pin_, rect_;
        bool fixX_ = false, fixY_ = false;
        InputSystem::FingerInput fInput_{false};
        std::optional<::UI::RectTransTransformer> rtt_;
        engine::Vector2 value_;
    };

    engine::Ref<SVSquare> svSquare_;
    CtrlArea ctrlAreaSV_, ctrlAreaH_;
    engine::Vector3 hsv_;
    engine::Colour rgb_ = engine::Colour::black();
    Tooltip::HandlePtr tooltipHdl_;
};

}

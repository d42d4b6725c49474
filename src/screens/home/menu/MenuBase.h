#pragma once
#include "core/ComponentEx.h"
#include "ui/marks/MiniAlertMark.h"

namespace UI {
class UIButtonEx;
class UIImageEx;
}
namespace engine {
class Animator;
class Material;
class RawImage;
class Sprite;
}

namespace Pages::Frame::HomeTop::Menu {

class Root;

// A large button of home: a picture over a word, with marks for what is new behind it.
class Button : public ComponentEx {
public:
    using Mark = Common::MiniAlertMark::Body;

    struct SetupInfo {
        std::string name; // its object is called btn_ and that
        engine::Ref<engine::Material> mainMat;
        engine::Ref<engine::Sprite> labelSp;
        uint8_t eventTargetId = 0;
        Mark::Mode alertMode = Mark::Mode::AlertMark;
        int alertNum = 0;
        std::function<void()> onTapped = {};
    };

    bool isSelected = false;
    std::function<void()> onTapped;

    void setup(const SetupInfo& info);
    void update(float dt);
    void setIsValid(bool isValid);
    Mark* AlertMark() const;
    engine::RectTransform* SelAnimRoot() const { return selAnimRoot_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIButtonEx> button_;
    engine::Ref<engine::RawImage> icon_;
    engine::Ref<::UI::UIImageEx> title_;
    engine::Ref<Common::MiniAlertMark::Handler> alertMark_;
    engine::Ref<engine::RectTransform> selAnimRoot_;
    float selAnimSize_ = 20, selAnimHL_ = 0.2f;
};

// A menu that comes and goes: it is there while it is wanted and allowed.
class MenuBase : public ComponentEx {
public:
    bool vis1 = false, vis2 = true; // wanted, allowed
    float BtnWidth = 0;             // from one button to the next

    virtual void update(float dt);
    virtual void onVisChanged() {}
    bool Visible() const { return vis1 && vis2; }
    void fields(engine::Fields& f) override;

protected:
    using Buttons = std::vector<std::optional<Button::SetupInfo>>; // none leaves a gap

    void setupCore(Root* parent, Button* btnPrefab, bool preWait);
    void makeLine(engine::RectTransform& trans, const Buttons& infos);

    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<Root> parent_;
    engine::Ref<Button> btnPrefab_;
    std::vector<engine::Ref<Button>> mainLine_;

private:
    bool lastVis_ = false;
};

}

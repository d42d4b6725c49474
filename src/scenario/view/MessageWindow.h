#pragma once
#include "base/OrderedMap.h"
#include "core/ComponentEx.h"
#include "scenario/view/EffectiveText.h"
#include "scenario/view/WindowSetting.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace engine {
class Animator;
class CanvasGroup;
class Graphic;
}

namespace Scenario {

class SelifBalloon;

// Shows who speaks and what she says, in a balloon that fits itself around each page.
class MessageWindow : public ComponentEx {
public:
    static constexpr float MESSAGE_SPEED_DEFAULT = 1, FONT_SIZE_DEFAULT = 1;
    using Setting = WindowSetting;
    using GetAutoPos = std::function<void(engine::Vector2 position)>; // where the window is to go

    virtual void initialize(TexClusterForImage::ManagerRoot* texManager, EffectiveText::KeyWait processNextWait,
                            EffectiveText::Test next, bool defaultActive);
    virtual void setting(const Setting& setting, bool userAnim, GetAutoPos getAutoPos);
    virtual void setWindowActive(bool active, const std::string& animState = ""); // a trigger of its animator
    virtual void onWriting(const std::string& body);                              // a page: fits the balloon
    void sizeAdjust(const std::string& text) { onWriting(text); }
    virtual engine::Vector3 calcInsidePos(engine::Vector3 pos, engine::Vector2 size) const; // within the parent

    void setNextIconActive(bool active);
    void setAutoIconActive(bool active);
    void setAutoIconProgress(float rate);
    bool IsPaused() const; // all of the page can be read
    bool IsStray() const { return isStray_; }
    Scenario::EffectiveText* EffectiveText() const { return effectiveText_; }
    UI::UITextEx* Text() const { return message_; }

    static std::string convTag(const std::string& text); // without any tag
    static std::string tellerName(base::Hash tellerId, Setting::TellerType type);

    void created() override;
    void fields(engine::Fields& f) override;

protected:
    engine::Ref<engine::Object> base_;
    engine::Ref<engine::TextAnimator> textAnimator_;
    engine::Ref<engine::Animator> anim_;
    Setting setting_;

private:
    engine::Ref<engine::RectTransform> balloonBase_;
    std::vector<engine::Ref<SelifBalloon>> balloon_;
    std::string defaltBalloonName_ = "Normal";
    engine::Ref<UI::UITextEx> message_, tellerName_;
    engine::Ref<UI::StoryTextPlayer> storyText_; // where there are readings
    engine::Ref<Scenario::EffectiveText> effectiveText_;
    engine::Ref<engine::Object> tellerNameBase_;
    engine::Ref<engine::Graphic> tellerPlate_; // scripts give it her colour, also while the window is closed
    engine::Ref<engine::CanvasGroup> visCG_;
    bool isStray_ = false;
    engine::Ref<SelifBalloon> currntBalloon_;
    base::OrderedMap<base::Hash, engine::Ref<SelifBalloon>> balloonList_;
    GetAutoPos getAutoPos_;
};

}

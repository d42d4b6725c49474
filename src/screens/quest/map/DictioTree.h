#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"

namespace Common::UI {
class RichLoopAnim;
}
namespace UI {
class UIGraphicPointerInsideChecker;
class UITextEx;
}
namespace engine {
class Animator;
}

namespace Pages::Frame::QuestTop {
namespace COPView {
class Map;
}

// What there is to know of the places of a map: a label at each, which opens under a tap.
namespace DictioTree {

class TreeElem : public ComponentEx {
public:
    void reset(base::Hash id); // 0: none
    void show();
    void hide();
    bool Visible() const { return isVisible_; }
    bool IsPointerInside() const;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> title_, desc_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> ptrInsideChecker_;
    engine::Ref<engine::Animator> anim_; // with the states "Hidden", "FadeIn" and "FadeOut"
    bool isVisible_ = false;
};

// Labels that wait for the next map.
class TreeElemPool : public ComponentEx {
public:
    TreeElem* get(base::Hash id);
    void release(TreeElem* elem);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TreeElem> elemPrefab_;
    std::vector<engine::Ref<TreeElem>> free_;
};

class Root : public ComponentEx {
public:
    void show(const COPView::Map& map, engine::Camera& camera);
    void hide();
    void update(); // each frame
    void fields(engine::Fields& f) override;

private:
    struct PinPack {
        engine::Ref<engine::Transform> pinTrans;
        engine::Ref<TreeElem> elem;
    };
    void removeAll();
    void setVisible(bool visible);

    engine::Ref<TreeElemPool> elemPool_;
    engine::Ref<Common::UI::RichLoopAnim> showAnim_, hideAnim_; // may be missing
    engine::Ref<::UI::UIGraphicPointerInsideChecker> ptrInsideChecker_;
    std::string showSeName_ = "button_positive", hideSeName_ = "button_close";
    bool isVisible_ = false;
    ::UI::RectTransTransformer rtt_{nullptr};
    engine::Ref<engine::Camera> camera_;
    std::vector<PinPack> pinPacks_;
    InputSystem::FingerInput fingerInput_{false};
};

}

}

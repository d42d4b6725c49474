#pragma once
#include "engine/Fields.h"
#include "engine/Math.h"
#include "engine/Ref.h"

class TargetBase;
namespace UI {
class UIButtonEx;
}
namespace engine {
class Object;
class RectTransform;
}

namespace BattleUI {

// Aims at one target after the other, the nearest first.
class UITargetChangeCtrl {
public:
    void setup();
    void update(); // shows only where there is a choice
    void onClickL();
    void refleshOption(); // where the player wants it
    void reflesh(bool top);
    void reset() { histList_.clear(); }

    void fields(engine::Fields& f);

private:
    void setActive(bool isActive);
    void findNear();
    TargetBase* findTargetNear(engine::Vector3 position) const;
    void addHist(TargetBase* target);

    engine::Ref<engine::Object> changeL_;
    engine::Ref<UI::UIButtonEx> btnL_;
    engine::Ref<engine::RectTransform> rt_;
    engine::Vector2 topPos_{-78, 400}, btmPos_{-78, 720};
    std::vector<engine::Ref<TargetBase>> histList_; // already visited, the oldest first
    bool isActive_ = false;
};

}

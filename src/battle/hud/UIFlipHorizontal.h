#pragma once
#include "engine/Fields.h"
#include "engine/Math.h"
#include "engine/Ref.h"

namespace engine {
class RectTransform;
}

namespace BattleUI {

// Puts a set of rectangles to the other side, for left-handed players.
class UIFlipHorizontal {
public:
    void setup(); // remembers where they are
    bool IsSetuped() const { return !originList_.empty(); }
    void arrange();  // mirrored
    void original(); // as they were

    void fields(engine::Fields& f);

private:
    struct Original {
        engine::Vector2 anchoredPosition; // the place on the screen would be that of one size only
        engine::Vector2 pivot, anchorMax, anchorMin;
    };
    std::vector<engine::Ref<engine::RectTransform>> objList_;
    std::vector<Original> originList_;
};

}

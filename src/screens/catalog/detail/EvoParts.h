#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/drawing/Texture.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace engine {
class CanvasGroup;
}
namespace UI {
class SliderEx;
class UIFlipButton;
class UIImageEx;
class UITextEx;
namespace NumericText {
class Root;
}
}

// How details and the remodel window draw what an armament can become.
namespace Common::DetailWin {

std::string evoTypeOf(base::Hash armament);                              // a text; may be empty
void showEvoPhase(::UI::NumericText::Root& number, base::Hash armament); // stays as it is where none is told

struct EvoNode { // something that it can become
    static constexpr float Gap = 16;
    engine::Ref<engine::Object> obj_;
    engine::Ref<::UI::UIFlipButton> btn_;
    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> type_;
    engine::Ref<::UI::NumericText::Root> phase_;
    engine::Ref<::UI::UITextEx> name_;
    engine::Ref<engine::Object> selectionFrame_, notSelectionFrame_;
    base::Hash id_;

    void setup(TexClusterForImage::ManagerRoot* texMngr) const;
    void show(base::Hash id); // all but the icon
    void select(bool isSelected) const;
    void fields(engine::Fields& f);
};
void placeSideBySide(std::span<EvoNode> nodes, size_t count); // in the middle; hides the others

struct EvoArrows { // to so many nodes
    struct Arrow {
        engine::Ref<engine::Object> selectFrame_, notSelectFrame_;
        void fields(engine::Fields& f);
    };
    engine::Ref<engine::Object> obj_;
    std::vector<Arrow> selecter_;
    void select(int branch) const; // below 0: none
    void fields(engine::Fields& f);
};

// Values of one armament, as shares of another's. They move there within a second.
class EvoValues {
public:
    int show(base::Hash id, base::Hash baseId); // how many there are
    void step(float dt);
    void fields(engine::Fields& f);

private:
    struct Row {
        static constexpr float TIME = 1;
        engine::Ref<engine::Object> obj_;
        engine::Ref<engine::CanvasGroup> cg_;
        engine::Ref<::UI::UITextEx> name_;
        engine::Ref<::UI::UIImageEx> nameDeco_;
        engine::Ref<::UI::SliderEx> under100_, over100_;
        engine::Ref<::UI::NumericText::Root> value_;
        float from = 0, to = 0, shown = 0, time = TIME;
        void begin(float value);
        void step(float dt);
        void show(float ratio);
        void fields(engine::Fields& f);
    };
    std::vector<Row> comp_;
    engine::Ref<engine::Sprite> normalCompCur_, specialCompCur_;
    engine::Colour normalCompColor_ = engine::Colour::white(), specialCompColor_ = engine::Colour::white();
};

}

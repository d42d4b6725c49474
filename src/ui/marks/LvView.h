#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace UI {
class UITextEx;
}
namespace UI::NumericText {
class Root;
}
namespace UserData {
class BaseWithLvData;
}

namespace Common {

// The level of a character or weapon, in another colour when it can't rise any more. It has a number or a text.
class LvView : public ComponentEx {
public:
    using Data = std::shared_ptr<const UserData::BaseWithLvData>;
    static constexpr engine::Colour NmlColor() { return engine::Colour::white(); }
    static constexpr engine::Colour MaxColor() { return {241 / 255.f, 33 / 255.f, 0, 1}; }

    void setData(Data data, bool isImmediate); // null: nobody's level
    bool update(bool isImmediate) { return refresh(isImmediate); }
    bool refresh(bool isImmediate); // whether it is another level now
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::NumericText::Root> labelNum_;
    engine::Ref<::UI::UITextEx> labelText_;
    Data data_;
    int lastLv_ = -1;
};

}

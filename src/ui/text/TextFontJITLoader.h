#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Font;
}
namespace UI {
class UITextEx;
}

namespace Common::UI {

// Loads a text's font when the text is shown for the first time.
class TextFontJITLoader : public ComponentEx {
public:
    void setFont();

    void enabled() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> targetText_;
    std::string fontFileName_;
    bool withAsyncLoad_ = true;
    engine::Ref<engine::Font> font_;
    bool isLoading_ = false;
};

}

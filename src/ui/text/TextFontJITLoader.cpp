/*
 * Puts a font on the target text when the component is enabled, loading it by name the first time,
 * at once or in the background. The loaded font is kept, so later enabling just sets it again.
 */
#include "ui/text/TextFontJITLoader.h"
#include "assets/SceneResources.h"
#include "engine/widgets/Font.h"
#include "ui/text/UITextEx.h"

namespace Common::UI {

COMPONENT(TextFontJITLoader)

void TextFontJITLoader::fields(engine::Fields& f) {
    f("targetText_", targetText_);
    f("fontFileName_", fontFileName_);
    f("withAsyncLoad_", withAsyncLoad_);
}

void TextFontJITLoader::setFont() {
    if (targetText_ && font_) targetText_->setFont(font_.get());
}

void TextFontJITLoader::enabled() {
    if (font_) return setFont();
    if (isLoading_ || fontFileName_.empty()) return;
    if (!withAsyncLoad_) {
        font_ = SceneResources::load<engine::Font>(fontFileName_);
        return setFont();
    }
    auto source = SceneResources::loadAsync<engine::Font>(fontFileName_);
    if (!source) return; // nobody has it: the text keeps its own
    // Keeps a second enabling from starting another load. It is cleared on failure too, so the
    // next enabling can try again.
    isLoading_ = true;
    source->bindTo(*object()).subscribe(
        [this](const engine::Ref<engine::Font>& font) {
            font_ = font;
            setFont();
        },
        [this](const std::exception_ptr&) { isLoading_ = false; }, [this] { isLoading_ = false; });
}

}

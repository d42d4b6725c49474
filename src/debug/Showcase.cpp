#include "debug/Showcase.h"
#include "assets/SceneResources.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"

COMPONENT(Debug::Showcase)
COMPONENT(Debug::Turner)

namespace Debug {

void Showcase::fields(engine::Fields& f) {
    f("template_", template_);
    f("report_", report_);
}

void Showcase::started() {
    SceneResources::loadResoucesAsync<engine::Object>(template_).bindTo(*this).subscribe(
        [this](const engine::Ref<engine::Object>& source) {
            shown_ = engine::instantiate(source.get());
            show(0);
        });
}

void Showcase::show(int index) {
    const auto& children = shown_->transform()->children();
    index_ = index % int(children.size());
    for (int i = 0; i < int(children.size()); i++) children[size_t(i)]->object()->setActive(i == index_);
    report_->setText(children[size_t(index_)]->name());
}

void Showcase::immediateGui() {
    if (shown_ && engine::Gui::button("Next")) show(index_ + 1);
}

void Turner::eachUpdate() { transform()->rotate({0, 0, 180 * engine::Time::delta()}); }

}

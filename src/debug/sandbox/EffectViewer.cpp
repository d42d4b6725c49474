// How many effects fit into a frame: more and more copies of two of them fly about.
#include "core/ComponentEx.h"
#include "core/DefaultGUI.h"
#include "debug/FPSCounter.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "engine/physics/Contacts.h"
#include "engine/widgets/Gui.h"

namespace Sandbox::Effect {

using engine::Gui, engine::Rect;

class EffectViewer : public ComponentEx {
public:
    void eachUpdate() override { counter.step(); }

    void immediateGui() override {
        Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
        Gui::label(Rect{4, 0, 140, 40}, std::to_string(counter.Value()));
        showButtons({30, 50, 90, 270}, "eff1", effBase1_, eff1List_);
        showButtons({120, 50, 90, 270}, "eff2", effBase2_, eff2List_);
        if (!Gui::button(Rect{210, 50, 90, 70}, "all clear")) return;
        for (List* list : {&eff1List_, &eff2List_})
            while (!list->empty()) removeFirst(*list);
    }

    void fields(engine::Fields& f) override {
        f("effBase1_", effBase1_);
        f("effBase2_", effBase2_);
    }

private:
    using Effect = engine::Ref<engine::Object>;
    using List = std::vector<Effect>;

    static void showButtons(Rect place, const std::string& name, const Effect& base, List& list) {
        const engine::GuiOptions high{Gui::minHeight(70)};
        Gui::beginArea(place);
        if (Gui::button(name + " + 1", high)) add(base, list, 1);
        if (Gui::button(name + " + 10", high)) add(base, list, 10);
        if (Gui::button(name + " - 1", high) && !list.empty()) removeFirst(list);
        Gui::label(name + " : " + std::to_string(list.size()));
        Gui::endArea();
    }
    static void add(const Effect& base, List& list, int count) {
        for (int i = 0; i < count; ++i) {
            list.emplace_back(engine::instantiate(base));
            list.back()->setActive(true);
        }
    }
    static void removeFirst(List& list) {
        engine::destroy(list.front());
        list.erase(list.begin());
    }

    Effect effBase1_, effBase2_;
    List eff1List_, eff2List_;
    Timer::FPSCounter counter;
};

// Flies with all that hangs on its parent, and turns at the borders and where it meets another one.
class TestEffectParam : public engine::Component, public engine::TouchListener {
public:
    void started() override {
        const float x = engine::Random::range(-8.0f, 8.0f);
        const float y = engine::Random::range(-10.0f, 10.0f);
        transform()->parent()->setPosition({x, y, 0});
    }
    void eachUpdate() override {
        engine::Transform* body = transform()->parent();
        body->setPosition(body->position() + speed_);
        if (std::abs(body->position().y) >= 10) speed_.y = -speed_.y;
        if (std::abs(body->position().x) >= 8) speed_.x = -speed_.x;
    }
    void contactBegins(const engine::Contact&) override { turn(); }
    void contactStays(const engine::Contact&) override { turn(); }
    void triggerBegins(engine::Collider&) override { turn(); }
    void fields(engine::Fields& f) override { f("speed_", speed_); }

private:
    void turn() {
        float& way = engine::Random::range(0, 10) > 4 ? speed_.x : speed_.y;
        way = -way;
    }

    engine::Vector3 speed_{0.1f, 1, 0}; // a frame
};

}

COMPONENT(Sandbox::Effect::EffectViewer)
COMPONENT(Sandbox::Effect::TestEffectParam)

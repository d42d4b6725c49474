// A face that is put on a body by the names of its nodes, and its four expressions.
#include "assets/SceneResources.h"
#include "core/ComponentEx.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Gui.h"
#include <map>

namespace Sandbox::MirelViewer {

using engine::Animator, engine::Object;

class facialTest : public ComponentEx {
public:
    void started() override {
        load();
        if (!body_ || !attach_) return;
        body_->play("body");
        body_->play("face");
        std::map<std::string, engine::Transform*> nodes;
        body_->object()->visit(false, [&](Object& node) {
            nodes.emplace(node.name(), node.transform());
            return false;
        });
        const std::vector<engine::Transform*> pieces = attach_->transform()->children();
        animator_ = attach_->get<Animator>();
        if (animator_) animator_->update(0); // it knows its nodes from now on, wherever they go
        for (engine::Transform* piece : pieces) {
            const auto place = nodes.find(piece->name());
            if (place == nodes.end()) continue;
            piece->setParent(place->second, false);
            piece->setLocalPosition({});
            piece->setLocalRotation({});
        }
    }

    void immediateGui() override {
        if (!animator_) return;
        float y = 10;
        for (const char* expression : {"g01", "g02", "g03", "g04"}) {
            if (engine::Gui::button(engine::Rect{10, y, 50, 50}, expression)) animator_->play(expression);
            y += 50;
        }
    }

    void fields(engine::Fields& f) override {
        f("body_", body_);
        f("attach_", attach_);
        f("bodyName_", bodyName_);
        f("attachName_", attachName_);
        f("bodyMotions_", bodyMotions_);
        f("expressions_", expressions_);
    }

private:
    // What the scene only names comes from its bundles, which aren't open yet while it is read.
    void load() {
        const auto make = [this](const std::string& name, const engine::Ref<engine::AnimatorController>& motions) {
            const auto original = SceneResources::load<Object>(name);
            if (!original) return static_cast<Object*>(nullptr);
            Object* copy = engine::instantiate(original, transform());
            copy->getOrAdd<Animator>()->setController(motions);
            copy->visit(true, [](Object& node) { // what she wears in battles alone
                if (node.name().ends_with("_btl")) node.setActive(false);
                return false;
            });
            return copy;
        };
        if (!body_ && !bodyName_.empty())
            if (Object* body = make(bodyName_, bodyMotions_)) body_ = body->get<Animator>();
        if (!attach_ && !attachName_.empty()) attach_ = make(attachName_, expressions_);
    }

    engine::Ref<Animator> body_, animator_;
    engine::Ref<Object> attach_;
    std::string bodyName_, attachName_;
    engine::Ref<engine::AnimatorController> bodyMotions_, expressions_;
};

}

COMPONENT(Sandbox::MirelViewer::facialTest)

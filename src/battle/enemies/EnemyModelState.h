/*
 * Records the state of a model's objects when it is built and writes it back on revert. The
 * constructor walks the model and notes local transforms, shared materials, enabled flags and the
 * animators' keepState. It has to run before orders or shaders change the model, since whatever it
 * finds then counts as the original. revert changes nothing in the record, so it can be called
 * repeatedly.
 */
#pragma once
#include "battle/enemies/EnemyBase.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/Collider.h"

// Models are lent by the template pool. Whoever gets one next must find it as it was, whatever orders have done to it.
struct EnemyBase::ModelState {
    explicit ModelState(engine::Object& model) {
        model.visit(true, [this](engine::Object& object) {
            engine::Transform* node = object.transform();
            nodes_.push_back({node, node->localPosition(), node->localRotation(), node->localScale()});
            for (auto* renderer : object.getAll<engine::Renderer>())
                renderers_.push_back({renderer, renderer->sharedMaterials(), renderer->isEnabled()});
            for (auto* collider : object.getAll<engine::Collider>())
                colliders_.push_back({collider, collider->isEnabled()});
            for (auto* animator : object.getAll<engine::Animator>())
                animators_.push_back({animator, animator->keepState});
            return false;
        });
    }

    void revert() const {
        // Local values are restored, so the result doesn't depend on where the model's parent
        // stands. Entries whose reference is empty are skipped.
        for (const Node& node : nodes_)
            if (node.node) node.node->setLocal(node.position, node.rotation, node.scale);
        for (const Look& look : renderers_)
            if (look.renderer) {
                look.renderer->setSharedMaterials(look.materials);
                look.renderer->setEnabled(look.isEnabled);
                // Property blocks aren't recorded but cleared, so values such as a cutoff or a
                // dissolve don't stay on the renderer.
                look.renderer->clearBlock();
            }
        for (const auto& [collider, isEnabled] : colliders_)
            if (collider) collider->setEnabled(isEnabled);
        for (const auto& [animator, keepsState] : animators_) // else the next one would go on dying
            if (animator) animator->keepState = keepsState;
    }

private:
    struct Node {
        engine::Ref<engine::Transform> node;
        engine::Vector3 position;
        engine::Quaternion rotation;
        engine::Vector3 scale;
    };
    struct Look {
        engine::Ref<engine::Renderer> renderer;
        std::vector<engine::Ref<engine::Material>> materials;
        bool isEnabled;
    };
    std::vector<Node> nodes_;
    std::vector<Look> renderers_;
    std::vector<std::pair<engine::Ref<engine::Collider>, bool>> colliders_;
    std::vector<std::pair<engine::Ref<engine::Animator>, bool>> animators_;
};

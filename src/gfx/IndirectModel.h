/*
 * Holds the settings of one model and passes each on as soon as it is set. Setters of place,
 * collision and colour touch only their own part, while those of parent and visibility run the
 * whole update(). Without a model the values are only kept, and they take effect when Model() is
 * given one.
 */
#pragma once
#include "engine/Object.h"
#include "engine/drawing/Material.h"
#include <map>

namespace engine {
class MeshRenderer;
}

namespace Sub::Mesh {

// How a model is to look and where it stands, whatever model that is. Models in their own colour share their materials;
// others get copies.
class IndirectModel {
public:
    // Drops the materials only. To have the model destroyed as well, call Model(nullptr) before.
    ~IndirectModel() { clear(); }

    engine::Object* Model() const { return model_; }
    void Model(engine::Object* model); // the one before is destroyed
    engine::Object* Parent() const { return parent_; }
    void Parent(engine::Object* parent) { parent_ = parent, update(); }
    bool IsVisible() const { return isVisible_; }
    void IsVisible(bool isVisible) { isVisible_ = isVisible, update(); }
    bool IsUseSharedMaterial() const { return isUseSharedMaterial_; }
    // A choice made here lasts until applyColor() next handles a changed colour, as that decides
    // anew from the materials' colours.
    void IsUseSharedMaterial(bool isShared) { isUseSharedMaterial_ = isShared, applySharedMaterial(); }
    bool IsValidCollision() const { return isValidCollision_; }
    // Reaches only a mesh collider on the model's top object, not those below it.
    void IsValidCollision(bool isValid) { isValidCollision_ = isValid, applyCollision(); }
    engine::Colour Color() const { return color_; }
    void Color(engine::Colour color);
    engine::Vector3 Position() const { return position_; }
    void Position(engine::Vector3 position) { position_ = position, applyPlace(); }
    engine::Vector3 Scale() const { return scale_; }
    void Scale(engine::Vector3 scale) { scale_ = scale, applyPlace(); }
    engine::Quaternion Rotation() const { return rotation_; }
    void Rotation(engine::Quaternion rotation) { rotation_ = rotation, applyPlace(); }
    bool IsMultiSubModel = false; // all renderers count, not only the first one
    engine::MeshRenderer* Renderer() const;

    void update();
    // Forgets the materials and resets their flags; the model, its place and the wanted colour
    // stay.
    void clear();

private:
    using Renderers = std::vector<engine::MeshRenderer*>;
    Renderers renderers() const;
    void applySharedMaterial();
    void applyColor();
    void applyPlace();
    void applyCollision();

    struct Materials {
        engine::Ref<engine::Material> shared, own;
    };
    engine::Ref<engine::Object> parent_, model_;
    // The renderers serve only as keys to find their materials again and are not reached through
    // this map.
    std::map<const engine::MeshRenderer*, Materials> materials_;
    engine::Colour color_ = engine::Colour::clear();
    engine::Vector3 position_, scale_;
    engine::Quaternion rotation_{0, 0, 0, 0};
    // What is wanted and what was last put on: applySharedMaterial() touches the renderers only
    // where these two differ.
    bool isUseSharedMaterial_ = true, isLastUseSharedMaterial_ = true, isColorChanged_ = true;
    bool isVisible_ = true, isValidCollision_ = true;
};

}

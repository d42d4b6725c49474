#pragma once
#include "engine/Component.h"
#include "engine/drawing/Mesh.h"

namespace engine {
class MeshRenderer;
}

namespace Sub::Mesh {

// A flat grid of squares, each with a chip of a texture. Row 0 is the far one.
class TiledMesh : public engine::Component {
public:
    struct Form {
        int width, height;  // squares
        float sideLength;   // of a square
        int chipRowCount;   // chips beside each other in the texture
        float chipUnitSize; // texels
        int texturePitch;   // texels
        engine::Colour color = engine::Colour::white();
        float chipWhiteSpace = 0; // texels around each chip
    };
    void setup(const Form& form);
    int Width() const { return form_.width; }
    int Height() const { return form_.height; }
    engine::MeshRenderer* Renderer() const;
    bool isInSide(int x, int y) const { return x >= 0 && x < form_.width && y >= 0 && y < form_.height; }

    void put(int x, int y, int chipId);
    void setColor(int x, int y, engine::Colour color);
    void fill(int chipId) { fill(0, 0, form_.width, form_.height, chipId); }
    // Nothing where a part of it lies outside.
    void fill(int x, int y, int width, int height, int chipId, std::optional<engine::Colour> color = {});
    // For what is put from then on: how far from a chip's edge it begins, and where the texture ends above.
    void setUVOffset(float width, float height);
    void setVLimit(float height);
    void apply();

    void created() override;
    void eachLateUpdate() override {
        if (isDirty_) apply();
    }

private:
    void resize();

    Form form_{};
    float chipSideLength_ = 0, chipWhiteSpaceLength_ = 0, baseOffset_ = 0, vLimit_ = 1;
    engine::Vector2 uvOffset_;
    engine::Ref<engine::Mesh> mesh_;
    std::vector<engine::Vector3> vertices_;
    std::vector<engine::Vector2> uvs_;
    std::vector<engine::Colour> colors_;
    std::vector<int> faces_;
    bool isDirty_ = false;
};

}

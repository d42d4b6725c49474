#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

namespace engine {
class Texture;
}

namespace Sub::Mesh {

class TiledMesh;

// Roads on a tiled mesh. Each square shows where the road beside it goes on, with one of 47 chips.
class GroundGridMesh : public engine::Component {
public:
    static constexpr int INVALID_CHIP_ID = 47, TEXTURE_CHIP_SIZE = 128, TEXTURE_PITCH_SIZE = 1024, CHIP_ROW_COUNT = 8;

    // A set direction is one in which the road ends.
    enum FlagStopDir : uint16_t {
        None = 0,
        Up = 1,
        Right = 2,
        Down = 4,
        Left = 8,
        UpRight = 16,
        DownRight = 32,
        DownLeft = 64,
        UpLeft = 128,
        Move = 15,
        All = 255,
        Active = 2048 // there is a road
    };

    void setup(int width, int height, float cellSize); // around its object
    void clear();
    void fill(int x, int y, int width, int height, bool isActive);
    void add(int gridX, int gridY);
    void remove(int gridX, int gridY);
    int getFlag(int gridX, int gridY) const;
    int getFlag(engine::Vector2 at) const { return getFlag(int(at.x), int(at.y)); }
    static int getChipId(int flag);

    void setTexture(engine::Texture* texture);
    void setGridAlpha(float alpha);
    void created() override;

private:
    bool isInside(int x, int y) const { return x >= 0 && x < width_ && y >= 0 && y < height_; }
    uint16_t& flagAt(int x, int y) { return roadMap_[size_t(x + y * width_)]; }
    void show(int x, int y);

    engine::Ref<TiledMesh> tiledMesh_;
    std::vector<uint16_t> roadMap_;
    int width_ = 0, height_ = 0;
};

}

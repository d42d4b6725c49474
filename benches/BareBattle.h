#pragma once
#include "engine/Math.h"
#include <memory>
#include <vector>

// A program that draws what a battle shows and does nothing else: plain OpenGL ES, each mesh in one call with a simple
// shader, as somebody would write it who knows the scene beforehand. It has a context of its own.
class BareBattle {
public:
    struct Corner {
        engine::Vector3 place, normal;
        uint32_t colour; // red in the lowest byte; alpha: how far it shines by itself
    };
    struct Thing {
        std::vector<Corner> corners;
        std::vector<uint32_t> indices;
        engine::Matrix4 matrix;
        bool isOutlined = false;
    };
    struct View {
        engine::Matrix4 both; // from the world to the picture
        engine::Vector3 eye, right, up, forward;
        float width = 1, height = 1; // of the picture, one away from the eye, halved
    };

    BareBattle(std::vector<Thing> things, std::vector<engine::Vector3> shots, const View& view);
    ~BareBattle();
    BareBattle(const BareBattle&) = delete;
    void frame();
    std::vector<uint8_t> picture(); // RGBA, from the bottom left

    static constexpr int Width = 720, Height = 1280;

private:
    struct Device;
    std::unique_ptr<Device> device_;
};

#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Camera.h"
#include <memory>

// For pictures that are larger than any target: a camera draws slices of one view, and the PNG is written line by line.
namespace Common::SuperHighResoRenderer {

// On a camera: draws a part of a larger view. Places are from −1 to 1 over the whole view, whose shape the part has.
class CameraVPortSlicer : public ComponentEx, public engine::CameraHooks {
public:
    void setup(double fov, engine::Vector2 min, engine::Vector2 max);
    struct Pixels { // both ends are in it
        int min = 0, max = 0;
    };
    void setup(double fov, int srcWidth, int srcHeight, Pixels x, Pixels y);
    void beforeCulling() override;
    bool keepsPicture() const override { return false; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Camera> cam_;
    double srcFov_ = 60, yVPortRange_ = 0, xVPortMinPlusMax_ = 0, yVPortMinPlusMax_ = 0;
};

namespace Png {

// Ten lines a call at most; memory for one line and what ten lines compress to, however large the picture is.
class Encoder {
public:
    using Output = std::function<void(const uint8_t* bytes, size_t size)>;
    using Line = std::function<std::vector<engine::Colour>()>; // from the top down

    Encoder(uint32_t sizeX, uint32_t sizeY, Line inPixelLine, Output output);
    ~Encoder();
    bool process();                            // true as long as more calls are needed
    int64_t curPos() const { return curPos_; } // −1 before the header, then lines, and one more at the end

private:
    struct Stream;
    void writeChunk(const char* type, const std::vector<uint8_t>& data);
    void addLine();

    uint32_t sizeX_, sizeY_;
    Line inPixelLine_;
    Output output_;
    std::unique_ptr<Stream> zlibStream_;
    std::vector<uint8_t> tmpByteAry_;
    int64_t curPos_ = -1;
};

}

}

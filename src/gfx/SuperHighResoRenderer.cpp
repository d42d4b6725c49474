/*
 * Has two independent halves for huge pictures. The slicer narrows a camera's angle and shifts its
 * projection before culling, so that a part of the view fills the target. The encoder asks for one
 * line of pixels at a time, filters it, feeds it to a single zlib stream and hands out PNG chunks.
 * Its process() has to be called until it returns false, since that last call closes the stream
 * and writes the end chunk.
 */
#include "gfx/SuperHighResoRenderer.h"
#include <cmath>
#include <zlib.h>

COMPONENT(Common::SuperHighResoRenderer::CameraVPortSlicer)

namespace Common::SuperHighResoRenderer {

constexpr double Radian = M_PI / 180;

void CameraVPortSlicer::fields(engine::Fields& f) { f("cam_", cam_); }

void CameraVPortSlicer::setup(double fov, engine::Vector2 min, engine::Vector2 max) {
    srcFov_ = fov;
    // The share of the view's height that the part takes; the two sums are twice its centre. y
    // from 0 to 1 gives 0.5 and 1.
    yVPortRange_ = (double(max.y) - min.y) * 0.5;
    xVPortMinPlusMax_ = double(min.x) + max.x;
    yVPortMinPlusMax_ = double(min.y) + max.y;
}

void CameraVPortSlicer::setup(double fov, int srcWidth, int srcHeight, Pixels x, Pixels y) {
    const auto sum = [](Pixels p, int size) { return double(p.min + p.max) / std::max(size - 1, 1) * 2 - 2; };
    srcFov_ = fov;
    yVPortRange_ = double(y.max - y.min + 1) / srcHeight;
    xVPortMinPlusMax_ = sum(x, srcWidth);
    yVPortMinPlusMax_ = sum(y, srcHeight);
}

void CameraVPortSlicer::beforeCulling() {
    if (!cam_) cam_ = get<engine::Camera>();
    if (!cam_ || yVPortRange_ <= 0) return;
    // The tangent scales with the height, the angle doesn't: 60 degrees and a range of 0.5 give
    // about 32.2, not 30.
    cam_->setFieldOfView(float(2 * std::atan(std::tan(srcFov_ * Radian / 2) * yVPortRange_) / Radian));
    cam_->resetProjection();
    engine::Matrix4 projection = cam_->projection();
    // Shifts by the part's centre, measured in its own half size: for y from 0 to 1 that is 1 /
    // 0.5 * 0.5 = 1.
    projection(0, 2) = float(xVPortMinPlusMax_ / yVPortRange_ * 0.5);
    projection(1, 2) = float(yVPortMinPlusMax_ / yVPortRange_ * 0.5);
    cam_->setProjection(projection);
}

namespace Png {

struct Encoder::Stream {
    Stream() {
        if (deflateInit(&zlib, Z_BEST_COMPRESSION) != Z_OK) throw std::bad_alloc();
    }
    ~Stream() { deflateEnd(&zlib); }
    void add(const std::vector<uint8_t>& bytes, int flush) {
        zlib.next_in = const_cast<uint8_t*>(bytes.data());
        zlib.avail_in = uInt(bytes.size());
        // A full buffer means that zlib may hold more output, so it is called again.
        do {
            uint8_t buffer[16384];
            zlib.next_out = buffer;
            zlib.avail_out = sizeof buffer;
            deflate(&zlib, flush);
            out.insert(out.end(), buffer, buffer + (sizeof buffer - zlib.avail_out));
        } while (zlib.avail_out == 0);
    }
    z_stream zlib{};
    std::vector<uint8_t> out;
};

Encoder::Encoder(uint32_t sizeX, uint32_t sizeY, Line inPixelLine, Output output)
    : sizeX_(sizeX),
      sizeY_(sizeY),
      inPixelLine_(std::move(inPixelLine)),
      output_(std::move(output)),
      zlibStream_(std::make_unique<Stream>()),
      tmpByteAry_(size_t(sizeX) * 3 + 1) {}
Encoder::~Encoder() = default;

static void put32(std::vector<uint8_t>& bytes, uint32_t value) {
    for (int shift : {24, 16, 8, 0}) bytes.push_back(uint8_t(value >> shift));
}

void Encoder::writeChunk(const char* type, const std::vector<uint8_t>& data) {
    std::vector<uint8_t> chunk;
    put32(chunk, uint32_t(data.size()));
    chunk.insert(chunk.end(), type, type + 4);
    chunk.insert(chunk.end(), data.begin(), data.end());
    // The checksum covers type and data but not the length, hence the 4 bytes skipped.
    put32(chunk, uint32_t(crc32(0, chunk.data() + 4, uInt(chunk.size() - 4))));
    output_(chunk.data(), chunk.size());
}

// Each pixel as its difference from the one before it.
void Encoder::addLine() {
    const std::vector<engine::Colour> pixels = inPixelLine_();
    tmpByteAry_[0] = 1;
    const auto byte = [](float channel) { return uint8_t(engine::clamp01(channel) * 255); };
    // The first pixel is compared with black. Differences wrap around in a byte, so 12 followed by
    // 9 gives 253.
    engine::Colour32 before{0, 0, 0};
    for (size_t i = 0; i < std::min<size_t>(pixels.size(), sizeX_); ++i) {
        const engine::Colour32 now{byte(pixels[i].r), byte(pixels[i].g), byte(pixels[i].b)};
        uint8_t* to = &tmpByteAry_[i * 3 + 1];
        to[0] = uint8_t(now.r - before.r);
        to[1] = uint8_t(now.g - before.g);
        to[2] = uint8_t(now.b - before.b);
        before = now;
    }
    zlibStream_->add(tmpByteAry_, Z_SYNC_FLUSH);
}

// With 25 lines: the header, then 10, 10 and 5 lines, then the end, which returns false. Later
// calls write nothing.
bool Encoder::process() {
    if (curPos_ > int64_t(sizeY_)) return false;
    if (curPos_ < 0) {
        static constexpr uint8_t signature[] = {0x89, 'P', 'N', 'G', 0x0D, 0x0A, 0x1A, 0x0A};
        output_(signature, sizeof signature);
        std::vector<uint8_t> header;
        put32(header, sizeX_);
        put32(header, sizeY_);
        header.insert(header.end(), {8, 2, 0, 0, 0});
        writeChunk("IHDR", header);
        curPos_ = 0;
        return true;
    }
    const bool isEnd = curPos_ == int64_t(sizeY_);
    if (isEnd) {
        zlibStream_->add({}, Z_FINISH);
        ++curPos_;
    }
    for (int i = 0; i < 10 && !isEnd && curPos_ < int64_t(sizeY_); ++i, ++curPos_) addLine();
    writeChunk("IDAT", std::exchange(zlibStream_->out, {}));
    if (isEnd) writeChunk("IEND", {});
    return !isEnd;
}

}

}

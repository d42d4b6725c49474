#pragma once
#include <cstdint>
#include <string>
#include <vector>

// A thin layer over OpenGL ES 3.0, whose headers stay in Gpu.cpp. Main thread only. Every call opens the device when
// none is open yet, so code that never draws never pays for it.
namespace engine::gpu {

// The device without a display. A window makes its own context, makes it current and calls `adopt`.
bool open();
void adopt();
bool isOpen();
void close();
const std::string& deviceName();
int greatestTextureSize();

enum class Format : uint8_t { Rgba8, Alpha8, RgbaHalf, RgbaFloat, Depth24Stencil8 };
enum class Filter : uint8_t { Point, Linear, Trilinear };
enum class Wrap : uint8_t { Repeat, Clamp, Mirror };

using Texture = unsigned; // 0 = none
Texture makeTexture(int width, int height, Format format, bool mips = false);
void setTexels(Texture texture, int x, int y, int width, int height, Format format, const void* texels);
void makeMips(Texture texture);
void setSampling(Texture texture, Filter filter, Wrap wrap, int firstMip = 0);
void freeTexture(Texture texture);

// A framebuffer with the textures it draws into.
struct Target {
    unsigned framebuffer = 0;
    Texture colour = 0;
    unsigned depth = 0;    // renderbuffer
    unsigned drawInto = 0; // with several samples: drawn here, resolved into `framebuffer`
    unsigned sampled = 0;
    int width = 0, height = 0;
};
Target makeTarget(int width, int height, Format format, bool depth, int samples = 1);
void freeTarget(Target& target);
void resolve(const Target& target);
// The target that draws go to, and the part of it, in pixels from the bottom left.
void bind(const Target& target);
void setViewport(int x, int y, int width, int height);
void clip(int x, int y, int width, int height); // until the next viewport
// While one lives, anything may be drawn elsewhere. Then the target and viewport of before are bound again.
class Aside {
public:
    Aside();
    ~Aside();
    Aside(const Aside&) = delete;

private:
    unsigned framebuffer_;
    int viewport_[4];
};
void clear(bool colour, bool depth, const float rgba[4]);
void readBack(const Target& target, int x, int y, int width, int height, uint8_t* rgba);
// Into the window's own picture.
void showInWindow(const Target& target, int x, int y, int width, int height, int windowWidth, int windowHeight);

using Program = unsigned;
enum class Kind : uint8_t { Float, Vector2, Vector3, Vector4, Matrix, Integer, Texture };
struct Uniform {
    std::string name;
    int location;
    Kind kind;
    int count;
};
// 0 when it doesn't compile; `log` tells why.
Program compile(const std::string& vertex, const std::string& fragment, std::string& log);
void freeProgram(Program program);
std::vector<Uniform> uniformsOf(Program program);
void use(Program program);
void set(int location, Kind kind, const float* values, int count = 1);
void bindTexture(int location, int unit, Texture texture);

enum class Compare : uint8_t { Never = 1, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always };
// Factors are the integers that materials store: 0 zero, 1 one, 2 destination colour, 3 source colour, 4 one minus
// destination colour, 5 source alpha, 6 one minus source colour, 7 destination alpha, 8 one minus destination alpha,
// 10 one minus source alpha.
struct State {
    uint8_t blendSource = 1, blendTarget = 0;
    uint8_t blendOperation = 0; // 0 add, 1 subtract, 2 the other way round, 3 least, 4 greatest
    Compare depth = Compare::LessEqual;
    bool depthWrite = true;
    uint8_t cull = 2; // 0 both sides, 1 without front, 2 without back
    uint8_t colourMask = 15;
    uint8_t stencil = 0;    // 0 off; else only where the stencil holds this much
    int8_t stencilStep = 0; // +1, -1: counts up or down there
    float offsetFactor = 0, offsetUnits = 0;
    bool farthest = false; // as far as anything can be, whatever its vertices say

    bool operator==(const State&) const = default;
};
void setState(const State& state, bool mirrored = false);

enum Channel { Position, Normal, Tangent, Colour, Uv0, Uv1, Uv2, Uv3, CHANNELS };

// Vertex and index buffers on the device, one for each channel.
class Buffers {
public:
    Buffers() = default;
    Buffers(const Buffers&) = delete;
    Buffers& operator=(const Buffers&) = delete;
    ~Buffers() { release(); }
    void setChannel(Channel channel, const float* values, int components, int count);
    void dropChannel(Channel channel);
    void setIndices(const uint32_t* indices, int count);
    void draw(bool lines, int first, int count);
    void release();

private:
    unsigned array_ = 0, indices_ = 0;
    unsigned channels_[CHANNELS] = {};
    int capacity_[CHANNELS + 1] = {};
};

// What widgets, the immediate GUI and full-screen passes are made of.
struct Vertex {
    float x, y, z;
    uint32_t colour; // red in the lowest byte
    float u, v;
};
void drawVertices(const Vertex* vertices, int count, bool lines = false); // three for each triangle

// Whether something can be seen. The device tells it some frames later, and nobody waits for it.
class Sight {
public:
    Sight() = default;
    Sight(const Sight&) = delete;
    Sight& operator=(const Sight&) = delete;
    ~Sight();
    void ask(const Vertex* vertices, int count); // draws them
    bool isSeen() const { return isSeen_; }

private:
    unsigned query_ = 0;
    bool isSeen_ = false;
};

}

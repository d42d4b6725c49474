#include "engine/drawing/Gpu.h"
#include "engine/Time.h"
#include "engine/drawing/GpuRead.h"
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>
#include <array>
#include <cstddef>
#include <cstdlib>
#include <cstring>
#include <malloc.h>
#include <set>
#include <utility>

namespace engine::gpu {
namespace {

struct Device {
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext context = EGL_NO_CONTEXT;
    bool open = false, failed = false;
    std::string name;
    int greatestTexture = 0;
    unsigned streamArray = 0, streamBuffer = 0;
    State state;
    bool stateKnown = false, mirrored = false;
    Program program = 0;
    unsigned framebuffer = 0;
    int viewport[4] = {};
    bool isSoftware = false;
    int draws = 0; // since a part of the picture began
    std::array<GLsync, 2> parts{};
    size_t part = 0;
    std::array<Texture, 15> textures{};                 // bound to the first units
    std::set<Texture>& solids = *new std::set<Texture>; // also for what frees its textures at the very end
} device;

// What the programs were told last, by their numbers and locations: most of it stays from one draw to the next.
class Told {
public:
    // Whether it is so already. From now on it is.
    bool isSo(int location, const float* values, size_t count) {
        if (location < 0) return true; // nobody listens there
        if (size_t(location) >= Most) return false;
        if (device.program >= programs_.size()) programs_.resize(device.program + 1);
        auto& all = programs_[device.program];
        if (size_t(location) >= all.size()) all.resize(size_t(location) + 1);
        Value& value = all[size_t(location)];
        if (value.count == count && !std::memcmp(value.numbers, values, count * sizeof(float))) return true;
        std::copy_n(values, count, value.numbers);
        value.count = count;
        return false;
    }
    void forget(Program program) {
        if (program < programs_.size()) programs_[program].clear();
    }
    void forgetAll() { programs_.clear(); }

private:
    static constexpr size_t Most = 1024; // drivers count them as they like
    struct Value {
        size_t count = 0; // none yet
        float numbers[16];
    };
    std::vector<std::vector<Value>> programs_;
};
Told& told = *new Told; // what lives to the very end frees its programs then

constexpr GLenum AsideUnit = GL_TEXTURE15; // where textures are made and changed, so that no bound one is replaced

void learn() {
    device.name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    device.isSoftware = device.name.find("llvmpipe") != std::string::npos;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &device.greatestTexture);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    for (unsigned i = 0; i < CHANNELS; ++i) glVertexAttrib4f(i, 0, 0, 0, 0);
    glVertexAttrib4f(Colour, 1, 1, 1, 1);
    glVertexAttrib4f(Normal, 0, 0, -1, 0);
    device.open = true;
    device.stateKnown = false;
    device.program = 0;
    device.parts = {}; // those of a context before went with it
    device.textures = {};
    device.solids.clear();
    told.forgetAll();
    glActiveTexture(AsideUnit);
    // Such a renderer fetches large blocks for each picture, and would give them back after it. Both are set, since one
    // alone keeps glibc from raising the other.
    if (device.isSoftware) {
        mallopt(M_MMAP_THRESHOLD, 32 << 20);
        mallopt(M_TRIM_THRESHOLD, 256 << 20);
    }
}

struct Layout {
    GLenum internal, format, type;
};
Layout layoutOf(Format format) {
    switch (format) {
    case Format::Alpha8: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case Format::RgbaHalf: return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
    case Format::RgbaFloat: return {GL_RGBA32F, GL_RGBA, GL_FLOAT};
    case Format::Depth24Stencil8: return {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8};
    case Format::Rgba8: break;
    }
    return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
}

unsigned stage(GLenum kind, const std::string& source, std::string& log) {
    unsigned shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char message[2048] = "";
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    log += message;
    glDeleteShader(shader);
    return 0;
}

GLenum factor(int f) {
    static constexpr GLenum FACTORS[] = {GL_ZERO,
                                         GL_ONE,
                                         GL_DST_COLOR,
                                         GL_SRC_COLOR,
                                         GL_ONE_MINUS_DST_COLOR,
                                         GL_SRC_ALPHA,
                                         GL_ONE_MINUS_SRC_COLOR,
                                         GL_DST_ALPHA,
                                         GL_ONE_MINUS_DST_ALPHA,
                                         GL_SRC_ALPHA_SATURATE,
                                         GL_ONE_MINUS_SRC_ALPHA};
    return f >= 0 && f <= 10 ? FACTORS[f] : GL_ONE;
}

// Mesa's own renderer puts a picture together on one core and fills it on the others. So that they needn't wait for the
// end, they get what there is now and then; each time costs them a little, too. Every part that waits to be filled has
// memory of its own, up to 36 MB, which the renderer keeps for later ones: so no more than two may wait.
void endPart() {
    if (!device.isSoftware || !std::exchange(device.draws, 0)) return;
    GLsync& oldest = device.parts[device.part++ % device.parts.size()];
    if (oldest) {
        glClientWaitSync(oldest, 0, GL_TIMEOUT_IGNORED);
        glDeleteSync(oldest);
    }
    oldest = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    glFlush();
}

void drawn() {
    constexpr int most = 200;
    if (device.isSoftware && ++device.draws == most) endPart();
}

void bindFramebuffer(unsigned framebuffer) {
    if (framebuffer != device.framebuffer) endPart();
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    device.framebuffer = framebuffer;
}

}

bool open() {
    if (device.open) return true;
    if (device.failed) return false;
    device.failed = true;
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0); // pictures of headless runs stay comparable
    auto getDisplay = reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    if (!getDisplay) return false;
    device.display = getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (device.display == EGL_NO_DISPLAY || !eglInitialize(device.display, nullptr, nullptr)) return false;
    eglBindAPI(EGL_OPENGL_ES_API);
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
    device.context = eglCreateContext(device.display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, version);
    if (device.context == EGL_NO_CONTEXT ||
        !eglMakeCurrent(device.display, EGL_NO_SURFACE, EGL_NO_SURFACE, device.context))
        return false;
    device.failed = false;
    learn();
    return true;
}

void adopt() {
    device.failed = false;
    learn();
}

bool isOpen() { return device.open; }

void close() {
    if (!device.open) return;
    device.open = false;
    device.streamArray = device.streamBuffer = 0;
    if (device.context == EGL_NO_CONTEXT) return;
    // The display is never terminated: that unloads the driver, with what it still holds.
    eglMakeCurrent(device.display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(device.display, device.context);
    device.context = EGL_NO_CONTEXT;
}

const std::string& deviceName() { return open(), device.name; }
int greatestTextureSize() { return open() ? device.greatestTexture : 4096; }

Texture makeTexture(int width, int height, Format format, bool mips) {
    if (!open()) return 0;
    Texture texture;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    int levels = 1;
    while (mips && std::max(width, height) >> levels) ++levels;
    glTexStorage2D(GL_TEXTURE_2D, levels, layoutOf(format).internal, width, height);
    if (format == Format::Alpha8) { // coverage reads as white with that alpha
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_ONE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, GL_ONE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_ONE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
    setSampling(texture, mips ? Filter::Trilinear : Filter::Linear, Wrap::Clamp);
    return texture;
}

void setTexels(Texture texture, int x, int y, int width, int height, Format format, const void* texels) {
    if (!texture || !device.open) return;
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, layoutOf(format).format, layoutOf(format).type, texels);
}

void readTexels(Texture texture, int width, int height, uint8_t* rgba) {
    if (!texture || !device.open) return;
    const unsigned before = device.framebuffer;
    unsigned from = 0;
    glGenFramebuffers(1, &from);
    bindFramebuffer(from);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
    bindFramebuffer(before);
    glDeleteFramebuffers(1, &from);
}

void makeMips(Texture texture) {
    if (!texture || !device.open) return;
    glBindTexture(GL_TEXTURE_2D, texture);
    GLint first = 0; // they are made from the first one that is shown
    glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, &first);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, 0);
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, first);
}

void setSampling(Texture texture, Filter filter, Wrap wrap, int firstMip) {
    if (!texture || !device.open) return;
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter == Filter::Point ? GL_NEAREST : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    filter == Filter::Point    ? GL_NEAREST
                    : filter == Filter::Linear ? GL_LINEAR
                                               : GL_LINEAR_MIPMAP_LINEAR);
    GLint edge = wrap == Wrap::Repeat ? GL_REPEAT : wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_MIRRORED_REPEAT;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, firstMip);
}

void setSolid(Texture texture, bool isSolid) {
    if (texture && isSolid)
        device.solids.insert(texture);
    else
        device.solids.erase(texture);
}
bool isSolid(Texture texture) { return device.solids.contains(texture); }

void freeTexture(Texture texture) {
    if (!texture || !device.open) return;
    std::ranges::replace(device.textures, texture, 0u); // its number may come again
    device.solids.erase(texture);
    glDeleteTextures(1, &texture);
}

Target makeTarget(int width, int height, Format format, bool depth, int samples) {
    Target target;
    target.width = width;
    target.height = height;
    if (!open()) return target;
    target.colour = makeTexture(width, height, format);
    glGenFramebuffers(1, &target.framebuffer);
    bindFramebuffer(target.framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.colour, 0);
    int greatest = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &greatest);
    samples = std::min(samples, greatest);
    if (samples > 1) {
        glGenFramebuffers(1, &target.drawInto);
        bindFramebuffer(target.drawInto);
        glGenRenderbuffers(1, &target.sampled);
        glBindRenderbuffer(GL_RENDERBUFFER, target.sampled);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, layoutOf(format).internal, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, target.sampled);
    }
    if (depth) {
        glGenRenderbuffers(1, &target.depth);
        glBindRenderbuffer(GL_RENDERBUFFER, target.depth);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, GL_DEPTH24_STENCIL8, width,
                                         height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, target.depth);
    }
    const float black[4] = {0, 0, 0, 0};
    setViewport(0, 0, width, height);
    clear(true, depth, black);
    resolve(target);
    return target;
}

void freeTarget(Target& target) {
    if (device.open) {
        freeTexture(target.colour);
        glDeleteFramebuffers(1, &target.framebuffer);
        glDeleteFramebuffers(1, &target.drawInto);
        glDeleteRenderbuffers(1, &target.depth);
        glDeleteRenderbuffers(1, &target.sampled);
    }
    target = {};
}

void resolve(const Target& target) {
    if (!target.drawInto || !device.open) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target.drawInto);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target.framebuffer);
    glBlitFramebuffer(0, 0, target.width, target.height, 0, 0, target.width, target.height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
    bindFramebuffer(device.framebuffer);
}

void bind(const Target& target) {
    if (!open()) return;
    bindFramebuffer(target.drawInto ? target.drawInto : target.framebuffer);
    setViewport(0, 0, target.width, target.height);
}

void setViewport(int x, int y, int width, int height) {
    if (!open()) return;
    device.viewport[0] = x, device.viewport[1] = y, device.viewport[2] = width, device.viewport[3] = height;
    glViewport(x, y, width, height);
    glScissor(x, y, width, height);
    glEnable(GL_SCISSOR_TEST);
}

void clip(int x, int y, int width, int height) {
    if (open()) glScissor(x, y, width, height);
}

Aside::Aside() : framebuffer_(device.framebuffer) { std::copy_n(device.viewport, 4, viewport_); }
Aside::~Aside() {
    if (!device.open) return;
    bindFramebuffer(framebuffer_);
    setViewport(viewport_[0], viewport_[1], viewport_[2], viewport_[3]);
}

void clear(bool colour, bool depth, const float rgba[4]) {
    if (!open()) return;
    glColorMask(1, 1, 1, 1);
    glDepthMask(1);
    glStencilMask(255);
    device.stateKnown = false;
    glClearColor(rgba[0], rgba[1], rgba[2], rgba[3]);
    glClear((colour ? GL_COLOR_BUFFER_BIT : 0u) | (depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0u));
}

void readBack(const Target& target, int x, int y, int width, int height, uint8_t* rgba) {
    if (!open()) return;
    resolve(target);
    unsigned before = device.framebuffer;
    bindFramebuffer(target.framebuffer);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
    bindFramebuffer(before);
}

void showInWindow(const Target& target, int x, int y, int width, int height, int windowWidth, int windowHeight) {
    if (!open()) return;
    resolve(target);
    glDisable(GL_SCISSOR_TEST);
    bindFramebuffer(0);
    glViewport(0, 0, windowWidth, windowHeight);
    glClearColor(0, 0, 0, 1);
    glColorMask(1, 1, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    device.stateKnown = false;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target.framebuffer);
    glBlitFramebuffer(0, 0, target.width, target.height, x, y, x + width, y + height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

Program compile(const std::string& vertex, const std::string& fragment, std::string& log) {
    if (!open()) return 0;
    unsigned first = stage(GL_VERTEX_SHADER, vertex, log);
    unsigned second = first ? stage(GL_FRAGMENT_SHADER, fragment, log) : 0;
    if (!second) {
        glDeleteShader(first);
        return 0;
    }
    Program program = glCreateProgram();
    static constexpr const char* NAMES[] = {"aPosition", "aNormal", "aTangent", "aColour",
                                            "aUv0",      "aUv1",    "aUv2",     "aUv3"};
    for (unsigned i = 0; i < CHANNELS; ++i) glBindAttribLocation(program, i, NAMES[i]);
    glAttachShader(program, first);
    glAttachShader(program, second);
    glLinkProgram(program);
    for (const unsigned shader : {first, second}) {
        glDetachShader(program, shader); // else it stays as long as the program
        glDeleteShader(shader);
    }
    int good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    if (good) return program;
    char message[2048] = "";
    glGetProgramInfoLog(program, sizeof message, nullptr, message);
    log += message;
    glDeleteProgram(program);
    return 0;
}

void releaseCompiler() {
    if (device.open) glReleaseShaderCompiler();
}

void freeProgram(Program program) {
    if (!program || !device.open) return;
    if (device.program == program) use(0); // its number may come again
    told.forget(program);
    glDeleteProgram(program);
}

std::vector<Uniform> uniformsOf(Program program) {
    std::vector<Uniform> uniforms;
    int count = 0;
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    for (int i = 0; i < count; ++i) {
        char name[128];
        GLint size;
        GLenum type;
        glGetActiveUniform(program, GLuint(i), sizeof name, nullptr, &size, &type, name);
        Kind kind = type == GL_FLOAT        ? Kind::Float
                    : type == GL_FLOAT_VEC2 ? Kind::Vector2
                    : type == GL_FLOAT_VEC3 ? Kind::Vector3
                    : type == GL_FLOAT_VEC4 ? Kind::Vector4
                    : type == GL_FLOAT_MAT4 ? Kind::Matrix
                    : type == GL_SAMPLER_2D ? Kind::Texture
                                            : Kind::Integer;
        int location = glGetUniformLocation(program, name);
        if (char* bracket = std::strchr(name, '[')) *bracket = 0;
        uniforms.push_back({name, location, kind, size});
    }
    return uniforms;
}

void use(Program program) {
    if (device.program != program) glUseProgram(program);
    device.program = program;
}

void set(int location, Kind kind, const float* values, int count) {
    static constexpr size_t Numbers[] = {1, 2, 3, 4, 16, 1, 0};
    if (count != 1)
        told.forget(device.program);
    else if (told.isSo(location, values, Numbers[size_t(kind)]))
        return;
    switch (kind) {
    case Kind::Float: glUniform1fv(location, count, values); break;
    case Kind::Vector2: glUniform2fv(location, count, values); break;
    case Kind::Vector3: glUniform3fv(location, count, values); break;
    case Kind::Vector4: glUniform4fv(location, count, values); break;
    case Kind::Matrix: glUniformMatrix4fv(location, count, GL_FALSE, values); break;
    case Kind::Integer: glUniform1i(location, int(values[0])); break;
    case Kind::Texture: break;
    }
}

void bindTexture(int location, int unit, Texture texture) {
    const float number = float(unit);
    if (!told.isSo(location, &number, 1)) glUniform1i(location, unit);
    if (size_t(unit) < device.textures.size() && std::exchange(device.textures[size_t(unit)], texture) == texture)
        return;
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, texture);
    glActiveTexture(AsideUnit);
}

void setState(const State& state, bool mirrored) {
    if (device.stateKnown && device.state == state && device.mirrored == mirrored) return;
    device.state = state;
    device.mirrored = mirrored;
    device.stateKnown = true;
    if (state.blendSource == 1 && state.blendTarget == 0 && !state.blendOperation)
        glDisable(GL_BLEND);
    else {
        static constexpr GLenum OPERATIONS[] = {GL_FUNC_ADD, GL_FUNC_SUBTRACT, GL_FUNC_REVERSE_SUBTRACT, GL_MIN,
                                                GL_MAX};
        glEnable(GL_BLEND);
        // Coverage adds up, so that a picture drawn into a texture can be shown again.
        glBlendFuncSeparate(factor(state.blendSource), factor(state.blendTarget),
                            state.blendSource == 5 ? GL_ONE : factor(state.blendSource), factor(state.blendTarget));
        glBlendEquation(OPERATIONS[state.blendOperation % 5]);
    }
    if (state.depth == Compare::Always && !state.depthWrite)
        glDisable(GL_DEPTH_TEST);
    else {
        glEnable(GL_DEPTH_TEST);
        glDepthFunc(GLenum(GL_NEVER + int(state.depth) - 1));
    }
    glDepthMask(state.depthWrite);
    glDepthRangef(state.farthest ? 1 : 0, 1);
    if (!state.cull)
        glDisable(GL_CULL_FACE);
    else {
        glEnable(GL_CULL_FACE);
        glCullFace(state.cull == 1 ? GL_FRONT : GL_BACK);
    }
    glFrontFace(mirrored ? GL_CCW : GL_CW);
    glColorMask(state.colourMask & 8, state.colourMask & 4, state.colourMask & 2, state.colourMask & 1);
    if (!state.stencil && !state.stencilStep)
        glDisable(GL_STENCIL_TEST);
    else {
        glEnable(GL_STENCIL_TEST);
        glStencilMask(255);
        glStencilFunc(GL_EQUAL, state.stencil, 255);
        GLenum pass = state.stencilStep > 0 ? GL_INCR : state.stencilStep < 0 ? GL_DECR : GL_KEEP;
        glStencilOp(GL_KEEP, GL_KEEP, pass);
    }
    if (state.offsetFactor != 0 || state.offsetUnits != 0) {
        glEnable(GL_POLYGON_OFFSET_FILL);
        glPolygonOffset(state.offsetFactor, state.offsetUnits);
    } else
        glDisable(GL_POLYGON_OFFSET_FILL);
}

void Buffers::setChannel(Channel channel, const float* values, int components, int count) {
    if (!open()) return;
    if (!array_) glGenVertexArrays(1, &array_);
    glBindVertexArray(array_);
    if (!channels_[channel]) glGenBuffers(1, &channels_[channel]);
    glBindBuffer(GL_ARRAY_BUFFER, channels_[channel]);
    int bytes = components * count * int(sizeof(float));
    if (bytes > capacity_[channel])
        glBufferData(GL_ARRAY_BUFFER, capacity_[channel] = bytes, values, GL_DYNAMIC_DRAW);
    else
        glBufferSubData(GL_ARRAY_BUFFER, 0, bytes, values);
    glEnableVertexAttribArray(channel);
    glVertexAttribPointer(channel, components, GL_FLOAT, GL_FALSE, 0, nullptr);
}

void Buffers::dropChannel(Channel channel) {
    if (!array_ || !channels_[channel] || !device.open) return;
    glBindVertexArray(array_);
    glDisableVertexAttribArray(channel);
    glDeleteBuffers(1, &channels_[channel]);
    channels_[channel] = 0;
    capacity_[channel] = 0;
}

void Buffers::setIndices(const uint32_t* indices, int count) {
    if (!open()) return;
    if (!array_) glGenVertexArrays(1, &array_);
    glBindVertexArray(array_);
    if (!indices_) glGenBuffers(1, &indices_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    int bytes = count * 4;
    if (bytes > capacity_[CHANNELS])
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, capacity_[CHANNELS] = bytes, indices, GL_DYNAMIC_DRAW);
    else
        glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, 0, bytes, indices);
}

void Buffers::draw(bool lines, int first, int count) {
    if (!array_ || !indices_ || count <= 0 || !device.open) return;
    glBindVertexArray(array_);
    glDrawElements(lines ? GL_LINES : GL_TRIANGLES, count, GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(size_t(first) * 4));
    drawn();
}

void Buffers::release() {
    if (device.open && array_) {
        glDeleteVertexArrays(1, &array_);
        glDeleteBuffers(CHANNELS, channels_);
        glDeleteBuffers(1, &indices_);
    }
    array_ = indices_ = 0;
    std::fill(std::begin(channels_), std::end(channels_), 0);
    std::fill(std::begin(capacity_), std::end(capacity_), 0);
}

void drawVertices(const Vertex* vertices, int count, bool lines) {
    if (count <= 0 || !open()) return;
    if (!device.streamArray) {
        glGenVertexArrays(1, &device.streamArray);
        glGenBuffers(1, &device.streamBuffer);
        glBindVertexArray(device.streamArray);
        glBindBuffer(GL_ARRAY_BUFFER, device.streamBuffer);
        auto attribute = [](unsigned at, int components, GLenum type, size_t offset) {
            glEnableVertexAttribArray(at);
            glVertexAttribPointer(at, components, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                                  reinterpret_cast<const void*>(offset));
        };
        attribute(Position, 3, GL_FLOAT, offsetof(Vertex, x));
        attribute(Colour, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, colour));
        attribute(Uv0, 2, GL_FLOAT, offsetof(Vertex, u));
    }
    glBindVertexArray(device.streamArray);
    glBindBuffer(GL_ARRAY_BUFFER, device.streamBuffer);
    // Fresh storage for each draw: the device may still read the last one.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(sizeof(Vertex)) * count, vertices, GL_STREAM_DRAW);
    glDrawArrays(lines ? GL_LINES : GL_TRIANGLES, 0, count);
    drawn();
}

Sight::~Sight() {
    if (query_ && device.open) glDeleteQueries(1, &query_);
}

// Answers come some frames later. To wait for the first one means to wait for all that was drawn before: only where
// single pictures have to be right.
void Sight::ask(const Vertex* vertices, int count) {
    if (!open()) return;
    const auto read = [this](GLenum what) {
        unsigned value = 0;
        glGetQueryObjectuiv(query_, what, &value);
        return value != 0;
    };
    const bool isFirst = !query_;
    if (isFirst)
        glGenQueries(1, &query_);
    else if (!read(GL_QUERY_RESULT_AVAILABLE))
        return;
    else
        isSeen_ = read(GL_QUERY_RESULT);
    glBeginQuery(GL_ANY_SAMPLES_PASSED, query_);
    drawVertices(vertices, count);
    glEndQuery(GL_ANY_SAMPLES_PASSED);
    if (isFirst && Time::isVirtual()) isSeen_ = read(GL_QUERY_RESULT);
}

}

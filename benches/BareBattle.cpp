/*
 * Draws a frozen copy of a battle with plain OpenGL ES 3 in a second EGL context. The constructor
 * compiles the shaders and uploads the meshes once. A frame then draws meshes, outlines, sky and
 * shots into one framebuffer, and lays that picture with the display's boxes into another, which
 * picture() reads back. Nothing goes to a window. Whatever touches OpenGL here runs under a Turn,
 * which gives the caller's context back afterwards, also when something throws.
 */
#include "benches/BareBattle.h"
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>
#include <array>
#include <cstddef>
#include <stdexcept>
#include <string>

using engine::Matrix4, engine::Vector3;

namespace {

// Serves both the filled meshes and their outlines. For outlines each corner moves along its
// normal in proportion to its distance from the eye, so that the line looks about equally wide
// near and far.
constexpr char Solid[] = R"(
layout(location = 0) in vec3 aPlace; layout(location = 1) in vec3 aNormal; layout(location = 2) in vec4 aColour;
uniform mat4 uModel, uBoth; uniform vec3 uEye; uniform float uLine;
out vec3 vNormal; out vec4 vColour; out float vAway;
void main() {
    vec4 at = uModel * vec4(aPlace, 1.0);
    vNormal = mat3(uModel) * aNormal;
    vAway = distance(at.xyz, uEye);
    if (uLine > 0.0) at.xyz += normalize(vNormal) * uLine * vAway;
    vColour = aColour;
    gl_Position = uBoth * at;
})";
// The narrow smoothstep gives a hard edge between shade and light: full shade up to a dot product
// of 0, full light from 0.06. The colour's alpha leads back to the unlit colour. Fog begins at
// uFog.w: with 45, something 140 away gets (140 - 45) / 190 = 0.5 of it, and the share ends at
// 0.82.
constexpr char Toon[] = R"(
in vec3 vNormal; in vec4 vColour; in float vAway; uniform vec3 uLight; uniform vec4 uFog; out vec4 oColour;
void main() {
    float lit = smoothstep(0.0, 0.06, dot(normalize(vNormal), uLight));
    vec3 colour = vColour.rgb * mix(vec3(0.62, 0.60, 0.78), vec3(1.06, 1.0, 0.94), lit);
    colour = mix(colour, vColour.rgb, vColour.a);
    oColour = vec4(mix(colour, uFog.rgb, clamp((vAway - uFog.w) / 190.0, 0.0, 0.82)), 1.0);
})";
constexpr char Line[] = R"(
in vec3 vNormal; in vec4 vColour; in float vAway; out vec4 oColour;
void main() { oColour = vec4(vColour.rgb * 0.22, 1.0); })";
// Needs no buffer: the numbers 0 to 3 give (-1,-1), (1,-1), (-1,1) and (1,1), a strip over the
// whole picture. The depth just under 1 passes against the cleared buffer but lies behind nearly
// everything drawn before.
constexpr char Whole[] = R"(
out vec2 vAt;
void main() { vAt = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0; gl_Position = vec4(vAt, 0.9999, 1.0); })";
// Makes a direction for each pixel from the camera's axes and colours it by its height. The ring
// is an ellipse, because y counts 3.6 times. Its upper half is hidden where the disc stands before
// it, and the test of the dot product keeps a mirrored ring from appearing behind the viewer.
constexpr char Sky[] = R"(
in vec2 vAt; uniform vec3 uRight, uUp, uForward; uniform vec2 uSize; out vec4 oColour;
void main() {
    vec3 way = normalize(uForward + uRight * vAt.x * uSize.x + uUp * vAt.y * uSize.y);
    vec3 colour = mix(vec3(1.0, 0.77, 0.49), vec3(0.85, 0.52, 0.41), smoothstep(-0.02, 0.07, way.y));
    colour = mix(colour, vec3(0.30, 0.37, 0.59), smoothstep(0.06, 0.28, way.y));
    colour = mix(colour, vec3(0.08, 0.19, 0.35), smoothstep(0.25, 0.6, way.y));
    colour = mix(colour, vec3(0.027, 0.05, 0.115), smoothstep(0.55, 1.0, way.y));
    vec3 star = normalize(vec3(-0.34, 0.30, 1.0));
    float away = acos(clamp(dot(way, star), -1.0, 1.0));
    colour += vec3(1.0, 0.72, 0.42) * exp(-away * 7.0) * 0.55;
    colour = mix(colour, vec3(1.0, 0.95, 0.85), smoothstep(0.103, 0.097, away));
    vec3 side = normalize(cross(vec3(0.0, 1.0, 0.0), star)), up = cross(star, side);
    vec2 at = mat2(0.94, 0.34, -0.34, 0.94) * vec2(dot(way, side), dot(way, up)) / max(dot(way, star), 0.01);
    float ring = length(at * vec2(1.0, 3.6));
    float line = smoothstep(0.012, 0.004, abs(ring - 0.19)) + 0.7 * smoothstep(0.008, 0.003, abs(ring - 0.212));
    if (dot(way, star) < 0.0 || (at.y > 0.0 && away < 0.10)) line = 0.0;
    oColour = vec4(mix(colour, vec3(1.0, 0.92, 0.8), clamp(line, 0.0, 1.0) * 0.8), 1.0);
})";
// Spreads the square along the camera's right and up, so it faces the viewer from wherever it is
// seen. uPlace.w is half a side: 0.42 gives a square of 0.84.
constexpr char Shot[] = R"(
uniform mat4 uBoth; uniform vec3 uRight, uUp; uniform vec4 uPlace; out vec2 vAt;
void main() {
    vAt = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    gl_Position = uBoth * vec4(uPlace.xyz + (uRight * vAt.x + uUp * vAt.y) * uPlace.w, 1.0);
})";
constexpr char Glow[] = R"(
in vec2 vAt; uniform vec4 uColour; out vec4 oColour;
void main() {
    float away = length(vAt), share = smoothstep(1.0, 0.0, away);
    oColour = vec4(mix(uColour.rgb, vec3(1.0), smoothstep(0.45, 0.2, away)), 1.0) * share * share * uColour.a;
})";
// Takes pixels from the bottom left of a 720 × 1280 picture: x = 360 becomes 360 / 360 - 1 = 0,
// the middle. vAt runs from 0 to 1, so Picture can use it directly as a texture coordinate.
constexpr char Plate[] = R"(
uniform vec4 uPlace; out vec2 vAt;
void main() {
    vAt = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    gl_Position = vec4((uPlace.xy + vAt * uPlace.zw) / vec2(360.0, 640.0) - 1.0, 0.0, 1.0);
})";
constexpr char Picture[] = R"(
in vec2 vAt; uniform sampler2D uPicture; out vec4 oColour;
void main() { oColour = texture(uPicture, vAt); })";
// Reads the alpha of the scene's picture, which is 1 everywhere after the sky, so the colour stays
// as given while each box still costs a texture read.
constexpr char Letter[] = R"(
in vec2 vAt; uniform vec4 uColour; uniform sampler2D uPicture; out vec4 oColour;
void main() { oColour = uColour * texture(uPicture, vAt * 0.01).a; })";

// A shader that doesn't compile makes the linking fail as well, so the one question after
// glLinkProgram covers both shaders.
GLuint compiled(const char* vertex, const char* fragment) {
    const GLuint program = glCreateProgram();
    for (const auto& [kind, text] : {std::pair(GL_VERTEX_SHADER, vertex), {GL_FRAGMENT_SHADER, fragment}}) {
        // The version must stand at the very start of the source, and the texts above begin with a
        // line break; therefore it is put before them here.
        const std::string whole = std::string("#version 300 es\nprecision highp float;\n") + text;
        const char* source = whole.c_str();
        const GLuint shader = glCreateShader(GLenum(kind));
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    GLint isGood = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isGood);
    if (!isGood) throw std::runtime_error("the bare program's shaders don't compile");
    return program;
}

// While one lives, calls go to the other context.
class Turn {
public:
    // The old context is noted before the switch; noted afterwards, it would be the new one and
    // the destructor would lead nowhere.
    explicit Turn(EGLContext context) : before_(eglGetCurrentContext()) { make(context); }
    ~Turn() { make(before_); }
    Turn(const Turn&) = delete;

private:
    static void make(EGLContext context) {
        // Without surfaces there is no default framebuffer to draw to, hence the framebuffer
        // objects. The display is that of the current context, so one has to be current already.
        eglMakeCurrent(eglGetCurrentDisplay(), EGL_NO_SURFACE, EGL_NO_SURFACE, context);
    }
    EGLContext before_;
};

}

// Holds the names of all objects in the second context. Its methods expect that context to be
// current and don't switch by themselves.
struct BareBattle::Device {
    struct Drawn {
        GLuint array, count;
        Matrix4 matrix;
        bool isOutlined;
    };
    EGLContext context;
    View view;
    std::vector<Drawn> things;
    std::vector<Vector3> shots;
    // The last one is an empty vertex array, bound for shaders that make their corners from
    // gl_VertexID, so that no mesh's attributes are read.
    GLuint toon, line, sky, glow, picture, letter, nothing;
    GLuint scene, screen, seen; // framebuffers, and what the first one shows

    static GLint at(GLuint program, const char* name) { return glGetUniformLocation(program, name); }
    static void set(GLuint program, const char* name, Vector3 v) { glUniform3f(at(program, name), v.x, v.y, v.z); }
    static void set(GLuint program, const char* name, const Matrix4& m) {
        glUniformMatrix4fv(at(program, name), 1, GL_FALSE, m.m);
    }

    // Returns a new framebuffer with colour and depth, still bound, and hands its colour texture
    // out through the parameter.
    GLuint target(GLuint& texture) {
        GLuint framebuffer, depth;
        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D, texture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, Width, Height);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glGenRenderbuffers(1, &depth);
        glBindRenderbuffer(GL_RENDERBUFFER, depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, Width, Height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
        return framebuffer;
    }

    void add(const Thing& thing) {
        GLuint array, buffers[2];
        glGenVertexArrays(1, &array);
        glBindVertexArray(array);
        glGenBuffers(2, buffers);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(thing.corners.size() * sizeof(Corner)), thing.corners.data(),
                     GL_STATIC_DRAW);
        // The vertex array remembers this binding and the channels below, which is why it is bound
        // first and why drawThings needs to bind nothing else.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(thing.indices.size() * 4), thing.indices.data(),
                     GL_STATIC_DRAW);
        const auto channel = [](GLuint number, int size, GLenum type, size_t offset) {
            glEnableVertexAttribArray(number);
            // Bytes are scaled, so that 255 arrives as 1.0; floats pass unchanged.
            glVertexAttribPointer(number, size, type, type == GL_UNSIGNED_BYTE, sizeof(Corner),
                                  reinterpret_cast<void*>(offset));
        };
        channel(0, 3, GL_FLOAT, offsetof(Corner, place));
        channel(1, 3, GL_FLOAT, offsetof(Corner, normal));
        channel(2, 4, GL_UNSIGNED_BYTE, offsetof(Corner, colour));
        things.push_back({array, GLuint(thing.indices.size()), thing.matrix, thing.isOutlined});
    }

    void drawThings(GLuint program, bool isLine) {
        glUseProgram(program);
        set(program, "uBoth", view.both);
        set(program, "uEye", view.eye);
        // Zero switches the shift in the vertex shader off. With 0.0016, a corner 10 away moves by
        // 0.016.
        glUniform1f(at(program, "uLine"), isLine ? 0.0016f : 0);
        for (const Drawn& thing : things) {
            if (isLine && !thing.isOutlined) continue;
            set(program, "uModel", thing.matrix);
            glBindVertexArray(thing.array);
            glDrawElements(GL_TRIANGLES, GLsizei(thing.count), GL_UNSIGNED_INT, nullptr);
        }
    }

    void drawScene() {
        glBindFramebuffer(GL_FRAMEBUFFER, scene);
        glViewport(0, 0, Width, Height);
        glEnable(GL_DEPTH_TEST);
        // The frame before ended with depth writing off, and glClear leaves the depth buffer alone
        // in that state. This has to come before the clearing.
        glDepthMask(GL_TRUE);
        glDisable(GL_BLEND);
        glClear(GL_DEPTH_BUFFER_BIT | GL_COLOR_BUFFER_BIT);
        glDisable(GL_CULL_FACE);
        glUseProgram(toon);
        glUniform4f(at(toon, "uFog"), 0.8f, 0.52f, 0.46f, 45);
        set(toon, "uLight", Vector3(-0.55f, 0.65f, -0.35f).normalized());
        drawThings(toon, false);
        // Clockwise triangles count as the front and are dropped. What remains of the swollen mesh
        // is its far side, which shows as a rim around the mesh already drawn.
        glEnable(GL_CULL_FACE);
        glCullFace(GL_FRONT);
        glFrontFace(GL_CW);
        drawThings(line, true);
        glDisable(GL_CULL_FACE);

        // The sky comes after the meshes, so that the depth test can spare its costly shader where
        // something already covers it.
        glUseProgram(sky);
        glBindVertexArray(nothing);
        glDepthFunc(GL_LEQUAL);
        set(sky, "uRight", view.right);
        set(sky, "uUp", view.up);
        set(sky, "uForward", view.forward);
        glUniform2f(at(sky, "uSize"), view.width, view.height);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);

        // Shots are still hidden by meshes in front of them but write no depth, so they don't cut
        // holes into each other.
        glDepthMask(GL_FALSE);
        glEnable(GL_BLEND);
        // Brightens without going over 1: 0.5 on 0.5 gives 0.5 + 0.5 × 0.5 = 0.75. The result
        // doesn't depend on the order of the shots, so they need no sorting.
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);
        glUseProgram(glow);
        set(glow, "uBoth", view.both);
        set(glow, "uRight", view.right);
        set(glow, "uUp", view.up);
        glUniform4f(at(glow, "uColour"), 1, 0.42f, 0.2f, 1);
        for (const Vector3 shot : shots) {
            glUniform4f(at(glow, "uPlace"), shot.x, shot.y, shot.z, 0.42f);
            glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        }
    }

    // Must follow drawScene: it uses the viewport and the empty vertex array that are still set
    // from there.
    void drawDisplay() {
        struct Box {
            float x, y, width, height;
            std::array<float, 4> colour;
        };
        static constexpr std::array<float, 4> Dark{0.05f, 0.08f, 0.14f, 1}, Panel{0.086f, 0.137f, 0.23f, 0.85f},
            Button{0.14f, 0.32f, 0.55f, 0.9f}, Skill{0.1f, 0.2f, 0.33f, 0.9f}, Warm{1, 0.54f, 0.24f, 1},
            Life{1, 0.36f, 0.42f, 1}, Green{0.38f, 0.85f, 0.63f, 1};
        static constexpr Box Boxes[] = {
            {32, 1056, 656, 96, Panel},  {48, 1074, 624, 20, Dark},   {48, 1074, 440, 20, Life},
            {48, 1104, 14, 14, Warm},    {70, 1104, 14, 14, Warm},    {92, 1104, 14, 14, Warm},
            {32, 32, 112, 112, Panel},   {160, 60, 232, 16, Dark},    {160, 60, 190, 16, Green},
            {32, 160, 84, 84, Panel},    {32, 260, 84, 84, Panel},    {32, 360, 84, 84, Panel},
            {534, 42, 144, 144, Button}, {408, 26, 116, 116, Button}, {438, 164, 100, 100, Skill},
            {562, 204, 100, 100, Skill}, {596, 516, 88, 88, Skill},
        };
        const auto draw = [this](const Box& box) {
            glUniform4f(at(letter, "uPlace"), box.x, box.y, box.width, box.height);
            glUniform4fv(at(letter, "uColour"), 1, box.colour.data());
            glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        };
        // The scene's texture can be read because drawing now goes to the other framebuffer. It
        // stays bound for the boxes as well.
        glBindFramebuffer(GL_FRAMEBUFFER, screen);
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_BLEND);
        glBindTexture(GL_TEXTURE_2D, seen);
        glUseProgram(picture);
        glUniform4f(at(picture, "uPlace"), 0, 0, Width, Height);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        glEnable(GL_BLEND);
        glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
        glUseProgram(letter);
        for (const Box& box : Boxes) draw(box);
        // Three rows of 30, going down: i = 31 is the second in the second row, at x = 40 + 21 =
        // 61 and y = 1180 - 30 + 1 = 1151.
        for (int i = 0; i < 90; ++i) // letters
            draw({float(40 + i % 30 * 21), float(1180 - i / 30 * 30 + i % 3), 13, 20, {0.93f, 0.95f, 1, 0.6f}});
        // The remainders scatter the marks the same way in every frame: i = 4 gives x = 100 + 548
        // % 520 = 128 and y = 460 + 844 % 560 = 744.
        for (int i = 0; i < 32; ++i) // marks on targets
            draw({float(100 + i * 137 % 520), float(460 + i * 211 % 560), 30, 30, Warm});
    }
};

BareBattle::BareBattle(std::vector<Thing> things, std::vector<Vector3> shots, const View& view)
    : device_(std::make_unique<Device>()) {
    Device& d = *device_;
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    // Shares nothing with the current context, so meshes have to be uploaded again. No config is
    // needed as no surface will be used.
    d.context = eglCreateContext(eglGetCurrentDisplay(), EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, version);
    if (d.context == EGL_NO_CONTEXT) throw std::runtime_error("no second context");
    const Turn turn(d.context);
    d.view = view;
    d.shots = std::move(shots);
    d.toon = compiled(Solid, Toon);
    d.line = compiled(Solid, Line);
    d.sky = compiled(Whole, Sky);
    d.glow = compiled(Shot, Glow);
    d.picture = compiled(Plate, Picture);
    d.letter = compiled(Plate, Letter);
    glGenVertexArrays(1, &d.nothing);
    for (const Thing& thing : things) d.add(thing);
    GLuint shown;
    // This texture's name isn't kept: its picture is read through the framebuffer.
    d.screen = d.target(shown);
    d.scene = d.target(d.seen);
}

// The buffers, textures and programs go with their context, so none is deleted singly. Some
// context must be current here, as the display is taken from it.
BareBattle::~BareBattle() { eglDestroyContext(eglGetCurrentDisplay(), device_->context); }

void BareBattle::frame() {
    const Turn turn(device_->context);
    device_->drawScene();
    device_->drawDisplay();
    // Waits until the drawing is done; otherwise whoever takes the time would measure little more
    // than the giving of orders.
    glFinish();
}

std::vector<uint8_t> BareBattle::picture() {
    const Turn turn(device_->context);
    std::vector<uint8_t> rgba(size_t(Width) * Height * 4);
    glBindFramebuffer(GL_FRAMEBUFFER, device_->screen);
    // Shows the last frame() drawn. A row has 720 × 4 = 2880 bytes, a multiple of the default
    // alignment of 4, so the rows follow each other without gaps.
    glReadPixels(0, 0, Width, Height, GL_RGBA, GL_UNSIGNED_BYTE, rgba.data());
    return rgba;
}

#pragma once
#include "engine/drawing/Camera.h"
#include <optional>

namespace engine {

// On a camera's object: changes its finished picture. They run in component order, disabled ones are skipped, and the
// last one draws into the target or the screen, which is null then.
class ImageFilter : public Component {
public:
    virtual void filter(RenderTexture& source, RenderTexture* destination) = 0;
    // What it draws shows in later frames too. Then the camera draws also in frames that nobody looks at.
    virtual bool keepsPicture() const { return true; }
    virtual bool isIdle() const { return false; } // it would leave the picture as it is; then it isn't called

protected:
    // Makes the material from a shader when there is none; reports and disables itself if it can't.
    bool check(Ref<Material>& material, std::string_view shader);
    // Likewise from a shader that a template names. Without one the picture just stays as it is.
    bool check(Ref<Material>& material, Shader* shader);
};

// Draws by hand. A null destination is the screen.
struct Paint {
    static void copy(Texture* source, RenderTexture* destination);
    // Full screen, with the source as _MainTex; through one pass, or all of them (-1).
    static void copy(Texture* source, RenderTexture* destination, Material& material, int pass = -1);

    static void copy(gpu::Texture source, const gpu::Target& destination);

    // Triangles, quads and lines, in a projection of one's own, into the active target.
    enum class Shape { Triangles, Quads, Lines };
    static void begin(Shape shape, Material& material, int pass = 0);
    static void uv(Vector2 uv);
    static void vertex(Vector3 at);
    static void end();
    static void push(); // and pop: the matrices
    static void pop();
    static void setProjection(const Matrix4& projection);
    static void setView(const Matrix4& view);
    static void setUnitSpace(); // 0 to 1
    static void clear(bool depth, bool colour, Colour to);
};

class Bloom : public ImageFilter {
public:
    float threshold = 0.25f, intensity = 0.75f, blurSize = 1;
    int iterations = 1;
    void filter(RenderTexture& source, RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }
    bool isIdle() const override { return intensity <= 0; }
    void fields(Fields& f) override;

private:
    Ref<Material> material_, blur_;
};

class Blur : public ImageFilter {
public:
    int downsample = 1; // 0 to 2
    float size = 3;     // 0 to 10
    int iterations = 2; // 1 to 4
    void filter(RenderTexture& source, RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }
    void fields(Fields& f) override;

private:
    Ref<Material> material_;
};

class Vignette : public ImageFilter {
public:
    float intensity = 0.375f, chromaticAberration = 0.2f;
    void filter(RenderTexture& source, RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }
    bool isIdle() const override { return intensity == 0 && chromaticAberration == 0; }
    void fields(Fields& f) override;

private:
    Ref<Material> material_;
};

class Sepia : public ImageFilter {
public:
    void filter(RenderTexture& source, RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }

private:
    Ref<Material> material_;
};

class NoiseAndScratches : public ImageFilter {
public:
    float grain = 0.2f, scratches = 0.1f;
    void filter(RenderTexture& source, RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }
    void fields(Fields& f) override;

private:
    Ref<Material> material_;
};

class NoiseAndGrain : public ImageFilter {
public:
    float intensity = 0.25f;
    void filter(RenderTexture& source, RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }
    void fields(Fields& f) override;

private:
    Ref<Material> material_;
};

// What the camera passes leaves streaks while it moves fast. It knows the camera's way alone, not that of things, and
// takes all to be as far away as what the camera looks at.
class MotionBlur : public ImageFilter, public CameraHooks {
public:
    float amount = 0.5f; // of the way since the last frame
    float distance = 3;  // metres
    void beforeCulling() override;
    void filter(RenderTexture& source, RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }
    bool isIdle() const override { return !isMoving_; }
    void disabled() override { last_ = {}; }
    void fields(Fields& f) override;

private:
    Ref<Material> material_;
    std::optional<Matrix4> last_;
    Vector4 alongX_, alongY_, before_; // where a place of the picture was, by its own x and y
    bool isMoving_ = false;
};

}

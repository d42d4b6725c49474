#pragma once
#include "engine/Component.h"
#include "engine/Object.h"
#include "engine/drawing/Material.h"
#include <array>

namespace engine {

struct Ray {
    Vector3 origin, direction;
    Vector3 at(float distance) const { return origin + direction * distance; }
};

enum class ClearMode { Sky, Colour, Depth, Nothing };
ENUM_NAMES(ClearMode, {"Sky", 0}, {"Colour", 1}, {"Depth", 2}, {"Nothing", 3})

// Draws what its mask names, in order of depth; ties go by order of enabling. Screen points are pixels of its target.
class Camera : public Component {
public:
    static constexpr bool Scripted = false;

    float depth() const { return depth_; }
    void setDepth(float depth) { depth_ = depth; }
    LayerMask mask() const { return cullingMask_; }
    void setMask(LayerMask mask) { cullingMask_ = mask; }
    ClearMode clearMode() const { return clearFlags_; }
    void setClearMode(ClearMode mode) { clearFlags_ = mode; }
    Colour backgroundColour() const { return backgroundColor_; }
    void setBackgroundColour(Colour colour) { backgroundColor_ = colour; }
    Rect viewport() const { return rect_; } // shares of the picture
    void setViewport(Rect rect);
    float fieldOfView() const { return fieldOfView_; } // vertical, in degrees
    void setFieldOfView(float degrees);
    bool isOrthographic() const { return orthographic_; }
    void setOrthographic(bool on);
    float orthographicSize() const { return orthographicSize_; } // half of the height
    void setOrthographicSize(float size);
    float leastAspect = 0; // narrower pictures see more up and down, so that the sides stay
    float nearPlane() const { return near_; }
    float farPlane() const { return far_; }
    void setNearPlane(float distance);
    void setFarPlane(float distance);
    float aspect() const; // of the picture
    RenderTexture* target() const { return targetTexture_; }
    void setTarget(RenderTexture* texture);
    void copyFrom(const Camera& other);
    // Only stored.
    bool highDynamicRange = false, multisampling = true;
    int renderingPath = -1, display = 0;

    Rect pixelRect() const; // of its target or the screen
    int pixelWidth() const { return int(pixelRect().width); }
    int pixelHeight() const { return int(pixelRect().height); }

    // z is the distance along the forward axis, negative behind, where x and y are still computed.
    Vector3 worldToViewport(Vector3 world) const;
    Vector3 viewportToWorld(Vector3 point) const;
    Vector3 worldToScreen(Vector3 world) const;
    Vector3 screenToWorld(Vector3 point) const;
    Vector3 screenToViewport(Vector3 point) const;
    Vector3 viewportToScreen(Vector3 point) const;
    Ray screenRay(Vector2 screen) const;
    Ray viewportRay(Vector2 point) const;

    // View space is right-handed and looks along -z. A replaced matrix ignores later changes of the fields.
    Matrix4 view() const;
    Matrix4 projection() const;
    void setView(const Matrix4& view) { view_ = view, ownView_ = true; }
    void setProjection(const Matrix4& projection) { projection_ = projection, ownProjection_ = true; }
    void resetView() { ownView_ = false; }
    void resetProjection() { ownProjection_ = false; }

    // Draws now, into its target or the screen.
    void render();

    static Camera* main();                  // the first enabled one that draws the screen
    static std::vector<Camera*> all();      // enabled ones by ascending depth
    static void setInvertCulling(bool on);  // from hook to hook: a mirrored projection doesn't do it by itself
    static Camera* current();               // that draws now
    static void drawAll(bool draws);        // once a frame; without drawing, hooks and filters run all the same
    void renderQuietly();                   // without hooks: somebody looks at a frame that was passed over
    static void setSky(Material* material); // one for each scene
    static Material* sky();

    void enabled() override;
    void disabled() override;
    void fields(Fields& f) override;

private:
    static const std::vector<Camera*>& inOrder();
    void drawScene();
    void renderNow(bool draws);

    float depth_ = 0;
    LayerMask cullingMask_{-1};
    ClearMode clearFlags_ = ClearMode::Sky;
    Colour backgroundColor_{0.1f, 0.12f, 0.16f, 0};
    Rect rect_{0, 0, 1, 1};
    float fieldOfView_ = 60, orthographicSize_ = 5, near_ = 0.3f, far_ = 1000;
    bool orthographic_ = false, ownView_ = false, ownProjection_ = false;
    Ref<RenderTexture> targetTexture_;
    Matrix4 view_, projection_;
    struct Kept { // as long as nothing changes
        Matrix4 view, projection;
        uint32_t place = 0;
        std::array<float, 5> lens{};
    };
    mutable Kept kept_;
    int64_t order_ = 0, drawnFrame_ = -1;
    bool quiet_ = false;
};

// For components on the camera's object.
struct CameraHooks {
    virtual void beforeCulling() {}
    virtual void beforeRender() {}
    virtual void afterRender() {}
    // Then the camera draws also in frames that nobody looks at.
    virtual bool keepsPicture() const { return true; }

protected:
    ~CameraHooks() = default;
};

// For components on a renderer's object: before this camera draws it, when it may still turn.
struct WillBeDrawn {
    virtual void willBeDrawn(Camera& camera) = 0;

protected:
    ~WillBeDrawn() = default;
};

}

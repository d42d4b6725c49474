#pragma once
#include "engine/Asset.h"
#include "engine/Math.h"
#include "engine/drawing/Gpu.h"
#include "engine/drawing/Picture.h"
#include <functional>

namespace engine {

enum class TextureFilter { Point, Bilinear, Trilinear };
enum class TextureWrap { Repeat, Clamp, Mirror };

// (0, 0) is the bottom left texel.
class Texture : public Asset {
public:
    virtual int width() const = 0;
    virtual int height() const = 0;
    virtual gpu::Texture device() const = 0; // with all that was uploaded; makes it when it is first drawn

    int anisotropy = 0;  // only stored
    float levelBias = 0; // only stored

    TextureFilter filter() const { return filter_; }
    TextureWrap wrap() const { return wrap_; }
    void setFilter(TextureFilter filter);
    void setWrap(TextureWrap wrap);

    static int greatestSize();
    // 0, 1 or 2: so many of the finest levels of pictures from bundles are left out. At once, and can be taken back.
    static void setSkippedLevels(int levels);
    static int skippedLevels();

protected:
    using Asset::Asset;
    virtual void samplingChanged() = 0;
    TextureFilter filter_ = TextureFilter::Bilinear;
    TextureWrap wrap_ = TextureWrap::Clamp;
};

class Texture2D final : public Texture {
public:
    Texture2D(int width, int height, bool alpha = true); // 32 or 24 bits
    explicit Texture2D(Picture picture, std::string name = {}, bool levels = false);
    ~Texture2D() override;
    // Null for a file that is no picture, is cut off or claims an absurd size; that is reported.
    static Ref<Texture2D> read(std::span<const uint8_t> file, std::string name = {});
    static Texture2D* white();

    int width() const override { return picture_.width; }
    int height() const override { return picture_.height; }
    gpu::Texture device() const override;
    bool hasAlpha() const { return alpha_; }

    // Texels show after `upload`. Those of a picture that was given up read as clear.
    Colour texel(int x, int y) const;
    void setTexel(int x, int y, Colour colour);
    const Picture& picture() const { return picture_; }
    void setPicture(Picture picture);             // may change the size
    void setTexels(std::vector<Colour32> texels); // as many as there are, from the bottom left
    void upload();
    std::vector<uint8_t> png() const;
    // From the active target, or from the screen where none is active.
    void readPixels(Rect from, int x = 0, int y = 0);
    // Becomes an atlas of these, as large as it must be. Their places come in the same order, as shares of its size.
    // What doesn't fit into the greatest size is made smaller, all alike.
    std::vector<Rect> pack(const std::vector<Texture2D*>& textures, int padding, int greatestSize);

private:
    friend class Texture;
    void samplingChanged() override;

    Picture picture_;
    bool alpha_ = true, levels_ = false;
    mutable bool waiting_ = true;
    mutable gpu::Texture device_ = 0;
};

enum class RenderTextureFormat { Colour32, Half, Float, Depth };

// What cameras and filters draw into. Its content stays between frames.
class RenderTexture final : public Texture {
public:
    RenderTexture(int width, int height, int depthBits = 0, RenderTextureFormat format = RenderTextureFormat::Colour32,
                  int samples = 1);
    ~RenderTexture() override;

    int width() const override { return width_; }
    int height() const override { return height_; }
    gpu::Texture device() const override { return target().colour; }
    const gpu::Target& target() const; // makes it when it is first used
    int depthBits() const { return depthBits_; }
    RenderTextureFormat format() const { return format_; }
    int samples() const { return samples_; }

    void release(); // frees the device's part; drawing makes it anew
    void recreate(int width, int height, int depthBits, int samples = 0); // 0: as many as before
    Picture readBack() const;
    void drawLater(std::function<void()> draw); // when it is next looked at, after those of the same frame

    // Where draws by hand go; null is the screen.
    static RenderTexture* active();
    static void setActive(RenderTexture* texture);

    // For a frame or less; given back they are used again.
    static Ref<RenderTexture> temporary(int width, int height, int depthBits = 0,
                                        RenderTextureFormat format = RenderTextureFormat::Colour32);
    static void giveBack(Ref<RenderTexture> texture);

private:
    void samplingChanged() override;

    int width_, height_, depthBits_, samples_;
    RenderTextureFormat format_;
    mutable gpu::Target target_;
    mutable std::vector<std::function<void()>> later_;
    int64_t laterFrame_ = -1;
};

// A part of a texture as a picture of its own.
class Sprite final : public Asset {
public:
    explicit Sprite(Ref<Texture2D> texture);
    Sprite(Ref<Texture2D> texture, Rect pixels, Vector2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100,
           Vector4 border = {}); // left, bottom, right, top: what stays as it is when the sprite is sliced

    Texture2D* texture() const { return texture_; }
    Rect rect() const { return rect_; } // in texels
    Vector2 size() const { return rect_.size(); }
    Vector2 pivot() const { return pivot_; }
    float pixelsPerUnit() const { return pixelsPerUnit_; }
    Vector4 border() const { return border_; }
    Rect uv() const;

private:
    Ref<Texture2D> texture_;
    Rect rect_;
    Vector2 pivot_;
    float pixelsPerUnit_;
    Vector4 border_;
};

}

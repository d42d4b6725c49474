#include "engine/widgets/Image.h"
#include "engine/Object.h"
#include <cmath>

namespace engine {

COMPONENT(Image)
COMPONENT(RawImage)
COMPONENT(Mask)

template <class T>
void Image::change(T& field, const T& value) {
    if (field == value) return;
    field = value;
    markVertices();
}

void Image::setSprite(Sprite* sprite) {
    if (sprite == sprite_) return;
    sprite_ = sprite;
    markAll();
}
void Image::setType(ImageType type) { change(type_, type); }
void Image::setFillAmount(float amount) { change(fillAmount_, clamp01(amount)); }
void Image::setFillMethod(FillMethod method) { change(fillMethod_, method); }

Texture* Image::mainTexture() const { return sprite_ ? sprite_->texture() : nullptr; }
Vector2 Image::nativeSize() const { return sprite_ ? sprite_->size() : Graphic::nativeSize(); }

void Image::fillMesh(MeshFill& fill) {
    Rect rect = pixelAdjustedRect();
    if (preserveAspect_ && sprite_ && (type_ == ImageType::Simple || type_ == ImageType::Filled)) {
        Vector2 size = sprite_->size();
        float scale = std::min(rect.width / size.x, rect.height / size.y);
        Vector2 pivot = rectTransform()->pivot();
        rect = {rect.x + (rect.width - size.x * scale) * pivot.x, rect.y + (rect.height - size.y * scale) * pivot.y,
                size.x * scale, size.y * scale};
    }
    if (type_ == ImageType::Filled)
        fillPart(fill, rect);
    else if (type_ == ImageType::Sliced && sprite_ && sprite_->border() != Vector4{})
        fillSliced(fill, rect);
    else if (type_ == ImageType::Tiled && sprite_)
        fillTiled(fill, rect);
    else
        fill.quad(rect, sprite_ ? sprite_->uv() : Rect{0, 0, 1, 1}, colour());
}

// The corners keep their size, and their shape where the rectangle is smaller than both.
void Image::fillSliced(MeshFill& fill, Rect rect) const {
    Vector4 border = sprite_->border();
    Vector2 size = sprite_->size();
    float scale = std::min(
        {1.f, rect.width / std::max(1.f, border.x + border.z), rect.height / std::max(1.f, border.y + border.w)});
    float x[4] = {rect.x, rect.x + border.x * scale, rect.x + rect.width - border.z * scale, rect.x + rect.width};
    float y[4] = {rect.y, rect.y + border.y * scale, rect.y + rect.height - border.w * scale, rect.y + rect.height};
    Rect uv = sprite_->uv();
    float u[4] = {uv.x, uv.x + uv.width * border.x / size.x, uv.x + uv.width * (1 - border.z / size.x),
                  uv.x + uv.width};
    float v[4] = {uv.y, uv.y + uv.height * border.y / size.y, uv.y + uv.height * (1 - border.w / size.y),
                  uv.y + uv.height};
    // Between corners that nearly touch only as much is shown as there is room for: squeezed into it, the picture would
    // be taken from its smallest copies, whose edges are elsewhere.
    const auto fitted = [](const float* on, const float* of, int part, float pixels) {
        std::pair<float, float> shown{of[part], of[part + 1]};
        const float room = (on[part + 1] - on[part]) / pixels;
        if (part == 1 && shown.second - shown.first > 2 * room) {
            const float middle = (shown.first + shown.second) / 2;
            shown = {middle - room / 2, middle + room / 2};
        }
        return shown;
    };
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            Rect part = Rect::between({x[column], y[row]}, {x[column + 1], y[row + 1]});
            if (!(part.width > 0 && part.height > 0)) continue;
            const auto [left, right] = fitted(x, u, column, size.x / uv.width);
            const auto [low, high] = fitted(y, v, row, size.y / uv.height);
            fill.quad(part, Rect::between({left, low}, {right, high}), colour());
        }
}

void Image::fillTiled(MeshFill& fill, Rect rect) const {
    Vector2 tile = sprite_->size();
    Rect uv = sprite_->uv();
    if (tile.x * tile.y * 4000 < rect.width * rect.height) tile = rect.size() / 60; // tiny tiles: a sane number of them
    for (float y = 0; y < rect.height; y += tile.y)
        for (float x = 0; x < rect.width; x += tile.x) {
            float width = std::min(tile.x, rect.width - x), height = std::min(tile.y, rect.height - y);
            fill.quad({rect.x + x, rect.y + y, width, height},
                      {uv.x, uv.y, uv.width * width / tile.x, uv.height * height / tile.y}, colour());
        }
}

void Image::fillPart(MeshFill& fill, Rect rect) const {
    Rect uv = sprite_ ? sprite_->uv() : Rect{0, 0, 1, 1};
    if (fillAmount_ <= 0) return;
    if (fillMethod_ != FillMethod::Radial || fillAmount_ >= 1) {
        float start = fillFromEnd_ ? 1 - fillAmount_ : 0;
        bool across = fillMethod_ == FillMethod::Horizontal;
        if (fillMethod_ == FillMethod::Radial) start = 0;
        float width = across ? fillAmount_ : 1, height = fillMethod_ == FillMethod::Vertical ? fillAmount_ : 1;
        float x = across ? start : 0, y = fillMethod_ == FillMethod::Vertical ? start : 0;
        fill.quad({rect.x + rect.width * x, rect.y + rect.height * y, rect.width * width, rect.height * height},
                  {uv.x + uv.width * x, uv.y + uv.height * y, uv.width * width, uv.height * height}, colour());
        return;
    }
    // From the top with the clock: a fan around the middle whose rim follows the rectangle.
    auto corner = [&](float turn) {
        float angle = turn * 6.2831853f * (fillFromEnd_ ? -1 : 1);
        Vector2 way{std::sin(angle), std::cos(angle)};
        float reach = 0.5f / std::max(std::abs(way.x), std::abs(way.y));
        return Vector2{0.5f, 0.5f} + way * reach;
    };
    auto add = [&](Vector2 share) {
        return fill.add(rect.min() + rect.size() * share, colour(), uv.min() + uv.size() * share);
    };
    int middle = add({0.5f, 0.5f}), before = add(corner(0));
    for (float stop : {0.125f, 0.375f, 0.625f, 0.875f, 1.f}) {
        int now = add(corner(std::min(stop, fillAmount_)));
        fill.triangle(middle, before, now);
        before = now;
        if (stop >= fillAmount_) break;
    }
}

void Image::fields(Fields& f) {
    Graphic::fields(f);
    f("sprite", sprite_);
    f("type", type_);
    f("fillAmount", fillAmount_);
    f("fillMethod", fillMethod_);
    f("fillFromEnd", fillFromEnd_);
    f("preserveAspect", preserveAspect_);
}

void RawImage::setTexture(Texture* texture) {
    if (texture == texture_) return;
    texture_ = texture;
    markAll();
}
void RawImage::setUvRect(Rect rect) {
    if (rect == uvRect_) return;
    uvRect_ = rect;
    markVertices();
}
Vector2 RawImage::nativeSize() const {
    if (!texture_) return Graphic::nativeSize();
    return {std::round(float(texture_->width()) * uvRect_.width),
            std::round(float(texture_->height()) * uvRect_.height)};
}
void RawImage::fillMesh(MeshFill& fill) { fill.quad(pixelAdjustedRect(), uvRect_, colour()); }
void RawImage::fields(Fields& f) {
    Graphic::fields(f);
    f("texture", texture_);
    f("uvRect", uvRect_);
}

void Mask::fields(Fields& f) { f("showMaskGraphic", showGraphic_); }

}

#pragma once
#include "engine/drawing/Texture.h"
#include "engine/widgets/Graphic.h"

namespace engine {

enum class ImageType { Simple, Sliced, Tiled, Filled };
ENUM_NAMES(ImageType, {"Simple", 0}, {"Sliced", 1}, {"Tiled", 2}, {"Filled", 3})
enum class FillMethod { Horizontal, Vertical, Radial };
ENUM_NAMES(FillMethod, {"Horizontal", 0}, {"Vertical", 1}, {"Radial", 2})

// A sprite; none is a plain rectangle.
class Image : public Graphic {
public:
    Sprite* sprite() const { return sprite_; }
    void setSprite(Sprite* sprite);
    ImageType type() const { return type_; }
    void setType(ImageType type);
    float fillAmount() const { return fillAmount_; }
    void setFillAmount(float amount); // 0 to 1
    void setFillMethod(FillMethod method);

    Texture* mainTexture() const override;
    Vector2 nativeSize() const override;
    void fields(Fields& f) override;

protected:
    void fillMesh(MeshFill& fill) override;

private:
    template <class T>
    void change(T& field, const T& value);
    void fillSliced(MeshFill& fill, Rect rect) const;
    void fillTiled(MeshFill& fill, Rect rect) const;
    void fillPart(MeshFill& fill, Rect rect) const;

    Ref<Sprite> sprite_;
    ImageType type_ = ImageType::Simple;
    FillMethod fillMethod_ = FillMethod::Horizontal;
    float fillAmount_ = 1;
    bool fillFromEnd_ = false, preserveAspect_ = false;
};

// A texture, or a part of it.
class RawImage : public Graphic {
public:
    Texture* texture() const { return texture_; }
    void setTexture(Texture* texture);
    void setUvRect(Rect rect);

    Texture* mainTexture() const override { return texture_; }
    Vector2 nativeSize() const override;
    void fields(Fields& f) override;

protected:
    void fillMesh(MeshFill& fill) override;

private:
    Ref<Texture> texture_;
    Rect uvRect_{0, 0, 1, 1};
};

// Clips all below it to the shape of its graphic, which it may hide.
class Mask : public Component {
public:
    bool showsGraphic() const { return showGraphic_; }
    void setShowsGraphic(bool on) { showGraphic_ = on; }
    void fields(Fields& f) override;

private:
    bool showGraphic_ = true;
};

}

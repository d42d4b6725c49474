#pragma once
#include "engine/drawing/Texture.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/Text.h"

namespace BattleUI::Sprites {

// A row of sprites of one texture, drawn as one mesh. Fingers reach what lies below.
class Root : public engine::Graphic {
public:
    int Max() const { return int(sprites_.size()); }
    int Count() const { return Max(); }
    void setMax(int max);
    void setSprite(engine::Sprite* sprite, int index);
    engine::Sprite* getSprite(int index) const;
    float Scale() const { return scale_; }
    void setScale(float scale);
    float Width() const { return width_; }
    void setWidth(float width);
    void setAnchor(engine::TextAlignment anchor);

    engine::Texture* mainTexture() const override;
    bool isHit(engine::Vector2, const engine::Camera*) const override { return false; }
    void loaded() override { setMax(max_); }
    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    std::vector<engine::Ref<engine::Sprite>> sprites_; // places may be empty
    int max_ = 0;
    float scale_ = 1, width_ = 40; // from one to the next
    engine::TextAlignment anchor_ = engine::TextAlignment::MiddleCentre;
};

}

/*
 * Declares three independent groups: icons, colours and weapon sprites by number. In each the look
 * is kept apart from the component that is asked for it, in a prefab body or a data asset, so
 * several handlers can refer to the same one.
 */
#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/drawing/Texture.h"
#include "engine/files/DataAsset.h"

namespace UI {
class UIImageEx;
}

// How attributes and kinds of weapons look. Those who show them know their numbers.
namespace Common {

namespace AttrIcon {

// Holds the sprites, indexed by attribute, and the image that shows one of them.
class Body : public ComponentEx {
public:
    void setIdx(int idx); // 255 or below 0: none
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIImageEx> img_;
    std::vector<engine::Ref<engine::Sprite>> icons_;
};

// Stands in for the icon: creates its body at the start and remembers the index until then, so
// setIdx may be called earlier.
class Handler : public ComponentEx {
public:
    void setIdx(int idx);
    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> prefab_, body_;
    int idx_ = 0;
};

}

namespace AttrTextColor {

// A table with one entry per attribute; the getters all go through getParam and so share its
// handling of bad indices.
class AttrParam : public engine::DataAsset {
public:
    struct Param {
        engine::Ref<engine::Sprite> sprite;
        engine::Colour textColor, battleColor; // on panels and in a battle
        void fields(engine::Fields& f);
    };
    int Length() const { return int(params_.size()); }
    // The reference points into params_ and holds only while that isn't changed.
    const Param& getParam(int index) const;
    engine::Sprite* getSprite(int index) const { return getParam(index).sprite; }
    engine::Colour getTextColor(int index) const { return getParam(index).textColor; }
    engine::Colour getBattleTextColor(int index) const { return getParam(index).battleColor; }
    void fields(engine::Fields& f) override;

private:
    std::vector<Param> params_;
};

// A plain list of colours with the index rule of AttrParam; Handler reads the asset and not this.
class Body : public ComponentEx {
public:
    engine::Colour getColor(int index) const;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Colour> color_;
};

// Answers from the asset, or with one fixed dark grey when none is set.
class Handler : public ComponentEx {
public:
    engine::Colour getColor(int index) const;
    engine::Colour getBattleColor(int index) const;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<AttrParam> param_;
};

}

namespace StrongWeapon {

// Two separate sprite tables, each with its own numbering from 0. Sizes are looked up from the
// same index, so sprite and size belong together.
class Weapons : public engine::DataAsset {
public:
    engine::Sprite* getLWeapon(int index) const { return at(goodLWeapon_, index); } // null: there is none
    engine::Sprite* getSWeapon(int index) const { return at(goodSWeapon_, index); }
    engine::Vector2 getLWeaponSize(int index) const { return sizeOf(getLWeapon(index)); }
    engine::Vector2 getSWeaponSize(int index) const { return sizeOf(getSWeapon(index)); }
    void fields(engine::Fields& f) override;

private:
    using Sprites = std::vector<engine::Ref<engine::Sprite>>;
    static engine::Sprite* at(const Sprites& sprites, int index);
    static engine::Vector2 sizeOf(const engine::Sprite* sprite);
    Sprites goodLWeapon_, goodSWeapon_; // for far and near
};

// On an image: the weapons that a character is good with.
class Handler : public ComponentEx {
public:
    // Shows one icon at most; the short index counts only when the long one is -1.
    void setIcon(int longIndex, int shortIndex); // -1: none
    void setLIcon(int index);
    void setSIcon(int index);
    void fields(engine::Fields& f) override;

private:
    // Needs an Image on the same object to show the sprite; without one only the size changes.
    void show(engine::Sprite* sprite, engine::Vector2 size);
    engine::Ref<Weapons> weapons_;
};

}

}

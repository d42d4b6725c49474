#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"
#include "engine/drawing/Texture.h"

namespace engine {
class CanvasGroup;
class Image;
class Material;
}
namespace Sub::UI {
class SelectionFrame;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIRawImageEx;
namespace NumericText {
class Root;
}
}
namespace UserData {
class Arma;
class BaseWithLvData;
class Chara;
class Equip;
class LvData;
class Wep;
}

// The picture of an item of the catalog, as all lists, windows and strips show it: with its level or its number, and
// whether it is selected.
namespace Common::CatalogIcon {

namespace OverlayView {

// What lies over the picture. Set up in the icon's template.
class View {
public:
    void build(const UserData::Chara& chara);
    void build(const UserData::Wep& weapon);
    void build(const UserData::Equip& equipment);
    void build(int64_t amount); // below 0: no number
    void hide() { setVisible(Kind::None); }
    void fields(engine::Fields& f);

private:
    enum class Kind { None, Chara, Weapon, Equip, Item };
    void setVisible(Kind kind);
    void showLevel(const UserData::LvData& data, base::Hash id);
    void showArma(const UserData::Arma& arma, bool isDefault);
    void fitPlate();

    engine::Ref<engine::Object> plate;           // behind level and number
    engine::Ref<::UI::NumericText::Root> numLbl; // level, or how many there are
    engine::Ref<engine::Image> lvPrefix;
    engine::Colour maxLvCol{0.82f, 0.2f, 0.1f, 1};
    engine::Ref<::UI::NumericText::Root> quaLbl, upgLbl;
    std::vector<engine::Ref<engine::Image>> mcSlots;
    std::array<engine::Ref<engine::Sprite>, 2> mcSlotSp; // filled, empty
    engine::Ref<engine::Object> favIcon;
};

}

// A gleam over what is rare. All of them run in phase.
class HighRarityFx : public ComponentEx {
public:
    void update(bool visible);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::RectTransform> gradAdd_; // the bright stripe
    engine::Curve ofsAnim_ = engine::Curve::linear(0, -1, 0.4f, 1);
    float animTLen_ = 2.4f;
    static inline double lastFT_ = 0;
    static inline float lastOfsVal_ = 0;
};

class Root : public ComponentEx {
public:
    bool isSelected = false, isValid = true; // an invalid one is grey

    // Null where the game has no icons, as in tests.
    static Root* create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent);
    void load(base::Hash catId); // the same one again changes nothing
    template <class T>
    void buildOverlayView(const T& data) {
        overlayView_.build(data);
    }
    void release();
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TexClusterForImage::ImageWithTexCluster> img_;
    engine::Ref<engine::CanvasGroup> mainCG_;
    engine::Ref<::UI::UIRawImageEx> ldFrame_; // while it loads
    engine::Ref<Sub::UI::SelectionFrame> selectionFrame_;
    engine::Ref<engine::Material> invalidImgMat_;
    engine::Colour validLDFCol_ = engine::Colour::white(), invalidLDFCol_{1, 0, 0, 1};
    float loadedAnimTLen_ = 0.7f, loadedAnimDelayTLen_ = 0.2f;
    engine::Curve loadedAlphaCurve_ = engine::Curve::easeInOut(0, 0, 1, 1);
    OverlayView::View overlayView_;
    engine::Ref<engine::CanvasGroup> overlayRootCG_;
    engine::Ref<HighRarityFx> highRarityFx_; // may be missing

    base::Hash catId_; // 0: none
    uint8_t rarity_ = 0;
    float loadedAnimTCnt_ = 0;
};

// Stands in a screen's template where an icon is to be.
class AutoHandler : public ComponentEx {
public:
    engine::Ref<Root> Body; // null before the set-up

    void setup(TexClusterForImage::ManagerRoot* texManager); // once
    bool IsInitialized() const { return Body; }
    void load(base::Hash catId);
    void load(base::Hash catId, int64_t amount);
    void load(const UserData::Chara& chara);
    void load(const UserData::Wep& weapon);
    void load(const UserData::Equip& equipment);
    void load(const UserData::BaseWithLvData* data); // any of these
    void release();

    void eachUpdate() override;
};

}

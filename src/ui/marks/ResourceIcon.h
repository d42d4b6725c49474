#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include <optional>

namespace engine {
class Material;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
}

// The icon of gold, energy and gems, or of any item that has one.
namespace Common::ResourceIcon {

struct Static {
    static constexpr base::Hash GoldCatId() { return base::hashName("gold"); }
    static constexpr base::Hash EnergyCatId() { return base::hashName("energy"); }
    static constexpr base::Hash GemCatId() { return base::hashName("gem"); }
};

class Body : public ComponentEx {
public:
    struct IconData {
        bool isFound = false, isSpecial = false; // special: a currency, drawn with a material of its own
        std::string iconName;
    };
    static IconData getIconData(base::Hash id);

    void setup(base::Hash id);
    base::Hash CatId() const { return catId_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Material> goldIconMat_, energyIconMat_, gemIconMat_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> image_;
    base::Hash catId_;
};

class Handler : public ComponentEx {
public:
    enum class Mode { Hidden, Gold, Energy, Gem, Item };
    struct DefaultVisMode {
        Mode mode = Mode::Hidden;
        std::string itemId; // with Item
        void fields(engine::Fields& f);
    };

    void reset(Mode mode); // Gold, Energy or Gem
    void reset(base::Hash catalogId);

    void created() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> bodyPrefab_, body_;
    DefaultVisMode defaultVisMode_;
};
ENUM_NAMES(Handler::Mode, {"Hidden", 0}, {"Gold", 1}, {"Energy", 2}, {"Gem", 3}, {"Item", 4})

}

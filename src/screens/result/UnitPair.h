#pragma once
#include "core/ComponentEx.h"
#include "screens/result/Gauge.h"

namespace engine {
class Animator;
class ParticleSystem;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIImageEx;
class UITextEx;
}
namespace UserData {
class Unit;
}

namespace Pages::Frame::StageResult::SubPages {

// What the battle brought to a character of the party: experience, and points for the actress behind her.
class UnitPair : public ComponentEx {
public:
    using Counting = engine::Stream<engine::Unit>; // begins with the subscription, and lasts until the bar stands still

    Counting setup(TexClusterForImage::ManagerRoot* texManager, const UserData::Unit* unit, bool isPresetBattle);
    void forceEnd();
    Counting returnDefault(); // nobody
    bool IsSomebody() const { return isSetuped_; }
    void setLevel(int level, bool isMax);
    void fields(engine::Fields& f) override;

private:
    struct Rare {
        std::vector<engine::Ref<engine::Object>> rareObj_;
        void setRare(int rare);
        void fields(engine::Fields& f);
    };
    struct Levels {
        int first, max;
        bool hasConverted; // experience into energy
    };
    void begin(const Levels& levels);
    void raiseLevel(int by, const Levels& levels);
    void showPoints(const UserData::Unit& unit, int rarity, bool isPresetBattle);

    engine::Ref<engine::Object> obj_, noneObj_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    Rare rare_;
    engine::Ref<::UI::UITextEx> level_;
    engine::Colour lvMaxColor_{1, 1, 1, 1};
    engine::Ref<Gauge> expGauge_;
    engine::Ref<::UI::NumericText::CountUpFx> actPt_, currentActPt_, prevActPt_;
    engine::Ref<::UI::UIImageEx> addImage_;
    engine::Ref<engine::Animator> levelUpAnim_, apUpAnim_;
    engine::Ref<engine::Object> animaUpAnim_;
    engine::Ref<engine::ParticleSystem> expParticle_; // may be missing
    bool isSetuped_ = false, isForceEnd_ = false;
    int levelCount_ = 0;
};

}

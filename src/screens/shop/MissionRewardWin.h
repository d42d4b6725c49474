#pragma once
#include "net/webapi/records/CommonStage.h"
#include "screens/shop/RewardWin.h"
#include "ui/input/FingerInput.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace UI {
class UIGraphicPointerInsideChecker;
}
namespace engine {
class Animator;
}

namespace Common::RewardWin {

// The missions of a stage after its battle: what they bring, and what there is for all of them. Those that this battle
// has cleared light up one by one.
class MissionBody : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using Action = std::function<void()>;
    using Progress = WebApi::Decoder::CommonStageMissionProgressType;

    // `onClose` runs once, and at once where the stage has no missions.
    static void create(const std::string& titleKey, TexMngr* texRoot, Action onClose,
                       engine::RectTransform* parent = nullptr);
    using BodyBase::setup;
    void setup(TexMngr* texRoot, const std::string& titleKey, Action onClose);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Mission {
        engine::Ref<::UI::UITextEx> text;
        engine::Ref<::UI::UIImageEx> check, nonCheck;
        std::string tag; // the trigger of its effect; empty: none
        void fields(engine::Fields& f);
    };
    // What there is for all missions.
    struct Comp {
        engine::Ref<CatalogIcon::AutoHandler> icon;
        engine::Ref<::UI::NumericText::CountUpFx> amount;
        engine::Ref<::UI::UIImageEx> check;
        engine::Ref<engine::ParticleSystem> particle; // may be missing
        engine::Ref<engine::CanvasGroup> canvas;
        std::string tag;
        engine::Ref<::UI::UIButtonEx> btn;
        engine::Ref<::UI::UIGraphicPointerInsideChecker> pic;

        float elapsedTime = 0;
        bool endAnim = false, IsCleared = false, IsCurrent = false;
        base::Hash CatalogId; // 0: nothing
        int64_t Amount = 0;
        void setup(TexMngr* texRoot, const WebApi::Decoder::CommonRewardType& reward, int64_t status);
        void fields(engine::Fields& f);
    };
    void setMissionReward(int row, const Progress& mission);
    void light(int row);
    void showCompRewardDetailWin();
    void updateComp(float dt);

    engine::Ref<::UI::UITextEx> titleText_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    std::vector<Mission> missions_;
    engine::Ref<ScrollHolder> holder_;
    Comp comp_;
    engine::Ref<engine::Animator> effAnim_;
    float playEffectTime_ = 0.6f; // of the next one that lights up
    InputSystem::FingerInput fingerInput_{true};
};

}

#pragma once
#include "net/webapi/records/CommonReward.h"
#include "ui/input/FingerInput.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::CatalogIcon {
class Root;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
class UITextEx;
namespace NumericText {
class CountUpFx;
}
}

namespace Common::LoginBonusWin {

// One reward, with its amount counting up.
class RewardWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    using Rewards = WebApi::Records<WebApi::Decoder::CommonRewardType>;
    static void create(TexClusterForImage::ManagerRoot* texMngr, const Rewards& rewards, std::function<void()> onClose);
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, const Rewards& rewards, std::function<void()> onClose);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void openDetail();

    engine::Ref<::UI::UIGraphicPointerInsideChecker> pointerInsideChecker_; // of the icon
    engine::Ref<engine::RectTransform> iconRoot_;
    engine::Ref<::UI::UITextEx> name_;
    engine::Ref<::UI::NumericText::CountUpFx> amount_;
    engine::Ref<::UI::UIButtonEx> closeBtn_, iconBtn_;
    InputSystem::FingerInput fInput_{true};
    engine::Ref<CatalogIcon::Root> icon_;
    WebApi::Decoder::CommonRewardType reward_; // the one that is shown; none: nothing
};

}

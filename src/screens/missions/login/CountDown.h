#pragma once
#include "core/ComponentEx.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI::NumericText {
class Root;
}
namespace WebApi::Decoder {
class CommonCountDownType;
}
namespace engine {
class Animator;
}

namespace Common::LoginBonusWin::CountDown {

// Says how long it is until a great day, then shows what that day sends to the inbox.
class Body : public ComponentEx {
public:
    // `onClose` runs when the player has seen both, and at once where the notice can't be had.
    static void create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent,
                       const WebApi::Decoder::CommonCountDownType& countDown, std::function<void()> onClose);
    void setup(TexClusterForImage::ManagerRoot* texMngr, const WebApi::Decoder::CommonCountDownType& countDown,
               std::function<void()> onClose);
    void fields(engine::Fields& f) override;

private:
    const char* setCountDown(int64_t end); // answers what the animator is to do

    engine::Ref<::UI::NumericText::Root> date_, hour_, minute_;
    engine::Ref<engine::Animator> anim_;
    float waitShowRwdTime_ = 5;
};

}

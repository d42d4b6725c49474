#pragma once
#include "engine/Component.h"

namespace UI {
class UITextEx;
}

namespace BattleUI {

// Names the music for a while.
class BGMInfoDisp : public engine::Component {
public:
    void setTexts(const std::string& music, const std::string& album);
    void requestDisp(float delay);
    void cancelForce();

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void show(bool isShown);

    engine::Ref<UI::UITextEx> bgmName_, titleName_;
    engine::Ref<engine::Object> ground_;
    float maxDisp_ = 3, timer_ = 0, delay_ = 0;
};

}

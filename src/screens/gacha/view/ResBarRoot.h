#pragma once
#include "screens/gacha/ResourceBarPack.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView {

// What the present gacha costs, and all that share its banner.
class ResBarRoot : public ResourceBar::RootBase {
public:
    bool IsNeed2ShowLawBtn = false; // gems are among it
    void setup(const GachaManager& gachaMngr, TexClusterForImage::ManagerRoot* texMngr);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<ResourceBar::Pack> packTemplate_, body_;
};

}

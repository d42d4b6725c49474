#include "engine/widgets/Image.h"
#include "ui/covers/UniversalFader.h"

namespace Common {

// Hides what is not ready to be seen, but no tip: that is there to be read meanwhile.
class LoadingCover : public engine::Component {
public:
    void enabled() override { eachUpdate(); } // else it would flash up over the tip
    void eachUpdate() override {
        const UniversalFader::UniversalFader* tip = UniversalFader::Tips::Instance().Fader();
        if (auto* cover = get<engine::Image>()) cover->setEnabled(!tip || !tip->CurrentTarget() || tip->IsRunning());
    }
};

}
COMPONENT(Common::LoadingCover)

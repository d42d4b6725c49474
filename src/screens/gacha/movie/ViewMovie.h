#pragma once
#include "screens/gacha/movie/Movie.h"
#include "ui/input/FingerInput.h"

namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
}
namespace engine {
class Animator;
}
namespace Pages::Frame::GachaTop::SubPages::Movie {

namespace TitleFxPlane {
class Root;
}

// Presents one prize after another; the next one loads while this one plays.
class ViewMovie : public ViewBase {
public:
    using OnComplete = std::function<void(int resultIdx)>;
    void show(Main* parent, TexClusterForImage::ManagerRoot* texMngr, Stage* stage, ResultInfos results,
              OnComplete onComplete);
    void update(float dt) override;
    void sglPlayCaptureSE(); // each at most once for a prize
    void sglPlayCaptureVoice();
    void fields(engine::Fields& f) override;

private:
    int count() const { return int(results_->size()); }
    const ResultInfo& shown() const { return (*results_)[size_t(std::min(resultIdx_, count() - 1))]; }
    void loadNext(int idx);
    void advance();
    void showNext();
    void skip();

    engine::Ref<engine::Animator> uiAnim_;
    engine::Ref<::UI::UIButtonEx> skipBtn_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> fullScPIC_;
    engine::Ref<TitleFxPlane::Root> titleFxPlane_;
    InputSystem::FingerInput fInput_{false};
    bool isFirstWait_ = true, waitShowNext_ = true, isOver_ = false;
    int resultIdx_ = -1, lastPlaySeIdx_ = -1, lastPlayVoiceIdx_ = -1;
    float skipWaitTCnt_ = 0; // since the main part of the shown prize began
    OnComplete onComplete_;
};

}

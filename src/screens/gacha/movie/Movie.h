/*
 * Declares the page that presents won prizes and the base class of its two views. Main holds the
 * prize list and drives one view at a time through view_; the views get the page, the stage and
 * the list through showCore.
 */
#pragma once
#include "screens/gacha/SubPageBase.h"

namespace Common {
class LoadingMark;
}

namespace Pages::Frame::GachaTop::SubPages::Movie {

class Stage;
class ViewBase;
class ViewMovie;
class ViewResult;
namespace LoadingIcon {
class Fader;
class Handler;
}
namespace UpgFx {
class Handler;
}

// The sheet and the id select the sound, the text moves the lips. cueSheet is empty if there was
// no voice player when the prize was prepared.
struct VoiceInfo {
    std::string cueSheet, id, text;
};

// A prize, and how it is presented.
struct ResultInfo {
    GachaManager::Result::Prize prizeInfo;
    std::string stageName, bgImgName;
    VoiceInfo voiceInfo;
    std::shared_ptr<UserData::Chara> movieChara;
};
using ResultInfos = std::shared_ptr<const std::vector<ResultInfo>>;

// What the player has won: one prize after another on a stage, then all of them.
class Main : public SubPageBaseT<Main> {
public:
    class StaticParameters : public StaticParametersBase {
    public:
        std::string PrefabName() const override { return "GachaSubPageMovie"; }
        std::string Title() const override { return ""; }
    };
    // WhiteDark is the fader with the dark loading mark, WhiteIcon the fader with the icon, Icon
    // the icon alone.
    enum class Cover { WhiteDark, WhiteIcon, Icon };

    void setup(std::shared_ptr<GachaManager> gachaMngr, std::function<void()> onBack, std::function<void()> onRetry);
    const std::shared_ptr<GachaManager>& GachaMngr() const { return gachaMngr_; }
    Movie::UpgFx::Handler* UpgFx() const;

    static void playCaptureSE(base::Hash catId);
    void playCaptureVoice(const VoiceInfo& info);
    void playLdFadeOut(Cover cover);
    void playLdFadeIn();
    bool isLdFadeIsRunning() const;

    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    bool update(float dt) override;
    bool onTappedBackBtnCore() override { return false; }

private:
    void showResult(int resultIdx, std::function<void()> onBack, std::function<void()> onRetry);

    engine::Ref<Stage> stage_;
    engine::Ref<ViewMovie> viewMovie_;
    engine::Ref<ViewResult> viewResult_;
    engine::Ref<Movie::UpgFx::Handler> upgFx_;
    engine::Ref<LoadingIcon::Handler> ldFx_;
    engine::Ref<LoadingIcon::Fader> fader_;
    std::shared_ptr<GachaManager> gachaMngr_;
    ResultInfos results_;
    // Null until setup finds a prize; then viewMovie_, and viewResult_ from showResult on.
    engine::Ref<ViewBase> view_;
    std::function<void()> uncover_; // ends the cover that is shown
};

// What lies over the stage.
class ViewBase : public ComponentEx {
public:
    virtual void update(float dt) = 0;
    // A view stays hidden until showCore, which stores its parent, stage and results first and
    // activates it last.
    void created() override { object()->setActive(false); }

protected:
    void showCore(Main* parent, TexClusterForImage::ManagerRoot* texMngr, Stage* stage, ResultInfos results);

    engine::Ref<Main> parent_;
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    engine::Ref<Stage> stage_;
    ResultInfos results_;
};

}

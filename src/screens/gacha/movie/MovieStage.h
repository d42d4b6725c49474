#pragma once
#include "core/ComponentEx.h"
#include "screens/gacha/movie/Movie.h"
#include "screens/gacha/movie/MovieAvatar.h"

namespace engine {
class Animator;
class Camera;
class Renderer;
class Texture2D;
}
namespace Pages::Frame::GachaTop::SubPages::Movie {

namespace Intro {
class Root;
}

// The place where one prize is presented; the root of a template that the prize's row names.
class StageBody : public ComponentEx {
public:
    enum class AnimState { BeginWait, Main, End };
    using SetMotion = std::function<void(const std::string& motion, bool fade)>;

    float forceAvtHOfs = 0; // how much lower the camera is to stand
    AnimState CurAnimState = AnimState::BeginWait;
    base::Hash CharaId;
    void setup(engine::Texture2D* background, SetMotion setAvtMot, std::function<void()> playCapSE,
               std::function<void()> playCapVoice);
    void play(AnimState state, base::Hash charaId, bool fade);
    void play(AnimState state) { play(state, CharaId, true); }
    void skipToPrize(); // Main from where the eye has widened
    void update(float dt);
    void setAvtMdlHImd();
    void putIntoHerHand(); // what she holds, once she is there
    engine::Transform* AvatarRoot() const { return avatarRoot_; }

    // From the clips.
    void animEvPlayMotFade(const std::string& motion) { setAvtMot_(motion, true); }
    void animEvPlayMotImd(const std::string& motion) { setAvtMot_(motion, false); }
    void animEvPlayCaptureSE() { playCapSE_(); }
    void animEvPlayCaptureVoice() { playCapVoice_(); }
    void fields(engine::Fields& f) override;

private:
    float FAHORate() const; // the heights are told for one field of view
    void placeHeight(float height, float pitch);

    engine::Ref<engine::Camera> mainCamera_;
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<engine::Transform> avatarRoot_;
    engine::Ref<engine::Transform> held_; // may be missing
    engine::Ref<engine::Renderer> bgMesh_;
    engine::Ref<engine::Transform> avtMdlHRoot_; // may be missing
    float avtMdlHRate_ = 0.85f, avtMdlHFadeHL_ = 0.1f;
    SetMotion setAvtMot_;
    std::function<void()> playCapSE_, playCapVoice_;
    float curAvtMdlH_ = 0, curAvtHPos_ = 0, curAvtHRot_ = 0;
};

// Loads places and characters, and shows them. What doesn't arrive is reported, and the show goes on without it.
class Stage : public ComponentEx {
public:
    enum class AnimType { Full, IntroOnly, MainOnly, End };
    struct IntroTemplates {
        engine::Ref<Intro::Root> nmlNormal, nmlRare, acsNormal, ssnOld, ssnNormal;
        void fields(engine::Fields& f);
    };
    struct Directions {
        std::function<void()> playCapSE, playCapVoice;
        Avatar::Names motList; // the first one is how she begins
        std::string endMotName;
        ResultInfos results;
    };

    float forceAvtHOfs = 0;
    void setup(const GachaManager& gachaMngr, Directions directions);
    void load(const std::string& stageName, const std::string& bgImgName, std::shared_ptr<UserData::Chara> chara,
              std::function<void()> completion = nullptr);
    void play(AnimType type);
    void forceIntroEnd();
    void update(float dt);
    void setAvtMdlHImd();
    void playLipSync(const std::string& text);
    bool IsLoaded() const {
        return !ldStgHdl_ && avatar_ && avatar_->CurLoadingState() != Avatar::LoadingState::Loading;
    }
    bool IsPlayEnded() const; // the main part has begun, or there is none

    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    std::pair<engine::Ref<Intro::Root>, bool> chooseIntro(const GachaManager& gachaMngr) const;
    void playCore(AnimType type, bool fade);

    IntroTemplates introTemplates_;
    Directions directions_;
    std::shared_ptr<UserData::Chara> chara_;
    std::unique_ptr<Avatar> avatar_;
    engine::Ref<StageBody> body_, bodyTemplate_; // shown, and loaded for the next play
    engine::Ref<engine::Texture2D> bgTex_;
    engine::Ref<Intro::Root> intro_;
    bool withViceFx_ = false;
    engine::Serial ldStgHdl_;
};

}

#pragma once
#include "avatar/CloseUpHead.h"
#include "base/Hash.h"
#include "core/ComponentEx.h"

namespace Common::Avatar {
class AvatarBuilder;
class MirelAvatarProvider;
}
namespace UserData {
class Chara;
}

namespace Pages::Frame::Hanger {

namespace MatCtrl {
class AvatarMat;
}

// The character in the hangar. She has a common and a special motion with each of her weapons.
class Avatar : public ComponentEx {
public:
    enum class MotBindMode { Default, WepL, WepS }; // all motions, or only those with this weapon
    using CharaPtr = std::shared_ptr<UserData::Chara>;

    void load(const CharaPtr& chara, std::function<void()> onComplete); // also called when she doesn't come
    void release();
    void update(float dt);
    void changeMotion();
    void setMotBindMode(MotBindMode mode);
    void toggleArmSkAnim() { toggleSkill(true); }
    void toggleLegSkAnim() { toggleSkill(false); }
    void playOneShotGlitch();

    bool IsLoaded() const { return body_ && !ldHndl_; }
    ::Common::Avatar::MirelAvatarProvider* Provider() const; // null before the first one
    float forceGlitchRate = 0;
    bool isGlitch = false;

    void destroyed() override { release(); }
    void fields(engine::Fields& f) override;

private:
    static constexpr int MotionCount = 4, Half = MotionCount / 2;
    using Motions = std::array<std::string, MotionCount>; // long weapon: common, special; short weapon: likewise
    struct Body {
        Body();
        ~Body();
        base::Hash charaId;
        std::shared_ptr<::Common::Avatar::AvatarBuilder> builder;
        Motions motions;
        ::Common::Avatar::CloseUpHead head;
    };
    engine::Stream<engine::Unit> build(const std::shared_ptr<Body>& next, const CharaPtr& chara);
    Motions motionsOf(const UserData::Chara& chara) const;
    void place(const Body& body);
    void take(std::shared_ptr<Body> next);
    void playMotion();
    void toggleSkill(bool isArm);
    int boundIndex(int index) const;

    std::vector<std::string> defMotions_; // for the long and the short weapon
    engine::Ref<MatCtrl::AvatarMat> matCtrl_;
    std::shared_ptr<Body> body_;
    engine::Serial ldHndl_;
    int motIdx_ = 0;
    MotBindMode motBindMode_ = MotBindMode::Default;
    bool armSkAnim_ = false, legSkAnim_ = false;
};

}

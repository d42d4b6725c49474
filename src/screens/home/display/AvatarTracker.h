#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "scenario/ScenarioPlayer.h"

namespace engine {
class Camera;
class CanvasGroup;
class Image;
class Renderer;
}
namespace Common::UI::Unit {
class Octagon;
}
namespace UI {
class UITextEx;
}
namespace UI::NumericText {
class Root;
}
namespace Pages::Frame::HomeTop::CameraHUD {
class Root;
}

// What a camera marks on the screen: faces, names, parts of a body. Each mark appears anew when its part comes into
// view.
namespace Pages::Frame::HomeTop::CameraHUD::AvatarTracker {

using Avatar = std::shared_ptr<Scenario::Character::Avatar>;
using Parts = std::vector<engine::Ref<engine::Object>>; // of a figure

class TrackerBase : public ComponentEx {
public:
    bool visible = false; // wanted

    virtual bool setAvatar(const Avatar& avatar); // false: it is hers already
    virtual bool update(float dt, const Parts* parts, engine::Camera& camera);

protected:
    struct Sight {
        engine::Vector3 world;
        engine::Vector2 screen;
        engine::Camera* camera;
        bool isFirst; // it wasn't seen in the frame before
        float distance() const;
        bool isOnScreen() const;
    };
    virtual std::string TargetObjName() const = 0;
    virtual float OffsetWPosY() const { return 0; }
    virtual bool updateCore(float dt, const Sight& sight) = 0; // false: it isn't seen
    // Between two points of the screen, written only where that can be seen.
    void setCorners(engine::Vector2 low, engine::Vector2 high);
    bool isFromBehind(const Sight& sight) const;

    Avatar avatar_;
    base::Hash charaId_;
    float yOffsetScale_ = 1;
    double tCnt_ = 0; // seconds in view
    engine::Ref<engine::Transform> targetTrans_;
    engine::Vector2 lastAnchorMinNormalize_, lastAnchorMaxNormalize_;
};

// Locks on to a face.
class Head : public TrackerBase {
public:
    static constexpr float BOUNDS_GET_TLEN = 0.5f; // the face is measured so often

    void setup(float refreshOfsT) { refreshOfsT_ = refreshOfsT; }
    bool setAvatar(const Avatar& avatar) override;
    void disabled() override { lastAnchorMinNormalize_ = lastAnchorMaxNormalize_ = {}; }
    void fields(engine::Fields& f) override;

protected:
    std::string TargetObjName() const override { return "mesh_face_hom"; }
    bool updateCore(float dt, const Sight& sight) override;

private:
    void refreshDecoLblText(engine::Vector2 scPos);
    void measure(const Sight& sight);
    void animate(float dt, engine::Vector2 scPos);

    engine::Ref<engine::Image> frame0_, frame1_;
    engine::Ref<::UI::NumericText::Root> decoLbl_;
    engine::Ref<engine::Renderer> face_;
    float refreshOfsT_ = 0;
    engine::Vector2 low_, high_; // the face's corners, from its middle
};

// Unfolds a name above her.
class Name : public TrackerBase {
public:
    bool setAvatar(const Avatar& avatar) override;
    void fields(engine::Fields& f) override;

protected:
    std::string TargetObjName() const override { return "mesh_face_hom"; }
    float OffsetWPosY() const override { return 0.23f; }
    bool updateCore(float dt, const Sight& sight) override;

private:
    bool hasRoom(engine::Vector2 at) const;
    void animateLine(float t);

    std::vector<engine::Ref<Common::UI::Unit::Octagon>> bg_;
    std::vector<engine::Ref<::UI::UITextEx>> nameLbl_, rubyLbl_;
    engine::Ref<engine::Image> decoLine;
    float rotX_ = -10, rotRateY_ = 52, beginTOfs_ = 0.1f;
    struct ATDecoLine {
        float t0 = 0.94f, t1 = 1.03f, t2 = 1.5f;
        void fields(engine::Fields& f);
    } atDecoLine_;
    struct ATLabel {
        float t0 = 0.71f, t1_0 = 1.01f, t1_1 = 1.11f;
        void fields(engine::Fields& f);
    } atLabel_;
    struct ATBg {
        float t0 = 0.72f, t1 = 0.96f, td01 = 0.01f;
        void fields(engine::Fields& f);
    } atBg_;
    struct ATRect {
        float t0 = 0.83f, t1 = 1.25f;
        void fields(engine::Fields& f);
    } atRect_;
    engine::Vector4 room_; // which edges it keeps off: left, bottom, right, top
    engine::Vector3
        buttons_; // how wide those above the girls are at the left and at the right, and how far down they reach
    float yOffset_ = 0;
    engine::Vector2 rectSize_;
};

// A small mark on a part of her.
class BodyNode : public TrackerBase {
public:
    float animTCnt = 0;

    void setup(std::string tgtObjName, float r, std::optional<bool> onlyFront, float shiftPosY);
    void disabled() override { lastAnchorMinNormalize_ = lastAnchorMaxNormalize_ = {}; }
    void fields(engine::Fields& f) override;

protected:
    std::string TargetObjName() const override { return tgtObjName_; }
    float OffsetWPosY() const override { return shiftPosY_; }
    bool updateCore(float dt, const Sight& sight) override;

private:
    engine::Ref<engine::CanvasGroup> gaugeCG_, markCG_;
    engine::Ref<engine::RectTransform> gaugeRT_, markRT_;
    std::string tgtObjName_;
    float r_ = 0, shiftPosY_ = 0;
    std::optional<bool> onlyFront_; // none: from every side
};

// Marks part after part.
class Body : public TrackerBase {
public:
    struct nodeInfo {
        std::string tgtName;
        bool isBackOnly = false;
        float shiftPosY = 0;
        void fields(engine::Fields& f);
    };
    void setup();
    bool setAvatar(const Avatar& avatar) override;
    bool update(float dt, const Parts* parts, engine::Camera& camera) override;
    void fields(engine::Fields& f) override;

protected:
    std::string TargetObjName() const override { return "Face_root"; }
    bool updateCore(float, const Sight& sight) override { return sight.isOnScreen(); }

private:
    engine::Ref<BodyNode> nodePrefab_;
    std::vector<nodeInfo> nodeInfos_;
    std::vector<engine::Ref<BodyNode>> nodes_;
};

// Gives a set of marks to each character, as far as there are sets.
class Root : public ComponentEx {
public:
    struct TrackerSet {
        engine::Ref<Head> head;
        engine::Ref<Name> name;
        engine::Ref<Body> body;
        void fields(engine::Fields& f);
    };
    void setup(CameraHUD::Root* parent);
    void update(float dt, engine::Camera& camera, const Scenario::ScenarioPlayer::Avatars* avatars);
    void fields(engine::Fields& f) override;

private:
    struct AvatarSet {
        Avatar body;
        std::optional<Parts> transList;
    };
    void assign(const Scenario::ScenarioPlayer::Avatars& avatars);

    engine::Ref<Name> namePrefab_;
    engine::Ref<engine::RectTransform> nameRoot_;
    std::vector<TrackerSet> trackers_;
    engine::Ref<CameraHUD::Root> parent_;
    std::vector<AvatarSet> avatarMap_;
};

}

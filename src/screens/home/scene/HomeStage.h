#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/Stream.h"
#include "scenario/stage/TheaterStage.h"
#include "scenario/view/TouchResponder.h"
#include "screens/home/scene/NodeInfo.h"

namespace engine {
class Animator;
class Collider;
class Renderer;
class Texture2D;
}
namespace Pages::Frame::HomeTop::CameraCtrl {
class Base;
}

// What the stage of home can have, beside its nodes and cameras.
namespace Scenario::Home {

class HomeStage : public PageCommon::TheaterStage {};

// A screen in the room with the picture of a banner. Where its animator has nothing but a trigger "Switch", that plays
// the change, and a clip event sets the picture; another one fades, by its flag "Visible".
class Banner : public ComponentEx {
public:
    int EventId = 0; // what a tap on it tells the script

    void setup(engine::Texture2D* tex, int eventId);
    void fade(bool fadein);
    void setColliderActive(bool active);
    void release();
    void onSetTexture(); // for clips
    void fields(engine::Fields& f) override;

private:
    bool isSwitching() const;

    engine::Ref<engine::Renderer> renderer_;
    engine::Ref<engine::Collider> collider_;
    engine::Ref<engine::Animator> anim_;
    engine::Ref<engine::Texture2D> tex_;
};

class BannerManager : public ComponentEx {
public:
    void setup(const std::string& bannerId); // the name of its picture
    void setColliderActive(bool active);     // whether touches reach the boards
    void release();
    void fields(engine::Fields& f) override;

private:
    engine::Stream<engine::Unit> load(const std::string& name);
    void fade(bool isIn);

    std::vector<engine::Ref<Banner>> bannerList_;
    std::unordered_map<base::Hash, engine::Ref<engine::Texture2D>> cache_;
    std::string shown_; // or on its way
    engine::Serial loadDisp_;
};

// Moves parts of the room, and shows others, while a guest from another story is there.
class CollaboNodeManager : public ComponentEx {
public:
    struct Info {
        struct Node {
            engine::Ref<engine::Object> body;
            engine::Ref<engine::Transform> target;
            base::Hash bodyHash;
            bool isShift = false;
            engine::Vector3 prePos, preScale;
            engine::Quaternion preRot;

            void save();
            void reset();
            void follow();
            void fields(engine::Fields& f);
        };
        struct Vis {
            engine::Ref<engine::Object> obj;
            void fields(engine::Fields& f) { f("obj", obj); }
        };
        std::string collaboId;
        std::vector<Node> node;
        std::vector<Vis> vis;
        base::Hash collaboHash;
        void fields(engine::Fields& f);
    };

    void setup();
    void evalNode(base::Hash actressId, const NodeInfo& nodeInfo) {
        evalNode(actressId, {nodeInfo.nodeId, nodeInfo.camLookatHash});
    }
    void evalNode(base::Hash actressId, const std::vector<base::Hash>& nodeList);
    void evalVis(base::Hash actId);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<Info> info_;
};

// Brings a desk and its keyboard to where they suit whoever stands there.
class ObjectAdjustForAvatar : public ComponentEx {
public:
    struct Info {
        enum class Axis { X, Y, Z };
        engine::Ref<engine::Object> obj;
        Axis axis = Axis::Z;
        void fields(engine::Fields& f);
    };

    bool isSelf(base::Hash node);
    void setup(base::Hash exActId);
    void fields(engine::Fields& f) override;

private:
    engine::Stream<engine::Vector3> adjust(const Info& what, float to);

    engine::Ref<engine::Object> targetNode_;
    Info desk_, keyboard_;
    base::Hash nodeId_;
    engine::Serial deskMove_, keyboardMove_;
};
ENUM_NAMES(ObjectAdjustForAvatar::Info::Axis, {"X", 0}, {"Y", 1}, {"Z", 2})

class ObjectAdjustManager : public ComponentEx {
public:
    void setup(base::Hash exActId, base::Hash nodeId);
    void fields(engine::Fields& f) override { f("obj_", obj_); }

private:
    std::vector<engine::Ref<ObjectAdjustForAvatar>> obj_;
};

// Something to touch that has a camera of its own.
class HiddenCamera : public TouchResponder {
public:
    bool Activate = false;

    engine::Camera* Cam() const;
    int Index() const { return cameraIdx_; }
    void setup() { Activate = true; }
    void reset();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Pages::Frame::HomeTop::CameraCtrl::Base> cameraCtrl_;
    int cameraIdx_ = -1;
};

namespace Clock {

// A clock on the wall, with the time in Japan or that of the device.
class Analog : public ComponentEx {
public:
    static constexpr float MINUTES_TO_DEGREES = 6, HOURS_TO_DEGREES = 30;
    enum class TimeType { App, Server };
    enum class AxisType { X, Y, Z };

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void turn(engine::Object& hand, float degrees) const;

    engine::Ref<engine::Object> longHand_, shortHand_;
    TimeType time_ = TimeType::Server;
    AxisType handAxis_ = AxisType::Z;
    bool isClockwise_ = true;
};
ENUM_NAMES(Analog::TimeType, {"App", 0}, {"Server", 1})
ENUM_NAMES(Analog::AxisType, {"X", 0}, {"Y", 1}, {"Z", 2})

}

}

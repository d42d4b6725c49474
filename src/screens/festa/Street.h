#pragma once
#include "core/ComponentEx.h"
#include "engine/Subscription.h"
#include "engine/drawing/Camera.h"
#include "math/SmoothLimitedRangeMovable.h"
#include "math/SmoothLinedSampler.h"
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/CommonReward.h"
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"

namespace UI {
class UIGraphicPointerInsideChecker;
class UIImageEx;
class UITextEx;
}
namespace engine {
class Animator;
}

namespace Pages::Frame::QuestTop::SubPages::FestaTop::Bodies {

using Facilities = WebApi::Records<WebApi::Decoder::CommonFestaFacilityType>;

// Goes along a row of slots, which stand a metre apart towards -x. A finger pulls the row, and a tap tells the slot.
class BgCamera : public ComponentEx {
public:
    void setup(int slotNum, engine::Transform* row, std::function<void(int slot)> onTapped); // -1: beside all of them
    void update(float dt);
    void show(bool isShown);
    void snapTo(int slot) { snapTgt_ = float(slot); }       // glides there, unless a finger takes over
    void makeRoom(bool isNeeded) { needsRoom_ = isNeeded; } // for a panel over the lower half
    float ViewSlotIdx() const { return range_->pos; }
    int slotAt(engine::Vector2 screen) const;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Camera> camera_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> piChecker_;
    float dragShiftSpd_ = 1, posShiftSpdHL_ = 0.1f, posOverLimitMgn_ = 1, posCSETL_ = 0.1f, snapSlotHL_ = 0.2f;
    float roomHeight_ = 0.45f, height_ = 0;
    bool needsRoom_ = false;
    InputSystem::FingerInput fInput_{false};
    PMath::SmoothLinedSamplerFloat vSmplr_{5};
    std::unique_ptr<PMath::SmoothLimitedRangeMovable<float>> range_; // in slots
    int slotNum_ = 0;
    engine::Ref<engine::Transform> row_;
    std::function<void(int)> onTapped_;
    std::optional<float> snapTgt_;
};

namespace Street {

// What stands on a plot. A new level can take its time, until which there is a building site.
class Building : public ComponentEx {
public:
    void setup(int64_t releaseTime, bool isUpg);
    void playSelectAnim();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> rootIdle_, rootWait_;
    engine::Ref<engine::Animator> mainAnim_; // has the states "Upgrade" and "Select"
};

class Buildings : public ComponentEx {
public:
    void setup(const std::string& bundle, const Facilities& facilities);
    // Gives a value when it stands there, or when it is known that it doesn't come: then the old one stays.
    engine::Stream<engine::Unit> setBuilding(int slot, base::Hash id, int64_t releaseTime, bool isUpg);
    base::Hash idOf(int slot) const { return slots_.at(size_t(slot)).id; } // 0: the plot is empty
    void select(int slot);

private:
    struct Slot {
        engine::Ref<Building> body;
        base::Hash id;
    };
    static engine::Routine put(engine::Ref<Buildings> self, size_t slot, base::Hash id, int64_t releaseTime, bool isUpg,
                               engine::Observer<engine::Unit> observer);

    std::string bundle_;
    std::vector<Slot> slots_;
};

// What lies behind the street. It grows with that.
class Background : public ComponentEx {
public:
    void setup(const std::string& bundle) { bundle_ = bundle; }
    engine::Stream<engine::Unit> show(base::Hash product); // gives a value in any case

private:
    static engine::Routine load(engine::Ref<Background> self, base::Hash product,
                                engine::Observer<engine::Unit> observer);
    std::string bundle_;
    base::Hash product_;
    engine::Ref<engine::Object> body_;
};

class NamePlate : public ComponentEx {
public:
    void refresh(const WebApi::Decoder::CommonFestaFacilityType& facility, bool withTutoArrow);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIImageEx> icon_;
    engine::Ref<::UI::UITextEx> textArea_;
    engine::Ref<engine::Object> lvUpMark_, tutoArrowMark_;
    engine::Colour maxLvTextColor_, nonMaxLvTextColor_, maxLvIconColor_, nonMaxLvIconColor_;
};

// One above each plot that has a building.
class NamePlates : public ComponentEx {
public:
    void setup(int slots);
    void refresh(const Facilities& facilities);
    void update();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Camera> camera_;
    engine::Ref<Buildings> bldMngr_;
    engine::Ref<NamePlate> plateTemplate_;
    engine::Vector3 posOffset_;
    std::vector<engine::Ref<NamePlate>> elems_;
    std::optional<::UI::RectTransTransformer> rtt_;
};

}

}

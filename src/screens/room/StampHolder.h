#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/widgets/PointerEvent.h"
#include "math/SmoothLinedSampler.h"
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIGraphicPointerInsideChecker;
}

namespace Pages::Frame::BattleRoom::Chat::StampChat {

struct ElemInfo {
    base::Hash id;
    std::string spriteName;
};

class Elem : public ComponentEx {
public:
    void firstInitialize(TexClusterForImage::ManagerRoot* texMngr);
    void show(const ElemInfo& info);
    void setHeld(bool isHeld); // it shrinks under the finger, and grows back
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::RectTransform> animRoot_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> artImage_;
    bool isHeld_ = false;
    float growing_ = 1; // how far it has grown back
};

// A list without an end: behind the last stamp comes the first one again. Only those in view have an object.
class StampHolder : public ComponentEx, public engine::DragHandler {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(const ElemInfo&)> onShortTapped);
    void push(ElemInfo info) { infos_.push_back(std::move(info)); }

    void created() override;
    void eachUpdate() override;
    void drag(engine::PointerEvent&) override {} // it reads the fingers itself
    void fields(engine::Fields& f) override;

private:
    struct Shown {
        engine::Ref<Elem> elem;
        int64_t place = -1; // in the endless list
    };
    float elemWidth() const;
    int64_t placeAt(engine::Vector2 screen) const;
    const ElemInfo& infoAt(int64_t place) const;
    void followFinger(float dt);
    void refresh();

    engine::Ref<Elem> elementPrefab_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> ptrInChkr_;
    ::UI::RectTransTransformer transformer_{nullptr};
    InputSystem::FingerInput fInput_{false};
    PMath::SmoothLinedSamplerFloat speedSampler_{5};
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    std::function<void(const ElemInfo&)> onShortTapped_;
    std::vector<ElemInfo> infos_;
    std::vector<Shown> shown_;
    double pos_ = 0; // of the upper edge
    float speed_ = 0;
    std::optional<int64_t> held_; // a place
};

}

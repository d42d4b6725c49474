#pragma once
#include "base/EnumNames.h"
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Stream.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace engine {
class Animator;
}
namespace WebApi::Decoder {
class CommonAnalyzeOrderType;
}

namespace Pages::Frame::HomeTop::AnalyzeWin {

// What a dealer works on, as the server says it. Times are seconds since 1970.
struct DealerOrderModel {
    enum class DealerState { None = -1, Ready = 0, Waiting = 1, NotDeal = 9 };
    using Order = WebApi::Decoder::CommonAnalyzeOrderType;

    explicit DealerOrderModel(const Order& order);
    DealerOrderModel(std::string dealerId, int index, DealerState state, int remain)
        : OrderIndex(index), RemainCount(remain), DealerStatus(state), TraderId(std::move(dealerId)) {}
    void reset(const Order& order); // nothing for another one's
    void setState(DealerState state);

    int OrderIndex = 0, RemainCount = 0;
    DealerState DealerStatus = DealerState::None;
    std::optional<std::string> TraderId;
    int64_t ReadyAt = 0;
};

// One of the places where cubes are analysed.
class DealerInfo : public ComponentEx {
public:
    using Model = std::shared_ptr<DealerOrderModel>;
    using TexMngr = TexClusterForImage::ManagerRoot;
    using State = DealerOrderModel::DealerState;

    ::UI::UIButtonEx* Btn() const { return btn_; }
    ::UI::UIButtonEx* TimeShortBtn() const { return timeShortBtn_; }
    int Index() const { return index_; }
    base::Hash CubeUid() const { return cubeUid_; }
    State Status() const { return model_ ? model_->DealerStatus : State::None; }
    int64_t Remain() const { return model_ ? model_->ReadyAt : 0; }
    bool IsFirst = true; // it stands still until the orders are there

    void setup(int index, Model model, TexMngr* texMngr);
    void update();
    bool isEmpty() const; // it can take a cube
    void setCube(base::Hash uid);
    void releaseCube();
    void reset();
    void reset(const DealerOrderModel::Order& order);
    void halfAlphaCube();
    void startAnalyze(int position);
    void alphaCube();
    void endCharge();
    void continueCharge();
    void notStartAnalyze();
    void forceDisable();
    static std::string timerText(int64_t seconds);

    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> remain_, timer_;
    engine::Ref<::UI::UIButtonEx> btn_, timeShortBtn_;
    engine::Ref<Common::CatalogIcon::AutoHandler> cubeIcon_;
    engine::Ref<engine::Object> chargePanel_;
    engine::Ref<engine::Animator> cupsulAnim_, cubeAnim_;
    int index_ = -1;
    base::Hash cubeUid_;
    Model model_;
    engine::Serial rxHandle_;
};

// A machine opens and closes: its clips say when.
class AnalyzerSoundPlayer : public ComponentEx {
public:
    void playSE();
    void fields(engine::Fields& f) override;
};

}

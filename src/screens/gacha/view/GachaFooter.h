#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"
#include "screens/gacha/GachaManager.h"

namespace Common::ResourceIcon {
class Handler;
}
namespace UI {
class UIButtonEx;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class CanvasGroup;
}

namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {

// The buttons that draw, with what each costs. Whether the player can pay is asked after the tap.
class GachaFooter : public ComponentEx {
public:
    using CostType = GachaManager::CostType;
    using OnPlayTapped = std::function<void(CostType costType, bool isBulk)>;

    struct Button {
        engine::Ref<::UI::UIButtonEx> body; // may be missing
        std::vector<engine::Ref<::UI::UITextEx>> amountLbl;
        std::vector<engine::Ref<Common::ResourceIcon::Handler>> resIcon;
        engine::Ref<engine::Object> root1Day, rootNot1Day; // at the discount of the day, and else
        void fields(engine::Fields& f);
        void show(bool visible);
        void fill(const GachaManager::LotInfo& lot, bool isGem, bool isDiscounted);
        void setLblCol(engine::Colour colour);
    };

    void setup(std::shared_ptr<GachaManager> gachaMngr, OnPlayTapped onPlayTapped);
    void update(float dt);
    void setIsIntaractable(bool interactable);
    static int64_t getItemAmount(base::Hash id);
    void fields(engine::Fields& f) override;

private:
    void changeView(std::shared_ptr<GachaManager::GachaInfo> gacha);
    void showPromoTicket();
    void colourPrices();

    Button gemPlayBtn1_, gemPlayBtnBulk_, tktPlayBtn1_, tktPlayBtnBulk_;
    engine::Ref<::UI::NumericText::Root> tktBulkAmtLbl_; // may be missing
    engine::Ref<::UI::UIButtonEx> promoTktPlayBtn_;      // may be missing
    engine::Ref<::UI::UITextEx> promoTktExpireLbl_;
    engine::Ref<engine::CanvasGroup> rootCG_;
    float fInTLen_ = 1;
    engine::Ref<engine::RectTransform> animRoot_;
    engine::Curve fInCrvP_, fInCrvA_;
    engine::Colour validCol_ = engine::Colour::black(), invalidCol_{1, 0, 0, 1};
    std::vector<engine::Ref<engine::Object>> remainCntObj_; // the first one says that one draw is left
    engine::Ref<engine::Object> emptyObj_;                  // in place of the draws when none is left; may be missing
    std::shared_ptr<GachaManager> gachaMngr_;
    std::shared_ptr<GachaManager::GachaInfo> curGInfo_;
    float animTCnt_ = 0;
};

}

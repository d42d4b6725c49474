/*
 * Lets the player exchange an item for a costume or accessory picked from a list, with the piece
 * worn by a character on the stage. A list entry carries the piece, its price and its wearer. The
 * list keeps the chosen entry, and the screen reads the choice from there through CurSelInfo. Two
 * factory methods hand the base class this screen's own idle and model-waiting states, so the
 * base's state machine drives them.
 */
#pragma once
#include "screens/catalog/ScrollHolder_Old.h"
#include "screens/gacha/view/CategoryRoot.h"

namespace Common::ResourceIcon {
class Handler;
}
namespace UI {
class UITextEx;
namespace NumericText {
class Root;
}
}

namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {

namespace CostumeHolder {

// A costume or an accessory that can be had for something else.
struct ElemInfo : Common::CatalogHolder::ElemInfo {
    // Null for a prize that can't be worn.
    static std::shared_ptr<ElemInfo> create(const GachaManager::Elem& elem, base::Hash movieChara, float sortPriority);
    // The price is costAmt pieces of the item costId.
    base::Hash costId;
    int64_t costAmt = 0;
    std::vector<base::Hash> attachmentIds;
    std::vector<int64_t> attachmentAmt;
    std::shared_ptr<UserData::Chara> movieChara; // who wears it
    bool isAlreadyGot = false;

private:
    using Common::CatalogHolder::ElemInfo::ElemInfo;
};

class ElemAttachment : public Common::CatalogHolder::ElemAttachment {
public:
    using ShowMode = Common::CatalogHolder::ShowMode;
    void update(float dt, ShowMode showMode) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> gotMark4Smpl_, gotMark4Dtl_, selFrame_; // on an icon, on a panel
};

class ScrollHolder : public Common::CatalogHolder::ScrollHolder_Old {
public:
    using Item = std::shared_ptr<ElemInfo>;
    // Shared ownership: whoever copies the pointer keeps the entry alive, even when the list drops
    // it.
    Item SelInfo; // null: none
    void setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(bool isChanged)> onSelected);
    void push(const Item& item); // what she has comes last
    void removeAll() override;
    void autoSelectOne();

private:
    void select(const Item& item);
};

}

// An exchange: the chosen piece is worn on the stage.
class Costume : public Base {
public:
    // Three results instead of a bool, so that a caller can tell a price that can't be paid from
    // other reasons against a trade.
    enum class TradeStatus { Enable, LackCost, Invalid };
    using Item = std::shared_ptr<CostumeHolder::ElemInfo>;
    struct DetailView {
        engine::Ref<engine::CanvasGroup> rootCG;
        engine::Ref<::UI::UITextEx> nameLbl, descLbl;
        engine::Ref<::UI::NumericText::Root> costAmtLbl;
        engine::Ref<Common::ResourceIcon::Handler> costIcon;
        engine::Colour costValidCol = engine::Colour::black(), costInvalidCol{1, 0, 0, 1};
        engine::Ref<engine::Animator> withOmakeMk;
        void fields(engine::Fields& f);
    };

    void show(GachaView::Main* parent, TexManager* texMngr) override;
    void update(float dt) override;
    std::shared_ptr<UserData::Chara> FirstChara() override;
    // Returns a reference to the list's own member, so its value changes with the next selection.
    // Copy the pointer to keep one entry across a callback. It may be null, and holder_ must be
    // set before the call.
    const Item& CurSelInfo() const { return holder_->SelInfo; }
    static TradeStatus getTradeStatus(const Item& item);
    void fields(engine::Fields& f) override;

protected:
    // Replaces enter and tick of the base state; what those do there happens here only if the
    // overrides call them.
    struct SMStateIdle : StateMachine::StateIdle {
        using StateIdle::StateIdle;
        void enter() override;
        void tick() override;
    };
    struct SMStateWaitModel : StateMachine::StateWaitModel {
        using StateWaitModel::StateWaitModel;
        void enter() override;
        void tick() override;
    };
    // The caller owns the new state, which is bound to the given parent.
    std::unique_ptr<StateMachine::StateIdle> getStateIdle(StateMachine::StateCheckGacha& parent) override {
        return std::make_unique<SMStateIdle>(parent);
    }
    std::unique_ptr<StateMachine::StateWaitModel> getStateWaitModel(StateMachine::StateCheckGacha& parent) override {
        return std::make_unique<SMStateWaitModel>(parent);
    }

private:
    void refreshInfoView();
    void refreshDetView();
    void onSubmit();
    void exchange(const Item& item);

    DetailView detailView_;
    engine::Ref<CostumeHolder::ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> submitBtn_, omakeBtn_;
    engine::Ref<engine::Object> fragmentAnim_; // while the piece can be had
    std::shared_ptr<GachaManager::ExchgrInfo> lastExchInfo_;
    // Kept apart from CurSelInfo(), which can move on while a model is still loading.
    Item lastItemInfo_; // who wears it is shown, or loads
};

}

#pragma once
#include "ui/covers/LoadingMark.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/FullscreenWindow.h"

namespace Common::UI {
class TwoStateBtn;
}

// Presents that wait until the player takes them.
namespace Common::InboxWin {

namespace Holder {

struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    int64_t uniId = 0, amount = 0;
    base::Hash cId;
    std::string name, desc;
    std::optional<int64_t> expireAt; // none: never
    base::Hash CatId() const override { return cId; }
    bool isReceivable() const;
    static std::string calcName(base::Hash catId, int64_t amount);
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    void showTimer();
    engine::Ref<::UI::UITextEx> nameLbl_, descLbl_, timerLbl_;
    engine::Colour normalColor_ = engine::Colour::black(), expireColor_{1, 0, 0, 1};
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    bool LinkSel2CatIcon() const override { return false; }
};

}

// What she had already, and what it became. The same things are told once.
struct Turned {
    base::Hash from, into;
    int64_t amount = 0, value = 0;
};
std::vector<std::string> notesOf(const std::vector<Turned>& all);

class Body : public FullscreenWindow::BodyBaseT<Body, std::vector<std::shared_ptr<Holder::ElemInfo>>> {
public:
    using Present = std::shared_ptr<Holder::ElemInfo>;
    using Presents = std::vector<Present>;
    using OnTakeAny = std::function<void(Body*)>;
    static FullscreenWindow::RootFrame* show(TexClusterForImage::ManagerRoot* texMngr, OnTakeAny onTakeAny);
    int TotalAmount() const { return int(holder_->Elements().size()); }
    void receive(const Presents& presents);
    void fields(engine::Fields& f) override;

private:
    struct Outcome;
    void setup(const Presents& presents, TexClusterForImage::ManagerRoot* texMngr, OnTakeAny onTakeAny);
    void refreshAmountView();
    void onTapped(const Present& present);
    void onModeChanged(bool isOn);
    Presents selected() const;
    void take(const Presents& sent, const Outcome& outcome);

    engine::Ref<::UI::UITextEx> totalCntInfo_;
    engine::Ref<::UI::UIButtonEx> getAllBtn_, getSelBtn_;
    engine::Ref<UI::TwoStateBtn> selModeSwitch_; // on: taps select
    engine::Ref<engine::Object> nonSelModeRoot_, selModeRoot_;
    engine::Ref<Holder::ScrollHolder> holder_;
    OnTakeAny onTakeAny_;
};

}

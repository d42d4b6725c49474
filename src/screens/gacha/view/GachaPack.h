/*
 * Shows a category with several gachas, where the choice in the list and the character on the
 * stage are tracked apart. It plugs into the flow of its base class: show, update and the camera
 * shift are overridden, and two states of the base's state machine, idling and waiting for a
 * model, are replaced through factory methods. CurSelInfo gives the choice, while lastGachaInfo_
 * remembers whose character was asked for, so the two can differ while a model loads.
 */
#pragma once
#include "screens/gacha/view/CategoryRoot.h"

namespace Common::UI {
class TwoStateBtn;
}
namespace UI {
class UITextEx;
}
namespace engine {
class CanvasGroup;
}
namespace Pages::Frame::GachaTop::SubPages::Menu::Holder {
class ScrollHolder;
}

namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {

class GachaFooter;

// Several gachas: the player chooses in a list that slides in beside the stage.
class GachaPack : public Base {
public:
    struct DetailView {
        engine::Ref<::UI::UITextEx> nameLbl, descLbl;
        void fields(engine::Fields& f);
    };
    struct Holder {
        GachaPack::DetailView detailView;
        engine::Ref<Menu::Holder::ScrollHolder> holder;
        engine::Ref<engine::CanvasGroup> holderCG;
        engine::Ref<Common::UI::TwoStateBtn> openBtn;
        float openHL = 0.1f, openWidth = 100;
        engine::Ref<engine::RectTransform> shiftRoot;
        void fields(engine::Fields& f);
    };

    void show(GachaView::Main* parent, TexManager* texMngr) override;
    void update(float dt) override;
    float StageCamShift() const override { return sCamShift_; }
    std::shared_ptr<UserData::Chara> FirstChara() override;
    void fields(engine::Fields& f) override;

protected:
    struct SMStateIdle : StateMachine::StateIdle {
        using StateIdle::StateIdle;
        void enter() override;
        void tick() override;
        bool isTimeRotation_ = false;
    };
    struct SMStateWaitModel : StateMachine::StateWaitModel {
        using StateWaitModel::StateWaitModel;
        void enter() override;
        void tick() override;
    };
    // The caller owns the new state and deletes it through the base type, so StateIdle needs a
    // virtual destructor. The parent passed in is handed on unchanged, which keeps the state tied
    // to the machine that asked for it.
    std::unique_ptr<StateMachine::StateIdle> getStateIdle(StateMachine::StateCheckGacha& parent) override {
        return std::make_unique<SMStateIdle>(parent);
    }
    std::unique_ptr<StateMachine::StateWaitModel> getStateWaitModel(StateMachine::StateCheckGacha& parent) override {
        return std::make_unique<SMStateWaitModel>(parent);
    }

private:
    std::shared_ptr<GachaManager::GachaInfo> CurSelInfo() const; // null: none is chosen
    void refreshInfoView();
    void slide(float dt);

    engine::Ref<GachaFooter> footer_;
    engine::Ref<::UI::UITextEx> prizeCntLbl_;
    Holder holder_;
    engine::Ref<engine::RectTransform> loadingMk_;
    std::shared_ptr<GachaManager::GachaInfo> lastGachaInfo_; // whose character is shown, or loads
    float sCamShift_ = 0;
    bool holderVis_ = false;
};

}

#pragma once
#include "screens/home/menu/MenuBase.h"

namespace Common::AnalyzeButton {
class Body;
}

namespace Pages::Frame::HomeTop::Menu {

// The six ways from home to everything else.
class TopMenu : public MenuBase {
public:
    enum Index { Story, Multi, Party, Analyze, Gacha, MenuBtn, Count };
    struct BtnSprite {
        engine::Ref<engine::Material> story, multi, analyze, party, gacha, menu;
        engine::Ref<engine::Sprite> storyLbl, multiLbl, analyzeLbl, partyLbl, gachaLbl, menuLbl;
        void fields(engine::Fields& f);
    };
    struct SecLineBgInfo {
        engine::Ref<engine::Animator> anim;
        engine::Ref<engine::RectTransform> root, left, right;
        void fields(engine::Fields& f);
    };
    struct Entry {
        std::function<void()> onTapped;
        int alertNum = 0;
    };

    void setup(Root* parent, Button* btnPrefab, const std::array<Entry, Count>& entries);
    void setBtnAlert(int idx, int amount);
    void addBtnAlert(int idx, int amount);
    void setBtnStatChngCb(int index, std::function<void()> cb); // a slot of the analysis opens or closes
    void refreshBtnTuto();
    void onVisChanged() override { refreshBtnTuto(); }
    void fields(engine::Fields& f) override;

private:
    void tellWhatOpens() const;
    Button::Mark* mark(int idx) const;

    BtnSprite btnSprite_;
    engine::Ref<engine::RectTransform> fstBLParent_, sndBLParent_; // the second line is empty
    SecLineBgInfo sndLineBgInfo_;
    engine::Ref<Common::AnalyzeButton::Body> anaLampPrfb_, anaBtn_; // a lamp for each slot
};

}

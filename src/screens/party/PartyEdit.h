#pragma once
#include "ui/pages/InPageBlockBase.h"
#include "user/Party.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}

namespace Pages::Frame::PartyTop {

namespace PartyHolder {
class ScrollHolder;
}

// The player's parties of one kind, side by side, with buttons that lead from one to the next.
class PartyEdit : public Common::PageLayout::InPageBlockBase {
public:
    using Mode = UserData::PlayerParty::Mode;
    static constexpr float FADE_LENGTH = 125, FADE_TIME = 0.37f;

    struct Show {
        Mode partyType;
        int partyIdx;
        bool isChangablePartyIdx; // else there is only this one
        bool isFullScreen;
    };
    void setup(TexClusterForImage::ManagerRoot* texManager); // once
    void show(const Show& what, bool isImmediate, bool fadeDirSign);
    void hide(bool isImmediate, bool fadeDirSign) override;
    Mode PartyType() const { return shown_.partyType; }
    int PartyIdx() const { return shown_.partyIdx; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    float FadeInLength() const override { return FADE_LENGTH; }
    float FadeOutLength() const override { return FADE_LENGTH; }
    float FadeInTimeLength() const override { return FADE_TIME; }
    float FadeOutTimeLength() const override { return FADE_TIME; }

private:
    void setupList();
    void showNumber();

    engine::Ref<::UI::UIButtonEx> toNextButton_, toPrevButton_;
    engine::Ref<PartyHolder::ScrollHolder> holder_;
    engine::Ref<::UI::UITextEx> name_;              // which party it is; may be missing
    std::vector<engine::Ref<engine::Object>> dots_; // one for each, of which that one shines; may be missing
    bool isInitialized_ = false, active_ = false;
    Show shown_{};
    int namedIdx_ = -1;
};

// The same, ready to be put into a page or a window. What was changed is sent when it goes.
class PartyEditModule : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texClusterManager, const PartyEdit::Show& what);
    void setTabActive(bool) {}
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<PartyEdit> partyEditPrefab_, partyBlock_;
    engine::Ref<engine::RectTransform> partyBlocksRoot_;
};

}

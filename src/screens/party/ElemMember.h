/*
 * Shows one place of a party: the character, her values, her four pieces of gear and the marks of
 * a suggestion. firstInitialize() takes the texture manager and the Elem it belongs to, reset()
 * names the party and slot to show, and update() then follows changes frame by frame. Each
 * IconButton remembers which piece it shows, so a change of gear can be noticed. PartyIdx() and
 * SlotIdx() let other code find a member by its place, as the page's guide does.
 */
#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "tables/items/CatalogTableAccessor.h"

namespace Common {
class LvView;
namespace AttrIcon {
class Handler;
}
namespace AttrTextColor {
class Handler;
}
namespace CatalogIcon {
class AutoHandler;
}
namespace FestaAdvChara {
class DetailHandle;
class IconHandle;
}
namespace Helper {
class CalcCharacterParameter;
}
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UIFlipButton;
class UIGraphicPointerInsideChecker;
class UIImageEx;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace UserData {
class Arma;
class Chara;
class Unit;
}

namespace Pages::Frame::PartyTop {

class DragMoveObject;

namespace PartyHolder {

class Elem;

// A member of a party: who she is, what she is worth and what she wears. Each part of it can be tapped.
class ElemMember : public ComponentEx {
public:
    using TexManager = TexClusterForImage::ManagerRoot;
    using CharaPtr = std::shared_ptr<UserData::Chara>;
    using Picture = engine::Ref<TexClusterForImage::ImageWithTexCluster>;
    using Marker = engine::Ref<engine::Object>;

    void firstInitialize(TexManager* texClusterManager, Elem* elem);
    void reset(int partyIdx, int memberIdx, bool isFullScreen);
    void update(); // each frame
    void resetBtnAnim();
    // The place to write to comes from the arguments, not from partyIdx_ and slotIdx_, so whoever
    // is shown here can be stored in another slot or party. Being const, the call leaves this
    // object's own indices as they are.
    void saveMember(int partyIdx, int memberIdx) const; // whoever is shown here takes that place

    CharaPtr CharaData() const; // null: nobody
    int SlotIdx() const { return slotIdx_; }
    int PartyIdx() const { return partyIdx_; }
    DragMoveObject* DragMove() const { return dragMove_; }

    // Marks of a suggestion: a picture of whose piece it was, by Gear::Slots, and which of her values rise.
    void showFormerOwner(size_t slot, const CharaPtr& chara);
    void showRaised(const std::array<bool, 5>& isRaised);
    void hideMarks();

    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using Number = engine::Ref<::UI::NumericText::Root>;
    using Parameter = Common::Helper::CalcCharacterParameter;
    using Category = CatalogTableAccessor::Category;

    struct CharaButton {
        Picture image;
        engine::Ref<::UI::UIButtonEx> button;
        void fields(engine::Fields& f);
    };
    struct IconButton {
        engine::Ref<Common::CatalogIcon::AutoHandler> image;
        engine::Ref<::UI::UIButtonEx> button;
        Picture equipIcon; // whose piece this was
        // Together with uniqueId_ and arma_ these describe the piece as it was last shown, for
        // update() to compare with what she wears now. The zeros let a new button count as showing
        // nothing.
        int lv_ = 0, maxLv_ = 0;
        int64_t uniqueId_ = 0;
        base::Hash arma_; // 0: nothing is shown

        void setup(TexManager* texManager);
        void setButtonImage(const std::shared_ptr<UserData::Arma>& arma);
        bool update(Category slot, const CharaPtr& chara); // whether she wears another one, or it has become better
        void release();
        void fields(engine::Fields& f);
    };

    // Index 0 is the range weapon and index 1 the melee weapon, while the fields below are
    // declared the other way round, so loops must go by this order. The pointers lead into this
    // object and are valid only as long as it lives.
    std::array<IconButton*, 4> iconButtons() { return {&rangeWpnBtn_, &meleeWpnBtn_, &upperArmBtn_, &lowerArmBtn_}; }
    void onTapped(::UI::UIButtonEx& button, std::function<void()> action);
    // The choice comes back through onSubmit as a catalog id and not as a return value, so
    // whatever depends on it belongs in that function.
    void openSelectWindow(Category kind, std::function<void(base::Hash catId)> onSubmit);
    void praise(base::Hash weapon, Category category);
    void setCharacter();
    void setEmpty();
    void setParam(const Parameter& param);
    void setAttribute(const std::shared_ptr<UserData::Arma>& weapon, int index, bool isFar);

    CharaButton characterBtn_;
    engine::Ref<::UI::UIButtonEx> skillBtn_;
    IconButton meleeWpnBtn_, rangeWpnBtn_, upperArmBtn_, lowerArmBtn_;
    engine::Ref<::UI::UIImageEx> leaderIcon_, no2Icon_, no3Icon_;
    engine::Ref<::UI::UITextEx> nameText_;
    engine::Ref<Common::LvView> lvView_;
    Number hpText_;
    Marker sAtr_, sAtrZero_;
    Number meleeText_, meleeAtrText_;
    Marker lAtr_, lAtrZero_;
    Number rangeText_, rangeAtrText_, defText_, spdText_;
    Marker detailBase_, noData_;
    engine::Ref<DragMoveObject> dragMove_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> checker_;
    std::vector<Marker> rarityIcon_;
    engine::Ref<Common::AttrIcon::Handler> lAttrIcon_, sAttrIcon_;
    engine::Ref<Common::AttrTextColor::Handler> attrTextColor_;
    Marker multi_, capaOver_;
    engine::Ref<::UI::UIButtonEx> hangerBtn_;
    Marker strongPoint_, strongGear_, strongAttr_;
    engine::Ref<Common::FestaAdvChara::IconHandle> festaACIcon_;
    engine::Ref<Common::FestaAdvChara::DetailHandle> festaACDetail_;
    Marker lAtkNone_, sAtkNone_, aEquipNone_, lEquipNone_;
    Marker hpEffect_, latkEffect_, satkEffect_, defEffect_, spdEffect_;

    engine::Ref<Elem> elem_;
    // Not owned: the same manager is handed to every member, so it has to outlive their use of it.
    TexManager* texMngr_ = nullptr;
    std::shared_ptr<UserData::Unit> playerSetting_;
    // Both start at 0, which is also the first slot of the first party, so the values alone don't
    // tell whether a place has been given yet.
    int partyIdx_ = 0, slotIdx_ = 0;
    bool isFullScreen_ = false;
};

}
}

/*
 * Declares the three pages that deal with projects, and the rows of the list among them. Each page
 * is set up with a TexManager and a callback that gets the chosen project's id, while its
 * StaticParameters name its prefab. In the list, the holder is set up first and then gets one info
 * per project, which its rows display.
 */
#pragma once
#include "base/Hash.h"
#include "screens/missions/arbeit/ArbeitSubPage.h"
#include "ui/lists/ScrollHolder.h"

namespace Common::Arbeit::PlaceView {
class Body;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}

namespace Common::Arbeit::Window::SubPages {

using TexManager = TexClusterForImage::ManagerRoot;
using OnPrjSelect = std::function<void(base::Hash prjId)>;

std::string remainsUntil(int64_t endAt); // what a row reads of what runs, or has ended

// All projects that the player has, and the one that runs.
namespace PrjList {

namespace Holder {

// A snapshot taken in the constructor: amount, isOngoing and endAt don't follow later changes of
// the progress.
struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    explicit ElemInfo(base::Hash id);
    std::string SpriteName() const override { return spriteName_; }
    std::string SpriteABName() const override { return spriteName_; }
    base::Hash CatId() const override { return id; }

    base::Hash id;
    // 0 too for a running project that the player's own projects lack.
    int64_t amount = 0;
    bool isOngoing = false;
    std::optional<int64_t> endAt; // when the first of its tasks is done; none: nobody works on it
    // Smaller comes first in the list; 0 if the catalogue has no row.
    float SortPrio = 0;

private:
    std::string spriteName_;
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    // Needs an Info(), which update checks before it calls this.
    void refreshRemainLbl();

    engine::Ref<::UI::UITextEx> nameLbl_, descLbl_, amountLbl_, remainLbl_;
    engine::Ref<engine::Object> ongoingRoot_;
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    using Act = std::function<void(const Info&)>;
    void setup(TexManager* texManager, Act onTapped, Act onHolded);
    void push(const Info& info); // into its place; what is equal stays as it came

protected:
    void onHolding(const InputSystem::FingerInput::DraggedParam& param,
                   PageLayout::BaseHolders::InnerElemData* elem) override;

private:
    // Receives the info of a row that was held; the tap callback goes to the rows and isn't kept
    // here.
    Act onHolded_;
};

}

class Main : public SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ArbeitWin_SubPage_PrjList"; }
    };
    void setup(TexManager* texManager, OnPrjSelect onPrjSelect);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Holder::ScrollHolder> holder_;
};

}

// Asks whether the project shall begin.
namespace PrjCnf {

class Main : public SubPageBaseT<Main> {
public:
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ArbeitWin_SubPage_PrjCnf"; }
    };
    void setup(TexManager* texManager, base::Hash prjId, OnPrjSelect onSubmit);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<PlaceView::Body> place_;
    engine::Ref<::UI::UITextEx> name_, desc_;
    engine::Ref<::UI::UIButtonEx> submitBtn_;
};

}

// Asks whether it shall take the place of the one that runs.
namespace PrjChange {

class Main : public SubPageBaseT<Main> {
public:
    // Groups what one project's side shows, so that reset and fields serve both the old and the
    // new one.
    struct PrjInfoPack {
        engine::Ref<PlaceView::Body> place;
        engine::Ref<::UI::UITextEx> name, desc;
        void reset(TexManager* texManager, base::Hash prjId);
        void fields(engine::Fields& f);
    };
    struct StaticParameters : StaticParametersBase {
        std::string PrefabName() const override { return "ArbeitWin_SubPage_PrjChange"; }
    };
    void setup(TexManager* texManager, base::Hash prjId, OnPrjSelect onSubmit);
    void fields(engine::Fields& f) override;

private:
    // The first is filled with the project that runs, the second with the one asked about.
    PrjInfoPack srcPrjInfo_, dstPrjInfo_;
    engine::Ref<::UI::UIButtonEx> submitBtn_;
};

}

}

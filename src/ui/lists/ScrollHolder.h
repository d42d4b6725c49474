#pragma once
#include "base/Hash.h"
#include "ui/lists/PlaceableScrollHolder.h"
#include <typeindex>

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace Common::CatalogIcon {
class Root;
}
namespace UserData {
class Chara;
class Equip;
class Wep;
}

// The lists of all pages: rows with a picture or the icon of an item, which load while they are seen.
//
//     struct Mail : BaseHolders::ElemInfo { std::string title; };
//     class Row : public BaseHolders::Elem<Mail> { … reset … };
//     class List : public BaseHolders::RowList<Mail, Row> {};
//     list->setup(Game::TexManager(), open);
namespace Common::PageLayout::BaseHolders {

using Sub::UI::FastScrollHolder::Entry;
using Sub::UI::FastScrollHolder::InnerElemData;
using Sub::UI::FastScrollHolder::ScrollbarBase;
using Sub::UI::PlaceableScrollHolder::ElementCore;
using Sub::UI::PlaceableScrollHolder::HoldingModeType;
using Sub::UI::PlaceableScrollHolder::SlidableDirectionType;
using TexManager = TexClusterForImage::ManagerRoot;

// What a row shows.
struct ElemInfo : Sub::UI::PlaceableScrollHolder::ElemInfoBase {
    virtual std::string SpriteName() const { return ""; } // of its picture, and the bundle where that lies
    virtual std::string SpriteABName() const { return ""; }
    virtual base::Hash CatId() const { return {}; } // whose icon it has; 0: none
    virtual const UserData::Chara* CharaData4IconOV() const { return nullptr; }
    virtual const UserData::Wep* WepData4IconOV() const { return nullptr; }
    virtual const UserData::Equip* EquipData4IconOV() const { return nullptr; }
    virtual int64_t Amount4IconOV() const { return -1; } // -1: none is shown
};

class ElemCore : public ElementCore {
public:
    virtual void setVisibleImage(bool visible);
    virtual void firstInitialize(SlidableDirectionType slidableDirection, TexManager* texClusterManager);
    virtual std::string SpriteName() const; // the bound record's
    virtual std::string SpriteABName() const;
    engine::Vector3 ImageWorldPos() const;
    static void setVisibleImageCore(TexClusterForImage::ImageWithTexCluster& target, const std::string& spriteName,
                                    const std::string& spriteABName, bool visible);

    void fields(engine::Fields& f) override;

protected:
    void onFreed() override;
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& info) override;
    void update(float dt) override;
    SlidableDirectionType SlidableDirection() const override { return slidableDirection_; }
    virtual const ElemInfo* elem() const = 0; // null while it shows nothing

    engine::Ref<TexClusterForImage::ImageWithTexCluster> artImage_; // may be missing
    engine::Ref<engine::RectTransform> artImageRoot_;               // where an icon is made; may be missing
    engine::Ref<Common::CatalogIcon::Root> catalogIcon_;

private:
    void refreshSelected();
    SlidableDirectionType slidableDirection_ = SlidableDirectionType::OnlyUp;
};

// A row. T derives from ElemInfo.
template <class T>
class Elem : public Sub::UI::PlaceableScrollHolder::ElementBase<T, ElemCore> {
protected:
    const ElemInfo* elem() const override { return this->Info().get(); }
};

using Holder = Sub::UI::FastScrollHolder::HolderBase;

// What a list is set up with. What is left out gives one column from the top, that is tapped and not pinched.
template <class Info>
struct SetupParam {
    TexManager* texMngr = nullptr;
    engine::Ref<ElemCore> elementPrefab = {};
    Holder::ScrollDirectionType scrollDirection = Holder::ScrollDirectionType::Vertical;
    Holder::PivotType pivot = Holder::PivotType::Top;
    Holder::BlanckElementAlignType blankElementAlign = Holder::BlanckElementAlignType::TopXTopY;
    float defaultElemLocalScale = 1;
    float defaultElementWidth = -1; // up to 0: each row has its own
    int defaultLineCount = 1;       // rows in a line, and how many pinching gives
    float maxLineCount = 0, minLineCount = 999;
    HoldingModeType holdingMode = HoldingModeType::Select;
    SlidableDirectionType slidableDirection = SlidableDirectionType::OnlyUp;
    std::function<void(const Info&, engine::Vector3 worldPos, float scale)> onPlacingBegin = {}; // pulled out
    std::function<void(const Info&)> onHoldingBegin = {};
    std::function<void(const Info&)> onShortTapped = {};
    engine::Ref<::UI::UIGraphicPointerInsideChecker> ptrInChkr = {}; // the list's own
    Holder* holderChainNext = nullptr;
};

// How many rows the player has in a line of a list, under the list's name.
class SaveContainer {
public:
    SaveContainer(const std::type_info& infoType, const std::string& sn, int def, int min, int max);
    int LineCnt() const { return lc_; }
    void update(int lineCnt);
    void save() const;

private:
    int* cached() const; // null: it isn't kept

    std::type_index infoType_;
    std::string sn_;
    int lc_;
};

class ScrollHolderCore : public Sub::UI::PlaceableScrollHolder::HolderCore {
public:
    // Once, before anything is pushed. Line counts are remembered for each type of record.
    void setupCore(const SetupParam<Entry>& param, const std::type_info& infoType);
    bool VisibleImage() const { return visibleImage_; }
    void setVisibleImage(bool visible); // loads or drops the pictures of all rows
    void stopAllElemAnim();
    void beginFadeIn(std::optional<float> posRate);       // slides in, at that share of the way down
    bool forceTap(const void* info);                      // as if the player had tapped that record's row
    virtual bool LinkSel2CatIcon() const { return true; } // icons show which rows are selected
    virtual std::string SaveName() const = 0;             // under which the line count is kept; empty: it isn't

    ScrollDirectionType ScrollDirection() const override { return param_.scrollDirection; }
    PivotType Pivot() const override { return param_.pivot; }
    BlanckElementAlignType BlankElementAlign() const override { return param_.blankElementAlign; }
    float DefaultElemLocalScale() const override { return param_.defaultElemLocalScale; }
    float DefaultLineCount() const override { return float(param_.defaultLineCount); }
    float MaxLineCount() const override { return param_.maxLineCount; }
    float MinLineCount() const override { return param_.minLineCount; }
    float DefaultElementWidth() const override { return param_.defaultElementWidth; }
    float AdditionalOffsetPos() const override { return additionalOffsetPos_; }
    ::UI::UIGraphicPointerInsideChecker* PtrInChkr() const override;
    Sub::UI::FastScrollHolder::ElemBaseInnerTrick* ElemObjTemplate() const override { return param_.elementPrefab; }

    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    virtual void onTappedCore(InnerElemData* elem);
    void onTapped(const InputSystem::FingerInput::TappedParam& param, InnerElemData* elem) override;
    void onHoldingBegin(InnerElemData* elem) override;
    void onPlacingBegin(ElementCore& elem, const Entry& info) override;
    void elementFirstInitializerBody(Sub::UI::FastScrollHolder::ElemBaseInnerTrick& elem) override;

private:
    void slideIn();

    engine::Ref<engine::Object> emptyMark_; // shown while there is no row; may be missing
    SetupParam<Entry> param_;
    std::optional<SaveContainer> saveContainer_;
    float additionalOffsetPos_ = 0, slideInTime_ = -1;
    bool visibleImage_ = true;
};

template <class T, class Core = ScrollHolderCore>
class ScrollHolder : public Sub::UI::PlaceableScrollHolder::HolderBase<T, Core> {
public:
    using Info = std::shared_ptr<T>;
    using Param = SetupParam<Info>;
    void setupCore(const Param& p) {
        ScrollHolderCore::setupCore({p.texMngr, p.elementPrefab, p.scrollDirection, p.pivot, p.blankElementAlign,
                                     p.defaultElemLocalScale, p.defaultElementWidth, p.defaultLineCount, p.maxLineCount,
                                     p.minLineCount, p.holdingMode, p.slidableDirection, untyped(p.onPlacingBegin),
                                     untyped(p.onHoldingBegin), untyped(p.onShortTapped), p.ptrInChkr,
                                     p.holderChainNext},
                                    typeid(T));
    }
    bool forceTap(const Info& info) { return ScrollHolderCore::forceTap(info.get()); }

private:
    template <class... More>
    static std::function<void(const Entry&, More...)> untyped(const std::function<void(const Info&, More...)>& f) {
        if (!f) return {};
        return [f](const Entry& entry, More... more) { f(std::static_pointer_cast<T>(entry), more...); };
    }
};

// With one scrollbar, and with a name in its template under which the player's line count is kept.
template <class T>
class ScrollHolderSingle : public ScrollHolder<T> {
public:
    ScrollbarBase* Scrollbar() const override { return scrollbar_; }
    bool IsToggleVisScrollbarHandleOnly() const override { return isToggleVisScrollbarHandleOnly_; }
    std::string SaveName() const override { return saveName_; }
    void fields(engine::Fields& f) override {
        ScrollHolder<T>::fields(f);
        f("scrollbar_", scrollbar_);
        f("isToggleVisScrollbarHandleOnly_", isToggleVisScrollbarHandleOnly_);
        f("saveName_", saveName_);
    }

private:
    engine::Ref<ScrollbarBase> scrollbar_;
    bool isToggleVisScrollbarHandleOnly_ = true;
    std::string saveName_;
};

// One row in a line. Their template stands in the list's own, in a field of one of these names.
inline constexpr char ElementTemplate[] = "elementTemplate_", ElementTmpl[] = "elementTmpl_",
                      ElementPrefab[] = "elementPrefab_", ElemTemplate[] = "elemTemplate_",
                      ElemPrefab[] = "elemPrefab_", RowField[] = "row_";
template <class T, class Row, const char* name = ElementTemplate>
class RowList : public ScrollHolderSingle<T> {
public:
    using Info = typename ScrollHolderSingle<T>::Info;
    using Param = typename ScrollHolderSingle<T>::Param;

    void setup(TexManager* texMngr, std::function<void(const Info&)> onTapped) {
        this->setupCore(rows(texMngr, std::move(onTapped)));
    }
    void push(const Info& info) { // behind those up to its `sortPriority`
        auto* before = this->lastElemData();
        while (before && this->infoOf(before)->sortPriority > info->sortPriority) before = before->PrevElem();
        this->pushAfter(before, info);
    }
    void fields(engine::Fields& f) override {
        ScrollHolderSingle<T>::fields(f);
        f(name, row_);
    }

protected:
    // For whoever wants something else beside.
    Param rows(TexManager* texMngr, std::function<void(const Info&)> onTapped = {}) const {
        return {.texMngr = texMngr,
                .elementPrefab = row_,
                .blankElementAlign = Holder::BlanckElementAlignType::BottomXBottomY,
                .slidableDirection = SlidableDirectionType::BothUpDown,
                .onShortTapped = std::move(onTapped)};
    }

    engine::Ref<Row> row_;
};

}

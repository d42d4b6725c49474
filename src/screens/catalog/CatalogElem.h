#pragma once
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/EDtlRoot.h"
#include "screens/catalog/ElemInfo.h"

// The rows of lists of the catalog.
namespace Common::CatalogHolder {

using PageLayout::BaseHolders::SlidableDirectionType;
using PageLayout::BaseHolders::TexManager;
using Sub::UI::FastScrollHolder::Entry;

class Elem;
class ElemAttachment;
enum class ShowMode { Simple = 0, Detail = 1 };

// What lists of the catalog tell their rows.
class ListLook {
public:
    virtual bool ShowNewMark() const = 0;
    virtual bool FadeEdge() const = 0; // rows fade at the ends of the list
    virtual CatalogHolder::ElemAttachment* ElemAttachment() const { return nullptr; } // a template
    virtual ShowMode CurShowMode() const { return ShowMode::Simple; }

protected:
    ~ListLook() = default;
};

// What a screen hangs on each row of its list. The list makes one for each row from a template.
class ElemAttachment : public ComponentEx {
public:
    virtual void reset(Elem* parent, const std::shared_ptr<ElemInfo>& info);
    virtual void update(float /*dt*/, ShowMode) {}
    virtual void refreshShowMode(ShowMode) {}

protected:
    engine::Ref<Elem> parent_;
    std::shared_ptr<ElemInfo> info_;
};

// What all rows have beside their icon.
struct ElemMarks {
    engine::Ref<engine::Object> InPartyLbl_;                            // may be missing
    engine::Ref<TexClusterForImage::ImageWithTexCluster> equCharaIcon_; // who wears it; may be missing
    engine::Ref<engine::CanvasGroup> rootCG_;                           // may be missing

    void bringToFront(TexManager* texMngr);
    void showParty(bool isInParty);
    void showWearer(base::Hash chara, bool visible);
    void showShare(const ListLook* list, float rate); // of the row that can be seen
    void fields(engine::Fields& f);
};

bool isMarkedNew(const ListLook* list, const ElemInfo& info);
bool markSeen(const ListLook* list, const ElemInfo& info); // false: it was seen before

// A row of ScrollHolder_Old: the icon alone, or a panel with figures while few stand in a line.
class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    base::Hash InfoId() const { return Info() ? Info()->id : base::Hash(); }
    int64_t UniId() const { return Info() ? Info()->UniId() : -1; }
    void refreshParam(); // shows the entry anew
    void refreshShowMode(bool force) { refreshShowModeCore(force, false); }
    virtual bool refreshShowModeCore(bool force, bool need2Reset);
    ElemAttachment* Attachment() const { return elemAtc_; }

    void setVisibleImage(bool visible) override;
    void firstInitialize(SlidableDirectionType slidableDirection, TexManager* texMngr) override;
    void fields(engine::Fields& f) override;

protected:
    void onTapped(const InputSystem::FingerInput::TappedParam& param) override;
    void onFreed() override;
    void setPotisionVisRate(float rate) override;
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& info) override;
    void update(float dt) override;

private:
    engine::Ref<engine::Object> defRoot_;
    engine::Ref<engine::RectTransform> defIconRoot_;
    engine::Ref<engine::Object> defNewMark_, edrNewMark_;
    EDRInst::Templates templates_;
    engine::Ref<engine::RectTransform> edrParent_;
    ElemMarks marks_;
    const ListLook* list_ = nullptr;
    TexManager* texMngr_ = nullptr;
    engine::Ref<ElemAttachment> elemAtc_;
    std::optional<ShowMode> lastShowMode_;
    EDRInst edr_;
};

// The rows of the lists below ScrollHoldersRoot, each of which has one look.
template <class Info>
class ElemBase : public PageLayout::BaseHolders::Elem<Info> {
public:
    base::Hash InfoId() const { return this->Info() ? this->Info()->id : base::Hash(); }
    virtual void refreshView() {}

    void fields(engine::Fields& f) override {
        PageLayout::BaseHolders::Elem<Info>::fields(f);
        marks_.fields(f);
    }
    void firstInitialize(SlidableDirectionType slidableDirection, TexManager* texMngr) override {
        PageLayout::BaseHolders::Elem<Info>::firstInitialize(slidableDirection, texMngr);
        texMngr_ = texMngr;
        marks_.bringToFront(texMngr);
    }

protected:
    void onFreed() override {
        PageLayout::BaseHolders::Elem<Info>::onFreed();
        marks_.showWearer({}, false);
    }
    void setPotisionVisRate(float rate) override {
        PageLayout::BaseHolders::Elem<Info>::setPotisionVisRate(rate);
        marks_.showShare(list_, rate);
    }
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& info) override {
        list_ = dynamic_cast<const ListLook*>(&parent);
        PageLayout::BaseHolders::Elem<Info>::reset(parent, info);
        this->object()->setName(this->Info()->name); // whoever looks for it finds it by that
        refreshView();
        if (this->catalogIcon_) this->catalogIcon_->isValid = this->Info()->IsValidIcon();
        marks_.showParty(this->Info()->IsInParty);
    }

    const ListLook* list_ = nullptr;
    ElemMarks marks_;
    TexManager* texMngr_ = nullptr;
};

class ElemSmpl : public ElemBase<ElemInfo> {
public:
    int64_t UniId() const { return Info() ? Info()->UniId() : -1; }
    void refreshParam(); // shows the entry anew
    void refreshView() override;
    void setVisibleImage(bool visible) override;
    void fields(engine::Fields& f) override;

protected:
    void onTapped(const InputSystem::FingerInput::TappedParam& param) override;
    engine::Ref<engine::Object> newMark_;
};

class ElemDtl : public ElemSmpl {
public:
    void refreshView() override;
    void fields(engine::Fields& f) override;

private:
    EDRInst::Templates templates_;
    engine::Ref<engine::RectTransform> edrRoot_;
    EDRInst edr_;
};

class ElemFld : public ElemBase<ElemInfoFld> {
public:
    void refreshParam() {}
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& info) override;
    engine::Ref<::UI::UITextEx> nameLbl_;
};

}

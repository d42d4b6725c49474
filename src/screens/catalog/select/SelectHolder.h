/*
 * Declares the entries and the rows for the choosing window's list. ElemInfo adds a status and
 * festa lines to the catalog's entry. The rows extend the catalog's own with a second look for
 * nobody and, in the detailed and simple ones, a FestaAdvLine that fades through those lines. An
 * entry with the empty id is what the rows show as nobody.
 */
#pragma once
#include "screens/catalog/CatStatus.h"
#include "screens/catalog/ScrollHolders.h"

namespace Common::ResourceIcon {
class Handler;
}
namespace Common::FestaAdvChara {
struct LineData;
}

// What the window that chooses a thing lists.
namespace Common::SelectCatWin::Holder {

// What a character earns more in the present festa, one line after the other. All lines on the screen change together.
class FestaAdvLine : public ComponentEx {
public:
    using Data = FestaAdvChara::LineData;
    using Datas = std::shared_ptr<const std::vector<Data>>; // null: nothing
    // A section is both fades and the rest between them: 0.15 + 1.1 + 0.15 = 1.4. Change one and
    // the others must follow, or the fade-out is cut short or runs past its end.
    static constexpr float FADE_T_LEN = 0.15f, IDLE_T_LEN = 1.1f, SECTION_T_LEN = 1.4f;
    // One switch for all rows; update() reads it anew each time, so a change shows without a
    // refresh.
    static inline bool modeVisible_g = false; // whether such lines are shown at all

    static Datas getLineDatas(base::Hash charaId);
    static float alphaAt(double time); // of a line among others
    void refresh(const Datas& datas);
    void update(); // each frame
    void fields(engine::Fields& f) override;

private:
    // rootCG_ tells whether there is anything to show, animCG_ carries the fade, so neither
    // overwrites the other's alpha.
    engine::Ref<engine::CanvasGroup> rootCG_, animCG_;
    engine::Ref<ResourceIcon::Handler> resIcon_;
    engine::Ref<::UI::UITextEx> label_;
    Datas lineDatas_;
    // The section whose icon and text are set now; -1 means none yet, and no time from 0 on yields
    // it.
    int64_t lastSecCnt_ = -1;
};

struct ElemInfo : CatalogHolder::ElemInfo {
    using Status = CatStatus::Ptr;
    explicit ElemInfo(Status status) : CatalogHolder::ElemInfo(base::Hash()), status(std::move(status)) {}
    ElemInfo(base::Hash id, int64_t amount, Status status)
        : CatalogHolder::ElemInfo(id, amount), status(std::move(status)) {}
    ElemInfo(std::shared_ptr<UserData::BaseWithLvData> data, Status status, const Gear::InUse& inUse)
        : CatalogHolder::ElemInfo(std::move(data), inUse), status(std::move(status)) {}

    static std::shared_ptr<ElemInfo> createForDetach(); // "nobody"
    static std::shared_ptr<ElemInfo> createForChara(std::shared_ptr<UserData::Chara> chara, Status status,
                                                    const Gear::InUse& inUse);
    static std::shared_ptr<ElemInfo> createForArma(std::shared_ptr<UserData::Arma> piece, Status status,
                                                   const Gear::InUse& inUse);
    static std::shared_ptr<ElemInfo> createForCostume(base::Hash id, Status status);
    static std::shared_ptr<ElemInfo> createForMemoca(base::Hash id, int64_t amount, Status status);

    bool IsValidIcon() const override { return !CatStatus::isInvalid(status); }

    Status status;
    // Filled by createForChara() alone; in entries from the other create functions it stays null,
    // and the line is not shown.
    FestaAdvLine::Datas FestaAdvLineDatas;
};

// Nobody looks different from somebody.
struct TwoLooks {
    engine::Ref<engine::Object> detachRoot_, normalRoot_;
    void show(bool isNobody);
    void fields(engine::Fields& f);
};

class ElemDtl : public CatalogHolder::ElemDtl {
public:
    void refreshView() override;
    void fields(engine::Fields& f) override;

protected:
    void update(float dt) override;

private:
    TwoLooks looks_;
    engine::Ref<FestaAdvLine> festaAdvLine_;
};

class ElemSmpl : public CatalogHolder::ElemSmpl {
public:
    void refreshView() override;
    void fields(engine::Fields& f) override;

protected:
    void update(float dt) override;

private:
    TwoLooks looks_;
    engine::Ref<FestaAdvLine> festaAdvLine_;
};

// Has no festa line, hence no update of its own.
class ElemFld : public CatalogHolder::ElemFld {
public:
    void refreshView() override;
    void fields(engine::Fields& f) override;

private:
    TwoLooks looks_;
};

}

// A list out of which one drags things to place them: what is used up leaves it.
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "gfx/textures/ManagerOfMergedTex.h"
#include "math/CRC32.h"
#include "math/NTweener.h"
#include "sound/Player.h"
#include "ui/lists/PlaceableScrollHolder.h"
#include "ui/text/UITextEx.h"
#include <algorithm>
#include <list>

namespace Sub::UI::FastScrollHolder {
ENUM_NAMES(HolderBase::ScrollDirectionType, {"Horizontal", 0}, {"Vertical", 1})
ENUM_NAMES(HolderBase::PivotType, {"Top", 0}, {"Center", 1}, {"Bottom", 2})
ENUM_NAMES(HolderBase::BlanckElementAlignType, {"TopXTopY", 0}, {"TopXBottomY", 1}, {"BottomXTopY", 2},
           {"BottomXBottomY", 3})
}

namespace Sandbox::ScrollHolderTest {

using namespace Sub::UI::PlaceableScrollHolder;
namespace Fast = Sub::UI::FastScrollHolder;

struct ElemInfo : ElemInfoBase {
    std::string PlaceableId;
    base::Hash PlaceableIdHash;
    int32_t Grade = 0, Level = 0;
    int32_t Amount = 0; // below 0: without end
    std::string SpriteName;

    ElemInfo(const std::string& id, int32_t grade, int32_t level, int32_t amount) {
        construct(id, grade, level, amount);
    }
    void construct(const std::string& id, int32_t grade, int32_t level, int32_t amount) {
        PlaceableId = SpriteName = id;
        PlaceableIdHash = PMath::CRC32::compute(id);
        Grade = grade;
        Level = level;
        Amount = amount;
    }
    void addAmount(int32_t value) {
        if (Amount < 0) return;
        Amount += value;
        if (Amount < 0) Diagnostics::Error::stop("不正な増減値");
    }
    void setAmount(int32_t value) { Amount = value; }

    // By name, then the better ones first.
    bool isBefore(const ElemInfo& other) const {
        return std::tuple(PlaceableIdHash.value, other.Grade, other.Level) <
               std::tuple(other.PlaceableIdHash.value, Grade, Level);
    }
};
using Info = std::shared_ptr<ElemInfo>;

class Elem : public ElementBase<ElemInfo> {
public:
    void fields(engine::Fields& f) override {
        ElementCore::fields(f);
        f("artImage_", artImage_);
        f("idLabel_", idLabel_);
        f("amountLabel_", amountLabel_, 0);
        f("gradeLabel_", gradeLabel_);
        f("levelLabel_", levelLabel_);
    }
    void firstInitialize(TexClusterForImage::ManagerRoot& textures) { artImage_->setup(&textures); }
    engine::Vector3 ImageWorldPos() const { return artImage_->transform()->position(); }

    void halt() override {
        ElementBase::halt();
        refreshAmountText(false);
    }

protected:
    void reset(Fast::HolderBase& parent, const Entry& info) override;
    void update(float deltaT) override {
        ElementBase::update(deltaT);
        refreshAmountText(true);
    }
    void onFreed() override {
        ElementBase::onFreed();
        artImage_->forceRelease();
    }

private:
    void refreshAmountText(bool useAnim);

    engine::Ref<TexClusterForImage::ImageWithTexCluster> artImage_;
    engine::Ref<::UI::UITextEx> idLabel_, amountLabel_, gradeLabel_, levelLabel_;
    int32_t lastAmount_ = 0;
};

void Elem::reset(Fast::HolderBase& parent, const Entry& info) {
    ElementBase::reset(parent, info);
    artImage_->forceRelease();
    if (!Info()->SpriteName.empty()) artImage_->load(Info()->SpriteName, "");
    idLabel_->setText(Info()->PlaceableId);
    gradeLabel_->setText(std::to_string(Info()->Grade));
    levelLabel_->setText(std::to_string(Info()->Level));
    refreshAmountText(false);
}

void Elem::refreshAmountText(bool useAnim) {
    if (!Info() || Info()->Amount == lastAmount_) return;
    const int32_t amount = Info()->Amount;
    if (useAnim && amount > lastAmount_) startBlink();
    if (amountLabel_) {
        amountLabel_->object()->setActive(amount >= 0);
        amountLabel_->setText(std::to_string(amount));
    }
    lastAmount_ = amount;
}

class ScrollHolder : public HolderBase<ElemInfo> {
public:
    using OnPlacing = std::function<void(const ScrollHolderTest::Info&, engine::Vector3 worldPos)>;

    void setup(OnPlacing onPlacingBegin);
    void push(const ScrollHolderTest::Info& info);
    void pushFront(const ScrollHolderTest::Info&) = delete; // the list is in order
    void pushBack(const ScrollHolderTest::Info&) = delete;
    void beginFadeIn();
    void stopAllElemAnim() {
        for (auto* each : AllActiveElemObj()) static_cast<Elem*>(each)->halt();
    }

    Fast::ElemBaseInnerTrick* ElemObjTemplate() const override { return elementPrefab_; }
    float DefaultLineCount() const override { return defaultLineCount_; }
    float MaxLineCount() const override { return maxLineCount_; }
    float DefaultElementWidth() const override { return defaultElementWidth_; }
    ScrollDirectionType ScrollDirection() const override { return scrollDirection_; }
    PivotType Pivot() const override { return pivot_; }
    BlanckElementAlignType BlankElementAlign() const override { return blankElementAlign_; }
    Fast::ScrollbarBase* Scrollbar() const override { return scrollbar_; }
    bool IsToggleVisScrollbarHandleOnly() const override { return isToggleVisScrollbarHandleOnly_; }
    float AdditionalOffsetPos() const override { return additionalOffsetPos_; }

    void fields(engine::Fields& f) override;
    void eachUpdate() override;
    void immediateGui() override { texClusterManager_->MergedTexManager()->showDebugGUI(); }
    void destroyed() override { texClusterManager_ = nullptr; }

protected:
    void elementFirstInitializerBody(Fast::ElemBaseInnerTrick& elem) override {
        HolderCore::elementFirstInitializerBody(elem);
        static_cast<Elem&>(elem).firstInitialize(*texClusterManager_);
    }
    void onPlacingBegin(ElementCore& elem, const Entry& info) override {
        HolderCore::onPlacingBegin(elem, info);
        onPlacingBegin_(std::static_pointer_cast<ElemInfo>(info), static_cast<Elem&>(elem).ImageWorldPos());
    }

private:
    static constexpr float FADE_IN_POS_LENGTH = 500, FADE_IN_TIME_LENGTH = 0.5f;
    void stepFadeIn();

    engine::Ref<Elem> elementPrefab_;
    float defaultLineCount_ = 1, maxLineCount_ = 0, defaultElementWidth_ = -1;
    ScrollDirectionType scrollDirection_ = ScrollDirectionType::Horizontal;
    PivotType pivot_ = PivotType::Bottom;
    BlanckElementAlignType blankElementAlign_ = BlanckElementAlignType::TopXTopY;
    engine::Ref<Fast::ScrollbarBase> scrollbar_;
    bool isToggleVisScrollbarHandleOnly_ = true;

    std::unique_ptr<TexClusterForImage::ManagerRoot> texClusterManager_;
    OnPlacing onPlacingBegin_;
    float fadeInTime_ = -1; // below 0: it rests
    float additionalOffsetPos_ = 0;
};

void ScrollHolder::fields(engine::Fields& f) {
    HolderCore::fields(f);
    f("elementPrefab_", elementPrefab_);
    f("defaultLineCount_", defaultLineCount_);
    f("maxLineCount_", maxLineCount_);
    f("defaultElementWidth_", defaultElementWidth_);
    f("scrollDirection_", scrollDirection_);
    f("pivot_", pivot_);
    f("blankElementAlign_", blankElementAlign_);
    f("scrollbar_", scrollbar_, 0);
    f("isToggleVisScrollbarHandleOnly_", isToggleVisScrollbarHandleOnly_);
}

void ScrollHolder::setup(OnPlacing onPlacingBegin) {
    texClusterManager_ = std::make_unique<TexClusterForImage::ManagerRoot>(
        std::make_unique<TexClusterForImage::ManagerOfMergedTex>(1024, 4, 8, 1), 355216);
    onPlacingBegin_ = std::move(onPlacingBegin);
}

void ScrollHolder::push(const ScrollHolderTest::Info& info) {
    InnerElemData* before = nullptr;
    for (InnerElemData* each = firstElemData(); each && !info->isBefore(*infoOf(each)); each = each->NextElem())
        before = each;
    pushAfter(before, info);
}

void ScrollHolder::beginFadeIn() {
    stopAllElemAnim();
    rangeMovable_->pos = rangeMovable_->Range().RangeTop();
    additionalOffsetPos_ = FADE_IN_POS_LENGTH;
    fadeInTime_ = 0;
    refreshShowElem();
}

void ScrollHolder::stepFadeIn() {
    if (fadeInTime_ < 0) return;
    fadeInTime_ += Timer::Statics::fixedDeltaT(2, false);
    const bool isOver = fadeInTime_ >= FADE_IN_TIME_LENGTH;
    additionalOffsetPos_ =
        isOver ? 0 : PMath::NTweener::easeOutQuint(FADE_IN_POS_LENGTH, 0, fadeInTime_ / FADE_IN_TIME_LENGTH);
    if (isOver) fadeInTime_ = -1;
    refreshShowElem();
}

void ScrollHolder::eachUpdate() {
    HolderCore::eachUpdate();
    stepFadeIn();
    texClusterManager_->update();
}

class TestRoot : public ComponentEx {
public:
    void fields(engine::Fields& f) override { f("scrollHolder_", scrollHolder_); }
    void started() override;
    void stopAllElemAnim() { scrollHolder_->stopAllElemAnim(); }

    // Both answer how many are left, and throw std::invalid_argument before anything has changed.
    int32_t addRecipeAmount(const std::string& id, int32_t grade, int32_t level, int32_t delta);
    int32_t addRecipeAmountCore(const Info& info, int32_t delta);

private:
    void rebuild();

    engine::Ref<ScrollHolder> scrollHolder_;
    std::list<Info> recipeInfos_;
};

void TestRoot::started() {
    engine::Time::setTargetFrameRate(60);
    Sound::Player::setup([] {});
    scrollHolder_->setup([this](const Info& info, engine::Vector3) { addRecipeAmountCore(info, -1); });
    for (int level = 0; level < 50; ++level)
        recipeInfos_.push_back(
            std::make_shared<ElemInfo>(base::format("pbd0_{0:000}_00_1", level % 28 + 4), 1, level, 1));
    rebuild();
}

void TestRoot::rebuild() {
    scrollHolder_->removeAll();
    scrollHolder_->setHoldingMode(HoldingModeType::Slide);
    for (const Info& info : recipeInfos_) scrollHolder_->push(info);
    scrollHolder_->beginFadeIn();
}

int32_t TestRoot::addRecipeAmount(const std::string& id, int32_t grade, int32_t level, int32_t delta) {
    if (delta == 0) throw std::invalid_argument("delta");
    const base::Hash hash = PMath::CRC32::compute(id);
    const auto known = std::ranges::find_if(recipeInfos_, [&](const Info& each) {
        return each->PlaceableIdHash == hash && each->Grade == grade && each->Level == level;
    });
    if (known != recipeInfos_.end()) return addRecipeAmountCore(*known, delta);
    if (delta < 0) throw std::invalid_argument("delta");
    return addRecipeAmountCore(recipeInfos_.emplace_back(std::make_shared<ElemInfo>(id, grade, level, 0)), delta);
}

int32_t TestRoot::addRecipeAmountCore(const Info& info, int32_t delta) {
    if (delta == 0) throw std::invalid_argument("delta");
    if (info->Amount < 0) return info->Amount;
    if (info->Amount + delta < 0) throw std::invalid_argument("delta");
    if (delta > 0 && !scrollHolder_->findElemData(info.get())) scrollHolder_->push(info);
    info->Amount += delta;
    if (info->Amount != 0) return info->Amount;
    const Info kept = info; // it may be the list's own
    recipeInfos_.remove(kept);
    scrollHolder_->remove(kept);
    return 0;
}

}

COMPONENT(Sandbox::ScrollHolderTest::Elem)
COMPONENT(Sandbox::ScrollHolderTest::ScrollHolder)
COMPONENT(Sandbox::ScrollHolderTest::TestRoot)

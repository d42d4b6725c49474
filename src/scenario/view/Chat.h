/*
 * Holds the parts of a chat window: the entries, the bubbles that show them, the list that reuses
 * those bubbles, and the window around it. Chat sends messages down to its ScrollHolder, and the
 * holder binds an Elem to an ElemInfo for as long as that is in view. State such as read marks and
 * finished typing therefore lives in the shared entry, while a bubble keeps only its frame in use
 * and its running routine.
 */
#pragma once
#include "scenario/view/ProgressIcon.h"
#include "scenario/view/TextSystem.h"
#include "ui/lists/FastScrollHolder.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UITextEx;
}

namespace Scenario::ImageIllust {
class ImageViewer;
}

namespace Scenario::TextSystem {

namespace ChatHolder {

namespace Lists = Sub::UI::FastScrollHolder;
using Picture = engine::Ref<TexClusterForImage::ImageWithTexCluster>;

// A message or a stamp. It remembers what bubbles forget that scroll out of the view.
struct ElemInfo {
    // The order is used as an index into Elem::frames(); a new kind needs its place in both.
    enum class Type { User, System, Partner };
    ElemInfo(Type type, base::Hash tellerId, std::string msg);
    ElemInfo(Type type, base::Hash tellerId, std::string stampId, engine::Vector2 stampSize);

    Type type;
    base::Hash tellerId;
    std::string msg, stampId;
    // Read only for stamps; text is measured instead.
    engine::Vector2 stampSize;
    // Written by Elem::playEffect and read back by Elem::reset.
    bool isAlreadyRead = false;
    // Set when typing ends or is skipped, and by ScrollHolder::pushBack for the entry that was
    // last until then.
    bool isLoadEnd = false; // nobody types any more
    // Looked up once, when the entry is made; only the partner's frame shows them.
    std::string SpriteName, TellerName;

    bool IsStamp() const { return !stampId.empty(); }
};

// A bubble, with a frame for each kind of speaker.
class Elem : public Lists::ElementBase<ElemInfo> {
public:
    struct VisAnim { // somebody types
        // With either of them missing, a bubble shows its text without typing.
        engine::Ref<engine::CanvasGroup> msgCG, loadCG;
        // Seconds that the typing sign stays before the text appears.
        float loadSec = 1;
        void show(bool isTyping) const;
        void fields(engine::Fields& f);
    };
    struct Base {
        engine::Ref<engine::RectTransform> root, bg;
        engine::Ref<::UI::UITextEx> msg;
        Picture stamp;
        VisAnim visAnim;
        // textPivot is the share of free room before the text, textMargin the sum of both sides,
        // and textMinMargin the least size of the whole background, not a margin.
        engine::Vector2 textPivot, textMargin, textMinMargin;
        void fields(engine::Fields& f);
    };
    struct Partner : Base {
        Picture icon;
        engine::Ref<::UI::UITextEx> name;
        void fields(engine::Fields& f);
    };

    void firstInitialize(TexClusterForImage::ManagerRoot* texManager);
    bool isPlayingVisAnim() const { return typing_.isRunning(); }
    void finishVisAnim();
    void playEffect(bool isRead);
    void fields(engine::Fields& f) override;

protected:
    void reset(Lists::HolderBase& parent, const Lists::Entry& info) override;
    // A height, as the list scrolls vertically; -1 when it can't be measured.
    float calcWidth() override;
    void onFreed() override;

private:
    void fit(const ElemInfo& info);
    engine::Routine type();
    // The pointers lead into this object, and so does frame_, which is taken from here.
    std::array<Base*, 3> frames() { return {&user_, &system_, &partner_}; } // by type

    Partner partner_;
    Base user_, system_;
    // The least length along the scroll direction, thus a height too.
    float minWidth_ = 100;
    std::vector<engine::Ref<engine::Object>> alreadyReadIconList_;
    // Null until the first reset, so whatever may run earlier has to check it.
    Base* frame_ = nullptr; // in use
    engine::Run typing_;
};

// Scrolls to each new bubble.
class ScrollHolder : public Lists::HolderBaseT<ElemInfo> {
public:
    // Seconds for a whole scroll to the end.
    static constexpr float SCROLL_SEC = 0.25f;

    void setup(TexClusterForImage::ManagerRoot* texManager, int elemNumMax, bool isUnique);
    // Applies the limit and the uniqueness before the entry reaches the base list.
    void pushBack(const Info& info);
    bool isPlayingVisAnim() const;
    void finishVisAnim() const;
    void playElemEffect(bool isRead) const;

    ScrollDirectionType ScrollDirection() const override { return ScrollDirectionType::Vertical; }
    PivotType Pivot() const override { return PivotType::Bottom; }
    BlanckElementAlignType BlankElementAlign() const override { return BlanckElementAlignType::TopXTopY; }
    Lists::ScrollbarBase* Scrollbar() const override { return scrollbar_; }
    Lists::ElemBaseInnerTrick* ElemObjTemplate() const override { return elem_; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    void elementFirstInitializerBody(Lists::ElemBaseInnerTrick& elem) override;

private:
    engine::Ref<Elem> elem_;
    engine::Ref<Lists::ScrollbarBase> scrollbar_;
    // Has to be set before the first element is initialized, as that passes it on to the pictures.
    TexClusterForImage::ManagerRoot* texClusterManager_ = nullptr;
    int elemNumMax_ = 2;    // up to 0: any number
    bool isUnique_ = false; // of each teller the newest alone
    // The share of the scroll time that has passed, from 0 to 1. Empty when no scroll runs; then
    // eachUpdate leaves the position alone.
    std::optional<float> scrollValue_;
};

}

// A chat between the player and somebody else.
class Chat : public Base {
public:
    struct Header {
        engine::Ref<::UI::UITextEx> name;
        ChatHolder::Picture icon;
        engine::Ref<engine::Object> onlineStatus, offlineStatus;
        void fields(engine::Fields& f);
    };

    void setup(TexClusterForImage::ManagerRoot* texManager, base::Hash userId, base::Hash partnerId, int elemNumMax,
               bool isUnique);
    void addMsg(base::Hash id, const std::string& msg) override;
    void addStamp(base::Hash id, const std::string& stamp, engine::Vector2 size) override;
    void clear() override { holder_->removeAll(); }
    void remove(int index) override;
    void removeLast() override { remove(holder_->ElemNum() - 1); }
    bool isVisAnim() const override { return holder_->isPlayingVisAnim(); }
    void endVisAnim() override { holder_->finishVisAnim(); }
    void setInputEnabled(bool enabled) override;
    void playBodyEffect(bool isOnline) override;
    void playElemEffect(bool isRead) override { holder_->playElemEffect(isRead); }
    void rateProgress(float rate) override { progressIcon_->setAutoIconProgress(rate); }
    void showProgress(bool isShown, bool isAuto) override { progressIcon_->show(isShown, isAuto); }
    void resetProgress() override { progressIcon_->reset(); }
    engine::Stream<engine::Unit> setBGTexture(base::Hash id) override;
    void fields(engine::Fields& f) override;

private:
    ChatHolder::ElemInfo::Type getElemType(base::Hash id) const;

    // Used without a check, like progressIcon_, so both have to be assigned. The parts of header_
    // and bgImage_ may be missing.
    engine::Ref<ChatHolder::ScrollHolder> holder_;
    Header header_;
    engine::Ref<ProgressIcon> progressIcon_;
    engine::Ref<ImageIllust::ImageViewer> bgImage_;
    // Messages under this id are the player's, besides those with an empty id or the fixed user
    // name.
    base::Hash userId_;
};

}

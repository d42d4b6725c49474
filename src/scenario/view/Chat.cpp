/*
 * Shows a conversation as a scrolling list of bubbles. Chat turns a speaker and a text or stamp
 * into an ElemInfo and hands it to the ScrollHolder, which drops old entries, ends running typing
 * and scrolls to the end. An Elem is lent to an entry by reset and given back by onFreed, so
 * whatever has to outlast its time in view is kept in the ElemInfo. Chat::setup comes before the
 * first message, because it brings the texture manager for the bubbles and the user id by which
 * sides are chosen.
 */
#include "scenario/view/Chat.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "math/NTweener.h"
#include "scenario/view/ImageIllust.h"
#include "scenario/view/MessageWindow.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "tables/scenario/NpcTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"

namespace Scenario::TextSystem {

COMPONENT(Chat)

using base::Hash, base::hashName;
using engine::Vector2;

// An id from the character table is first mapped to its actress id; one that isn't there is looked
// up among the NPCs as it stands.
static std::string handleIcon(Hash teller) {
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    return charas->containsKeyHash(teller)
               ? Singleton<Ex_ActressTableAccessor>::Instance()->getHandleIcon(charas->getExActressId(teller))
               : Singleton<NpcTableAccessor>::Instance()->getHandleIcon(teller);
}

static std::string handleName(Hash teller) {
    return MessageWindow::tellerName(teller, WindowSetting::TellerType::HandleName);
}

namespace ChatHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

ElemInfo::ElemInfo(Type type, Hash tellerId, std::string msg)
    : type(type),
      tellerId(tellerId),
      msg(std::move(msg)),
      SpriteName(handleIcon(tellerId)),
      TellerName(handleName(tellerId)) {}
// The message stays empty here. IsStamp goes by stampId alone, so an empty stampId would make this
// a text entry without text.
ElemInfo::ElemInfo(Type type, Hash tellerId, std::string stampId, Vector2 stampSize) : ElemInfo(type, tellerId, "") {
    this->stampId = std::move(stampId);
    this->stampSize = stampSize;
}

// --- a bubble

void Elem::VisAnim::fields(engine::Fields& f) {
    f("msgCG", msgCG);
    f("loadCG", loadCG);
    f("loadSec", loadSec);
}

void Elem::Base::fields(engine::Fields& f) {
    f("root", root);
    f("msg", msg);
    f("stamp", stamp);
    f("visAnim", visAnim);
    f("bg", bg);
    f("textPivot", textPivot);
    f("textMargin", textMargin);
    f("textMinMargin", textMinMargin);
}

void Elem::Partner::fields(engine::Fields& f) {
    Base::fields(f);
    f("icon", icon);
    f("name", name);
}

void Elem::fields(engine::Fields& f) {
    f("partner_", partner_);
    f("user_", user_);
    f("system_", system_);
    f("minWidth_", minWidth_);
    f("alreadyReadIconList", alreadyReadIconList_);
}

// The pictures of all three frames get the manager, since a reused bubble can change its kind of
// speaker with each reset.
void Elem::firstInitialize(TexClusterForImage::ManagerRoot* texManager) {
    for (Base* frame : frames())
        if (frame->stamp) frame->stamp->setup(texManager);
    if (partner_.icon) partner_.icon->setup(texManager);
}

// An empty name releases the picture. A name whose key is already loaded is left alone, so a
// bubble that gets the same picture again doesn't reload it.
static void show(const Picture& picture, const std::string& name) {
    using Image = TexClusterForImage::ImageWithTexCluster;
    if (!picture || (!name.empty() && picture->TexKey() == Image::calcKey(name, name))) return;
    name.empty() ? picture->forceRelease() : picture->load(name, name);
}

void Elem::reset(Lists::HolderBase& parent, const Lists::Entry& info) {
    const auto bubble = std::static_pointer_cast<ElemInfo>(info);
    for (const auto& mark : alreadyReadIconList_)
        if (mark) mark->setActive(bubble->isAlreadyRead);
    // The enum value is the index: User 0, System 1, Partner 2. The order in frames() has to match
    // it. fit, calcWidth and finishVisAnim work on frame_, so it is chosen before them.
    frame_ = frames()[size_t(bubble->type)];
    for (Base* frame : frames()) {
        if (frame->root) frame->root->object()->setActive(false);
        // A frame that isn't in use gives up its stamp, or a reused bubble would hold on to a
        // picture nobody sees.
        if (frame != frame_) show(frame->stamp, "");
    }
    // Sized before the base class takes the entry, so that calcWidth from there on finds the new
    // sizes and not those of the last entry.
    fit(*bubble);
    ElementBase::reset(parent, info);
    show(frame_->stamp, bubble->stampId);
    if (frame_ == &partner_) {
        show(partner_.icon, bubble->SpriteName);
        if (partner_.name) partner_.name->setText(bubble->TellerName);
    }
    if (frame_->root) frame_->root->object()->setActive(true);
    // The typing of the previous entry has to end here, or it would later mark the new one as
    // finished.
    typing_.stop();
    // Typing needs an unfinished entry, both canvas groups and an object that is active in the
    // hierarchy. In the other cases the text shows at once and the entry is marked, so scrolling
    // back to it doesn't type it again.
    if (!bubble->isLoadEnd && frame_->visAnim.msgCG && frame_->visAnim.loadCG && object()->isActiveInHierarchy())
        typing_ = start(type());
    else
        finishVisAnim();
}

void Elem::fit(const ElemInfo& info) {
    if (frame_->bg) frame_->bg->object()->setActive(!info.IsStamp());
    if (frame_->stamp) {
        frame_->stamp->object()->setActive(info.IsStamp());
        // A stamp has the size its sender gave; the layout of text below doesn't apply to it.
        if (info.IsStamp()) frame_->stamp->rectTransform()->setSize(info.stampSize);
    }
    if (info.IsStamp() || !frame_->msg || !frame_->bg) return;
    frame_->msg->setText(info.msg);
    const Vector2 text = frame_->msg->calcPreferredSize(), margin = frame_->textMargin, least = frame_->textMinMargin;
    // The margin is added once for both sides, then the least size applies. A text of 200 x 30
    // with margin 40 x 20 and least size 120 x 60 gives 240 x 60.
    const Vector2 size{std::max(text.x + margin.x, least.x), std::max(text.y + margin.y, least.y)};
    frame_->bg->setSize(size);
    // The pivot shares out the room left over: in that example 40 x 30 is free, and a pivot of
    // 0.5, 0.5 moves the text by 20, 15.
    frame_->msg->rectTransform()->setAnchoredPosition(
        {(size.x - text.x) * frame_->textPivot.x, (size.y - text.y) * frame_->textPivot.y});
}

// In this vertical list the "width" is the length along the scroll direction, thus a height. It is
// -1 as long as there is no frame with root and background.
float Elem::calcWidth() {
    if (!frame_ || !frame_->root || !frame_->bg) return -1;
    const engine::RectTransform* body =
        Info() && Info()->IsStamp() && frame_->stamp ? frame_->stamp->rectTransform() : frame_->bg.get();
    // Offsets downwards are negative, so subtracting them adds the room above the body. A body 100
    // high at -20 in a root at -10 takes 130; one 60 high would take 90 and is raised to a
    // minWidth_ of 100.
    return std::max(minWidth_, body->size().y - (frame_->root->anchoredPosition().y + body->anchoredPosition().y));
}

void Elem::VisAnim::show(bool isTyping) const {
    if (msgCG) msgCG->setAlpha(isTyping ? 0 : 1);
    if (loadCG) loadCG->setAlpha(isTyping ? 1 : 0);
}

engine::Routine Elem::type() {
    frame_->visAnim.show(true);
    co_await engine::seconds(frame_->visAnim.loadSec);
    // The handle is dropped first, so that the stop in finishVisAnim finds an empty one and not
    // the routine it is called from.
    typing_ = {};
    finishVisAnim();
}

// Can be called whether or not somebody types. Without an entry or a frame it only ends the
// routine.
void Elem::finishVisAnim() {
    typing_.stop();
    typing_ = {};
    if (!Info() || !frame_) return;
    Info()->isLoadEnd = true;
    frame_->visAnim.show(false);
}

void Elem::playEffect(bool isRead) {
    if (!Info()) return;
    for (const auto& mark : alreadyReadIconList_)
        if (mark) mark->setActive(isRead);
    // Kept in the entry as well, because reset sets the marks from there when the entry comes back
    // into view.
    Info()->isAlreadyRead = isRead;
}

// Typing is cut off without marking the entry, so one that leaves the view half typed starts over
// at its next reset, unless a newer one has arrived meanwhile.
void Elem::onFreed() {
    typing_.stop();
    for (Base* frame : frames()) show(frame->stamp, "");
    show(partner_.icon, "");
    ElementBase::onFreed();
}

// --- the list

void ScrollHolder::fields(engine::Fields& f) {
    HolderBase::fields(f);
    f("elem_", elem_);
    f("scrollbar_", scrollbar_);
}

// Only stores the values: the manager is used when an element is first initialized, the limits at
// the next pushBack.
void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texManager, int elemNumMax, bool isUnique) {
    texClusterManager_ = texManager;
    elemNumMax_ = elemNumMax;
    isUnique_ = isUnique;
}

void ScrollHolder::elementFirstInitializerBody(Lists::ElemBaseInnerTrick& elem) {
    static_cast<Elem&>(elem).firstInitialize(texClusterManager_);
}

void ScrollHolder::pushBack(const Info& info) {
    // Room is made before the new entry comes: with a limit of 2 and two entries, the oldest goes
    // and two remain afterwards.
    if (elemNumMax_ > 0 && ElemNum() >= elemNumMax_) remove(infoOf(firstElemData()));
    if (isUnique_)
        for (const Info& old : Elements())
            if (old->tellerId == info->tellerId) remove(old);
    if (const Info last = infoOf(lastElemData())) { // only the newest is still typed
        finishVisAnim();
        // finishVisAnim reaches only bubbles in view. The last entry may have been scrolled out,
        // so it is marked directly.
        last->isLoadEnd = true;
    }
    HolderBaseT::pushBack(info);
    // A scroll that is already running goes on instead of starting again at 0.
    if (!scrollValue_) scrollValue_ = 0;
}

static Elem& bubble(Lists::ElemBaseInnerTrick* elem) { return *static_cast<Elem*>(elem); }

bool ScrollHolder::isPlayingVisAnim() const {
    const auto shown = AllActiveElemObj();
    return std::any_of(shown.begin(), shown.end(), [](auto* each) { return bubble(each).isPlayingVisAnim(); });
}
void ScrollHolder::finishVisAnim() const {
    for (auto* each : AllActiveElemObj()) bubble(each).finishVisAnim();
}
void ScrollHolder::playElemEffect(bool isRead) const {
    for (auto* each : AllActiveElemObj()) bubble(each).playEffect(isRead);
}

void ScrollHolder::eachUpdate() {
    if (scrollValue_) {
        *scrollValue_ += std::min(Timer::Statics::fixedDeltaT(2, false) / SCROLL_SEC, 1.f);
        resetViewPos(PMath::NTweener::easeOutCirc(ViewPos(), 1, std::min(*scrollValue_, 1.f)));
        // The bound lies just under 1 so that rounding in the sum can't cost one more update.
        if (*scrollValue_ >= 0.9999f) scrollValue_.reset();
    }
    HolderBase::eachUpdate();
}

}

// --- the whole

void Chat::Header::fields(engine::Fields& f) {
    f("name", name);
    f("icon", icon);
    f("onlineStatus", onlineStatus);
    f("offlineStatus", offlineStatus);
}

void Chat::fields(engine::Fields& f) {
    Base::fields(f);
    f("holder_", holder_);
    f("header_", header_);
    f("progressIcon_", progressIcon_);
    f("bgImage_", bgImage_);
}

void Chat::setup(TexClusterForImage::ManagerRoot* texManager, Hash userId, Hash partnerId, int elemNumMax,
                 bool isUnique) {
    userId_ = userId;
    if (header_.name) header_.name->setText(handleName(partnerId));
    if (header_.icon) {
        // The icon is set up only once, while its picture is chosen anew for the partner of each
        // setup.
        if (!header_.icon->IsInitiaized()) header_.icon->setup(texManager);
        ChatHolder::show(header_.icon, handleIcon(partnerId));
    }
    // The partner counts as online until playBodyEffect says otherwise.
    playBodyEffect(true);
    holder_->setup(texManager, elemNumMax, isUnique);
    progressIcon_->reset();
    // The background stays hidden until setBGTexture asks for one.
    if (bgImage_) bgImage_->object()->setActive(false);
}

// An empty id, the fixed user name and the id from setup all mean the player. Whoever is neither
// the player nor the system is a partner, so an unknown id lands there too.
ChatHolder::ElemInfo::Type Chat::getElemType(Hash id) const {
    using Type = ChatHolder::ElemInfo::Type;
    if (!id.value || id == hashName(ID_USER) || id == userId_) return Type::User;
    return id == hashName(ID_SYSTEM) ? Type::System : Type::Partner;
}

void Chat::addMsg(Hash id, const std::string& msg) {
    holder_->pushBack(std::make_shared<ChatHolder::ElemInfo>(getElemType(id), id, msg));
    progressIcon_->reset();
}

void Chat::addStamp(Hash id, const std::string& stamp, Vector2 size) {
    holder_->pushBack(std::make_shared<ChatHolder::ElemInfo>(getElemType(id), id, stamp, size));
    progressIcon_->reset();
}

// An index outside the list is ignored, which also covers removeLast on an empty list, where it is
// -1.
void Chat::remove(int index) {
    if (index >= 0 && index < holder_->ElemNum()) holder_->remove(holder_->infoOf(holder_->elemDataAt(index)));
}

// Pointer checker and raycast area are switched together; the second takes the opposite value,
// since it asks whether to cut off.
void Chat::setInputEnabled(bool enabled) {
    if (InsideChecker()) InsideChecker()->setEnabled(enabled);
    if (auto* area = holder_->get<::UI::UIImageEx>()) area->setForceCutoffRaycast(!enabled);
}

void Chat::playBodyEffect(bool isOnline) {
    if (header_.onlineStatus) header_.onlineStatus->setActive(isOnline);
    if (header_.offlineStatus) header_.offlineStatus->setActive(!isOnline);
}

// Without a background image of its own the chat leaves this to the base class. Otherwise the
// image is made active before its setup starts.
engine::Stream<engine::Unit> Chat::setBGTexture(Hash id) {
    if (!bgImage_) return Base::setBGTexture(id);
    bgImage_->object()->setActive(true);
    return bgImage_->setup(id, 1, ImageIllust::Base::AdjustType::Scale);
}

}

#include "screens/tutorial/Arrow.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/widgets/Canvas.h"
#include "screens/catalog/CatalogElem.h"
#include "screens/catalog/strip/BtmCatHolder.h"
#include "sound/Player.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/OnWideScreens.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::TutorialMask {

COMPONENT(Arrow)

constexpr float ArrowLength = 130;

using engine::Ref;
using engine::Stream;
using engine::Unit;
using engine::Vector2;
using Sub::UI::FastScrollHolder::ElemBaseInnerTrick;
using TabElem = Common::UI::TabButton::Elem;
using ::UI::UIButtonEx;
using ::UI::UIFlipButton;

void Arrow::fields(engine::Fields& f) {
    f("sysBtnLsnr_", sysBtnLsnr_);
    f("rootCG_", rootCG_);
    f("top_", top_);
    f("bottom_", bottom_);
    f("left_", left_);
    f("right_", right_);
    f("text_", text_);
    f("bg_", bg_);
    f("arrow_", arrow_);
    f("btn_", btn_);
    f("mainAnim_", mainAnim_, "Panel on");
}

// --- what it can point at

void Arrow::setup(const Target& target, const Param& param) {
    if (auto* button = target.comp<UIButtonEx>()) return setup(button, param);
    if (auto* tab = target.comp<TabElem>()) return setup(tab, param);
    if (auto* row = target.comp<ElemBaseInnerTrick>()) return setup(row, param);
    giveUp("nothing that an arrow can point at: " +
           (target.GameObj() ? target.GameObj()->name() : std::string("none")));
}

// The player goes on without it.
void Arrow::giveUp(const std::string& why) {
    Diagnostics::Error::warn(why);
    rootCG_->setTakesHits(false);
    sysBtnLsnr_->setForceDisabled(true);
    hide();
}

static Stream<Unit> clicksOn(const Ref<UIButtonEx>& button) {
    return Stream<Unit>::create([button](engine::Observer<Unit> observer) {
        const int id = button->onClick.add([observer] { observer.next({}); });
        return engine::Subscription::onDispose([button, id] {
            if (button) button->onClick.remove(id);
        });
    });
}

void Arrow::setup(UIButtonEx* target, const Param& param) {
    if (!target) return giveUp("the button that an arrow points at has gone");
    const Ref<UIButtonEx> button(target);
    if (auto* flip = dynamic_cast<UIFlipButton*>(target)) btn_->mimic(*flip, animRootOf(*target->object()));
    const auto tell = [button] {
        if (button) button->forcePress();
    };
    setupCore(target->rectTransform(), param, tell, clicksOn(button));
}

void Arrow::setup(TabElem* target, const Param& param) {
    if (!target) return giveUp("the tab that an arrow points at has gone");
    const Ref<TabElem> tab(target);
    const bool tells = param.mode != Mode::BlockAndNotTellTgt;
    const auto select = [tab, tells] {
        if (!tab) return;
        Sound::Player::playSE("common_tab_tap");
        auto& row = *tab->Parent();
        const int before = std::exchange(row.selectedIndex, tab->Index());
        if (auto told = row.onChanged; told && tells) told(before, tab->Index());
    };
    btn_->onClick.add(select); // in both modes that take taps
    setupCore(target->rectTransform(), param, nullptr,
              UpdateAsObservable().where([tab](Unit) { return tab && tab->Parent()->selectedIndex == tab->Index(); }));
}

// Only rows of the catalog's lists are tapped through the arrow.
void Arrow::setup(ElemBaseInnerTrick* target, const Param& param) {
    if (!target) return giveUp("the row that an arrow points at has gone");
    const Ref<ElemBaseInnerTrick> row(target);
    btn_->mimicRoot(animRootOf(*target->object()));
    std::function<void()> tell;
    if (dynamic_cast<CatalogHolder::Elem*>(target) || dynamic_cast<CatalogHolder::ElemSmpl*>(target))
        tell = [row] {
            auto* list = row ? dynamic_cast<PageLayout::BaseHolders::ScrollHolderCore*>(row->Parent()) : nullptr;
            for (int i = 0; list && i < list->ElemNum(); ++i)
                if (auto* each = list->elemDataAt(i); each->ElemObj() == row.get()) {
                    list->forceTap(each->Info().get());
                    return;
                }
        };
    setupCore(target->rectTransform(), param, tell, Stream<Unit>::never());
}

void Arrow::setup(const std::string& desc) {
    text_->setText(Configs::getMessageStr("TUTO_MSG_" + desc));
    placeWords({0, 0}, {}, transform()->parent()->object()->rect()->size().y);
    btn_->object()->setActive(false);
    rootCG_->setTakesHits(false);
    sysBtnLsnr_->setForceDisabled(true);
    shade(false);
}

engine::RectTransform* Arrow::animRootOf(const engine::Object& target) {
    engine::Object* root = target.findPath("animRoot");
    return root ? root->rect() : nullptr;
}

// --- set-up

void Arrow::shade(bool on) {
    for (const auto& side : {top_, bottom_, left_, right_}) side->object()->setActive(on);
}

void Arrow::setupCore(engine::RectTransform* target, const Param& param, std::function<void()> tell,
                      const Stream<Unit>& finish) {
    updater_ = [this, target = Ref<engine::RectTransform>(target), hFlip = param.hFlip] {
        if (target) setPosition(*target, hFlip);
    };
    bg_->setActive(param.desc.has_value());
    text_->setText(param.desc ? Configs::getMessageStr("TUTO_MSG_" + *param.desc) : "");
    updater_();
    const bool blocks = param.mode != Mode::OnlyArrow;
    shade(blocks);
    rootCG_->setTakesHits(blocks);
    sysBtnLsnr_->setForceDisabled(!blocks);
    if (!blocks)
        finish.first().bindTo(*this).subscribe([this, onFinish = param.onFinish](Unit) {
            if (isVis_) this->finish(onFinish);
        });
    btn_->onClick.add([this, tell = param.mode == Mode::Block ? std::move(tell) : nullptr, onFinish = param.onFinish] {
        const Ref<Arrow> self(this);
        if (tell) tell();
        if (!self) return;
        btn_->setControllable(false); // once
        engine::oneFrame().bindTo(*this).subscribe([=, this](Unit) { this->finish(onFinish); });
    });
}

void Arrow::finish(const std::function<void()>& onFinish) {
    hide();
    if (const auto told = onFinish) told(); // which may destroy it
}

// --- where it points

// Of the window that it is in: the largest thing around it that doesn't fill the screen. None on a page.
static const engine::RectTransform* panelAround(const engine::RectTransform& target) {
    const auto* window = target.object()->getInParent<Sub::UI::SimpleWindow::SimpleWindow>();
    const engine::RectTransform* panel = nullptr;
    for (const engine::Transform* each = &target; window && each != window->transform(); each = each->parent())
        if (const auto* rect = each->object()->rect();
            rect && rect->size().y < 0.95f * window->rectTransform()->size().y)
            panel = rect;
    return panel;
}

void Arrow::setPosition(engine::RectTransform& target, bool hFlip) {
    const engine::Camera* camera = engine::Canvas::of(*this)->worldCamera(); // that draws the pages, too
    const auto* overlay = transform()->parent()->object()->rect();
    const Vector2 room = overlay->size(), pivot = target.pivot();
    const Vector2 size = target.size() * (target.scale().x / overlay->scale().x); // wide windows have larger buttons
    const float units = camera && camera->pixelWidth() ? room.x / float(camera->pixelWidth()) : 1;
    const Vector2 at = engine::worldToScreen(target.position(), camera) * units;
    const float left = at.x - size.x * pivot.x, right = left + size.x;
    const float bottom = at.y - size.y * pivot.y, top = bottom + size.y;

    top_->setSizeDelta({0, room.y - top});
    bottom_->setSizeDelta({0, bottom});
    for (const auto& side : {left_, right_}) side->setAnchoredPosition({0, bottom});
    left_->setSizeDelta({left - room.x, size.y});
    right_->setSizeDelta({-right, size.y});

    engine::RectTransform& button = *btn_->rectTransform();
    button.setPosition(target.position());
    button.setLocalPosition(button.localPosition() +
                            engine::Vector3(size.x * (0.5f - pivot.x), size.y * (0.5f - pivot.y), 0));
    button.setSize(size);
    const bool isBelow = hFlip ? bottom > ArrowLength : room.y - top < ArrowLength; // as wished, where it can be seen
    arrow_->setLocalScale({arrow_->localScale().x, isBelow ? 1.f : -1.f, arrow_->localScale().z});
    if (!bg_->isActive()) return;
    std::optional<Span> window;
    if (const auto* panel = panelAround(target)) {
        engine::Vector3 corners[4];
        panel->corners(corners);
        const auto heightOf = [&](const engine::Vector3& at) { return engine::worldToScreen(at, camera).y * units; };
        window = Span{heightOf(corners[0]), heightOf(corners[1])};
    }
    placeWords({isBelow ? bottom - ArrowLength : bottom, isBelow ? top : top + ArrowLength}, window, room.y);
}

// In a wide window the strip of gear and costumes stands at the right.
static bool isStripAside() {
    if (!Pages::OnWideScreens::isWide()) return false;
    const auto strips = engine::Object::findAll<UI::BtmCatHolder::Root>();
    return std::any_of(strips.begin(), strips.end(), [](const auto* strip) { return strip->Visible(); });
}

// They stand where no face is, a little below the middle, and above the strip of gear and costumes. Where the window
// lies there that the target is in, or the target with its arrow, they go below that if they fit, else above it.
void Arrow::placeWords(Span target, std::optional<Span> window, float height) {
    constexpr float gap = 24, usual = 0.47f, column = 720;
    engine::RectTransform& words = *bg_->rect();
    const float half = words.size().y / 2 + gap;
    float y = height * usual;
    const auto avoid = [&](Span thing) {
        if (y - half + 1 > thing.top || y + half - 1 < thing.bottom) return;
        const bool isBelow = thing.bottom > 2 * half || thing.bottom > height - thing.top;
        y = std::clamp(isBelow ? thing.bottom - half : thing.top + half, half, height - half);
    };
    if (window) avoid({std::min(target.bottom, window->bottom), std::max(target.top, window->top)});
    avoid(target);
    const float aside =
        !window && isStripAside() ? (transform()->parent()->object()->rect()->size().x - column) / 2 : 0;
    words.setAnchoredPosition({aside, y - height / 2});
}

// --- its end

void Arrow::hide() {
    isVis_ = false;
    mainAnim_->setFlag("Visible", false);
    btn_->setControllable(false); // a disabled one would change the look of its target
    updater_ = nullptr;
}

void Arrow::eachUpdate() {
    if (updater_) updater_();
    if (mainAnim_->current().is("Hidden")) engine::destroyNow(object());
}

}

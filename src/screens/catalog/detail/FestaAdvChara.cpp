/*
 * Finds what a character earns more of in the present festa and shows it as a mark or as lines
 * that take turns. A handle makes its body from a template at the first refresh and passes the
 * character on. The body asks hasBonusNow, which builds on linesOf, and hides itself where there
 * is no bonus. Bodies remember the character they were last given and do nothing when asked for
 * the same one again. DetailBody then slides from line to line in eachUpdate.
 */
#include "screens/catalog/detail/FestaAdvChara.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "tables/characters/Advantage_CharaTableAccessor.h"
#include "tables/festa/Festa_PointTableAccessor.h"
#include "tables/festa/Festa_ResourceTableAccessor.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Common::FestaAdvChara {

COMPONENT(IconBody)
COMPONENT(IconHandle)
COMPONENT(DetailBody)
COMPONENT(DetailHandle)

using base::Hash;

// While a quest is briefed its own list counts.
static const Advantage_CharaTableAccessor::AdvantageData* advantageOf(Hash charaId) {
    const auto table = Singleton<Advantage_CharaTableAccessor>::Instance();
    // The quest's map replaces the general one and isn't merged with it: a character who stands
    // only in the general map has no bonus during the briefing.
    const auto& map = table->QuestMap ? *table->QuestMap : table->map;
    const auto found = map.find(charaId);
    return charaId == Hash() || found == map.end() ? nullptr : &found->second;
}

// Her row is for all festas. What another one gives can't be earned now.
static bool isEarnedNow(Hash thing) {
    const Hash festa = UserStatus::Instance()->festa.Id();
    const auto& points = *Singleton<Festa_PointTableAccessor>::Instance();
    // Points are looked up first, then resources, whose festa is stored as a name and must be
    // hashed to compare. A thing in neither table belongs to no festa and counts as earned.
    if (points.containsKeyHash(thing)) return points.getFestaId(thing) == festa;
    const auto& resources = *Singleton<Festa_ResourceTableAccessor>::Instance();
    return !resources.containsKeyHash(thing) || base::hashName(resources.getFestaId(thing)) == festa;
}

bool hasBonusNow(Hash charaId) {
    // linesOf filters by festa but doesn't ask whether bonuses are to be shown now, so that is
    // checked here, and first, which saves building the lines.
    return UserStatus::Instance()->festa.needShowAdvCharaNow() && !linesOf(charaId).empty();
}

std::vector<LineData> linesOf(Hash charaId) {
    std::vector<LineData> lines;
    const auto* advantage = advantageOf(charaId);
    if (!advantage) return lines;
    // Rates come before counts. A thing that stands in both lists gets two lines.
    const auto add = [&](const auto& things, const char* message) {
        for (const auto& [id, amount] : things)
            if (isEarnedNow(id)) lines.push_back({id, base::format(Configs::getMessageStr(message), amount)});
    };
    add(advantage->addRateList, "FESTA_MSG_ADVCHR_RATE_TTL");
    add(advantage->addCntList, "FESTA_MSG_ADVCHR_CNT_TTL");
    return lines;
}

// Without a source no body is made and the call does nothing. Once made, the body is kept and
// serves later characters too.
template <class T>
static void refreshIn(engine::Ref<T>& body, const engine::Ref<T>& source, engine::Transform* place, Hash charaId) {
    if (!body && source) body = engine::instantiate(source.get(), place);
    if (body) body->refresh(charaId);
}

// --- the mark

void IconBody::refresh(Hash charaId) {
    // charaId_ is empty at first, so even a first call with id 0 gets through and hides the mark.
    if (charaId_ == charaId) return;
    charaId_ = charaId;
    object()->setActive(hasBonusNow(charaId));
}

void IconHandle::fields(engine::Fields& f) { f("bodyTmpl_", bodyTmpl_); }
void IconHandle::refresh(Hash charaId) { refreshIn(body_, bodyTmpl_, transform(), charaId); }

// --- the lines

void DetailBody::LineView::fields(engine::Fields& f) {
    f("trans", trans);
    f("rootCG", rootCG);
    f("resIcon", resIcon);
    f("label", label);
}
void DetailBody::fields(engine::Fields& f) { f("lineView_", lineView_, 2); }
void DetailHandle::fields(engine::Fields& f) { f("bodyTmpl_", bodyTmpl_); }
void DetailHandle::refresh(Hash charaId) { refreshIn(body_, bodyTmpl_, transform(), charaId); }

void DetailBody::refresh(Hash charaId) {
    if (charaId_ == charaId) return;
    charaId_ = charaId;
    lineDatas_ = hasBonusNow(charaId) ? linesOf(charaId) : std::vector<LineData>();
    object()->setActive(!lineDatas_.empty());
    // Everything after this takes indexes modulo these sizes, which mustn't be 0.
    if (lineDatas_.empty() || lineView_.empty()) return;
    curLineIdx_ = 0;
    animTCnt_ = 0;
    // Lines of the former character vanish at once instead of fading out.
    for (const LineView& view : lineView_) view.rootCG->setAlpha(0);
    showLine();
}

void DetailBody::showLine() {
    const LineView& view = lineView_[size_t(curLineIdx_) % lineView_.size()];
    const LineData& line = lineDatas_[size_t(curLineIdx_) % lineDatas_.size()];
    view.label->setText(line.text);
    view.resIcon->reset(line.resId);
    view.rootCG->setAlpha(0);
    view.trans->setAnchoredPosition({FADE_POS_DELTA, 0});
}

void DetailBody::eachUpdate() {
    if (lineDatas_.empty() || lineView_.empty()) return;
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    // The share of the remaining gap that is kept in this step, so the fade doesn't hang on the
    // frame rate. At 0.5, an alpha of 0.2 on its way to 1 becomes 0.6.
    const float rate = PMath::Statics::calcRateByHalfLife(FADE_HL, dt);
    for (size_t i = 0; i < lineView_.size(); i++) {
        const LineView& view = lineView_[i];
        const bool isCurrent = i == size_t(curLineIdx_) % lineView_.size();
        // The current line comes in from the right to 0, and the others go on to the left while
        // they fade.
        const float alpha = isCurrent ? 1 : 0, x = isCurrent ? 0 : -FADE_POS_DELTA;
        view.rootCG->setAlpha(alpha + (view.rootCG->alpha() - alpha) * rate);
        view.trans->setAnchoredPosition({x + (view.trans->anchoredPosition().x - x) * rate, 0});
    }
    animTCnt_ += dt;
    // A single line stays where it is, as it has no other to give way to.
    if (animTCnt_ <= ANIM_T_SPAN || lineDatas_.size() == 1) return;
    animTCnt_ = 0;
    curLineIdx_++;
    showLine();
}

}

/*
 * Announces a stage without a hit, either through the queue or at once beside it. The request
 * carries the counts, from which play chooses a message and fills in its numbers.
 */
#include "battle/hud/banners/UIPerfect.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "tables/quest/Stage_Reward_Perfect_Add_BonusTableAccessor.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::CutIn::UIPerfect)

namespace BattleUI::CutIn {

void UIPerfect::play(const PerfectInfo& perfect) {
    if (auto* queue = UICutInCtrl::Instance()) queue->insert(std::make_shared<Info>(perfect));
}
void UIPerfect::forcePlay(const PerfectInfo& perfect) {
    if (auto* queue = UICutInCtrl::Instance()) queue->forcePlay(std::make_shared<Info>(perfect));
}

void UIPerfect::fields(engine::Fields& f) {
    UICutInBase::fields(f);
    f("text_", text_);
}

bool UIPerfect::play(const InfoBase& info) {
    const auto* request = dynamic_cast<const Info*>(&info);
    if (!request) return false;
    const PerfectInfo& perfect = request->perfect;
    // The message picks from five numbers: with num 2, chain 0 and max 3 they are 3, 1, 3, 2 and
    // 0.
    if (text_)
        text_->setText(base::format(Configs::getMessageStr(getPerfectMessageID(perfect)), perfect.num + 1,
                                    perfect.chain + 1, perfect.max, perfect.num, perfect.chain));
    object()->setActive(true);
    return true;
}

std::string UIPerfect::getPerfectMessageID(const PerfectInfo& perfect) {
    // The general message serves as long as num is below max.
    if (perfect.max > perfect.num) return "BATTLE_MSG_ACHIEVED_PERFECT_01";
    const auto table = Singleton<Stage_Reward_Perfect_Add_BonusTableAccessor>::Instance();
    // chain counts from 0 and the rows from 1, so chain 0 reads row "1".
    std::string message = table->getReward_msg(std::to_string(perfect.chain + 1));
    if (!message.empty()) return message;
    // Past the last row with a message, the first row marked as a loop is used for every further
    // chain.
    for (const std::string& key : table->Keys())
        if (table->getLoop(key)) return table->getReward_msg(key);
    return "BATTLE_MSG_ACHIEVED_PERFECT_01"; // the row has fewer steps than when it began
}

}

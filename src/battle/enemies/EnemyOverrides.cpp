// What a stage changes in its enemies: attributes, and the looks and icons that follow from them.
#include "app/Configs.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/units/BattleParamEn.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/battle/Battle_Resist_IconsTableAccessor.h"
#include "tables/battle/EnemyattributesetTableAccessor.h"
#include "tables/battle/EnemyoverridemaskTableAccessor.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include <cmath>

using Mask = EnemyParams::OverrideAttributeMask;
using Icons = std::vector<std::string>;
using Line = Battle_Resist_IconsTableAccessor::Line;

void EnemyParams::overrideAttributeSet(EnemyParams* targetParam, base::Hash attributeSetId) {
    // An empty id means that the stage changes nothing, which isn't an error, unlike an id without
    // a row.
    if (!targetParam || attributeSetId == base::Hash()) return;
    const auto set = Singleton<EnemyattributesetTableAccessor>::Instance();
    if (!set->containsKeyHash(attributeSetId)) {
        Diagnostics::Error::stop("enemyAttributeSet has no row " + std::to_string(attributeSetId.value));
        return;
    }
    EnemyParams& to = *targetParam;
    // A set bit protects a value from the stage. Without a mask id no bit is set, so the set may
    // replace everything it gives a valid value for.
    const uint32_t mask = to.overrideMaskId == base::Hash()
                              ? 0
                              : Singleton<EnemyoverridemaskTableAccessor>::Instance()->getMaskValue(to.overrideMaskId);
    // The last argument marks a value that the row leaves open, such as 255 for an attribute or an
    // empty list of icons. What the enemy had then stays.
    const auto assign = [&](Mask keeps, auto& result, auto value, auto invalid) {
        if (!(mask & uint32_t(keeps)) && value != invalid) result = value;
    };
    const base::Hash id = attributeSetId;
    assign(Mask::Attr1st, to.attribute1st, int(set->getAttribute1st(id)), 255);
    assign(Mask::Attr2nd, to.attribute2nd, int(set->getAttribute2nd(id)), 255);
    assign(Mask::RegistIcon, to.registIcons, set->getRegistIcons(id).toArray(), Icons());
    assign(Mask::Badstatus, to.badStatusResist, set->getBadStatusResist(id), std::string());
    // From here on param must be set; this method doesn't check it.
    BattleParamEn& param = *to.param;
    assign(Mask::RegistWepShortType, param.shortWepResistType, set->getShortWepResistType(id), uint8_t());
    assign(Mask::RegistWepShort, param.shortWepResist, set->getShortWepResist(id), 0.0f);
    assign(Mask::RegistWepLongType, param.longWepResistType, set->getLongWepResistType(id), uint8_t());
    assign(Mask::RegistWepLong, param.longWepResist, set->getLongWepResist(id), 0.0f);

    const auto resists = set->getRegistAry(id);
    // The shorter list sets the limit, so neither is read past its end.
    const int count = std::min(int(param.attrResistList.size()), resists.Count());
    // The resistances use the mask's bits from 4 upwards: attribute 0 has 4, attribute 3 has 32.
    // Rounding down makes a value that lies less than 1 above a whole-numbered marker count as
    // left open, too.
    for (int attribute = 0; attribute < count; ++attribute)
        if (!(mask & 4u << attribute) && std::floor(resists[attribute]) > float(INVALID_OVERRIDE_RESIST_VALUE))
            param.attrResistList[uint8_t(attribute)] = resists[attribute];
}

// --- looks

void EnemyParams::overrideAppearance(EnemyParams* targetParams) {
    if (!targetParams) return;
    // The icons come before the return below, as enemies without a second attribute need them as
    // well. They are worked out from the resistances, so attribute sets have to be applied
    // earlier.
    overrideResistIcons(targetParams);
    EnemyParams& to = *targetParams;
    if (to.attribute2nd == Common::Attribute::Normal || to.attribute2nd == Common::Attribute::Nothing) return;
    enum Involved { Model = 1, Name = 2, Icon = 4 };
    const auto table = Singleton<EnemyparameterTableAccessor>::Instance();
    const uint8_t involved = table->getInvolveAttribute(to.enemyId); // of its own row alone
    // The number has at least two digits: 5 gives "_05", 11 gives "_11". Endings are added to the
    // present names, so a second run on the same parameters would add them twice.
    const std::string ending = (to.attribute2nd < 10 ? "_0" : "_") + std::to_string(to.attribute2nd);
    if (involved & Model && !to.model.empty()) to.model += ending;
    // The name changes only if there is a text for the key with the ending; otherwise dispName
    // stays as it was.
    if (const std::string name = involved & Name ? table->getName(to.enemyId) : ""; !name.empty())
        if (const std::string text = Configs::getMessageStr(name + ending); !text.empty()) to.dispName = text;
    if (involved & Icon && !to.icon.empty()) {
        to.icon += ending;
        to.udIcon += ending;
    }
}

// --- icons of what it is weak to and what it withstands

static void addIcon(Icons& icons, float resist, float bound, const std::string& weak, const std::string& strong) {
    // The bound itself counts on both sides. With 0.25, a resistance of 0.25 is strong, -0.25 is
    // weak and 0.1 gets no icon.
    const std::string icon = resist >= bound ? strong : resist <= -bound ? weak : "";
    if (!icon.empty()) icons.push_back(icon);
}

// Of each family only the weakest and the strongest place show.
static void addExtremes(Icons& icons, const AttributeValues& resists, int first, int last, float bound) {
    // Both searches start from 0, so only a negative value can be the weakest and only a positive
    // one the strongest. Of equal values the first wins, and -1 means that there is none.
    int lowest = -1, highest = -1;
    float low = 0, high = 0;
    for (int attribute = first; attribute <= last; ++attribute) {
        const float* value = resists.find(uint8_t(attribute));
        if (value && *value < low)
            low = *value, lowest = attribute;
        else if (value && *value > high)
            high = *value, highest = attribute;
    }
    const auto table = Singleton<Battle_Resist_IconsTableAccessor>::Instance();
    const auto iconOf = [&](const Line& line, int attribute, float value) {
        // If both of a pair hold the same value, one common icon stands for them. Asking for the
        // first of the pair is enough, since it wins a tie: with 2 and 3 both at -0.5, lowest is 2
        // and longAttr is shown.
        const auto isPair = [&](int one, int other) {
            const float* second = resists.find(uint8_t(other));
            return attribute == one && second && *second == value;
        };
        return isPair(2, 3) ? line.longAttr : isPair(0, 1) ? line.shortAttr : line.getAttr(uint8_t(attribute));
    };
    for (auto [attribute, value] : {std::pair{lowest, low}, {highest, high}}) {
        if (attribute < 0) continue;
        // The icon goes into a list of its own first, so that one already shown isn't added again.
        Icons one;
        addIcon(one, value, bound, iconOf(table->Weak(), attribute, value), iconOf(table->Resist(), attribute, value));
        if (!one.empty() && std::find(icons.begin(), icons.end(), one[0]) == icons.end()) icons.push_back(one[0]);
    }
}

void EnemyParams::overrideResistIcons(EnemyParams* targetParams) {
    if (!targetParams || !targetParams->param) return;
    const BattleParamEn& param = *targetParams->param;
    const auto defines = Singleton<DefinesTableAccessor>::Instance();
    const auto table = Singleton<Battle_Resist_IconsTableAccessor>::Instance();
    Icons icons;
    // The two families are searched apart, each with its own bound, so a strong value in one
    // doesn't hide those of the other.
    addExtremes(icons, param.attrResistList, 0, 3, defines->battleResistAttr1st);
    addExtremes(icons, param.attrResistList, 4, 11, defines->battleResistAttr2nd);
    const float bound = defines->battleResistWeapon;
    const uint8_t shortType = param.shortWepResistType, longType = param.longWepResistType;
    addIcon(icons, param.shortWepResist, bound, table->Weak().getWepS(shortType), table->Resist().getWepS(shortType));
    addIcon(icons, param.longWepResist, bound, table->Weak().getWepL(longType), table->Resist().getWepL(longType));
    // The whole list is replaced, including icons that overrideAttributeSet may have put there.
    targetParams->registIcons = std::move(icons);
}

/*
 * Turns the stored texts of an order into typed values once, so that later reads are array
 * lookups. The constructor walks the parameters that the schema lists for the order's type and
 * puts each value into the array of its kind. Names of effects, actions and lock-on interests pass
 * through prepare, which may change them or request what they name. The order is kept by pointer
 * and has to live as long as the cache.
 */
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/bullets/EffectManager.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionOrderParamTable.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/units/BattleLockonInterestService.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Attribute.h"
#include "core/EnumHelper.h"

using Key = UnitActionOrderParamKey;
using Util = UnitActionUtility;

UnitActionOrderParamCache::UnitActionOrderParamCache(UnitActionOrder& order, const Info* info)
    : order_(&order), type_(order.Type()), invoke_(order.Invoke()) {
    // A parameter that the schema doesn't list for this type is ignored even if the order has it,
    // and its slot keeps the initial value.
    for (const auto& param : UnitActionOrderParamTable::actionInfos_g()[size_t(type_)].values) {
        const std::string* given = order.getOrderParamValue(param.key);
        const std::string_view text = given ? std::string_view(*given) : std::string_view(),
                               init = param.init ? param.init : "";
        // A key numbered 203 would belong to the group 200 and go to slot 3.
        const size_t place = size_t(param.key) % 100;
        switch (Key(int(param.key) / 100 * 100)) {
        case Key::Bool: boolCaches_[place] = Util::parseStringToBool(text, Util::parseStringToBool(init, false)); break;
        case Key::Int: intCaches_[place] = Util::parseStringToInt(text, Util::parseStringToInt(init, 0)); break;
        case Key::Enum: enumCaches_[place] = Util::enumStringToInt(param.members(), text, init); break;
        case Key::Float: floatCaches_[place] = Util::parseStringToFloat(text, Util::parseStringToFloat(init, 0)); break;
        case Key::String:
            if (given) stringCaches_[place] = prepare(param.key, *given, info);
            break;
        case Key::Vector3:
            vector3Caches_[place] = Util::ParseStringToVector3(text, Util::ParseStringToVector3(init));
            break;
        case Key::AnimationCurve:
            // Made even without a text, so the getter gives null only for a curve that the order's
            // type doesn't take. Gradients work the same way.
            animationCurveCaches_[place] = std::make_shared<engine::Curve>(Util::parseStringToAnimationCurve(text));
            break;
        case Key::Color:
            colorCaches_[place] =
                Util::parseStringToColor(text, Util::parseStringToColor(init, engine::Colour::clear()));
            break;
        case Key::Gradient:
            gradientCaches_[place] = std::make_shared<engine::Gradient>(Util::parseStringToGradient(text));
            break;
        default: break;
        }
    }
}

void UnitActionOrderParamCache::wrongKey(Key key) {
    const int index = EnumHelper<Key>::indexOf(key);
    throw std::invalid_argument("key: " +
                                (index < 0 ? std::to_string(int(key)) : EnumHelper<Key>::Names()[size_t(index)]));
}

const std::string& UnitActionOrderParamCache::orEmpty(const std::optional<std::string>& text) {
    static const std::string none;
    return text ? *text : none;
}

// --- what an order needs is loaded before it runs

std::string UnitActionOrderParamCache::prepare(Key key, const std::string& text, const Info* info) const {
    if (text.empty()) return text;
    if (key == Key::EffectName) {
        std::string name = text;
        // Read from the order and not from boolCaches_, whose slot may not be filled yet, as that
        // depends on the schema's sequence. The schema's default for the flag therefore has no say
        // here.
        const std::string* byElement = order_->getOrderParamValue(Key::AttributeFlag);
        if (info && byElement && Util::parseStringToBool(*byElement, false))
            name += Common::Attribute::get2ndExtensions(info->attribute2nd);
        const bool isShown = type_ == UnitActionType::Effect || type_ == UnitActionType::EffectRepeat ||
                             type_ == UnitActionType::EffectWeaken || type_ == UnitActionType::Appepar;
        // Comes after the suffix is added, so the variant for the element is the one requested.
        // Other types of order only get the name.
        if (isShown && EffectManager::Instance()) EffectManager::Instance()->getEnemyEffect(name);
        return name;
    }
    UnitManager* manager = UnitManager::Instance();
    if (manager && key == Key::ActionName) manager->getUnitAction(text);
    // A name that the service doesn't find, or any name while there is no service, becomes an
    // empty text. Without a manager it stays as it is.
    if (manager && key == Key::LockonInterestName) {
        auto* interests = manager->InterestService(); // made after the first actions are read
        if (!interests || !interests->find(base::hashName(text))) return "";
    }
    return text;
}

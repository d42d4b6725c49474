// Actions as people write them: a line for each order.
#include "battle/enemies/EnemyText.h"
#include "battle/enemies/UnitActionOrderParamTable.h"
#include "battle/enemies/UnitActionUtility.h"
#include "core/EnumHelper.h"
#include "engine/files/DataLines.h"

using namespace EnemyText;
using K = UnitActionOrderParamKey;

namespace {

// Takes a bare name or a list that begins with one and splits it into two stored fields. [Close,
// 8, 2] gives "Close" for invoke and the numbers 8 and 2 for invokeParams_.
void storeInvoke(const Field& field, Value::Map& order) {
    std::vector<Value> parts{field.value};
    if (field.value.isList()) parts.assign(field.value.asList().begin(), field.value.asList().end());
    UnitActionInvokeType invoke;
    // Max has no row in invokeInfos_g, so as an index it would lie past the table's end.
    if (parts.empty() || !parts[0].isText() || !EnumHelper<UnitActionInvokeType>::tryParse(parts[0].asText(), invoke) ||
        invoke == UnitActionInvokeType::Max)
        fail(field.line, "nothing starts an order at " + field.value.describe() +
                             (parts.empty() || !parts[0].isText()
                                  ? ""
                                  : nearest(parts[0].asText(), base::enumNames<UnitActionInvokeType>())));
    const std::string kind(parts[0].asText());
    parts.erase(parts.begin());
    // Called for its check alone; the text it returns isn't needed, as the numbers are stored as
    // they are.
    for (const Value& each : parts) number(kind, {each, field.line});
    const auto& info = UnitActionOrderParamTable::invokeInfos_g()[size_t(invoke)];
    // The count has to match the row, except that an optional one may have no numbers: Damage
    // stands alone or with one. [Close, 8] fails with "write [Close, farthest, nearest], with 2
    // numbers, not 1".
    if (parts.size() != info.numbers.size() && !(parts.empty() && info.isOptional)) {
        std::string wanted;
        for (const char* number : info.numbers) wanted += std::string(", ") + number;
        fail(field.line, "write [" + kind + wanted + "], with " + std::to_string(info.numbers.size()) +
                             (info.numbers.size() == 1 ? " number, not " : " numbers, not ") +
                             std::to_string(parts.size()));
    }
    order.set("invoke", kind);
    order.set("invokeParams_", std::move(parts));
}

std::string vector(const std::string& who, const Field& field) {
    const Value& v = field.value;
    // The calls below pass 0 for the line, so a value that isn't a number has to be caught here,
    // where the true line is known.
    if (!v.isList() || v.size() != 3 || !v[0].isNumber() || !v[1].isNumber() || !v[2].isNumber())
        fail(field.line, who + " wants (x, y, z), not " + v.describe());
    return number(who, {v[0], 0}) + "," + number(who, {v[1], 0}) + "," + number(who, {v[2], 0});
}

std::string colour(const std::string& who, const Field& field) {
    const Value& v = field.value; // the text form has made four numbers of "#rrggbb"
    if (!v.isList() || v.size() != 4) fail(field.line, who + " wants a colour, not " + v.describe());
    // UnitActionOrderParamCache reads this text with parseStringToColor, so the two functions have
    // to agree on its form.
    return UnitActionUtility::colorToString({v[0].asFloat(), v[1].asFloat(), v[2].asFloat(), v[3].asFloat()});
}

std::string parameter(const UnitActionOrderParamTable::ValueInfo& info, const std::string& name, const Field& field) {
    // The key's hundreds choose the check, as they choose the array in the cache. Whatever the
    // type, the result is a text, since that is how an order stores its parameters. Curves and
    // gradients are parsed only as a test, and their text is then stored as written.
    switch (K(int(info.key) / 100 * 100)) {
    case K::Bool: return flag(name, field);
    case K::Int: return whole(name, field);
    case K::Enum: return member(name, field, info.members());
    case K::Float: return number(name, field);
    case K::Vector3: return vector(name, field);
    case K::Color: return colour(name, field);
    case K::AnimationCurve:
        if (!engine::Curve::fromText(word(name, field))) fail(field.line, name + " wants a curve, in quotes");
        break;
    case K::Gradient:
        if (!engine::Gradient::fromText(word(name, field))) fail(field.line, name + " wants a gradient, in quotes");
        break;
    default: break;
    }
    return word(name, field);
}

// Fields of the order itself under their stored names, each with the function that checks it. The
// type is absent because it is the line's name, and invoke because it fills two fields and needs
// storeInvoke.
constexpr Known OrderFields[] = {{"enabled", flag},       {"checkRepeat_", flag}, {"invokeCheckDuration_", number},
                                 {"invokeTime_", number}, {"actionTime", number}, {"isImportant", flag}};

Value readOrder(const Node& line) {
    UnitActionType type;
    if (!EnumHelper<UnitActionType>::tryParse(line.name, type))
        fail(line.line,
             "there is no order \"" + line.name + "\"" + nearest(line.name, base::enumNames<UnitActionType>()));
    const auto& info = UnitActionOrderParamTable::actionInfos_g()[size_t(type)];

    // Content begins with enabled as false, but a written order is on unless it says otherwise.
    // Fields on the line replace these values.
    Value::Map order{{"enabled", true}, {"invoke", "Time"}, {"invokeTime_", 0}, {"actionTime", 0}, {"type", line.name}};
    std::vector<std::pair<const UnitActionOrderParamTable::ValueInfo*, std::string>> given;
    for (const auto& [name, field] : line.fields) {
        if (name == "invoke") {
            storeInvoke(field, order);
            continue;
        }
        if (store(OrderFields, name, field, order)) continue;
        K key;
        // A key that exists but that this order doesn't take is refused just like an unknown name.
        const auto* wanted = EnumHelper<K>::tryParse(name, key) ? info.getValueInfo(key) : nullptr;
        if (!wanted) {
            std::vector<std::string> takes;
            for (const auto& each : info.values)
                takes.push_back(EnumHelper<K>::Names()[size_t(EnumHelper<K>::indexOf(each.key))]);
            fail(field.line,
                 line.name + " has no \"" + name + "\"; it takes " + (takes.empty() ? "no parameters" : listed(takes)));
        }
        given.emplace_back(wanted, parameter(*wanted, name, field));
    }
    // Texts have no default in the game, so each one that is left out is written down.
    std::vector<Value> params;
    // Runs over the schema and not over the line, so parameters are stored in the schema's
    // sequence however they were written. One that the line leaves out gets its default, and if it
    // has none it isn't stored at all.
    for (const auto& each : info.values) {
        auto own = std::find_if(given.begin(), given.end(), [&](auto& one) { return one.first == &each; });
        if (own == given.end() && !each.init) continue;
        params.push_back(
            Value::map({{"key", int(each.key)}, {"value", own == given.end() ? std::string(each.init) : own->second}}));
    }
    order.set("orderParams_", std::move(params));
    if (!line.children.empty()) fail(line.children[0].line, "nothing can stand below an order");
    return order;
}

// Of these only finishTime has to be written. The names are those that UnitActionData::fields
// uses, so the two have to change together.
constexpr Known ActionFields[] = {{"finishTime", number},
                                  {"repeatTime", number},
                                  {"motionKeep_", flag},
                                  {"useAbsoluteTime_", flag},
                                  {"comment", word}};

const engine::DataLines lines{"UnitActionData", [](const Node& node, const std::string&) {
                                  Value::Map action;
                                  for (const auto& [name, field] : node.fields)
                                      if (!store(ActionFields, name, field, action))
                                          fail(field.line, "an action has no \"" + name + "\"");
                                  if (!action.contains("finishTime"))
                                      fail(node.line, "finishTime is missing; -1 is an action without an end");
                                  std::vector<Value> orders;
                                  // The written sequence is kept because getSortedOrders relies on
                                  // it for equal times and for where a round begins.
                                  for (const Node& line : node.children) orders.push_back(readOrder(line));
                                  action.set("orders", std::move(orders));
                                  return Value(action);
                              }};

}

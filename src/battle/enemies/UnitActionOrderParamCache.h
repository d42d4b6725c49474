#pragma once
#include "battle/enemies/UnitActionOrderParamKey.h"
#include "battle/enemies/UnitActionTypes.h"
#include "engine/Curve.h"
#include "engine/Gradient.h"
#include "engine/Math.h"
#include <array>
#include <memory>
#include <optional>
#include <string>

class UnitActionOrder;

// The parameters of one order as values, read once when its action is loaded. All units that play the action share it.
class UnitActionOrderParamCache {
public:
    using Key = UnitActionOrderParamKey;
    // Whose action it is: some effects look different for each element.
    struct Info {
        int attribute2nd = 0;
    };

    UnitActionOrderParamCache(UnitActionOrder& order, const Info* info);

    UnitActionType Type() const { return type_; }
    UnitActionInvokeType Invoke() const { return invoke_; }
    const UnitActionOrder& order() const { return *order_; }

    // By key, which costs nothing where it is written in the code, or by its place among the keys of that type. A key
    // of another type throws std::invalid_argument, a place that there isn't std::out_of_range.
    bool getOrderParamAsBool(Key key) const { return boolCaches_[place(key, Key::Bool, 27)]; }
    int getOrderParamAsInt(Key key) const { return intCaches_[place(key, Key::Int, 14)]; }
    int getOrderParamAsEnum(Key key) const { return enumCaches_[place(key, Key::Enum, 15)]; }
    template <class T>
    T getOrderParamAsEnum(Key key) const {
        return T(getOrderParamAsEnum(key));
    }
    float getOrderParamAsFloat(Key key) const { return floatCaches_[place(key, Key::Float, 18)]; }
    // A text that the order doesn't have is missing: the schema's default is for people who write orders.
    const std::optional<std::string>& getOrderParamAsString(Key key) const {
        return stringCaches_[place(key, Key::String, 10)];
    }
    const std::string& text(Key key) const { return orEmpty(getOrderParamAsString(key)); }
    engine::Vector3 getOrderParamAsVector3(Key key) const { return vector3Caches_[place(key, Key::Vector3, 9)]; }
    const engine::Curve* getOrderParamAsAnimationCurve(Key key) const {
        return animationCurveCaches_[place(key, Key::AnimationCurve, 2)].get();
    }
    engine::Colour getOrderParamAsColor(Key key) const { return colorCaches_[place(key, Key::Color, 2)]; }
    const engine::Gradient* getOrderParamAsGradient(Key key) const {
        return gradientCaches_[place(key, Key::Gradient, 2)].get();
    }
    bool getOrderParamAsBool(int index) const { return boolCaches_.at(size_t(index)); }
    int getOrderParamAsInt(int index) const { return intCaches_.at(size_t(index)); }
    int getOrderParamAsEnum(int index) const { return enumCaches_.at(size_t(index)); }
    float getOrderParamAsFloat(int index) const { return floatCaches_.at(size_t(index)); }
    const std::optional<std::string>& getOrderParamAsString(int index) const { return stringCaches_.at(size_t(index)); }
    engine::Vector3 getOrderParamAsVector3(int index) const { return vector3Caches_.at(size_t(index)); }

private:
    static constexpr size_t place(Key key, Key group, int count) {
        const int index = int(key) - int(group);
        if (index < 0 || index >= count) [[unlikely]]
            wrongKey(key);
        return size_t(index);
    }
    [[noreturn]] static void wrongKey(Key key);
    std::string prepare(Key key, const std::string& text, const Info* info) const;
    static const std::string& orEmpty(const std::optional<std::string>& text);

    UnitActionOrder* order_;
    UnitActionType type_{};
    UnitActionInvokeType invoke_{};
    std::array<bool, 27> boolCaches_{};
    std::array<int, 14> intCaches_{};
    std::array<int, 15> enumCaches_{};
    std::array<float, 18> floatCaches_{};
    std::array<std::optional<std::string>, 10> stringCaches_;
    std::array<engine::Vector3, 9> vector3Caches_{};
    std::array<std::shared_ptr<const engine::Curve>, 2> animationCurveCaches_;
    std::array<engine::Colour32, 2> colorCaches_{engine::Colour32{0, 0, 0, 0}, {0, 0, 0, 0}};
    std::array<std::shared_ptr<const engine::Gradient>, 2> gradientCaches_;
};

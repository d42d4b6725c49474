#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A value over time: keys joined by cubic Hermite pieces. Every time is a valid input.
class Curve {
public:
    // What lies outside the keys. The numbers stand in templates and tables.
    enum class Wrap { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

    struct Key {
        float time = 0, value = 0;
        float inTangent = 0, outTangent = 0; // slopes; an infinite one holds the earlier key's value
        bool operator==(const Key&) const = default;
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys) { setKeys(std::move(keys)); }
    static Curve linear(float fromTime, float from, float toTime, float to);
    static Curve easeInOut(float fromTime, float from, float toTime, float to);
    static Curve constant(float value);

    float evaluate(float time) const; // 0 without keys

    const std::vector<Key>& keys() const { return keys_; }
    int count() const { return int(keys_.size()); }
    const Key& operator[](int index) const { return keys_.at(index); }
    void setKeys(std::vector<Key> keys); // sorted by time; of several at one time the first stays

    // The new key's index. A key at a taken time is refused: -1, and nothing changes.
    int add(float time, float value) { return add(Key{time, value}); }
    int add(const Key& key);
    int move(int index,
             const Key& key); // its new index; at the time of another key only the value and tangents go over

    Wrap preWrap = Wrap::Default, postWrap = Wrap::Default;

    // "before,after,count,time,value,in,out,…", as tables hold it. Too short a text gives nothing.
    static std::optional<Curve> fromText(std::string_view text);
    std::string toText() const;

    bool operator==(const Curve&) const = default;

private:
    std::vector<Key> keys_;
};

}

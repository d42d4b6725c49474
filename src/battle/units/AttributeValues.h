#pragma once
#include <array>
#include <cstdint>
#include <stdexcept>

// A value for each attribute, in the order in which they came: sums of floats depend on it. Holds no memory of its own,
// since every bullet carries some.
class AttributeValues {
public:
    struct Entry {
        uint8_t attribute;
        float value;
    };

    bool empty() const { return count_ == 0; }
    size_t size() const { return count_; }
    const Entry* begin() const { return entries_.data(); }
    const Entry* end() const { return begin() + count_; }
    const float* find(uint8_t attribute) const {
        for (const Entry& entry : *this)
            if (entry.attribute == attribute) return &entry.value;
        return nullptr;
    }
    float get(uint8_t attribute) const { // 0 where there is none
        const float* value = find(attribute);
        return value ? *value : 0;
    }
    float& operator[](uint8_t attribute) {
        if (const float* value = find(attribute)) return const_cast<float&>(*value);
        if (count_ == entries_.size()) throw std::length_error("attributes");
        entries_[count_] = {attribute, 0};
        return entries_[count_++].value;
    }
    void clear() { count_ = 0; }

private:
    std::array<Entry, 16> entries_{};
    uint8_t count_ = 0;
};

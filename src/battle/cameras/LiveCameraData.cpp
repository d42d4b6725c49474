/*
 * Turns the text of one camera step into a LiveCameraData. Reader cuts the text at its commas and
 * refuses a wrong number of fields; convertStringToData then takes the fields by index, so the
 * order within the text is fixed here. An index beyond the end of a shorter text leaves the
 * default of the struct standing. Where a number is read and the field holds none, the whole
 * conversion ends with std::invalid_argument.
 */
#include "battle/cameras/LiveCameraData.h"
#include <charconv>
#include <stdexcept>
#include <utility>
#include <vector>

namespace {

// The fields of one text. What it doesn't reach keeps its default.
class Reader {
public:
    explicit Reader(const std::string& text) : text_(text) {
        std::string field;
        for (const char c : text) {
            if (c == '[' || c == ']') continue;
            if (c != ',') {
                field += c;
                continue;
            }
            fields_.push_back(std::exchange(field, {}));
        }
        fields_.push_back(field);
        constexpr size_t brief = 10, whole = 16;
        // Ten fields end with the point looked at, sixteen with isInterpolateZRotation. Eleven to
        // fifteen are refused, and so is an empty text, which gives one field. A comma after the
        // tenth value makes an eleventh, empty field.
        if (fields_.size() != brief && fields_.size() < whole) fail();
    }

    size_t count() const { return fields_.size(); }
    void read(size_t index, float& value) const {
        if (index < count()) value = number(fields_[index]);
    }
    void read(size_t index, bool& value) const {
        if (index < count()) value = number(fields_[index]) != 0;
    }
    void read(size_t index, std::string& value) const {
        if (index < count()) value = fields_[index];
    }
    template <class T>
        requires std::is_enum_v<T>
    void read(size_t index, T& value) const {
        if (index < count()) value = T(int(number(fields_[index])));
    }
    void read(size_t index, engine::Vector3& value) const {
        read(index, value.x);
        read(index + 1, value.y);
        read(index + 2, value.z);
    }

private:
    float number(std::string_view field) const {
        while (!field.empty() && field.front() == ' ') field.remove_prefix(1);
        while (!field.empty() && field.back() == ' ') field.remove_suffix(1);
        float value = 0;
        const auto [end, error] = std::from_chars(field.data(), field.data() + field.size(), value);
        // The number must use up the whole field: "12a" stops at the a and fails, and an empty
        // field fails, too.
        if (error != std::errc() || end != field.data() + field.size()) fail();
        return value;
    }
    [[noreturn]] void fail() const { throw std::invalid_argument("no step of a live camera: " + text_); }

    std::string text_;
    std::vector<std::string> fields_;
};

}

LiveCameraData LiveCameraData::convertStringToData(const std::string& text) {
    const Reader reader(text);
    LiveCameraData data;
    reader.read(0, data.targetPosition);
    reader.read(3, data.targetRotationZ);
    reader.read(4, data.transitionTime);
    reader.read(5, data.waitTime);
    reader.read(6, data.moveMode);
    reader.read(7, data.targetLookAtOffset);
    reader.read(10, data.cameraType);
    reader.read(11, data.turnningAngle);
    reader.read(12, data.turnningRadius);
    reader.read(13, data.easingType);
    reader.read(14, data.isInterpolateLookAt);
    reader.read(15, data.isInterpolateZRotation);
    reader.read(16, data.shakeType);
    // Without a shake, fields 17 to 22 aren't parsed and may be empty, but they must be there if a
    // uiKey follows, as that is read at 23.
    if (data.shakeType != ShakeType::None) {
        if (reader.count() > 18) {
            reader.read(17, data.shakeForce.x);
            reader.read(18, data.shakeForce.y);
        }
        reader.read(19, data.shakeDelay);
        reader.read(20, data.shakeTime);
        reader.read(21, data.shakeCycle);
        reader.read(22, data.isShakeRand);
    }
    reader.read(23, data.uiKey);
    reader.read(24, data.uiDelay);
    reader.read(25, data.uiTime);
    return data;
}

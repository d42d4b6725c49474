// What it costs to wrap values as objects, beside a value that knows its own kind. Nothing is shown.
#include "core/ComponentEx.h"
#include "engine/Routine.h"

namespace Sandbox {

class BoxingTest : public ComponentEx {
public:
    // One slot for all kinds. Only the kind that was written last may be read.
    class Value {
    public:
        enum class Kind { Object, Int, Long, Float, Double, String, Nullable };
        static constexpr Kind kindOf(int code) { return code >= 0 && code <= 5 ? Kind(code) : Kind::Nullable; }
        constexpr Kind Type() const { return kindOf(type_); }

        constexpr const void* Ptr() const { return ptr_; }
        constexpr int32_t I32() const { return i32_; }
        constexpr int64_t I64() const { return i64_; }
        constexpr float F32() const { return f32_; }
        constexpr double F64() const { return f64_; }
        const std::string& Str() const { return *static_cast<const std::string*>(ptr_); }
        constexpr void Ptr(const void* value) { ptr_ = value, type_ = 0; }
        constexpr void I32(int32_t value) { i32_ = value, type_ = 1; }
        constexpr void I64(int64_t value) { i64_ = value, type_ = 2; }
        constexpr void F32(float value) { f32_ = value, type_ = 3; }
        constexpr void F64(double value) { f64_ = value, type_ = 4; }
        constexpr void Str(const std::string& value) { ptr_ = &value, type_ = 5; }

    private:
        union {
            int32_t i32_;
            int64_t i64_;
            float f32_;
            double f64_;
            const void* ptr_ = nullptr;
        };
        int type_ = 0;
    };
    struct ReturnValue {
        BoxingTest::Value Value;
    };
    static inline const std::string DUMMY_STR = "aaa";

    void eachUpdate() override {
        noBoxing();
        boxingInt();
        boxingEnum();
    }

private:
    void noBoxing() {
        for (int i = 0; i < 10000; ++i) {
            Value value;
            value.Str(DUMMY_STR);
            read_ = &value.Str();
        }
    }
    void boxingInt() {
        for (int i = 0; i < 10000; ++i) boxed_ = std::make_shared<const int>(i);
    }
    void boxingEnum() {
        engine::Routine results = giveResults();
        while (results.step()) {
        }
    }
    engine::Routine giveResults() {
        for (int i = 0; i < 100; ++i) {
            Value value;
            value.Ptr(this);
            tmpVal_->Value = value;
            co_yield tmpVal_.get(); // the same one each time
        }
    }

    std::unique_ptr<ReturnValue> tmpVal_ = std::make_unique<ReturnValue>();
    std::shared_ptr<const void> boxed_;
    const std::string* read_ = nullptr; // so that the loops aren't left out
};

static constexpr BoxingTest::Value::Kind afterText() {
    BoxingTest::Value value;
    value.F64(1);
    value.Str(BoxingTest::DUMMY_STR);
    return value.Type();
}
static_assert(BoxingTest::Value().Type() == BoxingTest::Value::Kind::Object);
static_assert(afterText() == BoxingTest::Value::Kind::String);
static_assert(BoxingTest::Value::kindOf(6) == BoxingTest::Value::Kind::Nullable);

}

COMPONENT(Sandbox::BoxingTest)

#pragma once
#include "base/Value.h"

namespace PMath {

// A boxed number of any width, or a text that holds one, as the type that the reader wants. Whole numbers wrap and
// fractions are cut towards zero, in silence. What is no number is reported and gives 0. Null throws
// base::NullArgument; a text throws base::NumberFormatError or base::NumberOverflow, and `ToInt64` takes none.
class NumericalConvert {
public:
    static int8_t ToSByte(const base::Value& value);
    static int16_t ToInt16(const base::Value& value);
    static int32_t ToInt32(const base::Value& value);
    static int64_t ToInt64(const base::Value& value);
    static uint8_t ToByte(const base::Value& value);
    static uint16_t ToUInt16(const base::Value& value);
    static uint32_t ToUInt32(const base::Value& value);
    static uint64_t ToUInt64(const base::Value& value);
    static float ToSingle(const base::Value& value);
    static double ToDouble(const base::Value& value);
};

}

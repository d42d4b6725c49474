#pragma once
#include "base/Value.h"

namespace WebApi::Decoder {

class Base {
public:
    using GenerateFunction = base::Value (*)(const base::Value& param);

    virtual ~Base() = default;
    virtual GenerateFunction getGenerateFunction(std::string_view) { return nullptr; }
    virtual void remove(std::string_view) {}
};

// Turns the unpacked answer of a path into its record, which travels as a value:
//     generator.process(URL::API_HOME_TOP, answer).objectIf<Decoder::Api::Home::Top>()
class Generator : public Base {
public:
    GenerateFunction getGenerateFunction(std::string_view name) override; // null where the path has none
    void remove(std::string_view name) override; // for the rest of the process; not while answers are being read

    // A path without a record gives back the answer itself. Any thread may ask.
    base::Value process(std::string_view name, const base::Value& param);
};

}

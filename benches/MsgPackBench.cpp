/*
 * Compares how fast our unpacker and msgpack-cxx read the same large answer. The answer is packed
 * once, before the measurement, so only the reading counts.
 */
#include "base/MsgPack.h"
#include "benches/Bench.h"
#include <msgpack.hpp>

using base::Value;

// A property answer of a long-time player: 20,000 armaments, 5 MB.
static base::Bytes largeAnswer() {
    std::vector<Value> armaments;
    for (int i = 0; i < 20000; ++i) {
        // The fields repeat at different intervals, so neighbours differ and numbers of several
        // sizes occur: level stays below 100, experience climbs to 19,999 * 37 = 739,963, and
        // unique_id needs more than 32 bits. Only every seventh armament has an equipped unit; the
        // others carry an empty value.
        armaments.push_back(Value::map({{"unique_id", int64_t{700000000000} + i},
                                        {"armament_id", "armament_" + std::to_string(i % 900)},
                                        {"level", i % 100},
                                        {"experience", i * 37},
                                        {"limit_break", i % 5},
                                        {"is_locked", i % 3 == 0},
                                        {"is_newer", false},
                                        {"equipped_unit_id", i % 7 ? Value() : Value(i)},
                                        {"skill_levels", Value::list({i % 10, 1, 1})},
                                        {"acquired_at", 1700000000 + i},
                                        {"rate", 0.25 * (i % 8)},
                                        {"favorite", false},
                                        {"slots", Value::list({Value::map({{"id", i}, {"kind", 2}})})}}));
    }
    return MsgPack::JsonTablePacker::Pack(Value::map(
        {{"result_code", 0}, {"server_time", 1700000000}, {"result", Value::map({{"armaments", armaments}})}}));
}

BENCH(msgpack) {
    base::Bytes answer = largeAnswer();
    // A view into answer, not a copy.
    auto bytes = reinterpret_cast<const char*>(answer.data());
    bench::compare("msgpack", [&] { bench::keep(MsgPack::JsonTablePacker::UnpackHashtable(answer)); },
                   {{"msgpack-cxx", [&] { bench::keep(msgpack::unpack(bytes, answer.size())); }}});
}

/*
 * Seals a small answer many times, damages it before or after the sealing, and then opens it and
 * reads a user record from it. An exception counts as a refusal, while a crash or a foreign
 * exception fails the test. Two counters tell how far the copies came.
 */
#include "net/webapi/wire/Wire.h"
#include "base/Codec.h"
#include "base/MsgPack.h"
#include "core/Singleton.h"
#include "net/webapi/Generator.h"
#include "net/webapi/records/User.h"
#include "tests/Copies.h"
#include <gtest/gtest.h>
#include <random>

using base::Value;
using MsgPack::JsonTablePacker;
using WebApi::Decoder::Api::User::GetProperty;

// An answer that was damaged on its way, or that the server has made wrongly, is refused or read, up to its last field.
TEST(Wire, RefusesOrReadsDamagedAnswers) {
    const WebApi::Wire::Key key{std::string(32, 'k'), std::string(16, 'v')};
    const Value unit = Value::map({{"unit_id", "cbase_005_01"}, {"level", 70000}, {"passive_skills", Value::list({})}});
    const base::Bytes good = JsonTablePacker::Pack(
        Value::map({{"result_code", 0},
                    {"server_time", 1700000000},
                    {"result", Value::map({{"profile", Value::map({{"name", "Ako"}, {"level", 5}})},
                                           {"units", Value::list({unit, unit})}})}}));
    // The fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(1);
    auto damage = [&](auto& bytes) {
        // Starts at 0, 1 or 2 and counts up to 3, so one to three bytes are overwritten. One time
        // in four the end is cut off, too, possibly down to nothing.
        for (unsigned n = random() % 3; n < 3; ++n) bytes[random() % bytes.size()] = static_cast<char>(random());
        if (random() % 4 == 0) bytes.resize(random() % bytes.size());
    };
    const int copies = damagedCopies();
    int opened = 0, read = 0;
    for (int i = 0; i < copies; ++i) {
        base::Bytes packed = good;
        // Odd copies are spoilt before sealing, as by the server, and even ones after it, as on
        // the way.
        if (i % 2) damage(packed);
        std::string body = WebApi::Wire::sealAnswer(packed, key, i % 4 < 2);
        if (i % 8 == 0) body = base::textOf(base::gzip(base::bytesOf(body)));
        if (i % 2 == 0) damage(body);
        try {
            Value answer = WebApi::Wire::openAnswer(base::bytesOf(body), key, i % 4 < 2);
            ++opened;
            auto record =
                Singleton<WebApi::Decoder::Generator>::Instance()->process("api/v2/user/get_property", answer);
            auto result = record.asObject<GetProperty>()->Result();
            result.Profile().Name();
            // The values are thrown away: reading them is what may throw.
            for (auto one : result.Units()) one.UnitId(), one.Level(), one.PassiveSkills();
            ++read;
        } catch (const std::exception&) {
        }
    }
    EXPECT_GT(read, copies / 100);
    EXPECT_GT(opened, read);
    EXPECT_LT(opened, copies * 9 / 10);
}

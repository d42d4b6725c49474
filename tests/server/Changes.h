/*
 * Gives each test a local server and a player's device, and lets it edit the server's packed files
 * between two calls. A test plays through call(), edits with pack() or takeOut(), looks again
 * through logIn(), and undoes the edits with putBack(), which goes by the names that pack() has
 * noted in packed. TearDown() fails on every server error that doesn't contain the expected text.
 */
#pragma once
#include "tests/server/Device.h"
#include "tests/server/Packing.h"
#include <set>

// An author changes the world in which somebody has played for a while. Nothing is missing then, and nothing comes
// twice.
class Changes : public testing::Test {
protected:
    Changes() : server(LocalServer::beside()) { begin(); }
    void TearDown() override {
        // An expected error that never came isn't noticed here; a test that needs it must look for
        // itself.
        for (const std::string& error : server.errors())
            EXPECT_TRUE(!expected.empty() && error.find(expected) != error.npos) << error;
    }

    void begin() {
        device.emplace(server);
        device->device = "device-" + std::to_string(++players);
        device->create();
    }
    base::Value call(const std::string& path, const base::Value& request = base::Value::map()) {
        const Device::Reply reply = device->call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }
    // All that the device hears of her account.
    base::Value logIn() {
        const base::Value said = call("account/login", Device::loginArguments().with("login_id", device->user));
        device->session = said["session_id"].asText();
        base::Value::Map asked;
        for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) asked.set(block, true);
        const base::Value all = call("user/get_property", asked);
        // The time of the login would differ from one to the next; without it two answers can be
        // compared whole.
        return all.with("profile", all["profile"].without("last_login_at"));
    }

    template <class Edit>
    void pack(const std::string& file, const Edit& edit) {
        repack(server, file, edit);
        packed.insert(file);
    }
    void takeOut(const std::string& table, const std::string& id) {
        for (const std::string& one : {table, std::string("catalog")})
            pack("tables/" + one + ".json", [&](const base::Value& rows) { return rows.without(id); });
    }
    // The exchange empties the set, so a second call does nothing until something is packed again.
    void putBack() {
        for (const std::string& file : std::exchange(packed, {}))
            server.replace(file, base::readFile(LocalServer::world() / file).value());
    }

    static std::string text(const base::Value& list, const char* key) {
        std::string all;
        for (const base::Value& one : list.asList()) all += (all.empty() ? "" : " ") + std::string(one[key].asText());
        return all;
    }

    LocalServer server;
    std::optional<Device> device;
    int players = 0;
    std::set<std::string> packed;
    std::string expected; // of the server's errors
};

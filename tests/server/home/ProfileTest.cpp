/*
 * Sets a player's name and comment on a local server, checks which texts are taken, and reads the
 * profile back to see that refused ones left no trace.
 */
#include "tests/net/webapi/Samples.h"
#include "tests/server/Device.h"

using base::Value;

namespace {

TEST(Profile, TakesWhatFitsAndNoBlankName) {
    LocalServer server(LocalServer::beside());
    Device device(server);
    device.create();
    const auto status = [&](const char* path, const char* key, const std::string& text) {
        const Device::Reply reply = device.call(std::string("api/v2/user/") + path, Value::map({{key, text}}));
        // A failed call gives -1, so it can't be mistaken for status 1, with which the server
        // turns a text down.
        return reply.code ? -1 : reply.result["status"].asInt();
    };
    // Ten characters but 30 bytes in UTF-8, so the limit must count characters.
    const std::string ten = "残り火の空を飛ぶ人々";
    EXPECT_EQ(status("set_name", "new_name", ten), 0);
    for (const std::string& name :
         {std::string(), std::string(" \t"), std::string("　　"), ten + "!", std::string("電話番号")})
        EXPECT_EQ(status("set_name", "new_name", name), 1) << "'" << name << "'";
    EXPECT_EQ(status("set_comment", "new_comment", ""), 0);
    EXPECT_EQ(status("set_comment", "new_comment", std::string(41, 'x')), 1);
    const Value profile =
        device.call("api/v2/user/get_property", sampleCalls()["api/v2/user/get_property"]).result["profile"];
    EXPECT_EQ(profile["name"].asText(), ten);
    EXPECT_EQ(profile["comment"].asText(), "");
}

}

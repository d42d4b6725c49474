#include "tests/server/Device.h"

using base::Value;

static int64_t statusOf(Device& phone, const std::string& call, Value request) {
    return phone.call("api/v2/" + call, std::move(request)).result["status"].asInt64();
}

TEST(Settings, ABirthdayIsSetOnce) {
    LocalServer server = LocalServer::beside();
    Device phone(server);
    phone.create();
    const auto set = [&](int year, int month) {
        return statusOf(phone, "user/set_birthday", Value::map({{"year", year}, {"month", month}, {"day", 1}}));
    };
    EXPECT_EQ(set(1899, 5), -1);
    EXPECT_EQ(set(2000, 13), -1);
    EXPECT_EQ(set(9999, 1), -1);
    EXPECT_EQ(set(2000, 5), 0);
    EXPECT_EQ(set(2001, 6), 1);
}

TEST(Settings, ThePasswordOfParentsLocksPurchases) {
    LocalServer server = LocalServer::beside();
    Device phone(server);
    phone.create();
    statusOf(phone, "user/set_birthday", Value::map({{"year", 2000}, {"month", 5}, {"day", 1}}));
    const auto word = [](const char* text) { return Value::map({{"password", text}}); };
    const auto buy = [&](const Value& with) {
        return statusOf(phone, "payment/can_purchase", with.with("product_id", "gem_1"));
    };
    const int64_t yes = 0, mismatch = 3;
    EXPECT_EQ(buy(Value::map()), yes);
    EXPECT_NE(statusOf(phone, "user/set_parental_password", word("12345")), 0) << "too long";
    EXPECT_EQ(statusOf(phone, "user/set_parental_password", word("1234")), 0);
    EXPECT_NE(statusOf(phone, "user/set_parental_password", word("9999")), 0) << "the children's own";
    EXPECT_EQ(buy(Value::map()), mismatch);
    EXPECT_EQ(buy(word("9999")), mismatch);
    EXPECT_EQ(buy(word("1234")), yes);
    EXPECT_NE(statusOf(phone, "user/reset_parental_password", word("9999")), 0);
    EXPECT_EQ(statusOf(phone, "user/reset_parental_password", word("1234")), 0);
    EXPECT_EQ(buy(Value::map()), yes);
}

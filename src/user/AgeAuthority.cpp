/*
 * Finds what an age permits from a table that is read once, at the first call.
 */
#include "user/AgeAuthority.h"
#include "core/Singleton.h"
#include "tables/home/Age_LimitTableAccessor.h"
#include <algorithm>

std::vector<AgeAuthority::AuthorityInfo> AgeAuthority::buildData() {
    std::vector<AuthorityInfo> infoes;
    auto table = Singleton<Age_LimitTableAccessor>::Instance();
    for (const std::string& key : table->Keys()) {
        infoes.push_back({table->getFromAge(key),
                          table->getToAge(key),
                          {table->getCommunity(key), table->getCharge(key), table->getChargeLimit(key)}});
    }
    std::ranges::stable_sort(infoes, std::greater(), &AuthorityInfo::ageFrom);
    return infoes;
}

AgeAuthority::Authority AgeAuthority::getAuthority(int age) {
    static const std::vector<AuthorityInfo> infoes_g = buildData();
    for (const AuthorityInfo& info : infoes_g) {
        // With rows from 20, 16 and 0, an age of 18 passes over 20 and takes 16. ageTo is not
        // looked at, and an age below every row gets no rights.
        if (age >= info.ageFrom) return info.authority;
    }
    return {};
}

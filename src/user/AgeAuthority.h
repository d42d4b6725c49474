#pragma once
#include <vector>

// What players of an age may do.
class AgeAuthority {
public:
    struct Authority {
        bool community = false; // write freely to others
        bool charge = false;    // spend money, up to the limit
        int chargeLimit = 0;
    };

    static Authority getAuthority(int age);

private:
    struct AuthorityInfo {
        int ageFrom, ageTo;
        Authority authority;
    };
    static std::vector<AuthorityInfo> buildData(); // the oldest first
};

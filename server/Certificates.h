#pragma once
#include <string>
#include <vector>

namespace server {

struct Certificates {
    std::string root;        // what the client trusts; never sent
    std::string certificate; // for the hosts, signed by the root
    std::string key;
};

// PEM files in the folder. They are made anew when one can't be read, doesn't hold now or runs out within a month,
// doesn't match its key, or names other hosts.
Certificates certificatesIn(const std::string& folder, const std::vector<std::string>& hosts,
                            const std::string& rootName, const std::string& certificateName);

}

#pragma once
#include <string>
#include <vector>

namespace server {

struct Certificates {
    std::string root;        // what the client trusts; never sent
    std::string certificate; // for the hosts, signed by the root
    std::string key;
};

// PEM files in the folder. They are made when they are missing, run out within a month or name other hosts.
Certificates certificatesIn(const std::string& folder, const std::vector<std::string>& hosts,
                            const std::string& rootName, const std::string& certificateName);

}

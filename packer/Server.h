#pragma once
#include "packer/Assets.h"
#include <set>

namespace packer {

// Writes what the asset server gives: bundles and plain files under their storage names, and the lists that tell the
// client about them.
class Server {
public:
    explicit Server(std::filesystem::path world) : world_(std::move(world)) {}

    // By its short name the bundle finds its folder.
    void addBundle(const std::string& name, const std::vector<Asset>& assets);
    void addFile(const std::string& name, base::ByteView bytes);

    // The table that tells the client which bundles are the server's internal ones.
    Asset internalBundles() const;
    void writeLists();
    const std::vector<std::pair<std::string, std::filesystem::path>>& bundles() const { return bundles_; } // by name
    const std::set<std::string>& names() const { return bundleNames_; } // short ones of all bundles

private:
    void add(base::Value::Map& list, const std::string& area, const std::string& path, base::ByteView bytes,
             base::Value::Map entry);
    void writeList(const std::string& name, int64_t revision, const std::string& json) const;

    std::filesystem::path world_;
    base::Value::Map internal_, external_, files_; // storage name → entry
    base::Value::Map internalNames_;
    std::vector<std::pair<std::string, std::filesystem::path>> bundles_;
    std::set<std::string> bundleNames_;
    std::map<std::string, std::string> names_; // storage name → what it stands for
};

}

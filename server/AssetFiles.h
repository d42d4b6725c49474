#pragma once
#include <string>

namespace httplib {
struct Request;
struct Response;
}

namespace server {

class Faults;

// Gives the files below a folder, whole and as they are now.
class AssetFiles {
public:
    AssetFiles(std::string folder, Faults& faults);
    void answer(const httplib::Request& request, httplib::Response& response);

private:
    std::string folder_;
    Faults& faults_;
};

}

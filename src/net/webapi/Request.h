#pragma once
#include "engine/machine/Http.h"

namespace WebApi {

// One request of the Web API client as HTTP sees it.
class Request {
public:
    struct Result {
        enum class Status { None, APIError, Timeout, Unkown }; // None: a success

        base::Bytes Bytes; // only of a success
        base::OrderedMap<std::string, std::vector<std::string>> ResponseHeaders;
        int StatusCode = 0; // 0: no answer came
        std::string Message;
        Status ErrorStatus = Status::Unkown;

        explicit Result(engine::HttpTransfer& transfer); // takes its body
        std::string_view Text() const { return base::textOf(Bytes); }
    };
    using Headers = std::vector<std::pair<std::string, std::string>>;

    static std::shared_ptr<engine::HttpTransfer> post(const std::string& uri, Headers header, base::Bytes body,
                                                      double timeout, bool isSSLPinning);
    static std::shared_ptr<engine::HttpTransfer> get(const std::string& uri, Headers header, double timeout,
                                                     bool isSSLPinning);

    // Reads pins and root of the deployment, which may be files in the local server's folder, and leads calls to its
    // hosts there. Without such a folder they go out into the world. What is missing throws and is named.
    static void setup(const std::string& localServerFolder = "");
};

}

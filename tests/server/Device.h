/*
 * Speaks to a LocalServer over HTTPS as a client would and returns status, result code and body,
 * so that a test can look at refusals too. call() completes and seals a map, post() sends the
 * bytes and opens the answer with the same key, and send() does the transfer for both post() and
 * get(). create() comes before calls that need an account, since it fills in the token, hash,
 * session and sheet that later keys and headers use. The cipher flag goes from send() to post()
 * through a member, so one device handles one request at a time.
 */
#pragma once
#include "base/Codec.h"
#include "base/Deployment.h"
#include "base/Value.h"
#include "launcher/LocalServer.h"
#include "net/webapi/wire/Schema.h"
#include "net/webapi/wire/Wire.h"
#include <curl/curl.h>
#include <gtest/gtest.h>

// A device that talks to the server as the game does, but tells what came back.
class Device {
public:
    explicit Device(LocalServer& server)
        : server_(server), settings_(base::Deployment::read(LocalServer::world() / "deployment.json")) {}

    // A failed request shows itself in the values: code stays -1 unless post() has opened an
    // answer with status 200, and get() never sets it.
    struct Reply {
        int status = 0; // HTTP; 0: no answer
        int code = -1;  // result_code
        base::Value result;
        std::string body;
        size_t announced = 0;
    };

    Reply call(const std::string& path, base::Value map) {
        // Her own hash comes only with the answer to create(), so the paths that work without an
        // account use the key of the network.
        WebApi::Wire::Key key{bootstrap(path) ? settings_.networkHash : hash, settings_.iv128};
        map = map.with("d", device);
        if (!token.empty()) map = map.with("req_id", ++number);
        return post(path, WebApi::Wire::sealRequest(map, key), key);
    }

    // Takes bytes that are sealed already, so a test can send "last" once more or a body of its
    // own.
    Reply post(const std::string& path, const base::Bytes& body, const WebApi::Wire::Key& key) {
        last = body;
        Reply reply = send(settings_.api + "/" + path, &body);
        if (reply.status != 200) return reply;
        base::Value answer = WebApi::Wire::openAnswer(base::bytesOf(reply.body), key, ciphered_);
        reply.code = answer["result_code"].asInt();
        reply.result = answer["result"];
        return reply;
    }

    Reply get(const std::string& path) { return send(settings_.assets + path, nullptr); }

    void create() {
        Reply reply = call("api/v2/account/create", loginArguments());
        if (reply.code != 0) throw std::runtime_error("the server makes no account");
        token = reply.result["token"].asText();
        hash = reply.result["uh"].asText();
        session = reply.result["session_id"].asText();
        sheet = std::to_string(reply.result["asset_version"]["sheet"].asInt());
        user = reply.result["user_id"].asInt();
    }

    static base::Value loginArguments() {
        return base::Value::map({{"login_args", base::Value::map({{"multi_version", 270021}, {"device_model", ""}})}});
    }

    WebApi::Wire::Key ownKey() const { return {hash, settings_.iv128}; }

    std::string device = "device-1", token, hash, session, sheet = "0";
    int user = 0, number = 1000;
    // Only adds the header. send() doesn't compress, so the bytes must be gzip already; it stays
    // on until it is set back.
    bool isZipped = false; // the next bodies
    base::Bytes last;

private:
    static bool bootstrap(const std::string& path) {
        for (const char* one : {"account/create", "account/login", "account/migrate", "server/status"})
            if (path == std::string("api/v2/") + one) return true;
        return false;
    }

    Reply send(const std::string& url, const base::Bytes* body) {
        Reply reply;
        // Otherwise an answer without the header would inherit the flag of the one before.
        ciphered_ = false;
        std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), curl_easy_cleanup);
        curl_slist* headers = curl_slist_append(nullptr, ("X-TREVOK-APP-SET-PT: " + token).c_str());
        headers = curl_slist_append(headers, ("X-TREVOK-APP-SET-SID: " + session).c_str());
        headers = curl_slist_append(headers, ("X-TREVOK-APP-SET-SHEETV: " + sheet).c_str());
        if (isZipped) headers = curl_slist_append(headers, "Content-Encoding: gzip");
        // The empty host and port match any address, so the URL and the certificate check keep the
        // real name while the connection goes to the local port.
        curl_slist* address =
            curl_slist_append(nullptr, ("::127.0.0.1:" + std::to_string(server_.port("https"))).c_str());
        std::string root = server_.folder() + "/root.crt";
        curl_easy_setopt(curl.get(), CURLOPT_URL, url.c_str());
        curl_easy_setopt(curl.get(), CURLOPT_PATH_AS_IS, 1L);
        curl_easy_setopt(curl.get(), CURLOPT_CONNECT_TO, address);
        curl_easy_setopt(curl.get(), CURLOPT_CAINFO, root.c_str());
        curl_easy_setopt(curl.get(), CURLOPT_HTTPHEADER, headers);
        // With a body curl unpacks the answer; for get() nothing is asked for and the bytes stay
        // as they came.
        curl_easy_setopt(curl.get(), CURLOPT_ACCEPT_ENCODING, body ? "gzip" : nullptr);
        curl_easy_setopt(curl.get(), CURLOPT_TIMEOUT, 20L);
        if (body) {
            curl_easy_setopt(curl.get(), CURLOPT_POSTFIELDS, body->data());
            // Sealed bytes may contain zeros, so curl must be told the length instead of looking
            // for an end.
            curl_easy_setopt(curl.get(), CURLOPT_POSTFIELDSIZE, long(body->size()));
        }
        curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &reply.body);
        // The plus makes a plain function pointer of the lambda, which a variadic call needs.
        curl_easy_setopt(
            curl.get(), CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, std::string* out) {
                out->append(data, size);
                return size;
            });
        curl_easy_setopt(curl.get(), CURLOPT_HEADERDATA, this);
        curl_easy_setopt(
            curl.get(), CURLOPT_HEADERFUNCTION, +[](char* data, size_t, size_t size, Device* self) {
                if (std::string(data, size).find("x-compress-encrypt: cipher") == 0) self->ciphered_ = true;
                return size;
            });
        bool whole = curl_easy_perform(curl.get()) == CURLE_OK;
        long status = 0;
        curl_off_t length = 0;
        curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
        curl_easy_getinfo(curl.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        // A transfer that breaks off counts as no answer, even if a status had arrived.
        reply.status = whole ? int(status) : 0;
        reply.announced = size_t(length);
        // curl doesn't copy these lists, so they have to last until the transfer is over.
        curl_slist_free_all(headers);
        curl_slist_free_all(address);
        return reply;
    }

    LocalServer& server_;
    base::Deployment settings_;
    bool ciphered_ = false;
};

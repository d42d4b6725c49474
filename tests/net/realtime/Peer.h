/*
 * Lets a test act as a player against the local server and its relay. connect() logs in for the
 * keys and the port, hangs handlers on a new client and connects it; ask() sends a request,
 * answer() takes the oldest reply, and heard() picks one kind of message from what the relay has
 * told. The handlers only fill fields, which tests poll with until(); that updates the client of
 * every living Peer, not just of the one a test waits for. ask() needs a client, so connect()
 * comes first.
 */
#pragma once
#include "base/Codec.h"
#include "net/realtime/relay/Client.h"
#include "net/realtime/relay/Messages.h"
#include "tests/server/Device.h"
#include <thread>

// Another player's device, as far as the relay sees it: an account of the server, and the relay's client.
class Peer {
public:
    Peer(LocalServer& server, std::string name) : device(server) {
        device.device = std::move(name);
        device.create();
        uid = std::to_string(device.user);
    }

    base::Value api(const std::string& path, const base::Value& request = base::Value::map()) {
        const Device::Reply reply = device.call("api/v2/" + path, request);
        EXPECT_EQ(reply.code, 0) << path;
        return reply.result;
    }

    // Her keys and the relay's address.
    base::Value login() { return api("relay/login"); }

    // Logs in by itself. A further login() for the same account ends this connection.
    void connect() {
        const base::Value answer = login(), cipher = answer["cipher"], agent = answer["agents"]["rpc"][0];
        client = std::make_shared<Vell::Client>(uid);
        client->OnConnect.add([this](uint32_t status, bool success) { isConnected = success && status == 1; });
        client->OnUdpPing.add([this](bool isAvailable) { pings += isAvailable; });
        client->OnDisconnect.add([this] { ends++; });
        const auto hear = [this](uint32_t, const std::string&, const base::Bytes& payload) {
            told.push_back(Vell::Protocol::Processor::Unpack(payload));
        };
        // Syncs and pushes share one list, in the order in which they come.
        client->OnSync.add(hear);
        client->OnPush.add(hear);
        client->OnResponse.add([this](uint32_t status, uint32_t, bool success, const base::Bytes& payload) {
            answers.push_back({status, success, Vell::Protocol::Processor::Unpack(payload)});
        });
        const auto text = [&](const char* name) { return std::string(cipher[name].asText()); };
        client->UseEncryption(text("session_id"), text("key"), text("nonce"), text("mac_key"), true, false);
        const int port = agent["port"].asInt();
        client->Connect("127.0.0.1", port, "127.0.0.1", port, 1, 0);
    }

    // The command number must be the one that belongs to R, as 300 with CreateRoom. Uid is set
    // before fill runs.
    template <class R>
    void ask(int16_t command, auto fill) {
        R request;
        request.Uid = uid;
        fill(request);
        client->RpcSend(command, request.Pack());
    }

    struct Answer {
        uint32_t status = 0;
        bool success = false;
        Vell::Protocol::AnyRecord record;
    };
    // The next one, or none where it never comes.
    Answer answer() {
        // Twenty seconds without a reply give the default Answer, whose success is false as in a
        // refusal.
        until([this] { return !answers.empty(); });
        if (answers.empty()) return {};
        const Answer first = answers.front();
        answers.erase(answers.begin());
        return first;
    }
    template <class R>
    std::vector<R> heard() const {
        std::vector<R> list;
        for (const auto& record : told)
            if (const R* one = std::get_if<R>(&record)) list.push_back(*one);
        return list;
    }

    // Lets all of them work. On a full machine a thread may wait for seconds until it's its turn.
    static bool until(const std::function<bool()>& test, double seconds = 20) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        // The test comes before the clock, so what already holds counts even with no time left.
        while (!test()) {
            if (std::chrono::steady_clock::now() > end) return false;
            for (Peer* peer : all_g)
                if (peer->client) peer->client->Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return true;
    }

    Device device;
    std::string uid;
    std::shared_ptr<Vell::Client> client;
    bool isConnected = false;
    std::atomic<int> pings = 0;
    int ends = 0;
    std::vector<Vell::Protocol::AnyRecord> told;
    std::vector<Answer> answers;

    // The handlers and all_g hold this address, so a Peer must stay where it was made.
    Peer(const Peer&) = delete;
    ~Peer() { std::erase(all_g, this); }

private:
    struct Listed {
        explicit Listed(Peer* peer) { all_g.push_back(peer); }
    } listed_{this};
    static inline std::vector<Peer*> all_g;
};

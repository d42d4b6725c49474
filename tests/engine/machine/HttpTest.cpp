/*
 * Tests HTTP transfers against small servers in the same process, with certificates made on the
 * spot. Each test directs game.test to its server and sends requests through one Http, whose
 * frame() has to be called until a transfer is done. Covered are bodies and headers, the end state
 * of each kind of failure, certificate checks, a verifier supplied by the caller, streaming into a
 * receiver, and letting go of transfers. AddressReader is tested too; it gets along without
 * frames.
 */
#include "engine/machine/Http.h"
#include "base/Codec.h"
#include "engine/Pace.h"
#include "engine/files/Files.h"
#include "tests/engine/TestServer.h"
#include <chrono>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using namespace engine;
using State = HttpTransfer::State;

namespace {

// The state is used as an index, so the names must stand in the order of the enum, and a new state
// needs its name at the same place.
const char* stateName(State state) {
    const char* names[] = {"Initial", "Queued",  "Processing",         "Finished",
                           "Error",   "Aborted", "ConnectionTimedOut", "TimedOut"};
    return names[int(state)];
}

// The order of the first two members matters: own is signed by root, which must exist by then.
// Http trusts root through its file, so servers with own are accepted.
struct HttpTest : testing::Test {
    Identity root = Identity::make({.name = "root"});
    Identity own = Identity::make({.name = "server", .host = "game.test"}, &root);
    Http http;

    void SetUp() override {
        Files::write(rootFile, root.pem());
        http.trust(rootFile);
    }
    std::string rootFile = Files::temporaryPath() + "/root.pem";

    // Sends a request and drives the frames until it is done. After 20 seconds it notes a failure
    // and returns the unfinished transfer, so a hang doesn't block the whole run; callers may then
    // find no response in it.
    std::shared_ptr<HttpTransfer> run(HttpRequest request) {
        auto transfer = http.send(std::move(request));
        auto start = std::chrono::steady_clock::now();
        while (!transfer->isDone()) {
            Pace::frame();
            http.frame();
            if (std::chrono::steady_clock::now() - start > std::chrono::seconds(20)) {
                ADD_FAILURE() << "it hangs";
                break;
            }
        }
        return transfer;
    }
};

struct Collector : HttpReceiver {
    std::string log;
    base::Bytes all;
    // All bits set is the largest size_t, so by default the receiver takes everything. With a
    // limit, the block that reaches it is still stored, and the false returned then asks for the
    // transfer to stop.
    size_t most = ~size_t{0};
    void contentLength(uint64_t length) override { log += "length " + std::to_string(length) + " "; }
    bool receive(base::ByteView block) override {
        all.insert(all.end(), block.begin(), block.end());
        return all.size() < most;
    }
};

}

TEST_F(HttpTest, PostsAndReadsWhatComesBack) {
    base::Bytes packed = base::gzip(base::bytesOf("the answer"));
    TestServer server({own}, [&](const TestServer::Request& request) {
        // Only this path sends gzip; the transfer must unpack it before the body is read.
        if (request.path == "/packed") {
            return TestServer::answer(200, std::string(base::textOf(packed)), "Content-Encoding: gzip\r\n");
        }
        return TestServer::answer(request.path == "/bad" ? 404 : 200, request.body, "X-Some: 1\r\nx-some: 2\r\n");
    });
    server.serve(http, "game.test");
    std::string large(300'000, 'x');
    auto transfer = run({.address = "https://game.test/a/b?c",
                         .headers = {{"X-Empty", ""}, {"X-Full", "yes"}},
                         .body = base::Bytes(large.begin(), large.end())});
    ASSERT_EQ(transfer->state(), State::Finished) << transfer->error();
    EXPECT_EQ(base::textOf(transfer->response()->body), large);
    // The server sends this header twice in different case. Both values end up under the
    // lower-case name, in the order sent.
    EXPECT_EQ(transfer->response()->headers.at("x-some"), (std::vector<std::string>{"1", "2"}));
    TestServer::Request seen = server.requests().at(0);
    // No method was given; the body alone makes it a POST. The host is missing from the path,
    // while the query stays.
    EXPECT_EQ(seen.method + seen.path, "POST/a/b?c");
    EXPECT_EQ(seen.headers.at("x-full"), "yes");
    // A header with an empty value has to be sent as well, not dropped.
    ASSERT_TRUE(seen.headers.contains("x-empty"));
    EXPECT_EQ(seen.headers.at("x-empty"), "");

    transfer = run({.address = "https://game.test/packed"});
    EXPECT_EQ(base::textOf(transfer->response()->body), "the answer");

    transfer = run({.address = "https://game.test/bad", .body = base::Bytes{'!'}});
    // A 404 is still a complete answer, so the transfer finishes without an error and the status
    // has to be looked at separately.
    EXPECT_EQ(transfer->state(), State::Finished);
    EXPECT_EQ(transfer->error(), "");
    EXPECT_EQ(transfer->response()->status, 404);
    EXPECT_EQ(transfer->response()->reason, "Reason of 404");
    EXPECT_EQ(transfer->progress(), 1);
    // All three requests went over one connection, so it was kept and used again, even after the
    // 404.
    EXPECT_EQ(server.connections(), 1);
    EXPECT_EQ(http.running(), 0u);
    // The line break would end the header and start one called C, so send() throws before a
    // transfer exists.
    EXPECT_THROW(http.send({.address = "https://game.test/", .headers = {{"A", "b\r\nC: d"}}}), std::invalid_argument);
}

TEST_F(HttpTest, TellsHowATransferFailed) {
    // With true the server closes the line after its text. That is all that sets /halting, which
    // runs into the timeout, apart from /short, which loses its connection.
    TestServer server({own}, [&](const TestServer::Request& request) -> TestServer::Answer {
        if (request.path == "/silent") server.stall();
        if (request.path == "/halting") return {"HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhalf"};
        if (request.path == "/short") return {"HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nhalf", true};
        // Only the four bytes announced belong to the body; what follows them must not turn a
        // complete answer into a failure.
        if (request.path == "/long") return {"HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nhalf and more", true};
        if (request.path == "/nothing") return {"", true};
        if (request.path == "/garbage") return {"what?\r\n\r\n", true};
        // Reached by /damaged: the four bytes arrive in full but are no gzip, so the status is
        // known and the body still fails.
        return {"HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: 4\r\n\r\nhalf", true};
    });
    server.serve(http, "game.test");
    struct Case {
        const char* path;
        State state;
        int status;
    };
    for (const Case& one :
         {Case{"/silent", State::TimedOut, 0}, Case{"/halting", State::TimedOut, 200},
          Case{"/short", State::ConnectionTimedOut, 200}, Case{"/long", State::Finished, 200},
          Case{"/nothing", State::Error, 0}, Case{"/garbage", State::Error, 0}, Case{"/damaged", State::Error, 200}}) {
        double timeout = one.state == State::TimedOut ? 1 : 15; // a busy machine must not turn one into the other
        auto transfer = run({.address = std::string("https://game.test") + one.path, .timeout = timeout});
        EXPECT_EQ(transfer->state(), one.state) << one.path << " " << stateName(transfer->state());
        // A transfer without a response counts as 0 here, which sets failures before the status
        // line apart from those in the body.
        EXPECT_EQ(transfer->response() ? transfer->response()->status : 0, one.status) << one.path;
        EXPECT_EQ(transfer->error().empty(), one.state == State::Finished) << one.path;
        EXPECT_EQ(transfer->progress(), 1);
    }
    // Errors start with the names of Java exceptions, and callers can tell failures apart by them.
    // The ending .invalid is reserved, so this host can't exist.
    EXPECT_TRUE(run({.address = "https://nowhere.invalid/"})->error().starts_with("java.net.UnknownHostException"));
    EXPECT_EQ(run({.address = "file:///etc/hostname"})->state(), State::Error);
    EXPECT_EQ(run({.address = "http://127.0.0.1:1/"})->state(), State::ConnectionTimedOut); // nobody listens there

    TestServer deaf({}, [](auto&) { return TestServer::Answer{}; }); // speaks no TLS
    deaf.serve(http, "other.test");
    // useLocalServer() finds the port in a file called ports in the folder it is given; here it is
    // written by hand, so that https leads to a server without TLS.
    Files::write(Files::temporaryPath() + "/deaf/ports", "https " + std::to_string(deaf.port()));
    http.useLocalServer(Files::temporaryPath() + "/deaf", {"game.test"});
    // The TCP connection succeeds, but the greeting gets no reply. It counts as part of
    // connecting, so 0.3 seconds apply and the state is not TimedOut.
    auto transfer = run({.address = "https://game.test/", .connectTimeout = 0.3, .timeout = 5});
    EXPECT_EQ(transfer->state(), State::ConnectionTimedOut) << stateName(transfer->state());
}

// The server goes while both still greet each other: the game may try again, and doesn't blame the certificate.
TEST_F(HttpTest, ALineThatBreaksEarlyIsNoWrongCertificate) {
    const int door = socket(AF_INET, SOCK_STREAM, 0);
    // Port 0 lets the system choose a free one; getsockname() below reads back which it was.
    sockaddr_in place{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof place;
    ASSERT_EQ(bind(door, reinterpret_cast<sockaddr*>(&place), size), 0);
    ASSERT_EQ(listen(door, 2), 0);
    getsockname(door, reinterpret_cast<sockaddr*>(&place), &size);
    std::thread server([door] {
        // The flag goes into the linger option: with 0 the line is closed in the normal way, with
        // 1 and no waiting time close() sends a reset.
        for (const int isReset : {0, 1}) {
            const int line = accept(door, nullptr, nullptr);
            char greeting[4096];
            // Waits for the client's first bytes, so that the line breaks in the middle of the
            // greeting and not before it.
            EXPECT_GT(read(line, greeting, sizeof greeting), 0);
            const linger end{isReset, 0};
            setsockopt(line, SOL_SOCKET, SO_LINGER, &end, sizeof end);
            close(line);
        }
    });
    Files::write(Files::temporaryPath() + "/gone/ports", "https " + std::to_string(ntohs(place.sin_port)));
    http.useLocalServer(Files::temporaryPath() + "/gone", {"game.test"});
    for (const char* how : {"closed", "reset"}) {
        const auto transfer = run({.address = "https://game.test/"});
        EXPECT_EQ(transfer->state(), State::ConnectionTimedOut) << how << " " << stateName(transfer->state());
        // A javax error is what a refused certificate gives, as the next test shows, and a game
        // would take that for final.
        EXPECT_FALSE(transfer->error().starts_with("javax")) << transfer->error();
    }
    // The thread ends only after two connections have come, one for each transfer above.
    server.join();
    close(door);
}

TEST_F(HttpTest, RefusesForeignCertificates) {
    Identity other = Identity::make({.name = "root"}); // the same name, another key
    // Each case has one thing wrong. The last is signed by own, which comes from the trusted root
    // but is no authority and so may not sign others.
    std::pair<const char*, Identity> cases[] = {
        {"another host", Identity::make({.host = "other.test"}, &root)},
        {"expired", Identity::make({.host = "game.test", .daysLeft = -1}, &root)},
        {"unknown root", Identity::make({.host = "game.test"}, &other)},
        {"signed by itself", Identity::make({.host = "game.test"})},
        {"signed by no authority", Identity::make({.host = "game.test"}, &own)},
    };
    for (auto& [name, identity] : cases) {
        // The server sends own along with the certificate, so in the last case the chain to the
        // root can be built and must fail for the missing right to sign.
        TestServer server({identity, own}, [](auto&) { return TestServer::answer(200, ""); });
        server.serve(http, "game.test");
        auto transfer = run({.address = "https://game.test/", .body = base::Bytes{'s'}, .timeout = 5});
        EXPECT_EQ(transfer->state(), State::Error) << name;
        EXPECT_TRUE(transfer->error().starts_with("javax.net.ssl.SSLHandshakeException")) << transfer->error();
        // The check has to come before the request: no byte of the body may reach a server that
        // isn't accepted.
        EXPECT_TRUE(server.requests().empty()) << name;
    }
}

// Such a host may come late: behind an address without TLS, or behind the local server, which has a root of its own.
TEST_F(HttpTest, KnowsTheSystemsRootsWhereverItIsSent) {
    // A root that the fixture's Http was never given. It is known only through SSL_CERT_FILE,
    // which OpenSSL takes as the place of the system's roots.
    const Identity system = Identity::make({.name = "system"});
    const std::string file = Files::temporaryPath() + "/system.pem";
    Files::write(file, system.pem());
    setenv("SSL_CERT_FILE", file.c_str(), 1);
    TestServer foreign({Identity::make({.host = "localhost"}, &system)},
                       [](auto&) { return TestServer::answer(200, "arrived"); });
    const std::string there = "https://localhost:" + std::to_string(foreign.port()) + "/";
    const auto sendOn = [&](auto&) { return TestServer::answer(302, "", "Location: " + there + "\r\n"); };
    // Two ways to the same foreign host: plain has no TLS, so roots first matter after its
    // redirect, while local begins with the fixture's root and must accept the system's as well
    // once it is sent on.
    TestServer plain({}, sendOn), local({own}, sendOn);
    local.serve(http, "game.test");
    for (const std::string& address :
         {there, "http://127.0.0.1:" + std::to_string(plain.port()) + "/", std::string("https://game.test/")}) {
        // It accepts everything it is asked about. As connections aren't shared between verifiers,
        // each address gets a new greeting and can't profit from the round before.
        const auto line = std::make_shared<const HttpVerifier>([](auto&) { return true; }); // each has one of its own
        const auto transfer = run({.address = address, .verifier = line});
        EXPECT_EQ(transfer->state(), State::Finished) << address << " " << transfer->error();
        if (transfer->response()) EXPECT_EQ(base::textOf(transfer->response()->body), "arrived") << address;
    }
    // The variable belongs to the whole process and would name the wrong roots for later tests.
    unsetenv("SSL_CERT_FILE");
}

TEST_F(HttpTest, AsksTheVerifierOnEachOfItsConnections) {
    TestServer server({own}, [](auto&) { return TestServer::answer(200, "ok"); });
    server.serve(http, "game.test");
    // Leaves an open connection that no verifier has seen. The requests with a verifier must not
    // use it, or they would get through unasked.
    ASSERT_EQ(run({.address = "https://game.test/"})->state(), State::Finished);

    // Both are atomic because the verifier may be called from a thread other than the test's.
    std::atomic<int> asked = 0;
    std::atomic<bool> answer = false;
    auto verifier = std::make_shared<const HttpVerifier>([&](const CertificateChain& chain) {
        ++asked;
        EXPECT_EQ(chain.host, "game.test");
        EXPECT_EQ(chain.sent.size(), 1u);
        // The server sends its own certificate alone; the chain built from it has two, with the
        // trusted root added.
        EXPECT_EQ(chain.built.size(), 2u);
        // An exception from the verifier counts as a refusal, just like false in the first round.
        if (asked == 2) throw std::runtime_error("no idea");
        return answer.load();
    });
    for (int i = 0; i < 2; ++i) {
        auto transfer = run({.address = "https://game.test/", .body = base::Bytes{'s'}, .verifier = verifier});
        EXPECT_EQ(transfer->state(), State::Error);
        EXPECT_TRUE(transfer->error().starts_with("javax.net.ssl.SSLHandshakeException")) << transfer->error();
        EXPECT_EQ(asked, i + 1);
        // A refusal concerns the verifier's own connection; requests without one go on working.
        ASSERT_EQ(run({.address = "https://game.test/"})->state(), State::Finished);
    }
    // One request before the loop and one plain request in each round make three, so the two
    // refused ones never arrived.
    EXPECT_EQ(server.requests().size(), 3u);
    answer = true;
    EXPECT_EQ(run({.address = "https://game.test/", .verifier = verifier})->state(), State::Finished);
    EXPECT_EQ(run({.address = "https://game.test/", .verifier = verifier})->state(), State::Finished);
    EXPECT_EQ(asked, 3); // the second one came over the first one's connection
}

TEST_F(HttpTest, StreamsABodyIntoItsReceiver) {
    std::string large;
    for (int i = 0; i < 3'000'000; ++i) large += static_cast<char>(i * i >> 8);
    // The right side is put together first, so 3,000,000 bytes grow by 6,000,000 to the 9,000,000
    // that the receiver is told of.
    large += large + large;
    TestServer server({own}, [&](const TestServer::Request& request) {
        // A streamed body is asked for unpacked, so the announced length is the number of bytes
        // that the receiver gets.
        EXPECT_EQ(request.headers.at("accept-encoding"), "identity");
        // Without a length the body ends when the line closes. The receiver then isn't told one,
        // so its log stays empty and the text below is the body alone.
        if (request.path == "/unknown") return TestServer::Answer{"HTTP/1.1 200 OK\r\n\r\nto the end", true};
        return TestServer::answer(200, request.path == "/empty" ? "" : large);
    });
    server.serve(http, "game.test");
    auto whole = std::make_shared<Collector>();
    auto transfer = run({.address = "https://game.test/", .receiver = whole});
    EXPECT_EQ(transfer->state(), State::Finished) << transfer->error();
    EXPECT_EQ(whole->log, "length 9000000 ");
    // Compared inside EXPECT_TRUE, since EXPECT_EQ would print megabytes if they differed.
    EXPECT_TRUE(base::textOf(whole->all) == large);
    // The bytes went to the receiver and are not kept a second time in the response.
    EXPECT_TRUE(transfer->response()->body.empty());

    auto unknown = std::make_shared<Collector>(), empty = std::make_shared<Collector>();
    run({.address = "https://game.test/unknown", .receiver = unknown});
    EXPECT_EQ(unknown->log + std::string(base::textOf(unknown->all)), "to the end");
    run({.address = "https://game.test/empty", .receiver = empty});
    EXPECT_EQ(empty->log, "length 0 ");

    auto impatient = std::make_shared<Collector>();
    // The receiver says no at 100,000 of 9,000,000 bytes. That is a wish and no failure, hence
    // Aborted and not Error.
    impatient->most = 100'000;
    transfer = run({.address = "https://game.test/", .receiver = impatient});
    EXPECT_EQ(transfer->state(), State::Aborted);
    EXPECT_EQ(transfer->progress(), 1);
    EXPECT_EQ(http.running(), 0u);
}

TEST_F(HttpTest, LetsGoOfWhatNobodyHolds) {
    TestServer server({own}, [&](auto&) {
        server.stall();
        return TestServer::Answer{};
    });
    server.serve(http, "game.test");
    std::vector<std::shared_ptr<HttpTransfer>> held;
    for (int i = 0; i < 20; ++i) held.push_back(http.send({.address = "https://game.test/"}));
    EXPECT_EQ(http.running(), 20u);
    http.frame();
    // These were the last owners of the transfers. The count falls to zero at once, with no frame
    // in between, so Http must not own them itself.
    held.clear();
    EXPECT_EQ(http.running(), 0u);
    auto late = http.send({.address = "https://game.test/"});
    late->abort();
    // A second abort() must change nothing.
    late->abort();
    EXPECT_EQ(late->state(), State::Aborted);
}

// No frame runs in here, neither of Pace nor of http, so the reader has to do its work on its own
// while this thread sleeps.
TEST_F(HttpTest, ReadsOtherAddressesWhileTheMainThreadWaits) {
    std::string folder = Files::temporaryPath() + "/a folder";
    Files::write(folder + "/x.txt", "content");
    auto read = [](const std::string& address) {
        AddressReader reader(address);
        for (int i = 0; i < 1000 && !reader.isDone(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(5));
        EXPECT_EQ(reader.progress(), 1);
        // The first 29 characters are just the length of java.io.FileNotFoundException, which cuts
        // off the rest of the message; shorter errors come through whole.
        return reader.error().empty() ? reader.text() : reader.error().substr(0, 29);
    };
    EXPECT_EQ(read("file://" + folder + "/x.txt"), "content");
    // The blank in the folder's name is accepted as it is, as above, and as %20.
    EXPECT_EQ(read("file://" + Files::temporaryPath() + "/a%20folder/x.txt"), "content");
    // In a jar address the part !/assets stands for the folder itself, so this leads to the same
    // x.txt.
    EXPECT_EQ(read("jar:file://" + folder + "!/assets/x.txt"), "content");
    EXPECT_EQ(read("file://" + folder + "/y.txt"), "java.io.FileNotFoundException");
    TestServer server({},
                      [](auto& request) { return TestServer::answer(request.path == "/x" ? 200 : 500, "over HTTP"); });
    EXPECT_EQ(read("http://127.0.0.1:" + std::to_string(server.port()) + "/x"), "over HTTP");
    // Here a status of 500 is an error made of status and reason, whereas an HttpTransfer finishes
    // with it.
    EXPECT_EQ(read("http://127.0.0.1:" + std::to_string(server.port()) + "/y"), "500 Reason of 500");
}

TEST_F(HttpTest, ProgressMovesUpToTheLastByte) {
    TestServer server({own}, [](const TestServer::Request&) {
        // Two of the 1,000 bytes announced never come and the line stays open, so the transfer
        // can't finish while progress is measured.
        return TestServer::Answer{"HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\n" + std::string(998, 'x')};
    });
    server.serve(http, "game.test");
    auto transfer = http.send({.address = "https://game.test/"});
    // Tries for about five seconds until 998 of 1,000 bytes are counted. Progress must show 0.998
    // then; a full 1 is kept for transfers that are done.
    for (int i = 0; i < 1000 && transfer->progress() < 0.99f; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        http.frame();
    }
    EXPECT_FLOAT_EQ(transfer->progress(), 0.998f);
}

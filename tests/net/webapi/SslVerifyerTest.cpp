/*
 * Checks which certificate chains a pinning verifier lets through in real HTTPS transfers to a
 * local test server, and how a ticket counter behaves where its numbers wrap. For a chain, the
 * same Http object sends one request without a verifier and then one with a pin. Both are judged
 * by the end state of the transfer and by how much the server has received. The ticket test needs
 * no server.
 */
#include "net/webapi/SslVerifyer.h"
#include "engine/Pace.h"
#include "engine/files/Files.h"
#include "net/webapi/TicketCounter.h"
#include "net/webapi/wire/Wire.h"
#include "tests/engine/TestServer.h"
#include <gtest/gtest.h>
#include <openssl/x509.h>

using namespace engine;
using WebApi::Wire::certificateDigest;

namespace {

// Another certificate that bears the same signature bits.
Identity forge(const Identity& pinned, const Identity& issuer) {
    // It bears the name of the certificate it passes for, "middle", but has a key and an issuer of
    // its own.
    Identity forged = Identity::make({.name = "middle"}, &issuer);
    const ASN1_BIT_STRING *from, *to;
    X509_get0_signature(&from, nullptr, pinned.certificate.get());
    X509_get0_signature(&to, nullptr, forged.certificate.get());
    // X509_get0_signature() hands out pointers into the certificates themselves, so this writes
    // into the forged one in place. ASN1_STRING_set() copies the bytes, so the forged one doesn't
    // depend on the pinned one afterwards.
    ASN1_STRING_set(const_cast<ASN1_BIT_STRING*>(to), from->data, from->length);
    return forged;
}

}

TEST(SslVerifyer, LetsOnlyPinnedServersIn) {
    Identity ours = Identity::make({.name = "our root"}), theirs = Identity::make({.name = "another trusted root"});
    Identity middle = Identity::make({.name = "middle"}, &ours);
    Identity expiredMiddle = Identity::make({.name = "expired middle", .daysLeft = -1}, &ours);
    Identity nobody = Identity::make({.name = "a root that nobody trusts"});
    Identity unknown = Identity::make({.name = "unknown"}, &nobody);
    Identity own = Identity::make({.name = "own", .host = "game.test"}, &middle);
    Identity foreign = Identity::make({.name = "foreign", .host = "game.test"}, &theirs);

    // Both roots are trusted, so that a chain from "theirs" passes the ordinary check and nothing
    // but the pin can refuse it. The root of "unknown" is left out.
    std::string roots = Files::temporaryPath() + "/roots.pem";
    Files::write(roots, ours.pem() + theirs.pem());
    // The lambda holds the shared pointer by value, which keeps the SslVerifyer alive as long as
    // the HttpVerifier that calls it.
    auto verifierOf = [](const Identity& pinned) {
        auto ssl = std::make_shared<WebApi::SslVerifyer>(std::vector{certificateDigest(*pinned.certificate)});
        return std::make_shared<const HttpVerifier>([ssl](const CertificateChain& c) { return ssl->IsValid(c); });
    };

    struct Case {
        const char* name;
        const Identity& pinned;
        std::vector<Identity> sent;
        bool accepted;
        bool trusted = true; // so that it is open to calls without a pin
    };
    // A pin has to fit a certificate that really vouches for the server. With {foreign, middle}
    // the pinned "middle" is in the chain, but "foreign" was signed by "theirs", so the answer is
    // no.
    const Case cases[] = {
        {"own pinned", own, {own, middle}, true},
        {"middle pinned", middle, {own, middle}, true},
        {"no pin", foreign, {own, middle}, false},
        {"only the root pinned", ours, {own, middle}, false},
        {"root sent along", own, {own, middle, ours}, false},
        {"expired one sent along", own, {own, middle, expiredMiddle}, false},
        {"another host", middle, {Identity::make({.host = "other.test"}, &middle), middle}, false, false},
        {"expired", middle, {Identity::make({.host = "game.test", .daysLeft = -1}, &middle), middle}, false, false},
        {"unknown root", unknown, {Identity::make({.host = "game.test"}, &unknown), unknown}, false, false},
        {"a pinned one sent along by another authority's", middle, {foreign, middle}, false},
        {"copied signature bits", middle, {foreign, forge(middle, theirs)}, false},
    };
    for (const Case& one : cases) {
        // A new Http for a case, so that no connection of the case before can be used again.
        std::optional<Http> http(std::in_place);
        http->trust(roots);
        TestServer server(one.sent, [](auto&) { return TestServer::answer(200, ""); });
        server.serve(*http, "game.test");
        auto run = [&](std::shared_ptr<const HttpVerifier> verifier) {
            auto transfer = http->send({.address = "https://game.test/",
                                        .body = base::Bytes{'s'},
                                        .timeout = 10,
                                        .verifier = std::move(verifier)});
            while (!transfer->isDone()) {
                Pace::frame();
                http->frame();
            }
            // A transfer is also done when it has failed, so being done doesn't count as being
            // accepted.
            return transfer->state() == HttpTransfer::State::Finished;
        };
        EXPECT_EQ(run(nullptr), one.trusted) << one.name; // what it leaves behind mustn't help the pinned one
        // Taken after the run without a pin, so that the last check counts just what the pinned
        // run adds.
        size_t before = server.received();
        EXPECT_EQ(before > 0, one.trusted) << one.name;
        EXPECT_EQ(run(verifierOf(one.pinned)), one.accepted) << one.name;
        // The client goes first and the server is waited for, so that bytes still under way are
        // counted. A refused server must not have got a single one more than before.
        http.reset();
        server.waitForSilence();
        EXPECT_EQ(server.received() > before, one.accepted) << one.name;
    }
}

TEST(TicketCounter, TellsLiveTicketsBySlot) {
    // Counting goes on from 0xFFFFFFFE: the first ticket is 0xFFFFFFFF and the second wraps round
    // to 0.
    WebApi::TicketCounter counter(64, 0xFFFFFFFE);
    auto first = counter.purchase(), second = counter.purchase();
    EXPECT_EQ(first.Identifier(), 0xFFFFFFFF);
    EXPECT_EQ(second.Identifier(), 0u);
    EXPECT_TRUE(counter.consume(WebApi::TicketCounter::Ticket(64))); // shares the slot of 0
    EXPECT_FALSE(counter.consume(second));
    // 0xFFFFFFFF leaves 63 when divided by 64, so its slot isn't touched by what happened to 0 and
    // 64.
    EXPECT_TRUE(counter.verify(first));
    counter.clear();
    EXPECT_FALSE(counter.consume(first));
}

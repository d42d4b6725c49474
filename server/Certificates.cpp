#include "server/Certificates.h"
#include <filesystem>
#include <fstream>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>
#include <stdexcept>

namespace server {
namespace {

constexpr long Month = 30 * 86400;

template <auto free>
struct Free {
    template <class T>
    void operator()(T* object) const {
        free(object);
    }
};
using KeyPair = std::unique_ptr<EVP_PKEY, Free<EVP_PKEY_free>>;
using Certificate = std::unique_ptr<X509, Free<X509_free>>;
using Bio = std::unique_ptr<BIO, Free<BIO_free_all>>;

void check(bool good) {
    if (!good) throw std::runtime_error("the server's certificates can't be made");
}

void extend(X509* certificate, X509* issuer, int kind, const std::string& value) {
    X509V3_CTX context;
    X509V3_set_ctx(&context, issuer, certificate, nullptr, nullptr, 0);
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, &context, kind, value.c_str());
    check(extension && X509_add_ext(certificate, extension, -1));
    X509_EXTENSION_free(extension);
}

Certificate make(const std::string& name, EVP_PKEY* key, X509* issuer, EVP_PKEY* issuerKey, long days) {
    Certificate c(X509_new());
    check(X509_set_version(c.get(), 2));
    uint64_t serial;
    check(RAND_bytes(reinterpret_cast<unsigned char*>(&serial), sizeof serial) == 1);
    ASN1_INTEGER_set_uint64(X509_get_serialNumber(c.get()), serial >> 1);
    X509_gmtime_adj(X509_getm_notBefore(c.get()), -86400);
    X509_gmtime_adj(X509_getm_notAfter(c.get()), days * 86400);
    X509_NAME_add_entry_by_txt(X509_get_subject_name(c.get()), "CN", MBSTRING_UTF8,
                               reinterpret_cast<const unsigned char*>(name.c_str()), -1, -1, 0);
    X509_set_issuer_name(c.get(), X509_get_subject_name(issuer ? issuer : c.get()));
    X509_set_pubkey(c.get(), key);
    if (!issuer) {
        extend(c.get(), c.get(), NID_basic_constraints, "critical,CA:TRUE");
        extend(c.get(), c.get(), NID_key_usage, "critical,keyCertSign");
        extend(c.get(), c.get(), NID_subject_key_identifier, "hash"); // tells roots of one name apart
        check(X509_sign(c.get(), issuerKey, EVP_sha256()));
    }
    return c;
}

std::string text(const std::function<int(BIO*)>& write) {
    Bio bio(BIO_new(BIO_s_mem()));
    check(write(bio.get()));
    char* data;
    long size = BIO_get_mem_data(bio.get(), &data);
    return {data, size_t(size)};
}

void save(const std::string& file, const std::string& text, bool secret) {
    namespace fs = std::filesystem;
    std::string part = file + ".part";
    std::ofstream(part) << "";
    if (secret) fs::permissions(part, fs::perms::owner_read | fs::perms::owner_write);
    std::ofstream out(part);
    out << text;
    out.close();
    if (!out) throw std::runtime_error("can't write " + file);
    fs::rename(part, file);
}

Certificate load(const std::string& file) {
    Bio bio(BIO_new_file(file.c_str(), "r"));
    return Certificate(bio ? PEM_read_bio_X509(bio.get(), nullptr, nullptr, nullptr) : nullptr);
}

bool usable(const Certificates& files, const std::vector<std::string>& hosts) {
    Certificate root = load(files.root), own = load(files.certificate);
    Bio keyFile(BIO_new_file(files.key.c_str(), "r"));
    KeyPair key(keyFile ? PEM_read_bio_PrivateKey(keyFile.get(), nullptr, nullptr, nullptr) : nullptr);
    if (!root || !own || !key) return false;
    time_t now = time(nullptr), soon = now + Month;
    for (X509* one : {root.get(), own.get()}) // the clock may have been wrong when they were made
        if (X509_cmp_time(X509_get0_notBefore(one), &now) > 0 || X509_cmp_time(X509_get0_notAfter(one), &soon) < 0)
            return false;
    if (X509_verify(own.get(), X509_get0_pubkey(root.get())) != 1 || X509_check_private_key(own.get(), key.get()) != 1)
        return false;
    return std::all_of(hosts.begin(), hosts.end(), [&](const std::string& host) {
        return X509_check_host(own.get(), host.c_str(), host.size(), 0, nullptr) == 1;
    });
}

}

Certificates certificatesIn(const std::string& folder, const std::vector<std::string>& hosts,
                            const std::string& rootName, const std::string& certificateName) {
    Certificates files{folder + "/" + rootName, folder + "/" + certificateName,
                       folder + "/" + certificateName + ".key"};
    if (usable(files, hosts)) return files;

    KeyPair rootKey(EVP_EC_gen("P-256")), key(EVP_EC_gen("P-256"));
    check(rootKey && key);
    Certificate root = make("Corvanthe local root", rootKey.get(), nullptr, rootKey.get(), 3650);
    Certificate own = make("Corvanthe local server", key.get(), root.get(), rootKey.get(), 800);
    std::string names;
    for (const std::string& host : hosts) names += (names.empty() ? "DNS:" : ",DNS:") + host;
    extend(own.get(), root.get(), NID_subject_alt_name, names);
    extend(own.get(), root.get(), NID_basic_constraints, "critical,CA:FALSE");
    extend(own.get(), root.get(), NID_ext_key_usage, "serverAuth");
    extend(own.get(), root.get(), NID_authority_key_identifier, "keyid:always");
    check(X509_sign(own.get(), rootKey.get(), EVP_sha256()));

    // The root's key is forgotten: nobody can sign another certificate that the client would trust.
    save(files.key,
         text([&](BIO* b) { return PEM_write_bio_PrivateKey(b, key.get(), nullptr, nullptr, 0, nullptr, nullptr); }),
         true);
    save(files.root, text([&](BIO* b) { return PEM_write_bio_X509(b, root.get()); }), false);
    save(files.certificate, text([&](BIO* b) { return PEM_write_bio_X509(b, own.get()); }), false);
    return files;
}

}

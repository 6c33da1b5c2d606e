#include "engine/secrets.h"

#include <sodium.h>

#include <optional>
#include <system_error>
#include <utility>

#include "engine/files.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

const unsigned char* bytes(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

unsigned char* bytes(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

// A nonce and the encrypted text behind it.
std::string encrypt(const std::string& plain, const std::string& key) {
    std::string sealed(crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES + plain.size(), '\0');
    randombytes_buf(sealed.data(), crypto_secretbox_NONCEBYTES);
    crypto_secretbox_easy(bytes(sealed) + crypto_secretbox_NONCEBYTES, bytes(plain), plain.size(),
                          bytes(sealed), bytes(key));
    return sealed;
}

std::optional<std::string> decrypt(const std::string& sealed, const std::string& key) {
    constexpr std::size_t extra = crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES;
    if (sealed.size() < extra || key.size() != crypto_secretbox_KEYBYTES) return std::nullopt;
    std::string plain(sealed.size() - extra, '\0');
    const int wrong =
        crypto_secretbox_open_easy(bytes(plain), bytes(sealed) + crypto_secretbox_NONCEBYTES,
                                   sealed.size() - crypto_secretbox_NONCEBYTES, bytes(sealed), bytes(key));
    if (wrong) return std::nullopt;
    return plain;
}

}  // namespace

Secrets::Secrets(fs::path file) : file_(std::move(file)), keyFile_(file_) {
    keyFile_ += ".key";
    std::error_code error;
    if (!file_.empty() && fs::exists(file_, error)) load();
}

void Secrets::load() {
    if (const auto plain = decrypt(readFile(file_).value_or(""), readFile(keyFile_).value_or(""))) {
        bool whole = true;
        values_ = readEntries(*plain, whole);
        return;
    }
    keepAside(file_, "its key doesn't open it");
    std::error_code error;
    if (fs::exists(keyFile_, error)) keepAside(keyFile_, "it doesn't open the secrets");
}

std::string Secrets::get(const std::string& name) const {
    const auto found = values_.find(name);
    return found == values_.end() ? std::string() : found->second;
}

bool Secrets::set(const std::string& name, std::string_view value) {
    if (get(name) == value) return true;
    if (value.empty()) {
        values_.erase(name);
    } else {
        values_[name] = value;
    }
    return file_.empty() || save();
}

bool Secrets::save() const {
    std::error_code error;
    fs::create_directories(file_.parent_path(), error);
    auto key = readFile(keyFile_).value_or("");
    if (key.size() != crypto_secretbox_KEYBYTES) {
        key.resize(crypto_secretbox_KEYBYTES);
        randombytes_buf(key.data(), key.size());
        if (!writeFile(keyFile_, key, true)) return false;
    }
    return writeFile(file_, encrypt(writeEntries(values_), key), true);
}

}  // namespace engine

#include "engine/secrets.h"

#include <sodium.h>

#include <optional>
#include <stdexcept>
#include <system_error>
#include <utility>

#include "engine/files.h"
#include "engine/log.h"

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

// Beside a file with secrets, each copy with one of its own.
fs::path keyOf(fs::path file) {
    return file += ".key";
}

fs::path spareOf(fs::path file) {
    return file += ".spare";
}

std::optional<std::string> open(const fs::path& file) {
    return decrypt(readFile(file).value_or(""), readFile(keyOf(file)).value_or(""));
}

bool seal(const fs::path& file, const std::string& plain) {
    auto key = readFile(keyOf(file)).value_or("");
    if (key.size() != crypto_secretbox_KEYBYTES) {
        key.resize(crypto_secretbox_KEYBYTES);
        randombytes_buf(key.data(), key.size());
        if (!writeFile(keyOf(file), key, true)) return false;
    }
    return writeFile(file, encrypt(plain, key), true);
}

// A key alone is no damage: the game was ended before it had written anything with it.
void setAside(const fs::path& file) {
    std::error_code error;
    if (!fs::exists(file, error)) return;
    keepAside(file, "its key doesn't open it");
    if (fs::exists(keyOf(file), error)) keepAside(keyOf(file), "it doesn't open the secrets");
}

// Another user's, say, since somebody has put a backup back as root.
bool isHidden(const fs::path& file) {
    std::error_code error;
    return fs::exists(file, error) && !readFile(file);
}

}  // namespace

Secrets::Secrets(fs::path file) : file_(std::move(file)) {
    if (sodium_init() < 0) throw std::runtime_error("there is no source of chance for keys");
    if (!file_.empty()) load();
}

// Whichever of the two copies is damaged or missing is made anew from the other one.
void Secrets::load() {
    const auto plain = open(file_), spare = open(spareOf(file_));
    if (!plain && !spare) {
        // Nothing says that they are damaged: they stay as they are until they can be read.
        for (const fs::path& copy : {file_, spareOf(file_)}) {
            if (!isHidden(copy) && !isHidden(keyOf(copy))) continue;
            logError(copy.string() + " or its key can't be read: whose are they?");
            return file_.clear();
        }
    }
    if (!plain) setAside(file_);
    if (!spare) setAside(spareOf(file_));
    if (!plain && !spare) return;
    const std::string& found = plain ? *plain : *spare;
    bool whole = true;
    values_ = readEntries(found, whole);
    if (!plain) seal(file_, found);
    if (!spare) seal(spareOf(file_), found);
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
    const std::string plain = writeEntries(values_);
    const bool saved = seal(file_, plain);
    return seal(spareOf(file_), plain) && saved;
}

}  // namespace engine

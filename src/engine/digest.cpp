/*
 * Writes MD5 digests and random bytes as hexadecimal text, with OpenSSL doing the work. Texts and
 * files go through the same Md5, a file block by block, so that its size doesn't matter for
 * memory.
 */
#include "engine/digest.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>
#include <cstdio>
#include <memory>
#include <stdexcept>
#include <vector>

namespace engine {
namespace {

// Two digits a byte, the high half first: 10 becomes "0a", so the text is always twice as long as
// the bytes.
std::string hex(const unsigned char* bytes, std::size_t count) {
    constexpr char digits[] = "0123456789abcdef";
    std::string text;
    for (std::size_t i = 0; i < count; ++i) {
        text += digits[bytes[i] >> 4];
        text += digits[bytes[i] & 15];
    }
    return text;
}

// Good for one digest: any number of add, then finish once.
class Md5 {
 public:
    Md5() { EVP_DigestInit_ex(context_.get(), EVP_md5(), nullptr); }
    void add(const void* bytes, std::size_t count) { EVP_DigestUpdate(context_.get(), bytes, count); }
    std::string finish() {
        std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
        unsigned size = 0;
        EVP_DigestFinal_ex(context_.get(), digest.data(), &size);
        return hex(digest.data(), size);
    }

 private:
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context_{EVP_MD_CTX_new(), EVP_MD_CTX_free};
};

}  // namespace

std::string md5(std::string_view text) {
    Md5 digest;
    digest.add(text.data(), text.size());
    return digest.finish();
}

std::string md5File(const std::filesystem::path& path) {
    // The e keeps the descriptor from programs started by exec. Without a file, the pointer
    // doesn't call fclose.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rbe"), std::fclose);
    if (!file) return {};
    Md5 digest;
    std::array<char, 65536> block;
    while (const auto count = std::fread(block.data(), 1, block.size(), file.get())) {
        digest.add(block.data(), count);
    }
    // A count of 0 ends the loop at the end of the file and on an error alike; only ferror tells
    // them apart.
    return std::ferror(file.get()) ? std::string() : digest.finish();
}

std::string randomHex(std::size_t bytes) {
    std::vector<unsigned char> random(bytes);
    // Going on without would hand out keys that can be guessed.
    if (RAND_bytes(random.data(), static_cast<int>(bytes)) != 1)
        throw std::runtime_error("no random numbers");
    return hex(random.data(), bytes);
}

}  // namespace engine

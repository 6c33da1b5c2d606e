/*
 * Hashes the bytes it is given with libsodium's generic hash, without a key, and returns lowercase
 * hex, so equal input gives equal text.
 */
#include "server/fingerprint.h"

#include <sodium.h>

#include <array>

namespace server {

std::string fingerprint(std::string_view secret) {
    std::array<unsigned char, crypto_generichash_BYTES> hash;
    crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(secret.data()),
                       secret.size(), nullptr, 0);
    // Two digits for each byte, and one place for the closing zero.
    std::array<char, 2 * hash.size() + 1> text;
    return sodium_bin2hex(text.data(), text.size(), hash.data(), hash.size());
}

}  // namespace server

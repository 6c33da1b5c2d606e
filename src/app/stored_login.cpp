/*
 * Keeps the last login in the store of secrets between two starts. Loading and saving share three
 * fixed keys, and changing one loses what was stored under it.
 */
#include "app/stored_login.h"

#include "engine/engine.h"
#include "engine/secrets.h"

namespace {
constexpr const char* account_key = "pelmoragame-qvb-account";
constexpr const char* kind_key = "pelmoragame-qvb-channel";
constexpr const char* token_key = "pelmoragame-qvb-refresh_token";
}  // namespace

StoredLogin StoredLogin::load() {
    const auto& secrets = engine::secrets();
    // The values fill the struct by position, in the order of its fields.
    return {secrets.get(account_key), secrets.get(kind_key), secrets.get(token_key)};
}

void StoredLogin::save() const {
    auto& secrets = engine::secrets();
    secrets.set(account_key, account);
    secrets.set(kind_key, kind);
    secrets.set(token_key, refresh_token);
}

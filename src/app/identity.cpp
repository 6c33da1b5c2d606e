/*
 * Looks for the device's proof among the local secrets first, and asks the web service when none
 * is kept there.
 */
#include "app/identity.h"

#include "app/app.h"
#include "app/device.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/secrets.h"
#include "framework/json.h"

void IdentityCheck::start(const std::string& web) {
    const std::string device = getDeviceID();
    if (device.empty()) return;
    // The device is part of the key, so a proof counts for this device alone.
    const std::string key = "isauth_" + device;
    app().pi = engine::secrets().get(key);
    if (!app().pi.empty() || web.empty()) return;
    // `key` is captured by value, because the answer comes after start() has returned. An answer
    // without a proof stores nothing, and the next start() asks again.
    request_ = engine::http().send({.url = web + "/isauthcn.php", .body = "id=" + engine::encodeUrl(device)},
                                   [key](const engine::HttpResponse& response) {
                                       const Value answer = parseJson(response.ok() ? response.body : "");
                                       if (const std::string pi = answer["pi"].text(); !pi.empty()) {
                                           app().pi = pi;
                                           engine::secrets().set(key, pi);
                                       }
                                   });
}

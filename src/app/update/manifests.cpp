/*
 * Reads the two JSON documents that describe an update and works out which archives a player's
 * device has to get. Both readers give nothing for a document that is no table, and the project
 * manifest is also refused when an archive's name or digest is unfit. changedAssets then takes two
 * such manifests, the installed and the newest, and compares them place by place, leaving out what
 * isn't meant for the player.
 */
#include "app/update/manifests.h"

#include <algorithm>

#include "engine/files.h"
#include "framework/json.h"

namespace {

// So 140272 and above is for everybody, -1 for the listed testers, and 140271 or 0 for nobody.
constexpr int lowest_version = 140272, for_testers = -1;

std::optional<std::string> optionalText(const Value& value) {
    // A missing field stays distinct from an empty text, and versions are compared with that
    // difference.
    return value.exists() ? std::optional(value.text()) : std::nullopt;
}

bool isDigest(std::string_view text) {
    // Capital letters are refused. A digest holds no dot either, which UpdateContent needs when it
    // cuts file names at the first one.
    return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

// False when one of them can't be an archive of ours: its name becomes part of an address, and its digest the
// name of a file.
bool readAssets(const Value& list, std::vector<ManifestAsset>& assets) {
    for (const auto& [place, entry] : list) {
        ManifestAsset asset;
        asset.name = entry["name"].text();
        asset.md5 = entry["md5"].text();
        // A negative size would make the sum for the progress display shrink.
        asset.size = std::max<std::int64_t>(0, entry["size"].integer());
        asset.version = entry["version"].integer();
        // Entries before the bad one are already in the list, so the caller has to drop the whole
        // manifest.
        if (!engine::staysInside(asset.name) || !isDigest(asset.md5)) return false;
        assets.push_back(std::move(asset));
    }
    return true;
}

bool isFor(const ManifestAsset& asset, const ProjectManifest& manifest, const std::string& player) {
    if (asset.version == for_testers) return manifest.users.contains(player);
    return asset.version >= lowest_version;
}

}  // namespace

std::optional<VersionManifest> VersionManifest::read(std::string_view json) {
    const Value document = parseJson(json);
    if (!document.isTable()) return std::nullopt;
    return VersionManifest{document["remoteManifestUrl"].text(), optionalText(document["updateVersion"]),
                           document["appVersionIOS"].text(), document["appVersionAndroid"].text(),
                           document["reviewIOSbuild"].text()};
}

std::optional<ProjectManifest> ProjectManifest::read(std::string_view json) {
    const Value document = parseJson(json), &assets = document["newassets"];
    ProjectManifest manifest{document["packageUrl"].text(), optionalText(document["updateVersion"])};
    if (!document.isTable()) return std::nullopt;
    // Without this list, the others are not finished either.
    if (assets["src32"].isTable() &&
        !(readAssets(assets["resnew"], manifest.new_assets) && readAssets(assets["src32"], manifest.src32) &&
          readAssets(assets["src64"], manifest.src64))) {
        return std::nullopt;
    }
    for (const auto& [player, tests] : document["users"]) {
        // The key is the player and the value a switch: {"17": true, "18": false} makes only 17 a
        // tester.
        if (tests != Value(false)) manifest.users.insert(player.text());
    }
    return manifest;
}

std::vector<ManifestAsset> changedAssets(const ProjectManifest& installed, const ProjectManifest& newest,
                                         const std::string& player) {
    std::vector<ManifestAsset> changed;
    const auto compare = [&](const std::vector<ManifestAsset>& here,
                             const std::vector<ManifestAsset>& there) {
        // With A, B installed and A, C, D newest, C and D are changed. An archive put in front
        // shifts the others, so they are all listed, though UpdateContent::has then spares those
        // that are still whole.
        for (std::size_t i = 0; i < there.size(); ++i) {
            // One that was only for testers has not come to everybody.
            const bool same =
                i < here.size() && here[i].md5 == there[i].md5 && isFor(here[i], installed, player);
            if (!same && isFor(there[i], newest, player)) changed.push_back(there[i]);
        }
    };
    compare(installed.new_assets, newest.new_assets);
    compare(installed.src(), newest.src());
    return changed;
}

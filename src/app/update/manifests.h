#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "framework/value.h"

// An update is described by two documents of the web server. The first says which content is the newest, and
// for which version of the app.
struct VersionManifest {
    // Where the second one lies; without it, at its usual place.
    std::string remoteManifestUrl;
    std::optional<std::string> updateVersion;
    std::string appVersionIOS;
    std::string appVersionAndroid;
    // The build that the platform's own shop is looking at.
    std::string reviewIOSbuild;

    // Nothing for a text that is no such document; the same below.
    static std::optional<VersionManifest> read(std::string_view json);
};

// An archive with content: files that go ahead of the packaged ones of the same name.
struct ManifestAsset {
    std::string name;
    std::string md5;
    std::int64_t size = 0;
    // -1 for those that only testers get; too low a number for nobody.
    std::int64_t version = 0;
};

// The second one names the archives.
struct ProjectManifest {
    // Where they lie; without it, at their usual place.
    std::string packageUrl;
    std::optional<std::string> updateVersion;
    std::vector<ManifestAsset> new_assets, src32, src64;
    // The testers, by their players' numbers.
    std::set<std::string> users;

    static std::optional<ProjectManifest> read(std::string_view json);

    // Those for this kind of processor.
    const std::vector<ManifestAsset>& src() const { return sizeof(void*) == 8 ? src64 : src32; }
};

// What a device lacks of the newest content. An archive is compared with the one that stands at its place in
// the installed manifest.
std::vector<ManifestAsset> changedAssets(const ProjectManifest& installed, const ProjectManifest& newest,
                                         const std::string& player);

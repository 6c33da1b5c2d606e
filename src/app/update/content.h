#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "app/update/manifests.h"

// The content that updates have brought to this device, in the folder "update" of the game's data. An archive
// is known by its digest and unpacked in a folder of its own; the installed manifest says which of them
// count. So a new content is whole before anything of the old one ends, and an update that fails changes
// nothing.
class UpdateContent {
 public:
    // Empty before the first update.
    const ProjectManifest& installed() const { return installed_; }

    // Reads what is installed. When a file was changed since, nothing of it counts until the next update.
    void load();
    // A new app brings what these archives held.
    void wipe();

    bool has(const ManifestAsset& asset) const;
    // Takes an archive from the web server. False when it is not the one that was announced, or can't be
    // kept.
    bool receive(const ManifestAsset& asset, std::string_view archive);
    bool unpack(const ManifestAsset& asset);
    // From now on its archives count, and no others.
    bool install(std::string_view manifest);

    // What goes ahead of the packaged files: each folder ahead of those before it.
    std::vector<std::filesystem::path> folders() const;

 private:
    std::vector<std::string> countedDigests() const;
    void removeOthers() const;

    ProjectManifest installed_;
};

/*
 * Keeps the archives of updates on the device, from the received zip to an unpacked folder with a
 * digest of its contents beside it. An archive goes through receive, then unpack, and counts once
 * install has written the manifest that names it; load reads that manifest back later. Folders,
 * zips and seals are named by the archive's md5, so old and new content lie side by side until
 * install removes what the new manifest no longer names.
 */
#include "app/update/content.h"

#include <algorithm>

#include "engine/archive.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "framework/log.h"

using engine::files;

namespace {

constexpr const char* folder = "update";
constexpr const char* manifest_file = "update/project.manifest";

std::string unpacked(const std::string& md5) {
    return std::string(folder) + "/" + md5;
}
std::string received(const std::string& md5) {
    return unpacked(md5) + ".zip";
}
// What the unpacked files were like at first.
std::string seal(const std::string& md5) {
    // Beside the folder, not in it: otherwise the seal would go into the very digest that it
    // holds.
    return unpacked(md5) + ".md5";
}

bool isThere(const std::string& name) {
    std::error_code error;
    const auto path = files().stored(name);
    return !path.empty() && std::filesystem::exists(path, error);
}

// One digest for all names and files of a folder.
std::string digestOf(const std::string& name) {
    std::string all;
    for (const std::string& file : files().list(name)) {
        // Only the part after the folder's name is counted, so the digest stays the same when
        // unpack renames the folder from its ".new" name to the final one.
        all += file.substr(name.size()) + " " + engine::md5File(files().stored(file)) + "\n";
    }
    return engine::md5(all);
}

bool isWhole(const std::string& md5) {
    return engine::readFile(files().stored(seal(md5))) == digestOf(unpacked(md5));
}

}  // namespace

void UpdateContent::load() {
    const auto text = engine::readFile(files().stored(manifest_file));
    installed_ = ProjectManifest::read(text.value_or("")).value_or(ProjectManifest());
    for (const std::string& md5 : countedDigests()) {
        // A missing folder is no damage: the manifest also names archives that changedAssets held
        // back from this player.
        if (!isThere(unpacked(md5)) || isWhole(md5)) continue;
        logError("the content " + md5 + " was changed on this device: the next update brings it again");
        files().remove(unpacked(md5));
        files().remove(manifest_file);
        // With nothing installed, the next comparison asks for all archives meant for this player,
        // but has() still accepts the folders that are whole, so these don't travel again.
        installed_ = {};
        return;
    }
}

// Also what has only begun to arrive: what is still on offer for this app has to come again.
void UpdateContent::wipe() {
    files().remove(folder);
    installed_ = {};
}

bool UpdateContent::has(const ManifestAsset& asset) const {
    // An archive that arrived before an update broke off counts too.
    return isWhole(asset.md5) || engine::md5File(files().stored(received(asset.md5))) == asset.md5;
}

bool UpdateContent::receive(const ManifestAsset& asset, std::string_view archive) {
    return engine::md5(archive) == asset.md5 && files().write(received(asset.md5), archive);
}

bool UpdateContent::unpack(const ManifestAsset& asset) {
    if (isWhole(asset.md5)) return true;
    const std::string target = unpacked(asset.md5), fresh = target + ".new", archive = received(asset.md5);
    if (!files().remove(target) || !files().remove(fresh) || !files().makeFolder(fresh)) return false;
    const std::string wrong = engine::extractArchive(files().stored(archive), files().stored(fresh));
    if (wrong.empty()) {
        // The archive goes last: if this breaks off after the seal but before the rename, no
        // folder has the final name yet, and the zip is still there for another try.
        return files().write(seal(asset.md5), digestOf(fresh)) && files().rename(fresh, target) &&
               files().remove(archive);
    }
    logError("the archive " + asset.name + " can't be unpacked: " + wrong);
    files().remove(fresh);
    return false;
}

bool UpdateContent::install(std::string_view manifest) {
    // Nothing is removed before the manifest is written, so a failure here leaves the old folders
    // in place.
    if (!files().write(manifest_file, manifest)) return false;
    installed_ = ProjectManifest::read(manifest).value_or(ProjectManifest());
    removeOthers();
    return true;
}

std::vector<std::filesystem::path> UpdateContent::folders() const {
    std::vector<std::filesystem::path> all;
    for (const std::string& md5 : countedDigests()) {
        if (isThere(unpacked(md5))) all.push_back(files().stored(unpacked(md5)));
    }
    return all;
}

std::vector<std::string> UpdateContent::countedDigests() const {
    std::vector<std::string> digests;
    for (const auto* list : {&installed_.new_assets, &installed_.src()}) {
        for (const ManifestAsset& asset : *list) digests.push_back(asset.md5);
    }
    return digests;
}

void UpdateContent::removeOthers() const {
    const auto counted = countedDigests();
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(files().stored(folder), error)) {
        const std::string name = entry.path().filename().string();
        // Up to the first dot, a folder, its ".zip" and its ".md5" share one digest, so they stay
        // or go together.
        const bool counts = name.ends_with(".manifest") ||
                            std::ranges::find(counted, name.substr(0, name.find('.'))) != counted.end();
        if (!counts) files().remove(std::string(folder) + "/" + name);
    }
}

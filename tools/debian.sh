#!/usr/bin/env bash
# Lets a bare Debian of any release build the game and play a script in it: tools/debian.sh trixie. What follows the
# name runs there instead, in a tree of which it can only write to build/.
# 75 means that packages couldn't be fetched, which says nothing about the game.
set -euo pipefail
# What is mounted and started from here on goes with this script, however it ends.
if [ $$ != 1 ]; then
    unshare --mount --pid --fork --kill-child --mount-proc "$0" "$@" &
    trap 'kill -9 $!' INT TERM
    wait $!
    exit
fi
release=$1
shift
[ $# -gt 0 ] || set -- env --chdir=/tmp /game/play --headless --seed 1 --date 2026-11-18 --data /tmp/game --script /game/tests/play/first_visit.play
cd "$(dirname "$0")/.."
kept=${XDG_CACHE_HOME:-$HOME/.cache}/sunny-hospital/$release
root=$kept/root
mkdir -p "$kept/build" build
exec 9>"$kept/lock"
flock 9

# A step on the way there, whose words matter only if it fails.
fetch() {
    "$@" >"$kept/log" 2>&1 </dev/null && return
    tail -n 20 "$kept/log" >&2
    echo "Nothing was tried on Debian $release: its packages can't be fetched." >&2
    exit 75
}
inside() {
    chroot "$root" env -i PATH=/usr/sbin:/usr/bin:/sbin:/bin HOME=/root LC_ALL=C.UTF-8 ${JOBS:+"JOBS=$JOBS"} \
        CCACHE_DIR=/game/build/compiled sh -c 'cd /game && "$@"' sh "$@"
}
mount_all() {
    mount --rbind /dev "$root/dev"
    mount -t proc proc "$root/proc"
    mount --bind -o ro . "$root/game"
    mount --bind "$kept/build" "$root/game/build"
}
# From where this machine has its own packages.
source_of_packages() { apt-get download --print-uris base-files 2>/dev/null | sed -n "s|^'\(.*\)/pool/.*|\1|p"; }

# The system stays until it would get other packages, for a month at most.
packages=$(cat tools/packages.txt)
made_for=$(date +%Y-%m; cat tools/packages.txt tools/build.sh | md5sum)
if [ "$(cat "$kept/made_for" 2>/dev/null)" = "$made_for" ]; then
    mount_all
else
    echo "Installing a bare Debian $release" >&2
    rm -rf --one-file-system "$kept/made_for" "$root"
    [ -n "$(source_of_packages)" ] || fetch apt-get update
    [ -x /usr/sbin/debootstrap ] || fetch apt-get install -y --no-install-recommends debootstrap
    fetch debootstrap --variant=minbase "$release" "$root" "$(source_of_packages)" sid
    apt-config dump | grep -E '^Acquire::(https?|Check-)' >"$root/etc/apt/apt.conf.d/as-outside" || true
    mkdir "$root/game"
    mount_all
    fetch inside apt-get update -o APT::Update::Error-Mode=any
    # What the release doesn't have at all is no fault of the network.
    if inside apt-get install -s --no-install-recommends $packages >/dev/null 2>&1; then
        fetch inside apt-get install -y --download-only --no-install-recommends $packages
    fi
    inside tools/build.sh packages
    echo "$made_for" >"$kept/made_for"
fi
# Whoever plays there is new.
rm -rf "$kept"/build/{game,test} "$root/tmp/game"
inside "$@" || { echo "On a bare Debian $release, this fails: $*" >&2; exit 1; }
echo "On a bare Debian $release, this works: $*"

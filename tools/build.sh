#!/usr/bin/env bash
# What ./play and ./test share: install what is missing, draw the art, then build one of the two trees.
# Usage: build.sh game|test [target ...]; it prints only what goes wrong, or what takes long.
set -euo pipefail
cd "$(dirname "$0")/.."

install_packages() {
    local missing
    missing=$(comm -23 <(sort tools/packages.txt) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [ -n "$missing" ] || return 0
    echo "Installing:" $missing >&2
    local as_root=()
    [ "$(id -u)" = 0 ] || as_root=(sudo)
    "${as_root[@]}" apt-get update -qq
    # shellcheck disable=SC2086
    DEBIAN_FRONTEND=noninteractive "${as_root[@]}" apt-get install -y -qq --no-install-recommends $missing >&2
}

kind=$1
shift
install_packages
tree=build/$kind
export CCACHE_DEPEND=1 CCACHE_INODECACHE=1 CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=include_file_ctime,include_file_mtime,pch_defines,time_macros
jobs=${JOBS:-$(nproc)}
/usr/bin/python3 tools/bake.py build/art
if [ ! -f "$tree/build.ninja" ]; then
    sanitize=OFF
    [ "$kind" = test ] && sanitize=ON
    mkdir -p build
    cmake -S . -B "$tree" -G Ninja -DGAME_TESTS=$sanitize >"$tree.log" 2>&1 || { cat "$tree.log" >&2; exit 1; }
fi
if [ -t 2 ]; then
    # Somebody is watching: one line tells how far it is.
    ninja -C "$tree" -j "$jobs" "$@" >&2
else
    ninja -C "$tree" -j "$jobs" "$@" >"$tree.log" 2>&1 || { grep -av '^\[' "$tree.log" >&2; exit 1; }
fi

#!/usr/bin/env bash
# What ./play and ./test share: install what is missing, draw the art, then build one of the two trees.
# Usage: build.sh game|test [target ...]; "packages" only installs them. One line tells how far it is, and whatever goes
# wrong is shown in its own words.
set -euo pipefail
cd "$(dirname "$0")/.."
mkdir -p build

# On a terminal the line is written over; elsewhere there is a new one every half minute.
told=-30
tell() {
    if [ -t 2 ]; then
        printf '\r\033[K%s' "$1" >&2
    elif [ $((SECONDS - told)) -ge 30 ]; then
        echo "$1" >&2
        told=$SECONDS
    fi
}
end_line() { if [ -t 2 ]; then printf '\r\033[K' >&2; fi; }

# What is left after so many seconds in which PART of ALL was done.
time_left() {
    local seconds=$1 part=$2 all=$3
    if [ "$seconds" -lt 5 ] || [ "$part" -lt 1 ]; then return 0; fi
    seconds=$((seconds * (all - part) / part))
    if [ "$seconds" -lt 60 ]; then echo ", less than a minute left"; else echo ", about $((seconds / 60 + 1)) minutes left"; fi
}

# On a full disk the compiler's own words are lost: ccache keeps them in a file until it has ended.
tell_of_full_disk() {
    local left folder
    df -BM --output=avail,target . ~ "${TMPDIR:-/tmp}" 2>/dev/null | sed 1d | sort -u | while read -r left folder; do
        [ "${left%M}" -ge 100 ] || echo "The disk is nearly full: ${left%M} MB are left in $folder" >&2
    done
}
trap '[ $? = 0 ] || tell_of_full_disk' EXIT

install_packages() {
    local missing as_root=() line percent start=0
    missing=$(comm -23 <(sort tools/packages.txt) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [ -n "$missing" ] || return 0
    if [ "$(id -u)" != 0 ]; then
        if ! { command -v sudo && sudo true; } >/dev/null; then
            echo "Some packages are missing, and only root can install them:" >&2
            echo "apt-get update && apt-get install --no-install-recommends" $missing >&2
            exit 1
        fi
        as_root=(sudo)
    fi
    # sudo passes neither the environment on nor any channel but the usual three.
    # A machine that has just been rented may still be installing its updates: apt waits for that.
    as_root+=(env DEBIAN_FRONTEND=noninteractive sh -c
        'exec apt-get -q -y -o APT::Status-Fd=3 -o Dpkg::Use-Pty=0 -o DPkg::Lock::Timeout=600 "$@" 3>&1' apt-get)
    tell "Installing $(wc -w <<<"$missing") packages"
    # It doesn't wait for whoever fetches the lists of packages. Another disk may have a lock of that number.
    for _ in {1..120}; do
        grep -qs ":$(stat -c %i /var/lib/apt/lists/lock 2>/dev/null || echo none) " /proc/locks || break
        sleep 1
    done
    # shellcheck disable=SC2086
    { "${as_root[@]}" update && "${as_root[@]}" install --no-install-recommends $missing; } </dev/null 8>&- 9>&- 2>&1 |
        tee build/install.log | while IFS= read -r line; do
            case $line in dlstatus:* | pmstatus:*) ;; *) continue ;; esac
            percent=$(cut -d: -f3 <<<"$line")
            percent=${percent%%.*}
            case $line in
            dlstatus:*) tell "Fetching packages: $percent %" ;;
            *)
                [ "$start" != 0 ] || start=$SECONDS
                tell "Installing packages: $percent %$(time_left $((SECONDS - start)) "$percent" 100)"
                ;;
            esac
        done || {
        end_line
        grep -av '^[dp][lm][a-z]*:' build/install.log | tail -n 30 >&2
        exit 1
    }
    end_line
}

# Reads what ninja says.
tell_steps() {
    local what=$1 line done_ all start=$SECONDS told_at=
    while IFS= read -r line; do
        # A look for new files comes before each build, also when there is nothing to do.
        [[ $line =~ ^\[([0-9]+)/([0-9]+)\] && $line != *" Re-checking "* ]] || continue
        done_=${BASH_REMATCH[1]} all=${BASH_REMATCH[2]}
        # Working out what is left takes longer than many a step.
        [ "$SECONDS" != "$told_at" ] || continue
        told_at=$SECONDS
        tell "$what: $done_ of $all$(time_left $((SECONDS - start)) "$done_" "$all")"
    done
    end_line
}

kind=$1
shift
# Two at once spoil each other's work: whoever starts a server here may start the game beside it. Packages and
# pictures are for both trees.
exec 8>build/common.lock 9>"build/$kind.lock"
for lock in 9 8; do
    flock -n $lock || { tell "Waiting for the build that is under way" && flock $lock && end_line; }
done
install_packages
[ "$kind" != packages ] || exit 0
tree=build/$kind
# The sources are Unicode on every system.
export PYTHONUTF8=1
export CCACHE_DEPEND=1 CCACHE_INODECACHE=1 CCACHE_BASEDIR=$PWD CCACHE_NOHASHDIR=1
export CCACHE_SLOPPINESS=pch_defines,time_macros
# As many compilers as there are cores, and memory for: each takes so many MB at most.
needs=$([ "$kind" = game ] && echo 500 || echo 1600)
jobs=${JOBS:-$({ nproc; awk -v needs="$needs" '/^MemAvailable/ { print int($2 / 1024 / needs) + 1 }' /proc/meminfo; } |
    sort -n | head -n 1)}
/usr/bin/python3 tools/bake.py build/art | tell_steps "Drawing the pictures"
exec 8>&-
# A build names the folder that it is for: in one that was moved or copied, it begins anew.
[ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$tree/CMakeCache.txt" 2>/dev/null)" -ef . ] || rm -rf "$tree"
if [ ! -f "$tree/build.ninja" ]; then
    sanitize=OFF
    [ "$kind" = test ] && sanitize=ON
    # Twice: some libraries' flags move when it looks again, and the first new file would compile everything anew.
    { cmake -S . -B "$tree" -G Ninja -DGAME_TESTS=$sanitize && cmake "$tree"; } >"$tree.log" 2>&1 ||
        { cat "$tree.log" >&2; exit 1; }
fi
/usr/bin/python3 tools/units.py "$tree"
ninja -C "$tree" -j "$jobs" "$@" 2>&1 | tee "$tree.log" | tell_steps Building || {
    # Without the steps that went well, and the long command behind each that didn't.
    LC_ALL=C sed -e '/^\[[0-9]*\/[0-9]*\]/d' -e '/^FAILED: /{n;d}' "$tree.log" >&2
    exit 1
}

#!/usr/bin/env bash
# Pictures of all that the games in tests/play come by, in the sizes of a phone and of a desktop:
# tools/pictures.sh DIR [NAME ...]. They are in Chinese and English, or in LANGUAGES="gr ru".
set -euo pipefail
tree=$(cd "$(dirname "$0")/.." && pwd)
out=$(realpath -m "$1")
shift
[ $# -gt 0 ] || set -- $(basename -s .play "$tree"/tests/play/*.play)
"$tree/tools/build.sh" game all

# Each game names its pictures as it likes: here they begin with the game's own name.
play() {
    local script=$tree/tests/play/$1.play dir=$out/$2-$3 options data made picture
    data=$(mktemp -d)
    made=$(mktemp -d)
    options=$(sed -n 's/^# options://p' "$script")
    mkdir -p "$dir"
    cd "$made"
    # shellcheck disable=SC2086
    "$tree/build/game/hospital" --headless --seed 1 --data "$data" --language "$2" --size "$3" \
        --script "$script" --date 2026-11-18 $options 2>&1 | sed -n "s/^error: /$1, $2, $3: /p"
    for picture in *.png; do
        [ ! -f "$picture" ] || mv "$picture" "$dir/$1-$picture"
    done
    cd "$dir"
    rm -r "$data" "$made"
}
export tree out
export -f play
for name; do
    for language in ${LANGUAGES:-cn en}; do
        for size in 960x640 1920x1080; do echo "$name $language $size"; done
    done
done | xargs -P "${JOBS:-$(nproc)}" -L 1 bash -c 'play "$@"' play

# All of a folder at a glance, where ImageMagick is installed.
if command -v montage >/dev/null; then
    for dir in "$out"/*/; do
        # Named by its file: of all others, not every machine finds one.
        montage -font /usr/share/fonts/truetype/noto/NotoSans-Regular.ttf -label '%t' "$dir*.png[480x]" -geometry +6+6 "${dir%/}.png"
    done
fi

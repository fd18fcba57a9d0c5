#!/usr/bin/env bash
# Three seconds of the window become a film among the user's videos, also when the program is left meanwhile. Where that
# folder can't be written, the film stays with the program's data, and the user is told where.
set -euo pipefail
shopt -s extglob
. scripts/build.sh
program=$PWD/$(find_quickest)/brelun
walk=$PWD/tests/Walks/record.txt
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
mkdir -p "${PICTURES:=$work/pictures}"
cd "$PICTURES"

# record USER SCRIPT: there must be one film then, and nothing left of its making.
record() {
    HOME=$work/$1 SDL_VIDEO_DRIVER=x11 xvfb-run -a -s "-screen 0 1280x720x24 -noreset" \
        "$program" --data-dir "$work/$1/data" --drive "$2" >"$work/$1/answers" 2>&1 || { cat "$work/$1/answers"; exit 1; }
    film=$(find "$work/$1" -name "*.mp4*" -not -path "*/cloud/*")
    echo "$film"
    ffprobe -v error -show_entries stream=codec_name,width,height:format=duration -of csv=p=0 "$film" | tee "$work/facts"
    grep -q ^h264 "$work/facts" && grep -q ^aac "$work/facts"
    awk -F, 'END { exit !($1 > 2.5) }' "$work/facts"
}

# is_told USER: the folder and the name have lines of their own.
is_told() { grep -F "$(dirname "$film")" "$work/$1/answers" && grep -F "$(basename "$film")" "$work/$1/answers"; }

mkdir -p "$work/kept" "$work/left" "$work/full/Videos"
record kept "$walk"
[[ $film == "$work"/kept/Videos/brelun/BrelunVideo_+([0-9]).mp4 ]]
is_told kept

sed '/Stop recording/,$d' "$walk" >"$work/leave.txt"
record left "$work/leave.txt"
[[ $film == "$work"/left/Videos/brelun/BrelunVideo_+([0-9]).mp4 ]]

# A file is in the folder's place.
touch "$work/full/Videos/brelun"
record full "$walk"
[[ $film == "$work"/full/data/BrelunVideo_+([0-9]).mp4 ]]
is_told full

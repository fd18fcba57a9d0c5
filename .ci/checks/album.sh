#!/usr/bin/env bash
# The scripts of the pictures in README and docs/using.md still find what they press, and each picture that is shown there has one.
# The pictures stay in the folder that PICTURES names.
set -euo pipefail
. scripts/build.sh
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
album=${PICTURES:-$work}/album
"$(find_quickest)/brelun" album "$album" 2>"$work/log" || { cat "$work/log"; exit 1; }
for picture in $(grep -oh 'pictures/[a-z]*\.webp' README.md docs/*.md | sort -u); do
    [ -s "docs/$picture" ] && [ -s "$album/${picture#*/}" ] || { echo "$picture is missing"; exit 1; }
done

#!/usr/bin/env bash
# From the first start to a thrown model that another user sees, and that is still there after a restart.
# The pictures stay in the folder that PICTURES names.
set -euo pipefail
program=$PWD/src/App/bin/Release/net10.0/brelun
walks=$PWD/tests/Walks
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
mkdir -p "${PICTURES:=$work/pictures}"
cd "$PICTURES"

walk() {
    "$program" --headless --data-dir "$work/data" --drive "$walks/$1.txt" >"$work/$1" 2>&1 || true
    if grep -E '^(error|Unhandled)' "$work/$1"; then return 1; fi
    # Each place that the script asked for.
    sed -nE 's/^ok (-?[0-9.]+),(-?[0-9.]+),(-?[0-9.]+)$/\1 \2 \3/p' "$work/$1"
}

walk first-start >"$work/places"
walk next-start >>"$work/places"
cat "$work/places"

awk '
    { x[NR] = $1; y[NR] = $2; z[NR] = $3 }
    function far(a, b) { return sqrt((x[a] - x[b]) ^ 2 + (y[a] - y[b]) ^ 2 + (z[a] - z[b]) ^ 2) }
    END {
        if (NR != 4) { print "expected four places, not " NR; exit 1 }
        if (far(1, 2) < 0.1) { print "the model was not thrown"; exit 1 }
        if (far(2, 3) > 0.02) { print "the other user sees it elsewhere"; exit 1 }
        if (far(2, 4) > 0.02) { print "it was loaded elsewhere"; exit 1 }
    }' "$work/places"

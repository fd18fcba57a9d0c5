#!/usr/bin/env bash
# From the first start to a thrown model that a second program sees, and that is still there after a restart.
# The pictures stay in the folder that PICTURES names.
set -euo pipefail
program=$PWD/src/App/bin/Release/net10.0/brelun
walks=$PWD/tests/Walks
work=$(mktemp -d)
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$work"' EXIT
mkdir -p "${PICTURES:=$work/pictures}"
cd "$PICTURES"

await() { until grep -qs "$1" "$work/$2"; do sleep 0.1; done; }

"$program" rooms --port 0 --data-dir "$work/rooms.data" >"$work/relay" &
await port relay
room=(--room Den --room-server "localhost:$(grep -o '[0-9]*$' "$work/relay")")

# walk SCRIPT DATA [OPTION...]: plays a script.
walk() { "$program" --headless --data-dir "$work/$2.data" --drive "$walks/$1.txt" "${@:3}" >"$work/$1" 2>&1; }

walk first-start user "${room[@]}" &
first=$!
await ^ok first-start
walk visitor visitor "${room[@]}" &
visitor=$!
status=0
wait $first && wait $visitor && walk next-start user || status=1
cd "$work"
if grep -qsE '^(error|Unhandled)' first-start visitor next-start || [ $status != 0 ]; then
    tail -n 40 relay first-start visitor next-start || true
    exit 1
fi

# Each place that the scripts asked for: before the throw, after it, as seen by the visitor, and as loaded.
sed -nE 's/^ok (-?[0-9.]+),(-?[0-9.]+),(-?[0-9.]+)$/\1 \2 \3/p' first-start visitor next-start | tee places
awk '
    { x[NR] = $1; y[NR] = $2; z[NR] = $3 }
    function far(a, b) { return sqrt((x[a] - x[b]) ^ 2 + (y[a] - y[b]) ^ 2 + (z[a] - z[b]) ^ 2) }
    END {
        if (NR != 4) { print "expected four places, not " NR; exit 1 }
        if (far(1, 2) < 0.1) { print "the model was not thrown"; exit 1 }
        if (far(2, 3) > 0.02) { print "the visitor sees it elsewhere"; exit 1 }
        if (far(2, 4) > 0.02) { print "it was loaded elsewhere"; exit 1 }
    }' places

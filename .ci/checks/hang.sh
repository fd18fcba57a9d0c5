#!/usr/bin/env bash
# A picture that was dropped and got a weight, and a text that was written: a second program has both.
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
server=localhost:$(grep -o '[0-9]*$' "$work/relay")

walk() { "$program" --headless --data-dir "$work/$1.data" --drive "$walks/$1.txt" --room Den --room-server "$server" >"$work/$1" 2>&1; }

walk hang &
hanging=$!
await ^ok hang
walk hang-visitor &
visitor=$!
status=0
wait $hanging && wait $visitor || status=1
cd "$work"
if grep -qsE '^(error|Unhandled)' hang hang-visitor || [ $status != 0 ]; then
    tail -n 30 relay hang hang-visitor || true
    exit 1
fi
for walk in hang hang-visitor; do
    grep -qx 'ok Hällo' "$walk" && grep -qx 'ok SUCCESS' "$walk" && grep -qx 'ok 1' "$walk" || { cat "$walk"; exit 1; }
done

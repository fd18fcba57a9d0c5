#!/usr/bin/env bash
# A house, a tree and a painting, drawn by mouse: a second program sees them, and they are changed after a restart.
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

walk draw user "${room[@]}" &
drawing=$!
await ^ok draw
walk draw-visitor visitor "${room[@]}" &
visitor=$!
status=0
wait $drawing && wait $visitor && walk draw-again user || status=1
cd "$work"
if grep -qsE '^(error|Unhandled)' draw draw-visitor draw-again || [ $status != 0 ]; then
    tail -n 30 relay draw draw-visitor draw-again || true
    exit 1
fi

# Triangles of the house: as drawn, as the visitor has it, as loaded, and after a cut.
mapfile -t triangles < <(sed -nE 's/^ok ([0-9]+)$/\1/p' draw draw-visitor draw-again)
echo "triangles: ${triangles[*]}"
[ "${#triangles[@]}" = 4 ] && [ "${triangles[0]}" -gt 300 ] && [ "${triangles[1]}" = "${triangles[0]}" ] &&
    [ "${triangles[2]}" = "${triangles[0]}" ] && [ "${triangles[3]}" != "${triangles[0]}" ]

#!/usr/bin/env bash
# Every window and widget is drawn by itself: none may be empty, and none may write an error. The copy that is compiled ahead draws the same.
# The pictures stay in the folder that PICTURES names.
set -euo pipefail
. scripts/build.sh
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
ahead=$(find_quickest)
[ "$ahead" != $output ] || { echo "Nothing is compiled ahead: scripts/later.sh does it"; exit 1; }

status=0
$output/brelun gallery "${PICTURES:-$work}/gallery" >/dev/null 2>>"$work/log" &
"$ahead/brelun" gallery "$work/ahead" >/dev/null 2>>"$work/log" || status=$?
wait $! || status=$?
cat "$work/log"
# The console counts what real time brings.
diff -rq -x DeveloperConsole.png -x all.png "${PICTURES:-$work}/gallery" "$work/ahead" || status=1
[ "$status" = 0 ] && ! grep -q '^error:' "$work/log"

#!/usr/bin/env bash
# Every window and widget is drawn by itself: none may be empty, and none may write an error.
# The pictures stay in the folder that PICTURES names.
set -euo pipefail
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
status=0
src/App/bin/Release/net10.0/brelun gallery "${PICTURES:-$work}/gallery" >/dev/null 2>"$work/log" || status=$?
cat "$work/log"
[ "$status" = 0 ] && ! grep -q '^error:' "$work/log"

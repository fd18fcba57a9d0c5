#!/usr/bin/env bash
# The main menu of a first and of a second start, and what can be found in it: each line of the scripts gets the answer that stands after it.
set -euo pipefail
. scripts/answers.sh
. scripts/build.sh
program=$PWD/$(find_quickest)/brelun
walks=$PWD/tests/Walks
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
mkdir -p "${PICTURES:=$work/pictures}"
cd "$PICTURES"

status=0
for walk in menu menu-again discover; do
    "$program" --headless --data-dir "$work/data" --drive "$walks/$walk.txt" >"$work/answers" || status=1
    compare "$walks/$walk.txt" "$work/answers" || status=1
done
exit $status

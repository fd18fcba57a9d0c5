#!/usr/bin/env bash
# Nobody runs a server: the first program opens the rooms, a second one on the same computer meets it there, and reads why when it ends.
set -euo pipefail
. scripts/build.sh
program=$PWD/$(find_quickest)/brelun
work=$(mktemp -d)
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$work"' EXIT

await() { until grep -qs "$1" "$work/$2"; do sleep 0.1; done; }
start() { exec "$program" --headless --data-dir "$work/$1.data" --room Den --drive - >"$work/$1" 2>&1; }

mkfifo "$work/to-host"
start host <"$work/to-host" &
host=$!
exec 3>"$work/to-host"
echo 'until 60 /Stage' >&3
await ^ok host
{
    printf 'until 60 /Stage\nwait 2\nroom\n'
    await 'Den: ' guest
    kill -9 $host
    printf 'wait 6\ntexts\n'
} | start guest
cat "$work/guest"
grep -q 'ok Den: .*,' "$work/guest"
grep -q 'The host has closed the room' "$work/guest"

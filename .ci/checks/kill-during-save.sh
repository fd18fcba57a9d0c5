#!/usr/bin/env bash
# Kills the program 50 times while it saves a growing scene, each time at another moment.
# What it finds at the next start must be a whole scene, never smaller than one it found before.
set -euo pipefail
. scripts/build.sh
program=$PWD/$(find_quickest)/brelun
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT

{
    echo "wait 1"
    for _ in $(seq 200); do echo "spawn ImageObject 1 0 1"; done
    echo "save scene"
} >"$work/first"
{
    echo "wait 1"
    echo "load scene"
    for _ in $(seq 2000); do printf 'spawn ImageObject 1 0 1\nsave scene\nframes 1\n'; done
} >"$work/again"

"$program" --headless --data-dir "$work/data" --drive "$work/first" >/dev/null 2>&1
found=200
for round in $(seq ${KILLS:-50}); do
    : >"$work/out"
    "$program" --headless --data-dir "$work/data" --drive "$work/again" >"$work/out" 2>"$work/errors" &
    pid=$!
    until grep -q "^ok scene$" "$work/out" || ! kill -0 $pid 2>/dev/null; do sleep 0.02; done
    sleep "0.$(printf %03d $((RANDOM % 250)))"
    kill -9 $pid 2>/dev/null || true
    wait $pid 2>/dev/null || true
    items=$(sed -n 's/^ok \([0-9]*\) items$/\1/p' "$work/out")
    if [ -z "$items" ] || [ "$items" -lt "$found" ]; then
        echo "round $round: found ${items:-nothing} after $found"
        head -n 5 "$work/out" "$work/errors"
        exit 1
    fi
    found=$items
done
echo "${KILLS:-50} kills, $found items in the end"

#!/usr/bin/env bash
# Kills the program 50 times while it saves a growing scene, each time at another moment.
# What it finds at the next start must be a whole scene, never smaller than one it found before.
set -euo pipefail
. scripts/build.sh
program=$PWD/$(find_quickest)/brelun
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
kills=${KILLS:-50}
# Starting takes most of the time: so many users do it side by side.
users=5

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

# play USER: goes on after each kill.
play() {
    local found=200 round pid said items
    for round in $(seq "$1" $users "$kills"); do
        exec 3< <(exec "$program" --headless --data-dir "$work/$1" --drive "$work/again" 2>"$work/$1.errors")
        pid=$!
        said=$(sed '/^ok scene$/q' <&3)
        sleep "0.$(printf %03d $((RANDOM % 250)))"
        kill -9 $pid 2>/dev/null || true
        wait $pid 2>/dev/null || true
        items=$(sed -n 's/^ok \([0-9]*\) items$/\1/p' <<<"$said")
        if [ -z "$items" ] || [ "$items" -lt "$found" ]; then
            echo "round $round: found ${items:-nothing} after $found"
            head -n 5 "$work/$1.errors" - <<<"$said"
            exit 1
        fi
        found=$items
    done
    echo "user $1: $found items in the end"
}

"$program" --headless --data-dir "$work/data" --drive "$work/first" >/dev/null 2>&1
playing=()
for user in $(seq $users); do
    cp -r "$work/data" "$work/$user"
    play "$user" &
    playing+=($!)
done
status=0
for user in "${playing[@]}"; do wait "$user" || status=1; done
exit $status

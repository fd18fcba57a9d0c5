#!/usr/bin/env bash
# Two programs meet over a relay. The second takes a model and moves it, and the first sees it there; then the relay dies.
set -euo pipefail
. scripts/build.sh
program=$PWD/$(find_quickest)/brelun
work=$(mktemp -d)
cd "$work"
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$work"' EXIT

"$program" rooms --port 0 --data-dir rooms.data >relay &
relay=$!
await() { for _ in $(seq 600); do grep -q "$1" "$2" && return; sleep 0.1; done; echo "no \"$1\" in $2:"; cat "$2"; exit 1; }
await port relay
port=$(grep -o '[0-9]*$' relay)

enter() { "$program" --headless --data-dir "$1.data" --room Den --room-server "localhost:$port" --drive "$1.txt" >"$1" 2>&1 & }
get="get /Stage/VoxelVolume Transform.Position"
cat >first.txt <<END
until 60 Yes
# A question takes no answer before anybody could read it.
wait 0.5
click No
until 60 /Stage/VoxelVolume
say standing
until 60 /Stage/EmptyGroup
wait 1
$get
until 60 Reconnect
wait 0.5
click Offline
wait 4
room
END
cat >second.txt <<END
until 60 Yes
wait 0.5
click No
until 60 /Stage/VoxelVolume
# Its voxels follow.
wait 5
$get
hand right 0 1.3 1.8
aim right /Stage/VoxelVolume
wait 0.2
down right select
wait 0.5
hand right 0.1 1.5 1.8
wait 2
$get
spawn EmptyGroup 0 1 0
until 60 Reconnect
END
enter first
first=$!
await standing first
enter second
second=$!
await EmptyGroup second
await '^ok .*,.*,' first
kill $relay
wait $first || { cat first; exit 1; }
wait $second || { cat second; exit 1; }

grep -h '^ok .*,.*,' second first | tee places
awk -F'[ ,]' '
    { x[NR] = $2; y[NR] = $3; z[NR] = $4 }
    function far(a, b) { return sqrt((x[a] - x[b]) ^ 2 + (y[a] - y[b]) ^ 2 + (z[a] - z[b]) ^ 2) }
    END { exit !(NR == 3 && far(1, 2) > 0.1 && far(2, 3) < 0.02) }' places
grep '^ok Offline_Room: Player1' first

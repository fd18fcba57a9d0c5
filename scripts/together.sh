# Sourced by checks in which programs meet: starts a server for their rooms, and plays scripts in programs that know it.
# Pictures stay in the folder that PICTURES names.
set -euo pipefail
. scripts/build.sh
program=$PWD/$(find_quickest)/brelun
walks=$PWD/tests/Walks
work=$(mktemp -d)
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$work"' EXIT
mkdir -p "${PICTURES:=$work/pictures}"
cd "$PICTURES"

await() { until grep -qs "$1" "$work/$2"; do sleep 0.1; done; }

"$program" rooms --port 0 --data-dir "$work/rooms.data" >"$work/relay" &
await port relay
server=localhost:$(grep -o '[0-9]*$' "$work/relay")
room=(--room Den --room-server "$server")

# walk SCRIPT USER [OPTION...]: what it says is in a file with the script's name.
walk() { "$program" --headless --data-dir "$work/$2.data" --drive "$walks/$1.txt" "${@:3}" >"$work/$1" 2>&1; }

# meet SCRIPT VISITOR'S-SCRIPT: two users in one room. The second one comes when the first one's program runs.
meet() {
    walk "$1" user "${room[@]}" &
    local first=$!
    await ^ok "$1"
    walk "$2" visitor "${room[@]}" &
    local visitor=$!
    wait $first && wait $visitor
}

# must_be_fine STATUS SCRIPT...: shows what they said and ends the check if something went wrong.
must_be_fine() {
    cd "$work"
    if grep -qsE '^(error|Unhandled)' "${@:2}" || [ "$1" != 0 ]; then
        tail -n 30 relay "${@:2}" || true
        exit 1
    fi
}

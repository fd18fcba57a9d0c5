# The program as a person starts it, in a virtual screen: it must live for some seconds and write no error.
set -euo pipefail
. scripts/build.sh
log=$(mktemp)
data=$(mktemp -d)
trap 'rm -rf "$log" "$data"' EXIT
status=0
SDL_VIDEO_DRIVER=x11 timeout 15 xvfb-run -a -s "-screen 0 1280x720x24 -noreset" \
    "$(find_quickest)/brelun" --data-dir "$data" >"$log" 2>&1 || status=$?
cat "$log"
[ "$status" = 124 ] && ! grep -q '^error:' "$log"

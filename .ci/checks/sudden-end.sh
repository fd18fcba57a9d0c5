#!/usr/bin/env bash
# What somebody has just made is kept when the display server goes, and when the terminal closes, which sends two signals at once.
set -euo pipefail
. scripts/build.sh
program=$PWD/$(find_quickest)/brelun
work=$(mktemp -d)
trap 'kill $(jobs -p) 2>/dev/null || true; wait; rm -rf "$work"' EXIT
printf 'until 60 No\nwait 0.6\nclick No\nwait 3\nspawn SoccerCar 0 1 1\nwait 1\nsay made\nwait 100\n' >"$work/script"

# play NAME: until the car stands there.
play() {
    Xvfb -displayfd 3 -screen 0 1280x720x24 -nolisten tcp 3>"$work/$1.display" 2>/dev/null &
    display=$!
    until [ -s "$work/$1.display" ]; do sleep 0.1; done
    DISPLAY=:$(<"$work/$1.display") SDL_VIDEO_DRIVER=x11 "$program" --data-dir "$work/$1" --drive "$work/script" >"$work/$1.answers" 2>&1 &
    user=$!
    until grep -q 'ok made' "$work/$1.answers"; do kill -0 $user && sleep 0.1; done
}

play display
kill -9 $display
wait $user || { cat "$work/display.answers"; exit 1; }
play terminal
kill -HUP $user
kill -HUP $user
wait $user || { cat "$work/terminal.answers"; exit 1; }
ls "$work"/{display,terminal}/kept/now/scene.dat

#!/usr/bin/env bash
# What one program publishes, another one that knows only server and code loads whole, and finds again after a visit to a shared room.
. scripts/together.sh

# play USER: what comes in.
play() {
    timeout 300 "$program" --headless --data-dir "$work/$1.data" --room-server "$server" --drive - >"$work/$1" 2>&1 || { cat "$work/$1"; exit 1; }
}

ffmpeg -v error -f lavfi -i testsrc2=size=64x48 -frames:v 1 "$work/picture.png"
sed "s|picture.png|$work/picture.png|" "$walks/publish.txt" | play publish
asset=$(grep -om1 'asset/[0-9a-z]*' "$work/publish")
sed "s|CODE|BRL:A:${asset#asset/}|" "$walks/find.txt" | play find

# Its picture has come, isn't in the shared room, and is at home again.
answers=$(grep -E '^ok (True|[0-9]+|[A-Za-z_]+: .*)$' "$work/find" | tr '\n' ' ')
[ "$answers" = "ok True ok 0 ok Garden: Player1 (1) ok Offline_Room: Player1 (1) " ] || { cat "$work/find"; exit 1; }

#!/usr/bin/env bash
# A picture that was dropped and got a weight, and a text that was written: a second program has both.
. scripts/together.sh

status=0
meet hang hang-visitor || status=1
must_be_fine $status hang hang-visitor
for walk in hang hang-visitor; do
    grep -qx 'ok Hällo' "$walk" && grep -qx 'ok SUCCESS' "$walk" && grep -qx 'ok 1' "$walk" || { cat "$walk"; exit 1; }
done

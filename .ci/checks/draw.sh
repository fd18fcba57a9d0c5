#!/usr/bin/env bash
# A house, a tree and a painting, drawn by mouse: a second program sees them, and they are changed after a restart.
. scripts/together.sh

status=0
meet draw draw-visitor && walk draw-again user || status=1
must_be_fine $status draw draw-visitor draw-again

# Triangles of the house: as drawn, as the visitor has it, as loaded, and after a cut.
mapfile -t triangles < <(sed -nE 's/^ok ([0-9]+)$/\1/p' draw draw-visitor draw-again)
echo "triangles: ${triangles[*]}"
[ "${#triangles[@]}" = 4 ] && [ "${triangles[0]}" -gt 300 ] && [ "${triangles[1]}" = "${triangles[0]}" ] &&
    [ "${triangles[2]}" = "${triangles[0]}" ] && [ "${triangles[3]}" != "${triangles[0]}" ]

#!/usr/bin/env bash
# From the first start to a thrown model that a second program sees, and that is still there after a restart.
. scripts/together.sh

status=0
meet first-start visitor && walk next-start user || status=1
must_be_fine $status first-start visitor next-start

# Each place that the scripts asked for: before the throw, after it, as seen by the visitor, and as loaded.
sed -nE 's/^ok (-?[0-9.]+),(-?[0-9.]+),(-?[0-9.]+)$/\1 \2 \3/p' first-start visitor next-start | tee places
awk '
    { x[NR] = $1; y[NR] = $2; z[NR] = $3 }
    function far(a, b) { return sqrt((x[a] - x[b]) ^ 2 + (y[a] - y[b]) ^ 2 + (z[a] - z[b]) ^ 2) }
    END {
        if (NR != 4) { print "expected four places, not " NR; exit 1 }
        if (far(1, 2) < 0.1) { print "the model was not thrown"; exit 1 }
        if (far(2, 3) > 0.02) { print "the visitor sees it elsewhere"; exit 1 }
        if (far(2, 4) > 0.02) { print "it was loaded elsewhere"; exit 1 }
    }' places

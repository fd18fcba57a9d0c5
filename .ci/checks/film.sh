#!/usr/bin/env bash
# A film that somebody pulls into the room. Two programs pause, seek and begin anew together.
. scripts/answers.sh
. scripts/together.sh

status=0
meet film film-visitor || status=1
must_be_fine $status film film-visitor
for walk in film film-visitor; do
    compare "$walks/$walk.txt" "$walk" || status=1
done
exit $status

#!/usr/bin/env bash
# What ./run leaves for while one plays: a copy of the program that starts sooner, new pictures of what looks different now, and the
# films of the lessons. The next start goes on with what was interrupted.
set -euo pipefail
cd "$(dirname "$0")/.."
. scripts/prepare.sh
. scripts/build.sh

# One works, and one waits for it.
exec 8>$output/next.lock 9>$output/later.lock
flock -n 8 || exit 0
flock 9
exec 8>&-
is_finished && exit
# It says which build was finished: the program may be built anew meanwhile.
touch -r $output/built $output/finishing
parts=$(list_program)

make() { dotnet msbuild src/Ahead -restore -t:"$1" -p:Configuration=Release -v:quiet -nologo 9>&-; }

if [ "$(find_quickest)" = $output ]; then
    rm -f $output/ahead/built
    # A compiled part is as old as its original, or it was compiled from another one.
    for part in $output/*.dll; do
        ! [ "$output/ahead/${part##*/}" -nt "$part" ] || rm "$output/ahead/${part##*/}"
    done
    make CompileAhead
    [ "$parts" = "$(list_program)" ] || exit 0
    echo "$parts" >$output/ahead/built
fi

make TakePictures
mv $output/finishing $output/finished

# Sourced by ./run, ./test and checks: builds, and knows whether anything has changed since.

output=src/App/bin/Release/net10.0

# find_changes ACTION...: for "find", on what has changed since the last build. What was copied or moved back is among it, though it is
# as old as ever, and the folder of what was deleted.
find_changes() {
    find src Directory.* global.json \( -name bin -o -name obj -o -name node_modules \) -prune -o -cnewer $output/built "$@"
}

is_built() { [ -e $output/built ] && [ -z "$(find_changes -print -quit)" ]; }

# Whether nothing of this build is left to scripts/later.sh.
is_finished() { ! [ $output/built -nt $output/finished ]; }

# Its parts by content: who builds again gets the same ones.
list_program() { (cd $output && sha1sum ./*.dll); }

# The folder of the program, or of its copy that starts sooner.
find_quickest() {
    if [ -e $output/ahead/built ] && [ "$(list_program)" = "$(<$output/ahead/built)" ]; then
        echo $output/ahead
    else
        echo $output
    fi
}

# build PROJECT [OPTION...]: one at a time. What is changed meanwhile counts as not built.
build() {
    echo "Building"
    exec 9<.
    flock 9
    # Later these would be changes.
    local projects=(src/*/) said
    mkdir -p $output "${projects[@]/%/bin}" "${projects[@]/%/obj}" src/Platform/Text/Fonts/node_modules
    # Compilers only look at ages: what changed while the last build ran is older than what came of it.
    [ ! -e $output/built ] || find_changes -type f ! -newermc $output/built -exec touch {} +
    touch $output/building
    # They end before it pays to watch how they run.
    if ! said=$(DOTNET_TieredPGO=0 dotnet msbuild "$@" -restore -p:Configuration=Release -v:quiet -nologo -clp:"ErrorsOnly;NoSummary" 9<&-); then
        ! grep -q NU1301 <<<"$said" || said="The first build fetches packages, and needs the internet for that once. It can't be reached."
        echo "$said" >&2
        exit 1
    fi
    mv $output/building $output/built
    exec 9<&-
}

# Sourced by ./run, ./test and checks: builds, and knows what has been built.

output=src/App/bin/Release/net10.0

# All that the program is made of, by content: times say nothing of what was copied, moved back or deleted.
list_sources() {
    find src Directory.* global.json \( -name bin -o -name obj -o -name node_modules \) -prune -o -type f -print0 | LC_ALL=C sort -z | xargs -0 sha1sum
    dotnet --list-sdks
    dotnet --list-runtimes
}

# What was made of it, as far as a start needs it.
list_program() {
    (cd $output && sha1sum brelun* ./*.dll && ls -d fonts/* shipped/baked shipped/photos shipped/shelf/shelf.json)
}

is_built() {
    [ -e $output/built ] && [ "$(list_sources && list_program 2>&1)" = "$(<$output/built)" ]
}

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
    local sources
    sources=$(list_sources)
    forget_older_results "$sources"
    if [ "$1" != src/App ] || ! has_packages "$sources"; then
        rm -f $output/packages
        set -- "$@" -restore
    fi
    # Compilers end before it pays to watch how they run.
    DOTNET_TieredPGO=0 dotnet msbuild "$@" -p:Configuration=Release -v:quiet -nologo -clp:"ErrorsOnly;NoSummary" 9<&-
    [ -e $output/packages ] || list_projects "$sources" >$output/packages
    { echo "$sources" && list_program; } >$output/built
    exec 9<&-
}

# Whether all packages of the program are those of an earlier build, and still there: to ask for them takes a second.
has_packages() {
    local project found
    [ -e $output/packages ] && [ "$(list_projects "$1")" = "$(<$output/packages)" ] || return 1
    for project in src/*/*.csproj; do
        [ "$project" != src/Ahead/Ahead.csproj ] || continue
        found=${project%/*}/obj/project.assets.json
        # Somebody else may have asked for others, and folders move.
        [ -e "$found" ] && [ $output/packages -nt "$found" ] && grep -qF "\"$PWD/$project\"" "${project%/*}/obj/project.nuget.cache" || return 1
    done
    grep -oh '/[^"]*\.nupkg\.sha512' src/*/obj/project.nuget.cache | sort -u | xargs ls &>/dev/null
}

# Of all sources those that name packages, and the SDKs.
list_projects() {
    grep -E ' (src/.*\.(csproj|props|targets|json)|Directory\..*|global\.json)$|\]$' <<<"$1"
}

# The compiler is only asked for what is newer than its last result. A changed file that was moved back or copied may be older.
forget_older_results() {
    # Who knows what others have built?
    [ -e $output/built ] && [ -z "$(list_program 2>&1 | grep -vxFf $output/built)" ] || return 0
    local file project result
    while read -r _ file; do
        project=${file#src/}
        for result in "src/${project%%/*}"/obj/Release/*/*.dll; do
            [ "$file" -nt "$result" ] || rm -f "$result"
        done
    done < <(grep -vxFf $output/built <<<"$1")
}

# Sourced by ./run and ./test: checks the SDK and installs the Debian packages that are missing.

# Compilers that wait for the next build would take a gigabyte while one plays.
export MSBUILDDISABLENODEREUSE=1 UseSharedCompilation=false DOTNET_NOLOGO=1
# A first build by a new user would leave a certificate that nobody needs, and a riddle about workloads.
export DOTNET_GENERATE_ASPNET_CERTIFICATE=false DOTNET_SKIP_WORKLOAD_INTEGRITY_CHECK=1

need_sdk() {
    if ! [ -w . ]; then
        echo "Brelun XR is built in its own folder, which you may not write to: $PWD" >&2
        exit 1
    fi
    if ! command -v dotnet >/dev/null; then
        echo "Brelun XR needs the .NET 10 SDK, which is not installed: https://dotnet.microsoft.com/download" >&2
        exit 1
    fi
    if ! grep -q '^10\.' <<<"$(dotnet --list-sdks)"; then
        echo "Brelun XR needs the .NET 10 SDK. Found only: $(dotnet --list-sdks | cut -d' ' -f1 | paste -sd' ')" >&2
        exit 1
    fi
}

# What the program needs to be built and to run, and whatever else is named.
need_what_program_uses() {
    need_packages ffmpeg:ffmpeg libEGL.so.1:libegl1 libpulse-simple.so.0:libpulse0 draco_decoder:draco npm:npm "$@"
    need_meshopt
}

# need_packages COMMAND-OR-LIBRARY:PACKAGE ...
need_packages() {
    missing=()
    for pair in "$@"; do
        have "${pair%%:*}" || missing+=("${pair##*:}")
    done
    [ ${#missing[@]} -gt 0 ] || return 0

    if ! command -v apt-get >/dev/null; then
        echo "Please install: ${missing[*]}" >&2
        exit 1
    fi
    as_root=()
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || { echo "Please install as root: apt-get install ${missing[*]}" >&2; exit 1; }
        as_root=(sudo)
    fi
    echo "Installing ${missing[*]} (Debian packages)"
    if ! { "${as_root[@]}" apt-get update -qq &&
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive DEBCONF_NOWARNINGS=yes apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null; }; then
        echo "They could not be installed. Ask whoever looks after this computer for: apt-get install ${missing[*]}" >&2
        exit 1
    fi
}

# The program runs without it too, and some systems don't have it: those are asked once.
need_meshopt() {
    local given_up=$output/without-meshopt
    have libmeshoptimizer || [ -e $given_up ] && return
    (need_packages libmeshoptimizer:libmeshoptimizer2d) 2>/dev/null && return
    echo "It can't be had here: models that are compressed with meshopt won't be shown."
    mkdir -p $output
    touch $given_up
}

have() {
    case $1 in
        lib*) grep -q "$1" <<<"$(/sbin/ldconfig -p)" ;;
        *) command -v "$1" >/dev/null ;;
    esac
}

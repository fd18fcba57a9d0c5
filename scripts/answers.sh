# Sourced by checks that read what a script was answered.

# compare SCRIPT ANSWERS: each command must have got "ok", and the answer that stands after its "#=", which may hold a *.
compare() {
    local status=0 line answer expected
    exec 3< <(grep -E '^(ok|error)' "$2" || true)
    while read -r line; do
        case $line in "" | "#"*) continue ;; esac
        read -r answer <&3 || answer="no answer"
        expected="ok*"
        [[ $line != *"#= "* ]] || expected="ok ${line##*#= }"
        # shellcheck disable=SC2053
        [[ $answer == $expected ]] || { echo "$(basename "$1"): $line: $answer"; status=1; }
    done <"$1"
    return $status
}

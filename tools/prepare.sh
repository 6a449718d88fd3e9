# For ./play and ./test: install what is missing, and build. Sourced from the top of the project.

# Install the Debian packages listed in these files, if any is missing.
install_packages() {
    local wanted missing as_root=()
    wanted=$(sed 's/#.*//' "$@" | tr -s '\n ' ' ')
    # shellcheck disable=SC2086 # a list of names
    missing=$(comm -23 <(printf '%s\n' $wanted | sort -u) \
        <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [ -z "$missing" ] && return
    echo "Installing from Debian's packages:" $missing
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || { echo "This needs root or sudo." >&2; exit 1; }
        as_root=(sudo)
    fi
    "${as_root[@]}" apt-get update -qq
    # shellcheck disable=SC2086
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

# build FOLDER TARGETS [CMAKE OPTION...]: quiet while all goes well and nothing is to be done. With so many `jobs` at once,
# if that is set.
build() {
    local folder=$1 targets=$2 log=$1/log
    shift 2
    mkdir -p "$folder"
    # What came along in a copy of the project would go on building the one it was copied from.
    [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null)" -ef . ] ||
        rm -f "$folder/build.ninja" "$folder/CMakeCache.txt"
    if [ ! -f "$folder/build.ninja" ]; then
        echo "Building in $folder; the first time this takes a minute or two."
        cmake -G Ninja -B "$folder" "$@" >"$log" || { cat "$log"; exit 1; }
    fi
    # shellcheck disable=SC2086 # a list of names
    ninja ${jobs:+-j "$jobs"} -C "$folder" $targets >"$log" 2>&1 || { grep -v '^\[' "$log"; exit 1; }
}

# How each source compiles, where editors look for that: the build itself knows only those that join a folder's sources.
tell_editors() {
    local known=build/weapons/compile_commands.json
    [ -f "$known" ] || known=build/test/compile_commands.json  # which has but few weapons
    [ build/compile_commands.json -nt "$known" ] && return
    awk -v top="$PWD" '
        function tell(source) {
            if (source in told) return
            told[source] = 1
            its = command
            sub(/-o [^ ]* /, "", its)
            sub(/-c [^"]*/, "-c " source, its)
            printf "%s{\n  \"directory\": \"%s\",\n%s\n  \"file\": \"%s\"\n}", separator, top, its, source
            separator = ",\n"
        }
        /^  "command"/ { command = $0 }
        /^  "file"/ {
            split($0, quoted, "\"")
            file = quoted[4]
            if (file !~ /\/joined\//) tell(substr(file, length(top) + 2))
            else while ((getline line <file) > 0) if (split(line, quoted, "\"") > 1) tell(quoted[2])
            close(file)
        }
        BEGIN { print "[" }
        END { print "\n]" }' "$known" >build/compile_commands.json
}

# Test programs: with the sanitizers, which name the line,
build_tests() {
    build build/test "$1" -DCMAKE_BUILD_TYPE=Debug -DCMAKE_CXX_FLAGS_DEBUG="-Og -g1 -D_GLIBCXX_ASSERTIONS" \
        -DSANITIZED=ON
    tell_editors
}
# ... and without, for weapons and what needs all of them.
build_weapons_tests() {
    build build/weapons "$1" -DCMAKE_BUILD_TYPE=Debug -DCMAKE_CXX_FLAGS_DEBUG="-O2 -D_GLIBCXX_ASSERTIONS"
    tell_editors
}

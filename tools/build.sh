# What `play` and `check` share.

packages=(g++ cmake ninja-build pkg-config libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev
  libpugixml-dev nlohmann-json3-dev libgtest-dev fonts-crosextra-caladea fonts-dancingscript
  fonts-dkg-handwriting libfontconfig-dev libfluidsynth-dev libvorbis-dev fluidr3mono-gm-soundfont
  python3-gi-cairo python3-pil gir1.2-rsvg-2.0)

install_packages() {
  # Asked of the system only when the list has changed since it was last complete.
  local stamp=build/packages
  [ "$(cat "$stamp" 2>/dev/null)" = "${packages[*]}" ] && return
  if ! dpkg -s "${packages[@]}" >/dev/null 2>&1; then
    echo "Installing what the game is built with" >&2
    local root=()
    [ "$(id -u)" = 0 ] || root=(sudo)
    "${root[@]}" apt-get update -qq
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq "${packages[@]}" >/dev/null
  fi
  mkdir -p build
  echo "${packages[*]}" >"$stamp"
}

# build_in FOLDER TARGETS [cmake options]: silent unless something goes wrong. Who comes second waits.
build_in() {
  mkdir -p build
  { flock 9 && build_alone "$@"; } 9>build/lock
}

build_alone() {
  local folder=$1 targets=$2 log out
  shift 2
  install_packages
  # A folder that was copied together with its build would go on building the old one's files.
  [ "$(cat "$folder/address" 2>/dev/null)" = "$PWD" ] || rm -rf "$folder"
  mkdir -p "$folder"
  echo "$PWD" >"$folder/address"
  [[ $PWD != *[\&\'^\`\<\>\|*?]* ]] ||
    echo "All is compiled anew each time, since ninja can't read the name of this folder: $PWD" >&2
  log=$(mktemp) out=$log
  if [ ! -f "$folder/build.ninja" ]; then
    echo "Building; the first time this takes some minutes" >&2
    [ ! -t 2 ] || out=/dev/stderr  # one line that counts
  fi
  if ! { [ -f "$folder/build.ninja" ] || cmake -G Ninja -S . -B "$folder" "$@"; } >"$log" 2>&1 ||
    ! cmake --build "$folder" --target $targets >>"$out" 2>&1; then
    cat "$log" >&2
    rm -f "$log"
    return 1
  fi
  rm -f "$log"
}

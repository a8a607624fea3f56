# Sourced by run, test and bench: installs what the client needs on a Debian machine, and builds the client. Takes little time if
# nothing has changed.

# The compiler is the system's own clang, except on Debian 12, whose own is too old.
llvm=
if grep -qs '^VERSION_ID="12"' /etc/os-release; then llvm=-19; fi

packages=(
  clang$llvm cmake ninja-build mold pkg-config
  libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libfreetype-dev libcurl4-openssl-dev zlib1g-dev
  libegl-dev libgles-dev libgl1-mesa-dri libegl-mesa0
  protobuf-compiler libprotobuf-dev libpugixml-dev nlohmann-json3-dev libstb-dev
  libbenchmark-dev
  fonts-noto-cjk fonts-symbola librsvg2-bin
)

fail() {
  echo "$*" >&2
  exit 1
}

install_missing() {
  command -v dpkg-query >/dev/null || fail "This isn't a Debian system. Please install these packages' counterparts: $*"
  local installed missing=()
  installed=$(dpkg-query -W -f='${binary:Package} ${db:Status-Status}\n' 2>/dev/null | sed -n 's/^\([^: ]*\)[^ ]* installed$/\1/p')
  for package in "$@"; do
    grep -qxF "$package" <<<"$installed" || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  local as_root=()
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || fail "Missing packages, and no rights to install them: ${missing[*]}"
    as_root=(sudo)
  fi
  echo "Installing ${missing[*]}" >&2
  local log
  log=$(mktemp)
  "${as_root[@]}" apt-get update -qq >"$log" 2>&1 || true  # an old list of packages may be good enough
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >>"$log" 2>&1 || {
    tail -n 5 "$log" >&2
    fail "The packages could not be installed. Is there a network, and the right to install? Missing: ${missing[*]}"
  }
  rm -f "$log"
}

# build FOLDER TARGETS... [-- CMAKE OPTIONS...]
build() {
  local folder=$1 targets=()
  shift
  # The compiler and the tool that draws the pictures take large buffers, which the system hands out faster in large pages.
  local -x GLIBC_TUNABLES=glibc.malloc.hugetlb=1
  while [ $# -gt 0 ] && [ "$1" != -- ]; do targets+=("$1"); shift; done
  [ $# -gt 0 ] && shift
  if [ ! -f "$folder/build.ninja" ]; then
    CXX=${CXX:-clang++$llvm} cmake -S . -B "$folder" -G Ninja "$@" >"$folder.log" 2>&1 || {
      cat "$folder.log" >&2
      fail "The build could not be set up."
    }
  fi
  if [ -t 2 ]; then
    ninja -C "$folder" "${targets[@]}" >&2 || fail "The build failed."
  else
    ninja -C "$folder" --quiet "${targets[@]}" >&2 || fail "The build failed."
  fi
}

# Sourced after tools/prepare.sh: builds for Windows, on Linux.

windows_packages=(g++-mingw-w64-x86-64-posix libz-mingw-w64-dev dpkg-dev icoutils)

# build_for_windows TARGETS...
build_for_windows() {
  install_missing "${packages[@]}" "${windows_packages[@]}"
  # Builds the linked libraries again if their sources have changed.
  local libraries=$PWD/build/libraries stamp
  stamp=$(cat tools/windows/toolchain.cmake tools/windows/libraries/* && dpkg-query -W "${packages[@]}" "${windows_packages[@]}")
  if [ "$stamp" != "$(cat "$libraries/stamp" 2>/dev/null)" ]; then
    echo "Building the libraries for Windows, which takes some minutes" >&2
    tools/windows/libraries/build "$libraries" >"$libraries.log" 2>&1 || { tail -n 40 "$libraries.log" >&2; fail "The libraries could not be built."; }
    echo "$stamp" >"$libraries/stamp"
  fi
  build build/windows "$@" -- --toolchain tools/windows/toolchain.cmake -DLIBRARIES="$libraries" \
    -DCMAKE_CROSSCOMPILING_EMULATOR=wine
}

# test_for_windows WORD: builds the tests, and runs those that contain the word under Wine.
test_for_windows() {
  local word=$1
  install_missing wine wine64 xvfb xauth
  build_for_windows all
  # Wine would ask to install extensions for two libraries, and open a debugger for each program that a fault ends.
  export WINEPREFIX=$PWD/build/wine WINEDEBUG=-all WINEDLLOVERRIDES="mscoree,mshtml,winedbg.exe="
  mkdir -p "$WINEPREFIX"  # otherwise the Wine server doesn't start
  # With random addresses, one start of a program in some thousands fails, because its address is already used.
  local in_order=(setarch --addr-no-randomize)
  "${in_order[@]}" true 2>/dev/null || in_order=()
  # Keeps Wine running with a display. Otherwise, each test would start one, and the first would have to wait for the others. The
  # Wine server is started first, because a server that wineboot starts ends with its last user, even if others are about to
  # connect.
  xvfb-run -a -s "-screen 0 1600x900x24" "${in_order[@]}" bash -c '
    wineserver --persistent >/dev/null 2>&1
    trap "wineserver --kill" EXIT
    wineboot >/dev/null 2>&1
    ctest --test-dir build/windows --parallel "$(nproc)" --output-on-failure --no-tests=error --progress "$@"
  ' ctest ${word:+--tests-regex "$word"}
}

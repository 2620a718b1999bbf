# Sourced by play, check and serve: installs what the build needs and this machine lacks. Written for Debian 12.

server_packages="g++ clang-19 cmake ninja-build ccache mold pkg-config nlohmann-json3-dev libsqlite3-dev libsqlitecpp-dev
  libcurl4-openssl-dev zlib1g-dev libsodium-dev libboost1.81-dev"
packages="$server_packages libclang-rt-19-dev llvm-19 clang-format libsdl2-dev libsdl2-image-dev libsdl2-mixer-dev libfreetype-dev libharfbuzz-dev
  libfribidi-dev libical-dev libssl-dev libwslay-dev libgtest-dev fonts-lemonada fonts-sil-andika"

install_missing_packages() {
  command -v dpkg-query >/dev/null || { echo "This is not a Debian system: install by hand what tools/setup.sh lists." >&2; return 0; }
  local installed missing="" package
  installed=$(dpkg-query -W -f='${Package} ${Status}\n' $packages 2>/dev/null || true)
  for package in $packages; do
    [[ $'\n'$installed == *$'\n'"$package install ok installed"* ]] || missing="$missing $package"
  done
  [ -n "$missing" ] || return 0
  echo "Installing:$missing"
  local root=""
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { echo "Please run as root: apt-get install$missing" >&2; return 1; }
    root=sudo
  fi
  $root apt-get update -qq && DEBIAN_FRONTEND=noninteractive $root apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

# configure_and_build FOLDER [CMAKE OPTION ...] -- [TARGET ...]
configure_and_build() {
  local folder=$1 options=()
  shift
  while [ $# -gt 0 ] && [ "$1" != "--" ]; do options+=("$1"); shift; done
  [ $# -gt 0 ] && shift
  # After the first time, ninja configures again whenever that is needed.
  if [ ! -f "$folder/build.ninja" ]; then
    cmake -G Ninja -S . -B "$folder" "${options[@]}" >"$folder.log" 2>&1 || { cat "$folder.log" >&2; return 1; }
    rm -f "$folder.log"
  fi
  ninja -C "$folder" "$@"
}

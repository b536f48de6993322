# Sourced by play and test: sees to the system libraries that the game needs on Debian and Ubuntu.

# have LIBRARY: the dynamic linker knows it. Not grep -q: it closes the pipe early, which pipefail takes for a failure.
have() { { ldconfig -p 2>/dev/null || /sbin/ldconfig -p; } | grep "$1" >/dev/null; }

# need_packages [xvfb]: installs what is missing, or names it and fails.
need_packages() {
  [ "$(uname -s)" = Linux ] || return 0
  local missing=()
  have libGL.so.1 || missing+=(libgl1)
  have libGLX_mesa.so || have libGLX_nvidia.so || missing+=(libglx-mesa0 libgl1-mesa-dri)
  have libX11.so.6 || missing+=(libx11-6)
  have libXcursor.so.1 || missing+=(libxcursor1)
  have libXext.so.6 || missing+=(libxext6)
  have libXfixes.so.3 || missing+=(libxfixes3)
  have libXi.so.6 || missing+=(libxi6)
  have libXrandr.so.2 || missing+=(libxrandr2)
  if [ "${1:-}" = xvfb ] && ! command -v xvfb-run >/dev/null; then missing+=(xvfb xauth); fi
  have libssl.so || missing+=(openssl)
  # For the .NET SDK: the game itself does without.
  have libicuuc.so || missing+=(libicu-dev)
  [ ${#missing[@]} = 0 ] && return 0

  local as_root=()
  [ "$(id -u)" = 0 ] || as_root=(sudo -n)
  if command -v apt-get >/dev/null && "${as_root[@]}" true 2>/dev/null; then
    echo "Installing ${missing[*]}"
    "${as_root[@]}" apt-get update -qq >/dev/null 2>&1
    # The plain library, whose name ends in its version, is enough.
    if "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq "${missing[@]/#libicu-dev/^libicu[0-9]+\$}" >/dev/null; then return 0; fi
  fi
  echo "These system packages are missing: ${missing[*]}" >&2
  echo "Install them (sudo apt-get install ${missing[*]}) and start again." >&2
  return 1
}

need_dotnet() {
  local home
  home=$(dotnet --list-sdks 2>/dev/null | sed -nE 's/^10\..*\[(.*)[/\\]sdk\]$/\1/p' | tail -n 1) || true
  if [ -n "$home" ]; then
    # The built programs look for .NET only in the system's folder, unless told otherwise.
    export DOTNET_ROOT="$home"
    # Without ICU, the SDK has to be told to do without, or it ends in a stack trace.
    [ "$(uname -s)" != Linux ] || have libicuuc.so || export DOTNET_SYSTEM_GLOBALIZATION_INVARIANT=1
    return 0
  fi
  echo "The .NET 10 SDK is missing. https://dotnet.microsoft.com/download tells how to install it." >&2
  return 1
}

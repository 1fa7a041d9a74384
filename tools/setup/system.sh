# Sourced. The Debian packages that the project needs, and the way to get them.

PACKAGES_TO_RUN=(gjs gir1.2-gtk-3.0 gir1.2-webkit2-4.1 gir1.2-secret-1 glib-networking xdg-utils)
PACKAGES_TO_BUILD=(libwebkit2gtk-4.1-dev gcc pkg-config)
PACKAGES_WITHOUT_DISPLAY=(xvfb openbox dbus-x11 xdotool imagemagick gnome-keyring fonts-inter x11-utils wmctrl libgl1-mesa-dri)
PACKAGES_TO_TEST=(webkit2gtk-driver xclip desktop-file-utils poppler-utils qpdf at-spi2-core gir1.2-atspi-2.0)
# Only the benchmark that compares the application with them needs these.
PACKAGES_OF_RIVALS=(chromium epiphany-browser bubblewrap)
# Only the benchmark that lets others judge exported documents needs these.
PACKAGES_OF_DOCUMENT_JUDGES=(epubcheck libreoffice-writer-nogui)

bring_system_packages() {
  local wanted=("$@") missing=() as_root=() package
  command -v npm >/dev/null || wanted+=(nodejs npm)
  if ! command -v dpkg-query >/dev/null; then
    echo "This is not Debian. Make sure that it has what these Debian packages hold: ${wanted[*]}" >&2
    return
  fi
  for package in "${wanted[@]}"; do
    dpkg-query -W -f='${db:Status-Status}\n' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return

  echo "Missing system packages: ${missing[*]}" >&2
  if [ "$(id -u)" -ne 0 ]; then
    if ! command -v sudo >/dev/null; then
      echo "Install them as root: apt-get install ${missing[*]}" >&2
      exit 1
    fi
    echo "Installing them through sudo: apt-get install ${missing[*]}" >&2
    as_root=(sudo)
  fi
  local apt=("${as_root[@]}" env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=300 -o Acquire::Retries=3)
  # Soon after a boot the system fetches the lists itself, and for that lock apt does not wait. What else fails is mostly
  # somebody's own source, without which our packages can be had all the same.
  local tries=30 said
  until said=$("${apt[@]}" -qq update 2>&1) || [[ $said != *" lock "* ]] || ((--tries == 0)); do sleep 10; done
  [ -z "$said" ] || echo "$said" >&2
  local install=(install -y --no-install-recommends "${missing[@]}")
  # This can take minutes. In a terminal apt shows what it fetches, and how far it is.
  if [ -t 2 ]; then "${apt[@]}" -o Dpkg::Progress-Fancy=1 "${install[@]}" >&2; else "${apt[@]}" -qq "${install[@]}" >/dev/null; fi
}

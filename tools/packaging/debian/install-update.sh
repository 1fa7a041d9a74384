#!/bin/sh
# Installs an update of @NAME@ with an administrator's rights:
#   install-update <file> <its SHA-512 in hexadecimal> <its release's signature in base64>
set -eu
export LC_ALL=C.UTF-8 DEBIAN_FRONTEND=noninteractive

refuse() {
  echo "E: $1" >&2
  exit 1
}

echo "Begun at $(date +%s)"
# Into a folder that only the administrator can write to, so that what is checked is what is installed.
folder=$(mktemp --directory /var/tmp/@NAME@.XXXXXX)
trap 'rm -rf "$folder"' EXIT
exec 8<"$folder"
flock 8
# A try that a power cut ended leaves its whole package. One that is under way holds its folder's lock, and has no package
# before it does.
find /var/tmp -maxdepth 1 -type d -user "$(id -u)" -name '@NAME@.??????' | while read -r other; do
  if [ -e "$other/update.deb" ] && flock --nonblock "$other" true; then rm -rf "$other"; fi
done
package=$folder/update.deb
cp -- "$1" "$package"
if [ "$(sha512sum "$package" | cut -d ' ' -f 1)" != "$2" ]; then exit 3; fi

# Any program can ask for this script under our name, so the caller's word that the file is ours counts for nothing.
name=$(dpkg-deb --field "$package" Package) || refuse 'It is no package.'
[ "$name" = '@NAME@' ] || refuse 'It is another application.'
version=$(dpkg-deb --field "$package" Version)
digest=$(openssl dgst -sha512 -binary "$package" | base64 --wrap=0)
printf '%s\n%s\n%s' '@SIGNATURE_TAG@' "$version" "$digest" >"$folder/signed"
printf '%s' "$3" | base64 --decode >"$folder/signature" 2>/dev/null || refuse 'Its signature does not match the file.'
cat >"$folder/key.pem" <<'KEY'
@UPDATE_KEY@
KEY
openssl pkeyutl -verify -rawin -pubin -inkey "$folder/key.pem" -in "$folder/signed" -sigfile "$folder/signature" \
  >/dev/null 2>&1 || refuse 'Its signature does not match the file.'
# An older version may have faults that are known by now.
installed=$(dpkg-query --showformat='${Version}' --show '@NAME@' 2>/dev/null || true)
dpkg --compare-versions "$version" ge "$installed" || refuse 'It is older than the installed version.'

# It fetches what the new version needs, or changes nothing.
install_package() {
  apt-get install --yes --no-remove -o DPkg::Lock::Timeout=300 "$package"
}
if ! install_package; then
  # After a power cut the system installs nothing until this has run. It comes second, since it fails at once while another
  # package manager works, for which the first try has waited.
  dpkg --configure -a || true
  # Old package lists may not name what it needs, or name files that are no longer offered.
  apt-get update || true
  install_package
fi

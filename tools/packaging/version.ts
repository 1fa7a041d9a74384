const THREE_NUMBERS = /^(0|[1-9]\d{0,8})(\.(0|[1-9]\d{0,8})){2}$/

/** Only for three plain numbers do the updater, its engine and dpkg all agree on which version is the newer. */
export function checkVersion(version: string): void {
  if (!THREE_NUMBERS.test(version)) throw new Error(`"${version}" is no version: use three numbers, as in 1.4.0.`)
}

/** More at once would be too many arguments for one call. */
const SLICE = 32_768

export function base64Of(bytes: Uint8Array): string {
  let signs = ''
  for (let at = 0; at < bytes.length; at += SLICE) signs += String.fromCharCode(...bytes.subarray(at, at + SLICE))
  return btoa(signs)
}

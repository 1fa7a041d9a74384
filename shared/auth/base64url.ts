/** Without the trailing "=". */
export function base64UrlEncode(bytes: Uint8Array): string {
  const binary = Array.from(bytes, (byte) => String.fromCharCode(byte)).join('')
  return btoa(binary).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '')
}

/**
 * Decodes a segment as UTF-8 text. It throws when the segment is not base64url. With `fatal` it also throws for bytes
 * that are not UTF-8, which otherwise become U+FFFD.
 */
export function base64UrlToText(segment: string, { fatal = false }: { readonly fatal?: boolean } = {}): string {
  if (!/^[\w-]*={0,2}$/.test(segment)) throw new SyntaxError('the segment is not base64url')
  const binary = atob(segment.replaceAll('-', '+').replaceAll('_', '/'))
  return new TextDecoder('utf-8', { fatal }).decode(Uint8Array.from(binary, (letter) => letter.charCodeAt(0)))
}

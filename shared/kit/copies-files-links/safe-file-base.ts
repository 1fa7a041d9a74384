const MAX_BASE_LENGTH = 120
/** File systems take 255 with the ending, and a character may need four. */
const MAX_BASE_BYTES = 240

const cutBytes = (text: string) =>
  new TextDecoder().decode(new TextEncoder().encode(text).slice(0, MAX_BASE_BYTES)).replace(/\uFFFD+$/, '')

/** Some letters are blanks to the eye, and to nothing else. */
const BLANKS = /[\s\u115f\u1160\u2800\u3164\uffa0]+/g

/** The text as the base of a file name on any system. */
export function safeFileBase(text: string | null | undefined, fallback: string): string {
  const base = (text ?? '')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what has to go
    .replaceAll(/[\\/:*?"<>|\u0000-\u001f]+/g, ' ')
    .replaceAll(BLANKS, ' ')
    .trim()
    .slice(0, MAX_BASE_LENGTH)
  // Encoded, half a character that a cut has left becomes the sign that goes.
  return cutBytes(base).trim() || fallback
}

/** The same in small letters and without blanks, as in "two-words". The dot of a Turkish capital would stay behind as a sign of its own. */
export const smallFileBase = (text: string | null | undefined, fallback: string): string =>
  safeFileBase(text, fallback).replaceAll(/\s+/g, '-').replaceAll('İ', 'i').toLowerCase()

import { textOf } from '../unknown-value'

/**
 * Whether following the address would run a script. It is read as the browser reads it: blanks and control
 * characters in front do not count, nor tabs and line breaks anywhere, and what is no text is made one.
 */
export function isScriptAddress(address: unknown): boolean {
  return /^[\0- ]*javascript:/i.test(textOf(address).replace(/[\t\n\r]/g, ''))
}

/**
 * For patterns: how an address begins in markup that can be seen to run no script, such as "{{link}}" in the draft of a mail. All
 * others may, since markup has many ways to write a letter.
 */
export const PLAIN_ADDRESS = String.raw`#\/|[^\0- "'#&<>dj]|[\w.%-]+["'>/?#]`

/** For patterns: the attributes by which markup asks other sites for something, most of them without a press. */
export const ASKING_ATTRIBUTES = 'background|cursor|href|mask|poster|src|srcset'

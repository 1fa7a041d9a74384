import { textOf } from '../../values/unknown-value'

/**
 * Whether following the address would run a script. It is read as the browser reads it: blanks and control
 * characters in front do not count, nor tabs and line breaks anywhere, and what is no text is made one.
 */
export function isScriptAddress(address: unknown): boolean {
  return /^[\0- ]*javascript:/i.test(textOf(address).replace(/[\t\n\r]/g, ''))
}

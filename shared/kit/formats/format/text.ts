const BREAKING_CHARACTERS = ' \t\n\r\f\u00a0'

/** Whether more than `limit` characters follow each other with no place to wrap the line. */
export function hasLongUnbrokenRun(text: string, limit = 1000): boolean {
  if (text.length <= limit) return false
  let run = 0
  for (let index = 0; index < text.length; index++) {
    run = BREAKING_CHARACTERS.includes(text.charAt(index)) ? 0 : run + 1
    if (run > limit) return true
  }
  return false
}

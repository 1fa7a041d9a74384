/** Whether a backslash escapes the character at the offset, unless another one escapes that. */
export function isEscaped(text: string, at: number): boolean {
  let start = at
  while (text[start - 1] === '\\') start--
  return (at - start) % 2 === 1
}

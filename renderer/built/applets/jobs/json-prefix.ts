/** Nobody reads a longer value before it is whole. */
const LONGEST = 200_000
const LITERALS = ['true', 'false', 'null']

const isDigit = (char: string) => char >= '0' && char <= '9'
const isSpace = (char: string) => char === ' ' || char === '\n' || char === '\r' || char === '\t'

/**
 * Tells of a text that arrives piece by piece whether it can still become one JSON object or array. It looks at each
 * character once, and not at the order of commas and colons.
 */
export function jsonPrefixTest(): { feed(piece: string): boolean } {
  let total = 0
  let isRefused = false
  let hasBegun = false
  let depth = 0
  /** The bracket whose first token comes next. */
  let opened = ''
  let inString = false
  let isEscaped = false
  let inNumber = false
  let literal = ''

  function open(char: string): void {
    depth += 1
    opened = char
    hasBegun = true
  }

  /** Between tokens. `first` is the bracket when this may be the first token inside it. */
  function takesToken(char: string, first: string): boolean {
    if (char === '"') inString = true
    else if (char === '{' || char === '[') {
      if (first === '{') return false
      open(char)
    } else if (char === '}' || char === ']') {
      if (first && char !== (first === '{' ? '}' : ']')) return false
      depth -= 1
    } else if (char >= 'a' && char <= 'z') {
      if (first === '{') return false
      literal = char
      return LITERALS.some((word) => word.startsWith(char))
    } else if (isDigit(char) || char === '-') {
      inNumber = true
      return first !== '{'
    } else return !first && (char === ',' || char === ':')
    return true
  }

  function takes(char: string): boolean {
    if (inString) {
      if (isEscaped) isEscaped = false
      else if (char === '\\') isEscaped = true
      else if (char === '"') inString = false
      return true
    }
    if (literal) {
      if (char >= 'a' && char <= 'z') {
        literal += char
        return LITERALS.some((word) => word.startsWith(literal))
      }
      const isWhole = LITERALS.includes(literal)
      literal = ''
      if (!isWhole) return false
    }
    if (inNumber && (isDigit(char) || '.eE+-'.includes(char))) return true
    inNumber = false
    if (isSpace(char)) return true
    if (depth === 0) {
      if (hasBegun || (char !== '{' && char !== '[')) return false
      open(char)
      return true
    }
    const first = opened
    opened = ''
    return takesToken(char, first)
  }

  return {
    feed(piece) {
      total += piece.length
      isRefused ||= total > LONGEST
      for (let at = 0; at < piece.length && !isRefused; at++) isRefused = !takes(piece.charAt(at))
      return !isRefused
    },
  }
}

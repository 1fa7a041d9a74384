type Method = (this: never, ...given: never[]) => unknown

/** What a call of each method costs: about as many characters or members as it has to look at. */
const COSTS: readonly (readonly [
  owner: object,
  name: string,
  cost: (self: unknown, given: unknown[], answer: unknown) => number,
])[] = [
  [String.prototype, 'charAt', () => 1],
  [String.prototype, 'charCodeAt', () => 1],
  [String.prototype, 'slice', (_text, _given, answer) => (answer as string).length],
  [String.prototype, 'trim', (text) => (text as string).length],
  [String.prototype, 'trimEnd', (text) => (text as string).length],
  [String.prototype, 'indexOf', searchCost],
  [String.prototype, 'includes', (text) => (text as string).length],
  [RegExp.prototype, 'exec', matchCost],
  [JSON, 'parse', (_json, [text]) => `${text}`.length],
  [Object, 'entries', (_object, _given, answer) => (answer as unknown[]).length],
  [Object, 'keys', (_object, _given, answer) => (answer as unknown[]).length],
  [Array.prototype, 'slice', (_list, _given, answer) => (answer as unknown[]).length],
  [Array.prototype, 'map', (list) => (list as unknown[]).length],
]

function searchCost(text: unknown, [needle, from = 0]: unknown[], answer: unknown): number {
  const end = answer === -1 ? (text as string).length : (answer as number) + `${needle}`.length
  return Math.max(end - Number(from), 1)
}

/** Called behind the search, when the pattern already stands at its next place. */
function matchCost(pattern: unknown, [text]: unknown[], answer: unknown): number {
  const { sticky } = pattern as RegExp
  const match = answer as RegExpExecArray | null
  if (match) return match[0].length + 1
  return sticky ? 1 : `${text}`.length
}

/**
 * How much a function reads, counted at the methods that it reads with. Unlike its time, that is the same in each run, so
 * a test can hold it to growing as the text does.
 */
export function workOf(read: () => unknown): number {
  let work = 0
  const originals = COSTS.map(([owner, name]) => Object.getOwnPropertyDescriptor(owner, name))
  // Counted only at the top, since some of the methods call others.
  let isCounting = true
  for (const [owner, name, cost] of COSTS) {
    const original = (owner as Record<string, Method>)[name] as (...given: unknown[]) => unknown
    Object.defineProperty(owner, name, {
      configurable: true,
      writable: true,
      value(this: unknown, ...given: unknown[]) {
        const answer = original.apply(this, given)
        if (isCounting) {
          isCounting = false
          work += cost(this, given, answer)
          isCounting = true
        }
        return answer
      },
    })
  }
  try {
    read()
  } finally {
    for (const [index, [owner, name]] of COSTS.entries()) {
      Object.defineProperty(owner, name, originals[index] as PropertyDescriptor)
    }
  }
  return work
}

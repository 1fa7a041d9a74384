import { exactNumber, fitsDouble } from './exact-numbers'
import { type JsonText, readJsonText } from './json-text'

/** The value of a JSON text without a fault. Numbers that the engine's own can't hold become exact ones. */
export function parseExactly(source: JsonText | string): unknown {
  const json = typeof source === 'string' ? readJsonText(source) : source
  // The engine is far quicker, but its reviver, the only way to the digits, recurses as deep as the text nests.
  if (!json.hasLongNumbers) return JSON.parse(json.text.trim())

  const { text, count, starts, links } = json
  const open: { readonly container: unknown[] | Record<string, unknown>; key?: string }[] = []
  let root: unknown
  function place(value: unknown): void {
    const parent = open.at(-1)
    if (!parent) root = value
    else if (Array.isArray(parent.container)) parent.container.push(value)
    else {
      // By definition, since assigning to `__proto__` would do something else.
      Object.defineProperty(parent.container, parent.key ?? '', {
        value,
        enumerable: true,
        configurable: true,
        writable: true,
      })
      parent.key = undefined
    }
  }

  for (let token = 0; token < count; token++) {
    const start = starts[token] ?? 0
    const first = text[start]
    const parent = open.at(-1)
    if (first === '}' || first === ']') open.pop()
    else if (first === '{' || first === '[') {
      const container = first === '{' ? {} : []
      place(container)
      open.push({ container })
    } else {
      const written = text.slice(start, links[token])
      const isKey = parent && !Array.isArray(parent.container) && parent.key === undefined
      if (isKey) parent.key = JSON.parse(written)
      else place(fitsDouble(written) ? JSON.parse(written) : exactNumber(written))
    }
  }
  return root
}

/**
 * The value of a JSON text without a fault, for the cells of a table. They hold no numbers beyond the engine's own, so
 * longer ones, such as ids, become texts.
 */
export function parseWithLongNumbersAsTexts({ hasLongNumbers, text, count, starts, links }: JsonText): unknown {
  if (!hasLongNumbers) return JSON.parse(text.trim())
  const parts: string[] = []
  let copied = 0
  for (let token = 0; token < count; token++) {
    const start = starts[token] ?? 0
    if (!/[-\d]/.test(text[start] ?? '')) continue
    const number = text.slice(start, links[token])
    if (fitsDouble(number)) continue
    parts.push(text.slice(copied, start), `"${number}"`)
    copied = start + number.length
  }
  return JSON.parse(parts.join('').trimStart() + text.slice(copied).trimEnd())
}

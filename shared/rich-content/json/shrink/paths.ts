import { isExactNumber, type JsonText } from '../format'

const ROOT = '(root)'

/** Rules and rows reach down to here. Below, the texts of the paths would outgrow the value itself. */
export const DEEPEST_PATH = 500

const isDigits = (segment: string) => /^\d+$/.test(segment)

/** The text of a member's path, given that of its container. The root's is empty here. */
export function memberPath(parent: string, segment: string): string {
  if (isDigits(segment)) return `${parent}[${segment}]`
  return parent === '' ? segment : `${parent}.${segment}`
}

export const shownPath = (text: string, depth: number): string => (depth === 0 ? ROOT : text)

/** The key of every rule. Nothing in it is escaped, so fields whose texts are alike share their rules. */
export const pathText = (path: readonly string[]): string => shownPath(path.reduce(memberPath, ''), path.length)

export const keyNameOf = (path: readonly string[]): string =>
  path.findLast((segment) => !isDigits(segment)) ?? path.at(-1) ?? ROOT

export type Container = readonly unknown[] | { readonly [key: string]: unknown }

export const isContainer = (value: unknown): value is Container =>
  typeof value === 'object' && value !== null && !isExactNumber(value)

/** Where the member of that path begins in a text; -1 when it isn't there. */
export function fieldOffsetInOutput(json: JsonText, path: string): number {
  if (path === ROOT) return 0
  const { text, count, starts, links } = json
  const startOf = (token: number) => starts[token] ?? 0
  let parent = ''
  let isObject = text[startOf(0)] === '{'
  let position = 0
  for (let token = 1; token < count; position++) {
    const first = text[startOf(token)]
    if (first === '}' || first === ']') return -1
    const value = isObject ? token + 1 : token
    const segment = isObject ? (JSON.parse(text.slice(startOf(token), links[token])) as string) : String(position)
    const own = memberPath(parent, segment)
    if (own === path) return startOf(token)

    const opener = text[startOf(value)]
    const opens = opener === '{' || opener === '['
    if (opens && path.startsWith(own) && /^[.[]/.test(path.slice(own.length))) {
      parent = own
      isObject = opener === '{'
      position = -1
      token = value + 1
    } else token = (opens ? (links[value] ?? 0) : value) + 1
  }
  return -1
}

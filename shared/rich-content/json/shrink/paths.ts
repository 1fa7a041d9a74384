import { isExactNumber, type JsonText } from '../../source/json-text/format'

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
export function fieldOffsetInOutput(json: JsonText, path: readonly string[]): number {
  const { text, count, starts, links } = json
  const startOf = (token: number) => starts[token] ?? 0
  const opens = (token: number) => text[startOf(token)] === '{' || text[startOf(token)] === '['
  // In a broken text a bracket may have no partner.
  const lastTokenOf = (value: number) => (opens(value) ? links[value] || count : value)

  let value = 0
  let offset = 0
  for (const segment of path) {
    if (!opens(value)) return -1
    const isObject = text[startOf(value)] === '{'
    const nameOf = (member: number, position: number) =>
      isObject ? JSON.parse(text.slice(startOf(member), links[member])) : String(position)
    const end = lastTokenOf(value)
    let member = value + 1
    for (let position = 0; member < end && nameOf(member, position) !== segment; position++)
      member = lastTokenOf(isObject ? member + 1 : member) + 1
    if (member >= end) return -1
    offset = startOf(member)
    value = isObject ? member + 1 : member
  }
  return offset
}

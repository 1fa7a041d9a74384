import { isValidElement, type ReactNode } from 'react'

const NAME_KEYS = ['label', 'name', 'title', 'platform', 'field', 'url']
const MOST_NAMES = 3
const MOST_MEMBERS = 3

/** Whether the value is data, and not something to draw. */
export const isCollectedValue = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !isValidElement(value)

const itemCount = ({ length }: readonly unknown[]) => (length === 1 ? '1 item' : `${length} items`)

const isEmptyMember = (value: unknown): boolean =>
  value == null || value === '' || (Array.isArray(value) && value.length === 0)

function nameOf(member: unknown): string {
  if (typeof member === 'string' || typeof member === 'number') return String(member)
  if (typeof member !== 'object' || member === null || Array.isArray(member)) return ''
  const names = NAME_KEYS.map((key) => (Object.hasOwn(member, key) ? Reflect.get(member, key) : undefined))
  const name: unknown = names.find((text) => typeof text === 'string')
  return typeof name === 'string' ? name.trim() : ''
}

function listSummary(list: readonly unknown[]): string {
  const names = new Set<string>()
  for (const member of list) {
    const name = nameOf(member)
    if (name) names.add(name)
    if (names.size > MOST_NAMES) break
  }
  if (names.size === 0) return itemCount(list)
  return `${itemCount(list)} · ${[...names].slice(0, MOST_NAMES).join(', ')}${names.size > MOST_NAMES ? '…' : ''}`
}

function memberText(value: unknown): string {
  if (Array.isArray(value)) return itemCount(value)
  return typeof value === 'object' ? '…' : String(value)
}

/** One line about a value, however much it holds. */
export function valueSummary(value: unknown): string {
  if (value == null) return ''
  if (typeof value !== 'object') return String(value)
  if (Array.isArray(value)) return listSummary(value)
  const members = Object.entries(value)
  if (members.length === 0) return 'Empty'
  const filled = members.filter(([, member]) => !isEmptyMember(member))
  if (filled.length === 0) return `${members.map(([key]) => key).join(', ')} — all empty`
  const texts = filled.slice(0, MOST_MEMBERS).map(([key, member]) => `${key}: ${memberText(member)}`)
  return [...texts, ...(filled.length > MOST_MEMBERS ? [`+${filled.length - MOST_MEMBERS} more`] : [])].join(' · ')
}

const DEEPEST = 20

function canBeDrawn(value: unknown, depth = 0): boolean {
  if (!isCollectedValue(value)) return true
  if (Array.isArray(value)) return depth < DEEPEST && value.every((member) => canBeDrawn(member, depth + 1))
  // Portals, and what React loads or awaits by itself.
  return '$$typeof' in value || 'then' in value || Symbol.iterator in value
}

/** What a caller gave to be drawn. A record among it would take the page down, and is summarised. */
export const drawable = (value: unknown): ReactNode => (canBeDrawn(value) ? (value as ReactNode) : valueSummary(value))

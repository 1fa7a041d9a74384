import { NO_VALUE } from '@quendal/kit/no-value'
import { isRecord, textOf } from '@quendal/kit/unknown-value'
import { readDeclaredKind } from '@quendal/rich-content/kind-json/kind-signals'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { isDirectiveSlug } from '../directives/grammar'
import { fieldLabel, joinNonEmpty, kindLabel, TITLE_FIELDS, titleOf } from './titles'

type Members = Readonly<Record<string, unknown>>

/** How a value of a kind inside another value is written. The level says how deep it lies. */
export type RenderKind = (value: Members, level: number) => string

/** Each level of a list is indented further, so lists without a limit would write more than memory holds. */
export const DEEPEST_LEVEL = 64
export const TOO_DEEP = '…'
const DEEPEST_HEADING = 6

/** Whether the value is an object that names its kind. */
export const isKindValue = (value: unknown): value is Members => readDeclaredKind(value) !== null

/** A value of a kind as a text with a heading, a list of its simple fields, and sections for the others. */
export function readableKindMarkdown(kind: string, value: Members, renderKind: RenderKind = plainKind, level = 0) {
  const title = titleOf(value)
  const titleField = title === null ? undefined : TITLE_FIELDS.find((field) => trimmed(value[field]) === title)
  const label = kindLabel(kind)
  // A directive says in its kind what is to be done with its items, and is nothing but them.
  if (isDirectiveSlug(kind) && Array.isArray(value.items)) {
    const items = listMarkdown(value.items, renderKind, level + 1)
    return joinNonEmpty([`# ${label}`, items, ...sections(value, 1, renderKind, level, 'items')])
  }
  return joinNonEmpty([`# ${title ?? label}`, `*${label}*`, ...sections(value, 1, renderKind, level, titleField)])
}

export function readableValueMarkdown(value: unknown, renderKind: RenderKind = plainKind, level = 0): string {
  if (value == null) return ''
  if (level > DEEPEST_LEVEL && typeof value === 'object') return TOO_DEEP
  if (isKindValue(value)) return renderKind(value, level)
  if (Array.isArray(value)) return listMarkdown(value, renderKind, level)
  if (isRecord(value)) return joinNonEmpty(sections(value, 1, renderKind, level))
  return isScalar(value) ? scalarText(value) : textOf(value)
}

const plainKind: RenderKind = (value, level) =>
  readableKindMarkdown(readDeclaredKind(value) ?? 'artifact', value, plainKind, level)

function sections(
  value: Members,
  headingLevel: number,
  renderKind: RenderKind,
  level: number,
  leftOut?: string,
): string[] {
  const bullets: string[] = []
  const others: string[] = []
  for (const [key, member] of shownEntries(value)) {
    if (key === leftOut) continue
    const label = fieldLabel(key)
    const simple = simpleText(member)
    if (simple === undefined) {
      const heading = `${'#'.repeat(Math.min(headingLevel + 1, DEEPEST_HEADING))} ${label}`
      others.push(joinNonEmpty([heading, sectionBody(member, headingLevel + 1, renderKind, level + 1)]))
    } else {
      bullets.push(`- **${label}:** ${simple}`)
    }
  }
  return [bullets.join('\n'), ...others]
}

function sectionBody(member: unknown, headingLevel: number, renderKind: RenderKind, level: number): string {
  if (level > DEEPEST_LEVEL) return TOO_DEEP
  if (isKindValue(member)) return renderKind(member, level)
  if (Array.isArray(member)) return listMarkdown(member, renderKind, level)
  return isRecord(member) ? joinNonEmpty(sections(member, headingLevel, renderKind, level)) : ''
}

const listMarkdown = (list: readonly unknown[], renderKind: RenderKind, level: number) =>
  tableOf(list) ?? listLines(list, '', renderKind, level).join('\n')

/** Items that all have the same simple fields, in the same order, as a table. */
function tableOf(list: readonly unknown[]): string | undefined {
  const columns = columnsOf(list[0])
  const isTable = columns.length > 0 && list.every((item) => isRowOf(columns, item))
  if (!isTable) return undefined
  const row = (cells: readonly string[]) => `| ${cells.join(' | ')} |`
  const rows = list.filter(isRecord).map((item) => row(columns.map((column) => cellText(item[column]))))
  return [row(columns.map((column) => cellText(fieldLabel(column)))), row(columns.map(() => '---')), ...rows].join('\n')
}

const columnsOf = (item: unknown) => (isRecord(item) ? Object.keys(item).filter((key) => key !== KIND_KEY) : [])

function isRowOf(columns: readonly string[], item: unknown): boolean {
  if (!isRecord(item) || isKindValue(item)) return false
  const own = columnsOf(item)
  return (
    own.length === columns.length &&
    own.every((key, index) => key === columns[index] && (item[key] === null || isScalar(item[key])))
  )
}

function cellText(value: unknown): string {
  if (!isScalar(value)) return NO_VALUE
  const line = scalarText(value).replace(/\r?\n/g, ' ')
  // A backslash before a pipe would take back the one that keeps the pipe from ending the cell.
  return line.replace(/\\+|\|/g, (signs, at: number) => {
    if (signs === '|') return '\\|'
    return line[at + signs.length] === '|' ? signs + signs : signs
  })
}

function listLines(value: unknown, indent: string, renderKind: RenderKind, level: number): string[] {
  if (isScalar(value)) return [`${indent}- ${scalarText(value)}`]
  if (typeof value !== 'object' || value === null) return []
  if (level > DEEPEST_LEVEL) return [`${indent}- ${TOO_DEEP}`]
  const inner = `${indent}  `
  if (Array.isArray(value)) return value.flatMap((item) => itemLines(item, indent, renderKind, level + 1))
  if (isKindValue(value)) return [indented(renderKind(value, level), indent)]
  return shownEntries(value as Members).flatMap(([key, member]) => {
    const label = `${indent}- **${fieldLabel(key)}:**`
    const simple = simpleText(member)
    return simple === undefined ? [label, ...listLines(member, inner, renderKind, level + 1)] : [`${label} ${simple}`]
  })
}

function itemLines(item: unknown, indent: string, renderKind: RenderKind, level: number): string[] {
  const inner = `${indent}  `
  if (isKindValue(item) && level <= DEEPEST_LEVEL) return [`${indent}-`, indented(renderKind(item, level), inner)]
  if (Array.isArray(item)) return [`${indent}-`, ...listLines(item, inner, renderKind, level)]
  if (!isRecord(item)) return listLines(item, indent, renderKind, level)
  const [first, ...rest] = listLines(item, inner, renderKind, level)
  return first === undefined ? [] : [`${indent}- ${first.trimStart().replace(/^- /, '')}`, ...rest]
}

const indented = (text: string, indent: string) =>
  text
    .split('\n')
    .map((line) => (line.trim() ? indent + line : line))
    .join('\n')

/** The members that say something. */
function shownEntries(value: Members): [string, unknown][] {
  return Object.entries(value).filter(([key, member]) => {
    const isEmpty = member == null || trimmed(member) === '' || (Array.isArray(member) && member.length === 0)
    return key !== KIND_KEY && !isEmpty
  })
}

const trimmed = (value: unknown) => (typeof value === 'string' ? value.trim() : undefined)

/** The text of a value that fits on one line: a scalar, or a list of them. */
function simpleText(value: unknown): string | undefined {
  if (isScalar(value)) return scalarText(value)
  return Array.isArray(value) && value.every(isScalar) ? value.map(scalarText).join(', ') : undefined
}

type Scalar = string | number | boolean
export const isScalar = (value: unknown): value is Scalar => ['string', 'number', 'boolean'].includes(typeof value)

function scalarText(value: Scalar): string {
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  return `${value}`
}

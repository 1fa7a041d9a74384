import { isRecord, textOf } from '@quendal/kit/unknown-value'
import { parseSoleFence } from '@quendal/rich-content/fenced-texts'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'
import { readFields, withRestInLine } from '@quendal/rich-content/written-fields'

export interface StatItem {
  readonly label: string
  readonly value: string
  readonly change?: string
  /** "up", "down", "flat", or whatever the source says. */
  readonly trend?: string
  readonly hint?: string
}

export interface Stats {
  readonly title?: string
  readonly stats: readonly StatItem[]
}

interface StatsError {
  /** A sentence for whoever wrote the figures. */
  readonly error: string
}

const NO_OBJECT: StatsError = { error: 'Stats needs a JSON object with a `stats` array.' }
const NO_STATS: StatsError = { error: 'Stats `stats` must be a non-empty array.' }

const FENCE_LANGUAGES = ['', 'json', 'stats']

const textIn = (...values: readonly unknown[]): string | undefined => {
  const given = values.find((value) => value !== undefined && value !== null)
  return given === undefined ? undefined : textOf(given)
}

function trendOf(change = ''): string | undefined {
  const text = change.trim()
  if (/^[-−]|[↓▼]/.test(text)) return 'down'
  return /^\+|[↑▲]/.test(text) ? 'up' : undefined
}

/** As in "increase" or "moderateDecrease". Other words stay as they are. */
const directionOf = (trend: string | undefined): string | undefined =>
  trend && (/increase|rising/i.test(trend) ? 'up' : /decrease|falling/i.test(trend) ? 'down' : trend)

const STAT_NAMES = {
  label: ['name', 'title', 'metric'],
  value: ['amount', 'count', 'number', 'figure'],
  prefix: ['currency symbol'],
  unit: ['suffix', 'units'],
  change: ['delta'],
  trend: ['direction', 'change type'],
  hint: ['description', 'note', 'subtitle', 'context'],
}

function statOf(source: Readonly<Record<string, unknown>>): StatItem {
  const { fields, rest } = readFields(source, STAT_NAMES)
  const change = textIn(fields.change)
  const [unit = '', prefix = ''] = [fields.unit, fields.prefix].map((part) => textIn(part)?.trim())
  const amount = textIn(fields.value) ?? ''
  const value = amount.includes(prefix) ? amount : prefix + amount
  const hint = withRestInLine(textIn(fields.hint) ?? '', rest)
  return {
    label: textIn(fields.label) ?? '',
    value: unit === '' || value.includes(unit) ? value : `${value}${unit === '%' ? '' : ' '}${unit}`,
    change,
    trend: directionOf(textIn(fields.trend)) ?? trendOf(change),
    hint: hint || undefined,
  }
}

const LIST_NAMES = { stats: ['metrics', 'kpis', 'figures', 'items', 'cards', 'data'] }

function normalizeStats(value: unknown): Stats | StatsError {
  if (!isRecord(value) && !Array.isArray(value)) return NO_OBJECT
  const list = Array.isArray(value) ? value : readFields(value, LIST_NAMES).fields.stats
  if (!Array.isArray(list) || list.length === 0) return NO_STATS
  const title = Array.isArray(value) || typeof value.title !== 'string' ? undefined : value.title
  return { title, stats: list.filter(isRecord).map(statOf) }
}

/** Key figures, also from within a fence. */
export function parseStatsText(content: string): Stats | StatsError {
  const text = content.trim()
  const fence = parseSoleFence(text)
  const json = fence && FENCE_LANGUAGES.includes(fence.lang.toLowerCase()) ? fence.body.trim() : text
  return normalizeStats(parseWrittenJson(json))
}

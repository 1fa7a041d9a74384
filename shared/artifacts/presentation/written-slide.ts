// Models put the parts of a slide into many places. Here they come into those in which the slides look for them.
import { isRecord } from '@quendal/kit/unknown-value'
import { type Fields, readFields, valueInWords, withRest, withRestInLine } from '@quendal/rich-content/written-fields'
import { readWrittenTable } from '../written-table'

const SLIDE_NAMES = {
  title: ['heading', 'headline', 'name'],
  subtitle: ['subheading', 'tagline'],
  description: ['text', 'body', 'summary', 'paragraph'],
  bullets: ['points', 'bullet points', 'key points', 'items', 'list'],
  content: [],
  columns: [],
  left: ['left column', 'left content', 'left side', 'left bullets', 'left points'],
  leftTitle: ['left heading', 'left header', 'left column title'],
  right: ['right column', 'right content', 'right side', 'right bullets', 'right points'],
  rightTitle: ['right heading', 'right header', 'right column title'],
  stats: ['metrics', 'kpis', 'figures'],
  table: [],
  chart: ['graph'],
  image: ['picture', 'visual'],
  notes: ['speaker notes', 'presenter notes', 'speaker note', 'note'],
  quote: [],
  author: [],
  attribution: [],
}
const BULLET_NAMES = {
  title: ['text', 'heading', 'label', 'point'],
  description: ['details', 'content', 'explanation', 'text'],
}
const COLUMN_NAMES = {
  title: ['heading', 'header', 'label'],
  bullets: ['points', 'items', 'list', 'content', 'text', 'description'],
}
const STAT_NAMES = {
  value: ['number', 'figure', 'amount', 'stat', 'metric'],
  label: ['text', 'title', 'name', 'description'],
  unit: [],
}

/** Fields by which slides and decks are drawn, and those that say nothing to their readers. */
const NO_WORDS =
  /^(?:layout|type|extra|image_?url|image_?prompt|background\w*|transition|animation|theme|style|duration|template|slide_?size|(?:total_?)?slides?(?:_?count)?)$/i

export const wordsIn = (rest: Fields): Fields =>
  Object.fromEntries(Object.entries(rest).filter(([name]) => !NO_WORDS.test(name)))

function bulletOf(item: unknown): string {
  if (!isRecord(item)) return valueInWords(item)
  const { fields, rest } = readFields(item, BULLET_NAMES)
  const [title, text] = [valueInWords(fields.title), withRestInLine(valueInWords(fields.description), rest)]
  return title && text ? `**${title}** – ${text}` : title || text
}

const withoutMark = (line: string): string => line.replace(/^\s*(?:[-*•+]|\d+[.)])\s+/, '').trim()
const linesOf = (text: string): string[] => text.split('\n').map(withoutMark).filter(Boolean)

/** The lines of a list, or of a text. */
const bulletsOf = (written: unknown): string[] =>
  Array.isArray(written) ? written.map(bulletOf).filter(Boolean) : linesOf(valueInWords(written))

function columnOf(column: unknown): Fields {
  if (!isRecord(column)) return { bullets: bulletsOf(column) }
  const { fields, rest } = readFields(column, COLUMN_NAMES)
  return { title: valueInWords(fields.title), bullets: [...bulletsOf(fields.bullets), ...linesOf(withRest('', rest))] }
}

/** A column whose title stands beside it. */
const sideOf = (side: unknown, title: unknown): unknown =>
  title === undefined ? side : { title, ...(isRecord(side) ? side : { bullets: side }) }

function statOf(stat: unknown): Fields {
  const { fields, rest } = readFields(isRecord(stat) ? stat : { value: stat }, STAT_NAMES)
  const value = [fields.value, fields.unit].map((part) => valueInWords(part)).filter(Boolean)
  return { value: value.join(' '), label: withRestInLine(valueInWords(fields.label), rest) }
}

/** The heads first. */
function cellsOf(table: unknown): readonly (readonly string[])[] {
  const { headers, rows = [] } = readWrittenTable(table)
  return headers.length > 0 ? [headers, ...rows] : rows
}

const filledList = (list: readonly unknown[]) => (list.length > 0 ? list : undefined)
const isAddress = (value: unknown): boolean =>
  typeof value === 'string' && /^(?:https?:|data:|blob:|\/)\S+$/.test(value)

/** What a slide says under other names, or in its `content`, under those that the slides read. */
export function readSlide(written: Fields): Fields {
  const { fields, rest } = readFields(written, SLIDE_NAMES)
  const { content, left, leftTitle, right, rightTitle, image, table, chart } = fields
  // The slide's parts may all stand in its content.
  if (isRecord(content)) return readSlide({ ...written, content: undefined, ...content })

  const isQuote = /quote/i.test(valueInWords(written.layout ?? written.type)) && !written.quote
  const said = isQuote ? [] : bulletsOf(content)
  const isLead = typeof content === 'string' && said.length === 1 && !fields.description
  const bullets = [...(fields.bullets === undefined ? [] : bulletsOf(fields.bullets)), ...(isLead ? [] : said)]
  const sides = [sideOf(left, leftTitle), sideOf(right, rightTitle)].filter((side) => side !== undefined)
  const columns = Array.isArray(fields.columns) ? fields.columns : sides
  const own = isRecord(written.extra) ? written.extra : {}
  const given = {
    columns: filledList(columns.map(columnOf)),
    stats: Array.isArray(fields.stats) ? fields.stats.map(statOf) : undefined,
    table: filledList(cellsOf(table)),
    chart: isRecord(chart) ? chart : undefined,
    image: isRecord(image) || isAddress(image) ? image : undefined,
    imagePrompt: typeof image === 'string' && !isAddress(image) ? image : undefined,
    notes: valueInWords(fields.notes) || undefined,
    more: withRest('', wordsIn(rest)) || undefined,
  }
  const extra = { ...Object.fromEntries(Object.entries(given).filter(([, part]) => part !== undefined)), ...own }
  const texts = {
    title: fields.title,
    subtitle: fields.subtitle,
    description: isLead ? said[0] : fields.description,
    bullets: filledList(bullets),
  }
  return {
    ...written,
    ...Object.fromEntries(Object.entries(texts).filter(([, text]) => text !== undefined)),
    ...(Object.keys(extra).length > 0 && { extra }),
  }
}

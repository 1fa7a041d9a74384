// Models write the fields of a value under many names. Each reader lists the usual ones of those that it knows, and shows
// as text what else stands there.
import { capitalize } from '@quendal/kit/capitalize'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'

export type Fields = Readonly<Record<string, unknown>>

/** For each field that a reader knows the other names that it may have, the likeliest first. */
type OtherNames<Name extends string> = Readonly<Record<Name, readonly string[]>>

interface WrittenFields<Name extends string> {
  readonly fields: { readonly [Each in Name]?: unknown }
  /** What else the record says. */
  readonly rest: Fields
}

/** "prep_time", "prepTime" and "Prep time" are one name. */
const plainName = (name: string): string => name.toLowerCase().replace(/[\s_-]+/g, '')

const isFilled = (value: unknown): boolean =>
  value != null && (typeof value === 'string' ? value.trim() !== '' : !Array.isArray(value) || value.length > 0)

const IDS = /^_?(?:id|uuid|guid|slug|key)$|(?:_id|Id|ID|_uuid)$/
/** They say how something looks or where it stands, which is seen already. */
const LOOKS = new Set(['color', 'colour', 'icon', 'emoji', 'order', 'index', 'position'])
const NUMBERS = new Set(['step', 'number', 'no', 'nr', 'phase'])
/** They only steer a view, and tell people nothing: a reader either does as they say or leaves them out. */
// biome-ignore format: a list of names reads better in rows
const STEERING = new Set([
  'submitlabel', 'submittext', 'submitbutton', 'submitbuttontext', 'buttonlabel', 'buttontext', 'nextlabel', 'backlabel',
  'shuffle', 'shufflequestions', 'shuffleoptions', 'shufflecards', 'randomize', 'randomizequestions', 'randomizeoptions',
  'showprogress', 'showprogressbar', 'showresults', 'showanswers', 'showexplanations', 'showfeedback', 'showlabels',
  'showlegend', 'showhints', 'allowother', 'allowcustom', 'allowskip', 'allowretry', 'allowmultiple', 'allowreset',
  'minlength', 'maxlength', 'multiline', 'inputtype', 'defaultvalue', 'autofocus', 'autoplay', 'interactive', 'editable',
  'sortable', 'filterable', 'searchable', 'collapsible', 'collapsed', 'defaultopen', 'defaultexpanded',
])

const isContent = (name: string, value: unknown): boolean => {
  const plain = plainName(name)
  const isNumbering = isFiniteNumber(value) && NUMBERS.has(plain)
  const isSeen = LOOKS.has(plain) || STEERING.has(plain) || isNumbering
  return isFilled(value) && name !== KIND_KEY && !IDS.test(name) && !isSeen
}

/** Sorts a record into the fields that its reader knows, whatever their names are, and the rest. */
export function readFields<Name extends string>(record: Fields, names: OtherNames<Name>): WrittenFields<Name> {
  const written = new Map<string, string>()
  for (const name of Object.keys(record)) {
    const plain = plainName(name)
    if (isFilled(record[name]) && !written.has(plain)) written.set(plain, name)
  }
  const taken = new Set<string>()
  const fields = Object.fromEntries(
    Object.entries<readonly string[]>(names).map(([name, others]) => {
      const found = [name, ...others].map((each) => written.get(plainName(each)))
      const chosen = found.find((each) => each !== undefined && !taken.has(each)) ?? name
      taken.add(chosen)
      return [name, record[chosen]]
    }),
  ) as WrittenFields<Name>['fields']
  const { additionalDetails, ...others } = record
  const all = { ...others, ...(isRecord(additionalDetails) ? additionalDetails : { additionalDetails }) }
  const rest = Object.entries(all).filter(([name, value]) => !taken.has(name) && isContent(name, value))
  return { fields, rest: Object.fromEntries(rest) }
}

/** A field's name as people read it: "prepTime" is "prep time". */
export const fieldWords = (name: string): string =>
  name
    .replace(/([a-z])([A-Z])/g, (_, end: string, start: string) => `${end} ${start.toLowerCase()}`)
    .replace(/[_-]+/g, ' ')
    .trim()

const DEEPEST = 20
/** Words under these names are shown without them. */
const SPEAKS_FOR_ITSELF =
  /^(?:text|content|body|description|summary|subtitle|caption|message|placeholder|calltoaction|url|href)$/
/** "in_progress" is a status as programs write it. */
const SLUG = /^[a-z]+(?:[_-][a-z]+)*$/
/** Their numbers are said right behind them, as in "week 4". */
const NUMBERED = /^(?:day|week|month|year|quarter|page|chapter|lesson|module|unit|session|round|level|grade)$/
const UNIT = /^(.+) (seconds|minutes|hours|days|weeks|months|years|percent|km|kg)$/
const TITLE_NAMES = { title: ['name', 'heading', 'headline', 'label'] }

/** What a value says, in one line and without the signs of JSON. */
export function valueInWords(value: unknown, depth = 0): string {
  if (typeof value === 'string') return value.trim()
  if (typeof value === 'boolean') return value ? 'yes' : 'no'
  if (depth > DEEPEST) return '…'
  if (Array.isArray(value)) {
    const between = value.some(isRecord) ? '; ' : ', '
    return value
      .map((item) => valueInWords(item, depth + 1))
      .filter(Boolean)
      .join(between)
  }
  if (!isRecord(value)) return isFiniteNumber(value) ? String(value) : ''
  const { fields, rest } = readFields(value, TITLE_NAMES)
  const said = restInWords(rest, depth + 1).join(', ')
  return [valueInWords(fields.title, depth + 1), said].filter(Boolean).join(': ')
}

/** A field that programs read in one way and people in another; nothing for any other. */
function knownFieldInWords(name: string, value: unknown): string | undefined {
  const plain = plainName(name)
  if (plain === 'required' && typeof value === 'boolean') return value ? 'required' : ''
  if (plain === 'status' && typeof value === 'string' && SLUG.test(value.trim()))
    return `status: ${fieldWords(value.trim())}`
  if (!isFiniteNumber(value)) return undefined
  if (plain === 'progress') return `progress: ${value}%`
  const words = fieldWords(name)
  const [, what, unit] = UNIT.exec(words) ?? []
  return what ? `${what}: ${value} ${unit}` : NUMBERED.test(plain) ? `${words} ${value}` : undefined
}

function restInWords(rest: Fields, depth = 0): string[] {
  // Within a sentence no word begins with a capital letter.
  const begun = (words: string) => (depth === 0 ? capitalize(words) : words)
  return Object.entries(rest).flatMap(([name, value]) => {
    if (!isContent(name, value)) return []
    const known = knownFieldInWords(name, value)
    if (known !== undefined) return known === '' ? [] : [begun(known)]
    const words = valueInWords(value, depth)
    if (words === '') return []
    const isWorded = typeof value !== 'boolean' && !isFiniteNumber(value)
    if (isWorded && SPEAKS_FOR_ITSELF.test(plainName(name))) return [words]
    return [`${begun(fieldWords(name))}: ${words}`]
  })
}

/** The text, followed by the rest in lines of their own. */
export const withRest = (text: string, rest: Fields): string => [text, ...restInWords(rest)].filter(Boolean).join('\n')
/** The same in one line. */
export const withRestInLine = (text: string, rest: Fields): string =>
  [text, ...restInWords(rest)].filter(Boolean).join(' · ')

import { defaultSchema, type Schema } from 'hast-util-sanitize'
import { MATHML_SCHEMA } from './math-schemas'

type Entry = NonNullable<Schema['attributes']>[string][number]
type Entries = Readonly<Record<string, Entry[]>>

/** The classes that print pages and their style sheets know. */
export const PRINT_CLASS_PATTERN = /^(?:inline-code|is-checked|(?:orvek-|print-|code-|doc-|toc-|language-)[\w-]*)$/

const CELL_ALIGNMENT = /^text-align:\s*(?:left|center|right);?$/

/** They go with all that they hold. */
const DROPPED = [
  'script',
  'style',
  'noscript',
  'template',
  'iframe',
  'object',
  'embed',
  'textarea',
  'select',
  'head',
  'title',
]
/** They go, and what they hold stays. */
const UNWRAPPED = ['form', 'meta', 'base', 'link', 'frame', 'frameset', 'applet', 'button', 'svg', 'math']

const withoutTags = (names: readonly string[]) => (defaultSchema.tagNames ?? []).filter((name) => !names.includes(name))

export const BASE_PRINT_SCHEMA: Schema = {
  ...defaultSchema,
  tagNames: withoutTags([...DROPPED, ...UNWRAPPED]),
  strip: DROPPED,
  clobber: [],
  clobberPrefix: '',
}

const nameOf = (entry: Entry) => (typeof entry === 'string' ? entry : entry[0])

/** An element's own entry for its classes decides alone, so each must know the classes of print pages. */
function withPrintClasses(entries: readonly Entry[]): Entry[] {
  const own = entries.find((entry) => nameOf(entry) === 'className')
  const others = entries.filter((entry) => entry !== own)
  return [...others, [...(Array.isArray(own) ? own : (['className'] as const)), PRINT_CLASS_PATTERN] as Entry]
}

/** By these a text would take the keys that people press for what stands around it: its link would open in place of "Save". */
const TAKE_KEYS = ['accessKey', 'tabIndex']

const { '*': anywhere = [], ...ofElements } = defaultSchema.attributes ?? {}
const everywhere = anywhere.filter((entry) => !TAKE_KEYS.includes(nameOf(entry)))
/** Says to one kind of spreadsheet that a pasted cell is a text. */
export const TEXT_CELL = { sdnum: '1033;0;@' }

const CELL: Entry[] = [
  ['sdnum', TEXT_CELL.sdnum],
  ['className', PRINT_CLASS_PATTERN],
  ['style', CELL_ALIGNMENT],
]

/** All that print pages may hold. */
export const PRINT_SCHEMA = {
  ...BASE_PRINT_SCHEMA,
  tagNames: [...new Set([...(BASE_PRINT_SCHEMA.tagNames ?? []), 'section', 'nav', 'figure', 'figcaption', 'label'])],
  attributes: {
    ...Object.fromEntries(Object.entries(ofElements).map(([name, entries]) => [name, withPrintClasses(entries)])),
    td: CELL,
    th: CELL,
    input: [['type', 'checkbox'], 'checked'],
    label: ['htmlFor'],
    '*': [
      ...everywhere,
      ['className', PRINT_CLASS_PATTERN],
      'role',
      'ariaLabel',
      'ariaHidden',
      'dataLabel',
      'dataLanguage',
      'dataArtifactType',
    ],
  } satisfies Entries,
  required: { input: { type: 'checkbox' } },
  protocols: {
    ...defaultSchema.protocols,
    href: [...(defaultSchema.protocols?.href ?? []), 'tel'],
    src: [...(defaultSchema.protocols?.src ?? []), 'data'],
  },
} satisfies Schema

/** Print pages with formulas, and with these exact styles when there are any. They replace all other rules for styles. */
export function printSchemaWithMath(styles: readonly string[] = []): Schema {
  const own: Entries = PRINT_SCHEMA.attributes
  const withStyles = (name: string): Entry[] => [
    ...(own[name] ?? []).filter((entry) => nameOf(entry) !== 'style'),
    ['style', ...new Set(styles)],
  ]
  const styled = styles.length === 0 ? [] : [...PRINT_SCHEMA.tagNames, 'div', 'span']
  return {
    ...PRINT_SCHEMA,
    tagNames: [...PRINT_SCHEMA.tagNames, ...MATHML_SCHEMA.tagNames],
    attributes: {
      ...own,
      ...Object.fromEntries(styled.map((name) => [name, withStyles(name)])),
      ...MATHML_SCHEMA.attributes,
    },
  }
}

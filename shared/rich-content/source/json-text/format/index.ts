// Every place that writes JSON for a person writes it here, so that one value looks the same everywhere. What came as a
// text keeps its digits, escapes and members; only its white space changes.
import { type JsonText, readJsonText } from './json-text'
import { layoutInSlices, layoutJsonText } from './layout'
import { atOnce, type Slices } from './slices'
import { jsonTextOf, type ValueTextOptions } from './value-text'

export { type ExactNumber, isExactNumber } from './exact-numbers'
export { type JsonFault, type JsonText, readJsonText, readJsonTextInSlices } from './json-text'
export { parseExactly, parseWithLongNumbersAsTexts } from './json-value'
export { atOnce, type Slices } from './slices'
export { jsonTextOf } from './value-text'

interface FormatJsonOptions extends ValueTextOptions {
  /** Without one, containers are broken only where they pass the width. */
  readonly style?: 'minify' | 'pretty' | 'compact'
  readonly indent?: number
  /** Not for "pretty". */
  readonly width?: number
}

const WIDTH = 100

export function formatJson(value: unknown, options: FormatJsonOptions = {}): string {
  const { style, indent, width = WIDTH } = options
  const text = jsonTextOf(value, options)
  if (style === 'minify') return text
  const isPretty = style === 'pretty'
  return layoutJsonText(readJsonText(text), {
    spacing: 'padded',
    indent,
    width: isPretty ? undefined : width,
    packs: style === 'compact',
  })
}

export const jsonDepth = (value: unknown): number => readJsonText(jsonTextOf(value)).depth

/** The containers down to that level are broken, and each below it stands on one line. */
export const layoutToDepth = (json: JsonText, level: number): string => atOnce(layoutToDepthInSlices(json, level))

export function layoutToDepthInSlices(json: JsonText, level: number): Slices<string> {
  return layoutInSlices(json, level <= 0 ? { spacing: 'tight', levels: 0 } : { spacing: 'spaced', levels: level })
}

export const prettySafeJson = (value: unknown, indent?: number): string =>
  formatJson(value, { style: 'pretty', indent })

export type JsonForm = 'expanded' | 'condensed' | 'minified'

export const JSON_COPY_FORMS = [
  { form: 'expanded', label: 'Expanded JSON', hint: 'One key per line' },
  { form: 'condensed', label: 'Compact JSON', hint: 'Short objects on one line' },
  { form: 'minified', label: 'Minified JSON', hint: 'One line, fewest tokens' },
] as const satisfies readonly { form: JsonForm; label: string; hint: string }[]

const FORM_LAYOUTS = {
  expanded: { spacing: 'spaced' },
  condensed: { spacing: 'spaced', width: WIDTH },
  minified: { spacing: 'tight', levels: 0 },
} as const

export const writeJsonForm = (json: JsonText, form: JsonForm): string => atOnce(writeJsonFormInSlices(json, form))

export const writeJsonFormInSlices = (json: JsonText, form: JsonForm): Slices<string> =>
  layoutInSlices(json, FORM_LAYOUTS[form])

export const stringifyJsonForm = (value: unknown, form: JsonForm): string =>
  writeJsonForm(readJsonText(jsonTextOf(value)), form)

/** The form that a text is already in. */
export function detectJsonForm(json: JsonText): JsonForm | undefined {
  const text = json.text.trim()
  if (json.fault) return undefined
  return (['minified', 'condensed', 'expanded'] as const).find((form) => writeJsonForm(json, form) === text)
}

import { globalSlot } from '../../values/global-slot'
import { cachedIntl } from '../format-time/formatters'

interface TextComparer {
  /** Negative, 0 or positive. It can be handed to `sort` as it is. */
  readonly compare: (first: string, second: string) => number
}

const OPTION_ORDER = [
  'usage',
  'localeMatcher',
  'sensitivity',
  'ignorePunctuation',
  'numeric',
  'caseFirst',
  'collation',
] as const

/** A comparer that is made once for these locales and options, in whatever order the options are given. */
export function cachedCollator(locales?: string | readonly string[], options?: Intl.CollatorOptions): Intl.Collator {
  const cache = globalSlot('quendal.kit.collators', () => new Map<string, Intl.Collator>())
  return cachedIntl(cache, localesKey(locales) + optionsKey(options), () => new Intl.Collator(locales, options))
}

/** "item2" before "item10". */
export const numericCollator = /* @__PURE__ */ sharedComparer({ numeric: true })
/** Blind to case and accents. */
export const caselessCollator = /* @__PURE__ */ sharedComparer({ sensitivity: 'base' })
export const caselessNumericCollator = /* @__PURE__ */ sharedComparer({ sensitivity: 'base', numeric: true })

function sharedComparer(options: Intl.CollatorOptions): TextComparer {
  let collator: Intl.Collator | undefined
  return {
    compare(first, second) {
      // The platform would quietly sort a missing name as "undefined".
      if (!isText(first)) throw new TypeError(`Only texts can be compared, not a value of the type ${typeof first}.`)
      collator ??= cachedCollator(systemLocale(), options)
      return collator.compare(first, second)
    },
  }
}

/** The default locale, but not that of a system without a language (`LANG=C`): it sorts "Z" before "a", always. */
function systemLocale(): string | undefined {
  return Intl.Collator().resolvedOptions().locale.endsWith('posix') ? 'en' : undefined
}

function isText(value: unknown): boolean {
  return typeof value === 'string' || value instanceof String
}

function localesKey(locales: string | readonly string[] | undefined): string {
  if (locales === undefined) return ''
  return typeof locales === 'string' ? `s:${locales}` : `a:${locales.join('\u0001')}`
}

function optionsKey(options: Intl.CollatorOptions | undefined): string {
  if (!options) return ''
  const given = OPTION_ORDER.filter((name) => options[name] !== undefined)
  return `\u0003${given.map((name) => `\u0002${name}=${typeof options[name]}:${options[name]}`).join('')}`
}

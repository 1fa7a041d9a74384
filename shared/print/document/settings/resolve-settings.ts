/*
 * Turns the loose data from the top of a document into complete settings with a default for what
 * is missing. `resolveSettings` puts the data into a map of plain names, wraps it in one
 * `SettingsReader`, and hands that to a helper for each group of settings. The helpers share the
 * reader and, through it, the caller's list of notices, so notices come in the order in which the
 * settings are read. Defaults sit with the callers, after `??`, because the readers give undefined
 * both for a missing and for an unreadable setting.
 */
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { bibliographyTitleOf, cslStyleId } from './citation-names'
import type { DocumentNotice } from './document-notice'
import type { DocumentReference, DocumentSettings, HeaderFooterSpec, Margins, Orientation } from './document-settings'
import { withFileTexts } from './file-text'
import type { SettingsData } from './front-matter'
import { DEFAULT_FOOTER, parseHeaderFooter } from './header-footer'
import { DEFAULT_MARGINS, parseGeometry, parseMargins, SIDES } from './margins'
import { PAGE_SIZES, pageSizeIn, usualPageSize } from './page-sizes'
import { normalizeReference } from './references'
import { firstSetting, settingKeyMap } from './setting-keys'
import { numberIn, parseLength, settingFlag, settingText, shownSetting } from './setting-values'

export interface SettingsOptions {
  /** Where the settings have none. */
  readonly title?: string
  /**
   * Used only when the settings give no language as text; a malformed one there ends as `en` and
   * doesn't fall back to this.
   */
  readonly lang?: string | undefined
  /** The day that `date: today` means. */
  readonly now?: Date
  /**
   * These come first in the result, and an item in the document with the same id replaces one of
   * them.
   */
  readonly references?: readonly DocumentReference[]
}

/** Reads one setting after another, and tells which ones it doesn't understand. */
class SettingsReader {
  constructor(
    private readonly settings: ReadonlyMap<string, unknown>,
    private readonly notices: DocumentNotice[],
  ) {}

  /**
   * The names must be written as `settingKeyMap` stores them, in lower case without spaces,
   * hyphens or underscores: `pagesize` finds `Page Size`, but `pageSize` would find nothing. The
   * first name that is present wins, even if its value is null.
   */
  value(...keys: readonly string[]): unknown {
    return firstSetting(this.settings, ...keys)
  }

  /**
   * Unlike `read`, this says nothing about a value that is no text; it just gives undefined.
   */
  text(...keys: readonly string[]): string | undefined {
    return settingText(this.value(...keys))
  }

  /** What `read` makes of the setting; nothing when it isn't given, or can't be read, which a notice then says. */
  read<Value>(
    keys: readonly string[],
    read: (value: unknown) => Value | undefined,
    name: string,
    remedy: string,
  ): Value | undefined {
    const value = this.value(...keys)
    if (value === undefined) return undefined
    const result = read(value)
    // Only undefined counts as not understood. A `read` function may return null or false as a
    // real answer, as `parseHeaderFooter` does with null for "none", and no notice follows.
    if (result === undefined) this.ignored(name, value, remedy)
    return result
  }

  ignored(name: string, value: unknown, remedy: string): void {
    const message = `The setting "${name}: ${shownSetting(value)}" was not understood, so the default is used.`
    this.notices.push({ code: 'setting-ignored', message, remedy })
  }
}

function pageOf(reader: SettingsReader): DocumentSettings['page'] {
  const sizeKeys = ['pagesize', 'papersize', 'paper', 'size']
  const sizes = Object.keys(PAGE_SIZES).join(', ')
  const size =
    reader.read(sizeKeys, (value) => pageSizeIn(settingText(value) ?? ''), 'page size', `Use one of: ${sizes}.`) ??
    usualPageSize()
  const orientation = reader.read(
    ['orientation', 'pageorientation'],
    (value): Orientation | undefined => {
      const word = settingText(value)?.toLowerCase()
      return word === 'portrait' || word === 'landscape' ? word : undefined
    },
    'orientation',
    'Use `portrait` or `landscape`.',
  )
  // `landscape: true` wins over `orientation: portrait`. The word in the paper's name, as in `a4
  // landscape`, counts only when no readable orientation is given.
  const isOnItsSide =
    settingFlag(reader.value('landscape')) || (!orientation && /landscape/i.test(reader.text(...sizeKeys) ?? ''))
  // Width and height stay those of the upright sheet, even for landscape: A4 keeps a width of
  // 595.28. Whoever lays out the page has to take `orientation` into account.
  return {
    size,
    ...PAGE_SIZES[size],
    orientation: isOnItsSide ? 'landscape' : (orientation ?? 'portrait'),
    margins: marginsOf(reader),
  }
}

/**
 * Three layers, each on top of the one before: the general margins, then `geometry`, then single
 * sides such as `left-margin`. With `margin: 1cm` and `left-margin: 2cm`, only the left side
 * becomes 56.69 points and the others stay at 28.35.
 */
function marginsOf(reader: SettingsReader): Margins {
  const margins =
    reader.read(
      ['margins', 'margin', 'pagemargins', 'pagemargin'],
      (value) => parseMargins(value, DEFAULT_MARGINS),
      'margins',
      'Write margins like `1in`, `2.5cm`, `20mm`, or `1in 0.75in` (top/bottom left/right).',
    ) ?? DEFAULT_MARGINS
  const byGeometry =
    reader.read(
      ['geometry'],
      (value) => parseGeometry(value, margins),
      'geometry',
      'Write it like pandoc: `geometry: margin=1in`.',
    ) ?? margins
  const ownSides = SIDES.map((side) => [side, parseLength(reader.value(`margin${side}`, `${side}margin`))] as const)
  // Sides without a length must be filtered out, or their undefined would overwrite the margin
  // found so far.
  return { ...byGeometry, ...Object.fromEntries(ownSides.filter(([, length]) => length !== undefined)) }
}

const DATE_FORMAT = { year: 'numeric', month: 'long', day: 'numeric' } as const

function dateOf(reader: SettingsReader, now = new Date()): string | undefined {
  const date = reader.text('date')
  // Only the word `today` is worked out, in any case, from the given day or else the current one,
  // e.g. `March 5, 2026`. Other dates stay as they were written.
  return date?.toLowerCase() === 'today' ? now.toLocaleDateString('en-US', DATE_FORMAT) : date
}

function authorOf(reader: SettingsReader): string | undefined {
  const value = reader.value('author', 'authors')
  // `flat` makes one author and a list of them alike. `[Ada, {name: Ben}]` becomes `Ada, Ben`, and
  // with no readable name the empty join turns into undefined.
  const authors = [value].flat().map((author) => settingText(isPlainRecord(author) ? author.name : author))
  return authors.filter(Boolean).join(', ') || undefined
}

function tocOf(reader: SettingsReader): DocumentSettings['toc'] {
  const toc = reader.read(
    ['toc', 'tableofcontents', 'contents'],
    (value) => {
      if (!isPlainRecord(value)) {
        const enabled = settingFlag(value)
        return enabled === undefined ? undefined : { enabled, depth: undefined, title: undefined }
      }
      // Writing a record is itself a wish for a table of contents, so it is on unless `enabled`
      // says no.
      const enabled = settingFlag(value.enabled) ?? true
      return { enabled, depth: numberIn(value.depth), title: settingText(value.title) }
    },
    'toc',
    'Use `toc: true`, or `toc: { depth: 2, title: Contents }`.',
  )
  // A `tocdepth` of its own wins over the depth inside `toc`. The result is rounded and then held
  // between 1 and 6, so 9 becomes 6, and 0.4 becomes 0 and then 1.
  const depth = numberIn(reader.value('tocdepth')) ?? toc?.depth ?? 3
  return {
    enabled: toc?.enabled ?? false,
    depth: Math.min(Math.max(Math.round(depth), 1), 6),
    title: reader.text('toctitle') ?? toc?.title ?? 'Contents',
  }
}

function headerOf(reader: SettingsReader): HeaderFooterSpec | undefined {
  const remedy = 'Use text like `header: "{title} | | {date}"`, or `header: false`.'
  return reader.read(['header', 'pageheader', 'runningheader'], parseHeaderFooter, 'header', remedy) ?? undefined
}

function footerOf(reader: SettingsReader): HeaderFooterSpec | undefined {
  const keys = ['footer', 'pagefooter', 'runningfooter']
  // `pageNumbers: false` only takes away the default footer. A footer that the document writes
  // itself stays, even if it shows page numbers.
  if (reader.value(...keys) === undefined && settingFlag(reader.value('pagenumbers')) === false) return undefined
  const remedy = 'Use text like `footer: "Page {page} of {pages}"`, or `footer: false`.'
  const footer = reader.read(keys, parseHeaderFooter, 'footer', remedy)
  // Undefined means not given or not understood and brings the default, while null means the
  // document wants no footer. The two must be kept apart until here.
  return footer === undefined ? DEFAULT_FOOTER : (footer ?? undefined)
}

function isFirstPageDifferent(reader: SettingsReader, hasCover: boolean): boolean {
  const read = (value: unknown) => {
    const word = settingText(value)?.toLowerCase() ?? ''
    // The words are looked for before the flag, so `different` and `same` work inside longer
    // phrases, and plain yes or no works too.
    const isDifferent = word.includes('different') || (word.includes('same') ? false : settingFlag(value))
    // A cover makes the first page different even when the setting says `same`. Undefined has to
    // pass through unchanged, or an unreadable value would bring no notice.
    return isDifferent === undefined ? undefined : isDifferent || hasCover
  }
  const keys = ['firstpage', 'differentfirstpage', 'titlepageheader']
  return reader.read(keys, read, 'firstPage', 'Use `firstPage: different` or `firstPage: same`.') ?? hasCover
}

function columnsIn(value: unknown): 1 | 2 | 3 | undefined {
  const count = settingText(value)
  if (count === 'true') return 1
  // A quoted `"2"` counts like the number 2. Any count other than 1, 2 or 3, such as 4 or 1.5,
  // gives undefined and so a notice.
  const columns = numberIn(value) ?? (count && /^\d+$/.test(count) ? Number(count) : undefined)
  return columns === 1 || columns === 2 || columns === 3 ? columns : undefined
}

function fontSizeIn(value: unknown): number | undefined {
  // A bare number means points here, so it must be tried before `parseLength`, which takes it as
  // inches. A quoted `"12"` does go there, becomes 864 and falls out of the range, while `16px`
  // becomes 12.
  const size = numberIn(value) ?? parseLength(value)
  return size !== undefined && size >= 6 && size <= 24 ? size : undefined
}

function referencesOf(reader: SettingsReader, given: readonly DocumentReference[]): DocumentReference[] {
  // The given items haven't passed through `settingText`, so their texts are made fit for a file
  // here. The map keeps one item for each id: a later one replaces the earlier one whole but stays
  // in its place in the order. An id such as `__proto__` is an ordinary key in it.
  const references = new Map(withFileTexts(given).map((reference) => [reference.id, reference]))
  const value = reader.value('references', 'bibliography', 'sources')
  if (Array.isArray(value)) {
    for (const item of value) {
      const reference = normalizeReference(item)
      if (reference) references.set(reference.id, reference)
      else {
        const remedy =
          'Every reference needs an `id:` (the key you cite as [@id]) and usually `title`, `author`, `issued`/`year`.'
        reader.ignored('references', item, remedy)
      }
    }
  } else if (isPlainRecord(value)) {
    for (const [id, item] of Object.entries(value)) {
      // The record's name serves as the id, but an `id` inside the item comes later in the spread
      // and wins.
      const reference = isPlainRecord(item) ? normalizeReference({ id, ...item }) : undefined
      if (reference) references.set(reference.id, reference)
    }
  } else if (value !== undefined && typeof value !== 'string') {
    const remedy = 'List references as CSL-JSON items: `- id: smith2020` with `title`, `author`, `issued`.'
    reader.ignored('references', value, remedy)
  }
  return [...references.values()]
}

/** The language as files name it: `pt_BR` is `pt-BR`, and what names none is English. Words that a tag may hold besides stay out. */
const languageTag = (name = 'en'): string =>
  nullIfThrown(() => {
    // `Intl.Locale` throws on a malformed tag such as `<b>`, which then ends as `en`. Only three
    // parts are taken over, so `zh-hant-tw-x-ada-earns-5200` becomes `zh-Hant-TW` without its
    // private words.
    const { language, script, region } = new Intl.Locale(name.replaceAll('_', '-'))
    return [language, script, region].filter(Boolean).join('-')
  }) ?? 'en'

/** What the settings on top of a text say. What can't be read keeps its default, and gives a notice. */
export function resolveSettings(
  data: SettingsData,
  notices: DocumentNotice[] = [],
  options: SettingsOptions = {},
): DocumentSettings {
  const reader = new SettingsReader(settingKeyMap(data), notices)
  const page = pageOf(reader)
  const title = reader.text('title') ?? settingText(options.title)
  const subtitle = reader.text('subtitle')
  const author = authorOf(reader)
  const date = dateOf(reader, options.now)
  const logo = reader.text('logo', 'coverlogo')

  // A list or record, even an empty `cover: {}`, asks for a cover; other values are read as yes or
  // no.
  const wantsCover =
    reader.read(
      ['cover', 'coverpage', 'titlepage'],
      (value) => (Array.isArray(value) || isPlainRecord(value) ? true : settingFlag(value)),
      'cover',
      'Use `cover: true` or `cover: false`.',
    ) ?? false
  // The wish stays true without a title, and `isFirstPageDifferent` gets that wish. Only the
  // `cover` of the result also needs the title.
  if (wantsCover && title === undefined) {
    notices.push({
      code: 'setting-ignored',
      message: 'A cover page was asked for, but the document has no title.',
      remedy: 'Add `title: …` to the settings at the top (subtitle, author, date and logo are optional).',
    })
  }
  const toc = tocOf(reader)
  const header = headerOf(reader)
  const footer = footerOf(reader)
  const differentFirstPage = isFirstPageDifferent(reader, wantsCover)
  const columns = reader.read(['columns', 'cols', 'columncount'], columnsIn, 'columns', 'Use 1, 2 or 3.') ?? 1
  const citationStyle = cslStyleId(
    reader.read(
      ['citationstyle', 'csl', 'citestyle', 'referencestyle'],
      settingText,
      'citation style',
      'Use a CSL style name such as `apa`, `mla`, `chicago`, `ieee`, `harvard`, `nature` — or a .csl URL.',
    ) ?? 'apa',
  )
  const references = referencesOf(reader, options.references ?? [])
  const fontSize = reader.read(
    ['fontsize', 'basefontsize'],
    fontSizeIn,
    'fontSize',
    'Use a size in points between 6 and 24, e.g. `fontSize: 11`.',
  )
  // Read without `reader.read`, so a value that is neither yes nor no turns into false without a
  // notice; `hyphenate` below does the same with true.
  const numbering = reader.value('numbersections', 'sectionnumbers', 'numberedheadings', 'numberheadings')
  // Optional texts are spread in only when they have content, so a missing one leaves no key
  // behind.
  return {
    ...(title && { title }),
    ...(subtitle && { subtitle }),
    ...(author && { author }),
    ...(date && { date }),
    ...(logo && { logo }),
    lang: languageTag(reader.text('lang', 'language') ?? options.lang),
    page,
    cover: wantsCover && title !== undefined,
    toc,
    ...(header && { header }),
    ...(footer && { footer }),
    differentFirstPage,
    columns,
    numberSections: settingFlag(numbering) ?? false,
    citationStyle,
    bibliographyTitle:
      reader.text('bibliographytitle', 'referencestitle', 'referencesectiontitle') ??
      bibliographyTitleOf(citationStyle),
    references,
    hyphenate: settingFlag(reader.value('hyphenate', 'hyphenation')) ?? true,
    fontSize: fontSize ?? 11,
  }
}

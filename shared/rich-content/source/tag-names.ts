/** Tags that hold what a model thought, rather than what it answered. */
export const REASONING_TAGS: ReadonlySet<string> = new Set(['thinking', 'think', 'reasoning'])

/** Elements of our own whose attributes say what they are. */
export const ATTRIBUTE_TAGS: ReadonlySet<string> = new Set([
  'decision',
  'artifact',
  'editor_error',
  'editor_code_snippet',
  'audiocite',
])

/** Tags that have a meaning here, with exactly these letters. */
export const isIslandTag = (name: string): boolean => REASONING_TAGS.has(name) || ATTRIBUTE_TAGS.has(name)

const words = (text: string) => text.trim().split(/\s+/)

const INLINE_BASIC_TAGS = words('img a br span strong b em i u s del ins sup sub mark kbd abbr small code pre')

const BLOCK_BASIC_TAGS = words(`
  hr p ul ol li blockquote h1 h2 h3 h4 h5 h6 table thead tbody tfoot tr th td caption colgroup col figure figcaption
  details summary
`)

/** The HTML that prose may hold. */
export const BASIC_HTML_TAGS: ReadonlySet<string> = new Set([...INLINE_BASIC_TAGS, ...BLOCK_BASIC_TAGS])

/** Prose shows none of these elements, nor what stands in them. */
export const UNSEEN_HTML_TAGS: readonly string[] = words('script style iframe object embed form input')

export const isBasicTag = (name: string): boolean => BASIC_HTML_TAGS.has(name.toLowerCase())

const BLOCK_BASIC = new Set(BLOCK_BASIC_TAGS)

export const isBlockBasicTag = (name: string): boolean => BLOCK_BASIC.has(name.toLowerCase())

const HEAVY_TAGS = new Set(
  words(`
    html head body svg math script style textarea xmp plaintext noscript iframe video audio canvas form button frameset
    noframes noembed marquee
  `),
)

/** Elements that no plain text uses by accident. */
export const isHeavyTag = (name: string): boolean => HEAVY_TAGS.has(name.toLowerCase())

const KNOWN_HTML_TAGS = new Set(
  words(`
    a abbr address area article aside audio b base bdi bdo blockquote body br button canvas caption cite code col colgroup
    data datalist dd del details dfn dialog div dl dt em embed fieldset figcaption figure footer form h1 h2 h3 h4 h5 h6
    head header hgroup hr html i iframe img input ins kbd label legend li link main map mark menu meta meter nav noscript
    object ol optgroup option output p param picture pre progress q rp rt ruby s samp script search section select slot
    small source span strong style sub summary sup table tbody td template textarea tfoot th thead time title tr track u
    ul var video wbr acronym applet basefont big blink center dir font frame frameset marquee menuitem nobr noembed
    noframes plaintext rb rtc strike tt xmp svg math
  `),
)

export const isKnownHtmlTag = (name: string): boolean => KNOWN_HTML_TAGS.has(name.toLowerCase())

/** A name that neither HTML nor we give a meaning. */
export const isPlaceholder = (name: string): boolean => !isKnownHtmlTag(name) && !isIslandTag(name.toLowerCase())

const NAME_OF_TAG = /^<(\/?)([A-Za-z][^\s<>/]*)/

/**
 * Tells, of one tag of a text after the other, whether it stands for something, as `<your name>` does, and shows as it is written.
 * Within drawings and formulas the elements have names of their own.
 */
export function placeholderTags(): (tag: string) => boolean {
  let drawings = 0
  return (tag) => {
    const [, slash, name = 'a'] = NAME_OF_TAG.exec(tag) ?? []
    if (/^(?:svg|math)$/i.test(name) && !tag.endsWith('/>')) drawings = Math.max(0, drawings + (slash ? -1 : 1))
    return drawings === 0 && isPlaceholder(name)
  }
}

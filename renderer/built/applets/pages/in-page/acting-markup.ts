import type { plainStyles } from './plain-styles'

/**
 * Says what a text would do where a page writes it into its markup, whichever way it does so. The engine's own parser tells, so
 * there is no other reading of the text that could differ from it, and only what is known to do nothing is let through.
 */
export function actingMarkup(
  page: Document,
  joiners: string,
  makesElements: boolean,
  { placesIn, isPlainInRow, isPlainOnPage }: ReturnType<typeof plainStyles>,
) {
  const box = page.createElement('template')
  function list(names: string) {
    const pattern = new RegExp(`^(?:${names.trim().split(/\s+/).join('|')})$`, 'i')
    return (name: string) => pattern.test(name)
  }

  /** They show something, and lead to a place at most. */
  const isPlainName = list(`
    a abbr address article aside audio b bdi bdo big blockquote body br caption center cite code col colgroup data dd del details
    dfn dir div dl dt em figcaption figure font footer h[1-6] head header hgroup hr html i img ins kbd li main mark menu meter nav
    nobr ol p picture pre progress q rp rt ruby s samp search section small source span strike strong sub summary sup table tbody td
    tfoot th thead time title tr track tt u ul var video wbr
    circle clippath defs desc ellipse fe.* filter foreignobject g image line(?:argradient)? marker mask path pattern poly(?:gon|line)
    radialgradient rect stop svg switch symbol text(?:path)? tspan use`)
  /** Many mails have facts for other programs. */
  const plainTags = `script[type="application/ld+json"], style[media="${joiners}"]`
  const isPlainAttribute = list(`
    abbr align alt background (?:bg)?color border cell(?:padding|spacing) charset cite clear colspan content controls datetime dir
    display(?:style)? face headers height high http-equiv [hv]space lang loading low mathvariant max media min optimum poster rel
    reversed role rowspan scope size sizes span src srcset start stretchy summary target title type valign value width xmlns(?::.*)?
    xml:space
    [cdfr]?[xy][12]? d r dominant-baseline fill.* font-.* gradient.* letter-spacing mask offset opacity points preserveaspectratio
    stop-.* stroke.* text-anchor transform version viewbox`)
  /** Libraries run what stands behind such names. They go by how one begins. */
  const directive = /^(?:x-|v-|hx-|@|:)/
  /** By these, pages, keys and style sheets find buttons, as in `event.target.closest('[data-archive]')`. */
  const finding = /^(?:accesskey|class|data-.*|id|name|slot)$/
  /**
   * By these, editors such as Quill and TipTap read what a note is. Without them, whoever changed a word there would save numbers for
   * bullets, and no code.
   */
  const ofEditors =
    /^(?:class="(?:language-\w+|ql-[\w-]+)(?: (?:language-\w+|ql-[\w-]+))*"|data-list="(?:bullet|ordered|(?:un)?checked)"|data-type="task(?:item|list)"|data-checked="(?:true|false)")$/i
  /** By these, a press on a control of the page does something else, or is for another row. A number may be that of a meter. */
  const ofControls =
    /^(?:(?:autofocus|checked)=|(?:action|command(?:for)?|for|form(?:action|method|target)?|popovertarget)="[^="]|type="(?:image|reset|submit)|value="\s*[^\d\s.="])/i
  /** What stands behind "https://tea.example/@ada?tab=". A library that took that for a directive could do nothing by it. */
  const plainQuery = /^(?!.*(?:[(`]|[,;].*=|--|\+\+))[^=&]*(?:&|$)/s

  const sheet = new CSSStyleSheet()
  /** One such as "#pay" gives the keyboard to a button of the page: whoever reads on by the space bar would press that. */
  const isPlainAddress = (address: string) =>
    !/^\s*#(?!\/|$)/.test(address) &&
    !/^(?:blob|data|javascript):$/.test(URL.parse(address, 'https://a')?.protocol ?? '')

  function isPlainElement(element: Element): boolean {
    const { localName, namespaceURI } = element
    const isOwn = localName.includes('-') && (makesElements || localName.startsWith('orvek-'))
    return (
      isPlainName(localName) ||
      element instanceof HTMLUnknownElement ||
      (/MathML$/.test(namespaceURI ?? '') && /^(?:m\w+|semantics|annotation.*)$/.test(localName)) ||
      (localName.includes('-') && !isOwn) ||
      localName.includes(joiners) ||
      element.matches(plainTags) ||
      // In the draft of a mail, "<link>" stands for one.
      (localName === 'link' && element.attributes.length === 0)
    )
  }
  /** Between words, "name = Tea" is a setting. */
  type Place = 'tags' | 'quotes' | 'words'
  function isActing({ name, value }: Attr, place: Place): boolean {
    if (directive.test(name) ? name.startsWith(joiners) : name.includes(joiners)) return false
    if (/^on[a-z]+$/.test(name) && (name in HTMLElement.prototype || name in window)) return value !== ''
    if (directive.test(name)) {
      const isInAddress = /^[^<]*\?/.test(name) && plainQuery.test(value)
      return value !== '' && !isInAddress && (place !== 'words' || /[(`]/.test(value))
    }
    if (place === 'words') return value !== '' && name.startsWith('data-')
    if (/^(?:xlink:)?href$/.test(name)) return !isPlainAddress(value)
    if (finding.test(name)) {
      // A formula compares something, as in `name=="Tea"`.
      const isCompared = place === 'quotes' && !name.startsWith('data-') && /^="[^\s;]*$/.test(value)
      return (
        (value !== '' || /^data-[^"'\\]*$/.test(name)) &&
        !isCompared &&
        !ofEditors.test(`${name}="${value.replaceAll('\\"', '')}"`)
      )
    }
    if (place === 'quotes') return ofControls.test(`${name}="${value}"`)
    return value !== '' && !isPlainAttribute(name) && !/^[^<]*\?/.test(name)
  }

  // A row can have any comment, and any name, but this one.
  const own = `own-${Math.random().toString().slice(2)}`
  /** What a text is written into. Without a word, the parser would end an item at the next one, and leave out a body. */
  const around = 'table tbody tr td main section article ol ul div item span g text'.split(' ')
  /**
   * In quotes, the parser may not see the tags by which the text begins what it ends. So it is to end nothing around it, nor anything
   * else with that. Only in a table does it see cells.
   */
  const aroundQuotes = (text: string) => [[own], ...(/<t/i.test(text) ? [['table', 'tbody', 'tr', 'td', own]] : [])]
  const asItems = (markup: string) =>
    markup.replaceAll(/(<\/?)li(?=[\s/>])/gi, '$1item').replaceAll(/<(?:html|head|body)(?=[\s/>])/gi, '<page')
  /** The page's own tags end these, and the places in the draft of a mail, as in "Dear <first-name>". */
  const endingAnyway = (element: Element) =>
    element instanceof HTMLUnknownElement || /^p$|-/.test(element.localName) || element.hasAttribute(own)
  const tag = (name: string) => `</?${RegExp.escape(name)}(?=[\\s/>]|$)`
  const partOfTable = '</?(?:caption|col(?:group)?|t(?:able|body|d|foot|h|head|r))(?=[\\s/>]|$)'
  const lastStart = (name: string) => `^.*<${name}(?=[\\s/>])`

  /** How most values begin that do nothing, of names by which others do. */
  const plainBegin = (name: string) =>
    /href$/.test(name) ? `#/|[^\\s#&bdj"']` : 'language-|ql-|bullet|ordered|(?:un)?checked|task|true|false'
  function partFor({ name, value }: Attr, isSure: boolean): string {
    const written = RegExp.escape(name)
    if (value === '') return `(?<=[\\s"'/])${written}(?=[\\s/>]|$)`
    // Behind a name, they are within the same text of JSON as its "=".
    if (directive.test(name)) return `(?<![\\w?&-])(?=${written}\\s*=)`
    return `(?<![\\w?&-])${written}(?=\\s*=${isSure ? '' : `(?!\\s*["']?(?:${plainBegin(name)}))`})`
  }
  /** What would act of the markup that was last read. */
  function actingParts(place: Place, isSure: boolean): readonly string[] {
    const parts: string[] = []
    // In quotes, a text may say more of what is the page's own.
    const ofPage = place !== 'tags' && box.content.querySelector('br')
    for (const element of box.content.querySelectorAll(`:not([${own}])`)) {
      // Under another name, it would hold all that comes behind it, and many mails hide it.
      if (element.localName === 'input') parts.push('<input(?=[\\s/])[^<>]*\\sstyle(?=\\s*=)')
      if (!isPlainElement(element)) parts.push(tag(element.localName))
      const isPlain = element === ofPage ? isPlainOnPage : isPlainInRow
      for (const attribute of element.attributes) {
        const isStyle = attribute.name === 'style'
        if (isStyle ? isPlain(attribute.value) : !isActing(attribute, place)) continue
        const places = isStyle && !isSure && place !== 'words' ? placesIn(attribute.value, isPlain) : []
        parts.push(...(places.length > 0 ? places : [partFor(attribute, isSure)]))
      }
    }
    return parts
  }
  /** The same, and what says something of its place: a text is to end in what the page has written around it, and that to go on. */
  function partsWithin(
    around: readonly string[],
    markup: string,
    place: Place,
    isPiece: boolean,
    isSure: boolean,
  ): readonly string[] {
    const begin = around.map((name) => `<${name} ${own}>`).join('')
    // No other end tag ends a paragraph that the text leaves open.
    const end = [...around.map((name) => `</${name}>`), '</p>']
    box.innerHTML = `${begin}${asItems(markup)}a<!--${own}-->${end.toReversed().join('')}a<!--${own}-->`
    const acting = actingParts(place, isSure)
    if (isPiece) return acting
    const comments = page.createTreeWalker(box.content, NodeFilter.SHOW_COMMENT)
    const ends: Node[] = []
    while (comments.nextNode()) {
      if (comments.currentNode.nodeValue === own) ends.push(comments.currentNode)
    }
    const [within, behind] = ends
    if (!within || !behind) {
      if (place !== 'tags') return [...acting, `^.*=(?=\\s*(?:["']|$))`]
      const isComment = markup.lastIndexOf('<!--') > markup.lastIndexOf('-->')
      return [...acting, `^.*<(?${isComment ? '=!--' : `!${joiners}`})`]
    }
    const open: Element[] = []
    for (let element = within.parentElement; element; element = element.parentElement) open.push(element)
    const begun = [...box.content.querySelectorAll(`[${own}]`)]
    const ended = around.find((_, index) => place === 'tags' && !open.includes(begun[index] as Element))
    // Without the table around it, each row and cell that the text has would belong to that of the page.
    if (ended?.startsWith('t')) return [...acting, partOfTable]
    if (ended) return [...acting, `^.*${tag(ended === 'item' ? 'li' : ended)}`]
    const left = open.filter((element) => !endingAnyway(element))
    if (left.length > 0) return [...acting, ...left.map(({ localName }) => lastStart(RegExp.escape(localName)))]
    return behind.parentElement ? [...acting, lastStart('[a-z\\d]+')] : acting
  }
  /** Without an element of that name, the parser leaves no trace of them. The page may have one, such as a button. */
  const endTags = (text: string) =>
    [...new Set(Array.from(text.matchAll(/<\/([a-z][a-z\d]*)(?=[\s/>]|$)/gi), ([, name = '']) => name.toLowerCase()))]
      .filter((name) => !isPlainName(name) && !/^(?:script|style)$/.test(name))
      .filter((name) => !(page.createElement(name) instanceof HTMLUnknownElement))
      .map(tag)
  /** A tag ends within itself where a page writes a break for each line there, or marks the words that somebody looks for. */
  const withBrokenTags = (text: string) =>
    text.replaceAll(/<(?:[a-z/?]|!(?!--))[^<>]*(?=<[a-z/!])/gi, (open) => `${open.replaceAll(/["']/g, '')}>`)

  const hasTags = (text: string) => /<(?:[a-z!/?]|$)/i.test(text)
  const hasNames = (text: string) => hasTags(text) || /=|data-/.test(text)
  type Way = (text: string, isPiece: boolean, isSure: boolean) => readonly string[]
  /**
   * How pages write texts. Each way gives patterns of what acts there: behind each of their finds, `joiners` make another name of it.
   * Where that has changed nothing, the next patterns are `isSure` to find more than that.
   */
  const ways: readonly Way[] = [
    (text, isPiece, isSure) =>
      hasTags(text) ? [...endTags(text), ...partsWithin(around, text, 'tags', isPiece, isSure)] : [],
    ...['"', "'"].flatMap((quote): readonly Way[] => [
      // A name may end the quotes around it and the next one.
      (text, _, isSure) => {
        const isQuoted = /["']/.test(text)
        if (!hasNames(text) || (isQuoted ? !text.includes(quote) : quote === "'")) return []
        box.innerHTML = `<${hasTags(text) ? 'hr' : 'br'} ${text} ${quote}>`
        return actingParts(hasTags(text) || isQuoted ? 'quotes' : 'words', isSure)
      },
      (text, isPiece, isSure) =>
        hasNames(text) && text.includes(quote)
          ? aroundQuotes(text).flatMap((around) =>
              partsWithin(around, `<br title=${quote}${text} ${quote}>`, 'quotes', isPiece, isSure),
            )
          : [],
    ]),
    (text, isPiece, isSure) => {
      const broken = withBrokenTags(text)
      return broken === text ? [] : partsWithin(around, broken, 'tags', isPiece, isSure)
    },
    // In JSON, double quotes hold nothing together.
    (text, _, isSure) => {
      if (!hasNames(text) || !/".*'|'.*"/s.test(text)) return []
      box.innerHTML = `<br title='${text.replaceAll('"', '')} '>`
      return actingParts('quotes', isSure)
    },
    // It writes a tab with a letter, behind which a "=" would take along what follows.
    (text) => (/["']/.test(text) && text.trimEnd().endsWith('=') ? ['=(?=\\s*$)'] : []),
    // Many pages write the colour of a word so, or the address of a picture.
    ...Object.entries({ '': '', '"': '"', "'": "'", 'url(': ')' }).map(
      ([before, end]): Way =>
        (text, _, isSure) => {
          if (!/;[^;]*:/.test(text) || !text.includes(end)) return []
          // These are the quotes of the text's own tags, unless they end an address.
          if (end === '"' && hasTags(text) && !/"\s*\)/.test(text)) return []
          const quote = end === '"' ? "'" : '"'
          box.innerHTML = `<br style=${quote}color: ${before}${text.split(quote, 1)}${quote}>`
          const written = box.content.firstElementChild?.getAttribute('style') ?? ''
          if (isPlainOnPage(written)) return []
          const places = isSure ? [] : placesIn(written, isPlainOnPage)
          return places.length > 0 ? places : [';(?!\\s*$)']
        },
    ),
    // Some write it into a style sheet, where other rules could stand behind it.
    (text) => {
      if (!/\{[^{}]*:/.test(text)) return []
      sheet.replaceSync(`a { color: ${text}`)
      const [first, ...others] = sheet.cssRules as Iterable<CSSRule & Partial<CSSGroupingRule>>
      const hasLooks = ({ cssText }: CSSRule) => !/\{\s*\}$/.test(cssText)
      return [...others, ...(first?.cssRules ?? [])].some(hasLooks) ? ['[;{](?!\\s*$)'] : []
    },
  ]
  return ways
}

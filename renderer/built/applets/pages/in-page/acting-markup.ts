/**
 * Says what a text would do where a page writes it into its markup, whichever way it does so. The engine's own parser tells, so
 * there is no other reading of the text that could differ from it, and only what is known to do nothing is let through.
 */
export function actingMarkup(page: Document, joiners: string, makesElements: boolean) {
  const box = page.createElement('template')
  /** A mail has the same tags and looks many times. */
  function remembered(says: (text: string) => boolean) {
    const known = new Map<string, boolean>()
    return (text: string): boolean => {
      const before = known.get(text)
      if (before !== undefined) return before
      // What comes now is more than any page repeats.
      if (known.size > 10_000) known.clear()
      const answer = says(text)
      known.set(text, answer)
      return answer
    }
  }
  function list(names: string) {
    const pattern = new RegExp(`^(?:${names.trim().split(/\s+/).join('|')})$`, 'i')
    return remembered((name) => pattern.test(name))
  }

  /** They show something, and lead to a place at most. */
  const isPlainName = list(`
    a abbr address article aside audio b bdi bdo big blockquote body br caption center cite code col colgroup dd del details dfn div dl
    dt em figcaption figure font footer h[1-6] head header hgroup hr html i img ins kbd li main mark meter nav nobr ol p picture pre
    progress q rp rt ruby s samp section small source span strike strong sub summary sup table tbody td tfoot th thead time title tr
    track tt u ul var video wbr
    circle clippath defs desc ellipse fe.* filter foreignobject g image line(?:argradient)? marker mask path pattern poly(?:gon|line)
    radialgradient rect stop svg switch symbol text(?:path)? tspan use`)
  /** A "<link>" alone does nothing. In the draft of a mail it stands for one. Many mails have facts for other programs. */
  const plainTags = ['<link>', '<script type="application/ld+json"></script>', `<style media="${joiners}"></style>`]
  const isPlainAttribute = list(`
    abbr align alt background (?:bg)?color border cell(?:padding|spacing) charset cite colspan content controls datetime dir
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

  const plainLooks =
    /^(?:-webkit-text|background|border|caret|color|fill|font|letter-spacing|line-height|list-style|margin|max-width|orphans|padding|stop|stroke|text|vertical-align|white-space|widows|width|word-spacing)/
  /** The engine's own editor adds these to all that somebody pastes. */
  const pasted = ['display: inline', 'float: none']
  const pixels: Readonly<Record<string, number>> = { '': 1, px: 1, pt: 1.4, em: 16, rem: 16, '%': 1 }
  /** What is larger lies over other rows, and takes the presses there. */
  const mostPixels = (property: string) => {
    if (/^(?:border(?!-image)|padding)/.test(property)) return 20
    return /^(?:font-size|letter|line|word)/.test(property) ? 100 : 1000
  }
  function isPlainLook(property: string, value: string): boolean {
    const words = value.replaceAll(/#[\da-f]+|rgba?\([^()]*\)|"[^"]*"/gi, '')
    const isSmall = ([, size, unit = '']: RegExpExecArray) =>
      Number(size) * (pixels[unit] ?? Infinity) < mostPixels(property)
    return (
      pasted.includes(`${property}: ${value}`) ||
      (plainLooks.test(property) &&
        !/[(\\]|-[\d.]/.test(words) &&
        [...words.matchAll(/([\d.]+)([a-z%]*)/g)].every(isSmall))
    )
  }
  const looks = page.createElement('br').style
  const sheet = new CSSStyleSheet()
  const isPlainStyle = remembered((written) => {
    looks.cssText = written
    return Array.from(looks).every((property) => isPlainLook(property, looks.getPropertyValue(property)))
  })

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
      plainTags.includes((element.cloneNode() as Element).outerHTML)
    )
  }
  /** Between words, "name = Tea" is a setting. */
  type Place = 'tags' | 'quotes' | 'words'
  function isActing({ name, value }: Attr, place: Place): boolean {
    if (directive.test(name) ? name.startsWith(joiners) : name.includes(joiners)) return false
    if (name === 'style') return !isPlainStyle(value)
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
      return (value !== '' || name.startsWith('data-')) && !isCompared && !ofEditors.test(`${name}="${value}"`)
    }
    if (place === 'quotes') return ofControls.test(`${name}="${value}"`)
    return value !== '' && !isPlainAttribute(name) && !/^[^<]*\?/.test(name)
  }

  // A row can have any comment, and any name, but this one.
  const own = `own-${Math.random().toString().slice(2)}`
  /** What a text is written into. Without a word, the parser would end an item at the next one, and leave out a body. */
  const around = 'table tbody tr td main section article ol ul div item span g text'.split(' ')
  const begin = around.map((name) => `<${name} ${own}>`).join('')
  const end = around
    .map((name) => `</${name}>`)
    .toReversed()
    .join('')
  const asItems = (markup: string) =>
    markup.replaceAll(/(<\/?)li(?=[\s/>])/gi, '$1item').replaceAll(/<(?:html|head|body)(?=[\s/>])/gi, '<page')
  /** The page's own tags end these, and the places in the draft of a mail, as in "Dear <first-name>". */
  const endingAnyway = (element: Element) =>
    element instanceof HTMLUnknownElement || /^p$|-/.test(element.localName) || element.hasAttribute(own)
  const tag = (name: string) => `</?${RegExp.escape(name)}(?=[\\s/>]|$)`

  /** What would act of the markup that was last read. */
  function actingParts(place: Place): readonly string[] {
    const parts: string[] = []
    for (const element of box.content.querySelectorAll(`:not([${own}])`)) {
      if (!isPlainElement(element)) parts.push(tag(element.localName))
      for (const attribute of element.attributes) {
        if (!isActing(attribute, place)) continue
        const name = RegExp.escape(attribute.name)
        if (attribute.value === '') parts.push(`(?<=[\\s"'/])${name}(?=[\\s/>]|$)`)
        // Behind a name, they are within the same text of JSON as its "=".
        else parts.push(`(?<![\\w?&-])${directive.test(attribute.name) ? `(?=${name}\\s*=)` : `${name}(?=\\s*=)`}`)
      }
    }
    return parts
  }
  /** The same, and what says something of its place: a text is to end in what the page has written around it, and that to go on. */
  function partsWithin(markup: string, place: Place, isPiece: boolean): readonly string[] {
    box.innerHTML = `${begin}${asItems(markup)}a<!--${own}-->${end}a<!--${own}-->`
    const acting = actingParts(place)
    if (isPiece) return acting
    const comments = page.createTreeWalker(box.content, NodeFilter.SHOW_COMMENT)
    const ends: Node[] = []
    while (comments.nextNode()) {
      if (comments.currentNode.nodeValue === own) ends.push(comments.currentNode)
    }
    const [within, behind] = ends
    if (!within || !behind) return [...acting, place === 'tags' ? `^.*<(?!${joiners})` : `^.*=(?=\\s*(?:["']|$))`]
    const open: Element[] = []
    for (let element = within.parentElement; element; element = element.parentElement) open.push(element)
    const begun = [...box.content.querySelectorAll(`[${own}]`)]
    // In quotes, the parser may not see the tags by which the text begins what it ends.
    const ended = place === 'tags' && around.find((_, index) => !open.includes(begun[index] as Element))
    if (ended) return [...acting, `^.*${tag(ended === 'item' ? 'li' : ended)}`]
    const left = open.find((element) => !endingAnyway(element))
    if (left) return [...acting, `^.*${tag(left.localName)}`]
    return behind.parentElement ? [...acting, `^.*<[a-z\\d]+(?![a-z\\d]|${joiners})`] : acting
  }
  const endTags = (text: string) =>
    Array.from(text.matchAll(/<\/([a-z][^\s/>]*)/gi), ([, name = '']) => name)
      .filter(
        (name) =>
          !isPlainName(name) &&
          !name.includes(joiners) &&
          !/-|^(?:m\w+|semantics|annotation|script|style)$/i.test(name),
      )
      .map(tag)
  /** A tag ends within itself where a page writes a break for each line there, or marks the words that somebody looks for. */
  const withBrokenTags = (text: string) =>
    text.replaceAll(/<(?:[a-z/?]|!(?!--))[^<>]*(?=<[a-z/!])/gi, (open) => `${open.replaceAll(/["']/g, '')}>`)

  /** Patterns of what acts. Behind each of their finds, `joiners` make another name of it. */
  return function partsOf(text: string, isPiece: boolean): ReadonlySet<string> {
    const hasTags = /<(?:[a-z!/?]|$)/i.test(text)
    const quotes = ['"', "'"].filter((quote) => text.includes(quote))
    // JSON writes a tab with a letter, behind which a "=" would take along what follows.
    const parts = quotes.length > 0 && text.trimEnd().endsWith('=') ? ['=(?=\\s*$)'] : []
    if (hasTags) parts.push(...endTags(text), ...partsWithin(text, 'tags', isPiece))
    const broken = withBrokenTags(text)
    if (broken !== text) parts.push(...partsWithin(broken, 'tags', isPiece))
    if (hasTags || /=|data-/.test(text)) {
      // A name may end the quotes around it and the next one.
      for (const quote of quotes.length > 0 ? quotes : ['"']) {
        box.innerHTML = `<br ${text} ${quote}>`
        parts.push(...actingParts(hasTags || quotes.length > 0 ? 'quotes' : 'words'))
      }
      for (const quote of quotes) {
        parts.push(...partsWithin(`<br title=${quote}${text} ${quote}>`, 'quotes', isPiece))
      }
      // In JSON, double quotes hold nothing together.
      if (quotes.length > 1) {
        box.innerHTML = `<br title='${text.replaceAll('"', '')} '>`
        parts.push(...actingParts('quotes'))
      }
    }
    // Many pages write the colour of a word so, or the address of a picture.
    if (/;[^;]*:/.test(text)) {
      for (const [before, end] of Object.entries({ '': '', '"': '"', "'": "'", 'url(': ')' })) {
        if (!text.includes(end)) continue
        const quote = end === '"' ? "'" : '"'
        box.innerHTML = `<br style=${quote}color: ${before}${text.split(quote, 1)}${quote}>`
        if (!isPlainStyle(box.content.firstElementChild?.getAttribute('style') ?? '')) parts.push(';(?!\\s*$)')
      }
    }
    // Some write it into a style sheet, where other rules could stand behind it.
    if (/\{[^{}]*:/.test(text)) {
      sheet.replaceSync(`a { color: ${text}`)
      const [first, ...others] = sheet.cssRules as Iterable<CSSRule & Partial<CSSGroupingRule>>
      const hasLooks = ({ cssText }: CSSRule) => !/\{\s*\}$/.test(cssText)
      if ([...others, ...(first?.cssRules ?? [])].some(hasLooks)) parts.push('[;{](?!\\s*$)')
    }
    return new Set(parts)
  }
}

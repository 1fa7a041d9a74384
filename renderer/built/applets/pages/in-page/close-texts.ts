/**
 * Pages write what rows say between tags of their own, or in the quotes of an attribute. What a text leaves open there, such as
 * "<table>" or "<b", would go on behind it: a press on the next row would be for this one too, or the next name would say where its
 * word lies. So `joiners` make another name of it, which the page's own tags close. The same goes for names by which a tag could
 * do something, however it writes them: only those stay that are known to say no more than how it looks or where it leads.
 */
export function closeTexts(
  page: Document,
  joiners: string,
  editorNames: string,
  phrases: Set<string>,
): <Told>(told: Told) => Told {
  const box = page.createElement('template')
  /** A first name of `<` would make a tag of the last one. */
  const betweenTags = (text: string) => `${text}a`
  /** Nor do the places in the draft of a mail go on, as in "Dear <first-name>". */
  const endingAnyway = /^(?:li|p)$|-/
  const plainNames = new RegExp(
    `^(?:${[
      'abbr|align|alt|background|(?:bg)?color|border|cell(?:padding|spacing)|charset|cite|colspan|content|controls|datetime|dir',
      'display(?:style)?|face|headers|height|high|href|http-equiv|[hv]space|lang|loading|low|mathvariant|max|media|min|optimum',
      'poster|rel|reversed|role|rowspan|scope|size|sizes|span|src|srcset|start|stretchy|style|summary|target|title|type|valign',
      'value|width|xmlns(?::.*)?|xlink:href|xml:space',
      '[cdfr]?[xy][12]?|d|r|dominant-baseline|fill.*|font-.*|gradient.*|letter-spacing|mask|offset|opacity|points',
      'preserveaspectratio|stop-.*|stroke.*|text-anchor|transform|version|viewbox',
    ].join('|')})$`,
    'i',
  )
  const plainLooks =
    /^(?:-webkit-text|background|border|caret|color|display|fill|float|font|letter|line|list|margin|max-width|opacity|orphans|overflow-wrap|padding|stop|stroke|text|vertical-align|white-space|widows|width|word)/
  /** In quotes, all words of a text are names of nothing, and so are those of an address. */
  const acting =
    /^(?:on(?!(?:board|hand|line|site|time)$)[a-z]+$|x-|v-|hx-|@|:|data-|(?:accesskey|class|id|name|slot)$)/
  const directive = /^(?:x-|v-|hx-|@|:)/
  /** What stands behind "https://tea.example/@ada?tab=". A library that took that for a directive could do nothing by it. */
  const plainQuery = /^(?!.*(?:[(`]|[,;].*=|--|\+\+))[^=&]*(?:&|$)/s
  const ofEditors = new RegExp(`^(?:${editorNames})$`, 'i')
  const mostRounds = 5
  /** Longer ones name nothing. */
  const mostOfPhrase = 200
  /** More are no mail that was cut, and would take for ever. */
  const mostNames = 40
  // A row can have any comment but this one.
  const behind = String(Math.random())

  /** Whether what stands behind the markup is in no element; `undefined` where the markup goes on. */
  function elementsBehind(markup: string): readonly Element[] | undefined {
    // Where a template begins with a cell, the parser goes by the rules of a table.
    box.innerHTML = `<br>${markup}<!--${behind}-->`
    const comments = page.createTreeWalker(box.content, NodeFilter.SHOW_COMMENT)
    while (comments.nextNode());
    if (comments.currentNode.nodeValue !== behind) return
    const around: Element[] = []
    for (let element = comments.currentNode.parentElement; element; element = element.parentElement)
      around.push(element)
    return around
  }
  /** Libraries go by how the name of a directive begins. */
  const isNone = (name: string) => (directive.test(name) ? name.startsWith(joiners) : name.includes(joiners))
  function actingNames(mayAct: (name: string) => boolean): readonly string[] {
    return [...box.content.querySelectorAll('*')].flatMap((element) => {
      const { style } = element as HTMLElement
      const isPlaced = style && Array.from(style).some((property) => !plainLooks.test(property))
      return Array.from(element.attributes).flatMap(({ name, value }) => {
        const isInAddress = () => /^[^<]*\?/.test(name) && (!directive.test(name) || plainQuery.test(value))
        const isActing = value && mayAct(name) && !isInAddress() && !ofEditors.test(`${name}="${value}"`)
        return (isActing || (name === 'style' && isPlaced)) && !isNone(name) ? name : []
      })
    })
  }
  /** Behind a name, they are within the same text of JSON as its "=". */
  function partFor(name: string): string {
    const written = RegExp.escape(name)
    return `(?<![\\w?&-])${directive.test(name) ? `(?=${written}\\s*=)` : `${written}(?=\\s*=)`}`
  }
  const lastTag = (name: string) => `^.*<${name}(?=[\\s/>])`
  /** Joiners are to stand behind each of these. */
  function actingParts(text: string, write: (text: string) => string, mayAct: (name: string) => boolean) {
    const around = elementsBehind(write(text))
    if (!around) return [write === betweenTags ? '^.*<' : `^.*=(?=\\s*(?:["']|$))`]
    const names = actingNames(mayAct).map(partFor)
    const open = around.filter(
      (element) => !(element instanceof HTMLUnknownElement || endingAnyway.test(element.localName)),
    )
    if (open.length > 0) return [...names, ...open.map(({ localName }) => lastTag(RegExp.escape(localName)))]
    // In a table, what stands behind is moved ahead of it, while the tags behind still belong to the table.
    const isClosed = elementsBehind(`<div><b>${write(text)}</b></div>`)?.length === 0
    return isClosed ? names : [...names, lastTag('[a-z\\d]+')]
  }
  const partsIn = (text: string) =>
    new Set([
      ...actingParts(text, betweenTags, (name) => !plainNames.test(name)),
      ...['"', "'"].flatMap((quote) => {
        const inQuotes = (words: string) => `<br title=${quote}${words}${quote}>`
        return text.includes(quote) ? actingParts(text, inQuotes, (name) => acting.test(name)) : []
      }),
    ])

  function closed(text: string): string {
    // To look on from each apostrophe of a long text would take for ever.
    if (!/<(?:[a-z!/?]|$)|^[^"']*["'].*=/is.test(text)) return text
    // What one text of a list in JSON leaves open would go on in the next one, and signs between them are no JSON.
    let told = /^\s*[[{]/.test(text) ? text.replaceAll(/(?<=")(?:[^"\\]|\\.)+(?=")/g, closed) : text
    for (let round = 0; round < mostRounds; round++) {
      const parts = partsIn(told)
      if (parts.size === 0) return told
      if (parts.size > mostNames) break
      for (const part of parts) told = told.replace(new RegExp(part, 'gis'), `$&${joiners}`)
    }
    return text.replaceAll(
      /<|=(?=\s*(?:["']|$))|["'\s/](?=(?:x-|v-|hx-|@|:)[^\s/>=]*\s*=)|(?<=["'\s/<])[^\s/<>=]+(?=\s*=)/gi,
      `$&${joiners}`,
    )
  }
  function close<Told>(told: Told): Told {
    if (typeof told === 'string') {
      if (told.length < mostOfPhrase && /\S\s+\S/.test(told)) phrases.add(told.trim().toLowerCase())
      return closed(told) as Told
    }
    if (typeof told === 'object' && told) {
      for (const [name, value] of Object.entries(told)) Object.assign(told, { [name]: close(value) })
    }
    return told
  }
  return close
}

/**
 * Pages write what rows say between tags of their own, or in the quotes of an attribute. What a text leaves open there, such as
 * "<table>" or "<b", would go on behind it: a press on the next row would be for this one too, or the next name would say where its
 * word lies. So `joiners` make another name of it, which the page's own tags close. The same goes for names by which a tag could
 * do something, however it writes them: only those stay that are known to say no more than how it looks or where it leads.
 */
export function closeTexts(page: Document, joiners: string): <Told>(told: Told) => Told {
  const box = page.createElement('template')
  /** A first name of `<` would make a tag of the last one. */
  const betweenTags = (text: string) => `${text}a`
  /** Nor do the places in the draft of a mail go on, as in "Dear <first-name>". */
  const endingAnyway = /^(?:li|p)$|-/
  const plainNames = new RegExp(
    `^(?:${[
      'abbr|align|alt|(?:bg)?color|border|cell(?:padding|spacing)|cite|colspan|content|controls|datetime|dir|face|headers|height',
      'href|[hv]space|lang|loading|poster|rel|role|rowspan|scope|size|sizes|span|src|srcset|start|style|summary|target|title|type',
      'background|valign|value|width|xmlns(?::.*)?|xlink:href|xml:space',
      '[cdfr]?[xy][12]?|d|r|dominant-baseline|fill.*|font-.*|gradient.*|letter-spacing|mask|offset|opacity|points',
      'preserveaspectratio|stop-.*|stroke.*|text-anchor|transform|version|viewbox',
    ].join('|')})$`,
    'i',
  )
  const plainLooks =
    /^(?:-webkit-text|background|border|caret|color|display|fill|float|font|letter|line|list|margin|max-width|opacity|orphans|overflow-wrap|padding|stop|stroke|text|vertical-align|white-space|widows|width|word)/
  /** In quotes, all words of a text are names of nothing, and so are those of an address. */
  const acting = /^(?:on(?!(?:board|hand|line|site|time)$)|x-|v-|hx-|@|:|data-|(?:accesskey|class|id|name|slot)$)/
  const directive = /^(?:x-|v-|hx-|@|:)/
  const mostRounds = 5
  /** More are no mail that was cut, and would take for ever. */
  const mostNames = 40
  // A row can have any comment but this one.
  const behind = String(Math.random())

  /** Whether what stands behind the markup is in no element; `undefined` where the markup goes on. */
  function elementsBehind(markup: string): readonly Element[] | undefined {
    box.innerHTML = `${markup}<!--${behind}-->`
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
      return Array.from(element.attributes).flatMap(({ name, value }) =>
        !isNone(name) && ((value && mayAct(name)) || (name === 'style' && isPlaced)) ? name : [],
      )
    })
  }
  const lastTag = (name: string) => `^.*<${name}(?=[\\s/>])`
  /** Joiners are to stand behind each of these. */
  function actingParts(text: string, write: (text: string) => string, mayAct: (name: string) => boolean) {
    const around = elementsBehind(write(text))
    if (!around) return [write === betweenTags ? '^.*<' : `^.*=(?=\\s*(?:["']|$))`]
    const names = actingNames(mayAct).map((name) => `(?<![\\w?&-])(?=${RegExp.escape(name)}\\s*=)`)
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
    if (!/<(?:[a-z!/?]|$)|["'].*=/is.test(text)) return text
    let told = text
    for (let round = 0; round < mostRounds; round++) {
      const parts = partsIn(told)
      if (parts.size === 0) return told
      if (parts.size > mostNames) break
      for (const part of parts) told = told.replace(new RegExp(part, 'gis'), `$&${joiners}`)
    }
    return text.replaceAll(/<|=(?=\s*(?:["']|$))|["'\s/](?=[^\s/>=]+\s*=)/g, `$&${joiners}`)
  }
  function close<Told>(told: Told): Told {
    if (typeof told === 'string') return closed(told) as Told
    if (typeof told === 'object' && told) {
      for (const [name, value] of Object.entries(told)) Object.assign(told, { [name]: close(value) })
    }
    return told
  }
  return close
}

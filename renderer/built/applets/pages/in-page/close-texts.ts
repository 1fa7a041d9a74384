/**
 * Pages write what rows say between tags of their own. What a text leaves open there, such as "<table>" or "<b", would go on behind
 * it: a press on the next row would be for this one too, or the next name would say where its word lies. So `joiners` make another
 * name of it, which the page's own tags close. Nor does a tag stay one that acts all the same, however it writes that.
 */
export function closeTexts(page: Document, joiners: string): <Told>(told: Told) => Told {
  const box = page.createElement('template')
  /** Nor do the places in the draft of a mail go on, as in "Dear <first-name>". */
  const endingAnyway = /^(?:li|p)$|-/
  const acting = /^(?:on(?!(?:board|hand|line|site|time)$)|x-|v-|hx-|@|:|data-|(?:accesskey|class|id|name|slot)$)/
  const mostRounds = 5
  /** More are no mail that was cut, and would take for ever. */
  const mostNames = 40
  // A row can have any comment but this one.
  const behind = String(Math.random())

  const acts = (element: Element) =>
    (element as HTMLElement).style?.position ||
    Array.from(element.attributes).some(({ name, value }) => value && acting.test(name) && !name.includes(joiners))
  /** The elements that go on behind the text, from the inside; one without a name is a tag. */
  function openIn(text: string): readonly string[] {
    box.innerHTML = `${text}.<!--${behind}-->`
    const comments = page.createTreeWalker(box.content, NodeFilter.SHOW_COMMENT)
    while (comments.nextNode());
    if (comments.currentNode.nodeValue !== behind || [...box.content.querySelectorAll('*')].some(acts)) return ['']
    const names: string[] = []
    for (let around = comments.currentNode.parentElement; around; around = around.parentElement) {
      const { localName: name } = around
      if (!(around instanceof HTMLUnknownElement || endingAnyway.test(name))) names.push(name)
    }
    return names
  }
  function closed(text: string): string {
    if (!/<[a-z!/?]/i.test(text)) return text
    let told = text
    for (let round = 0; round < mostRounds; round++) {
      const names = openIn(told)
      if (names.length === 0) return told
      if (names.length > mostNames) break
      for (const name of names) {
        const last = new RegExp(`^[^]*<${RegExp.escape(name)}${name && '(?=[\\s/>])'}`, 'i')
        told = told.replace(last, `$&${joiners}`)
      }
    }
    return text.replaceAll('<', `<${joiners}`)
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

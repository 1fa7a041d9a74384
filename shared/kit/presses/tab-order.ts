/**
 * Whoever types amounts from a paper goes on by Tab without looking. Where a colleague's row has just come in between, that leads
 * to the field that stood next; where that one has gone, what is typed goes nowhere. Returns what is to be called before news are
 * drawn. HTML apps get this as a text, so it can use nothing but its argument.
 */
export function keepTabOrder(page: Document): () => void {
  const blindMs = 1000
  const seldomMs = 200
  const fields = 'input, select, textarea, [contenteditable]'
  const stops = `:is(${fields}, a[href], button, summary, [tabindex]):not(:disabled, [type=hidden])`
  type Stops = readonly HTMLElement[]
  /** As they were before each of the latest news, the oldest first. */
  let former: readonly { readonly all: Stops; readonly at: number }[] = []
  /** Whoever has pressed something may wait for what it adds. */
  let isTypingOn = page.activeElement?.matches(fields) === true

  const stopsNow = (): Stops =>
    [...page.querySelectorAll<HTMLElement>(stops)].filter((one) => one.tabIndex >= 0 && one.getClientRects().length > 0)
  const formerSeen = () => former.filter(({ at }) => performance.now() - at < blindMs)
  const press = () => {
    isTypingOn = false
    former = []
  }
  const lookOf = (one: HTMLElement) =>
    [one.localName, one.className, one.getAttribute('type'), one.getAttribute('placeholder')].join()

  /** Of the fields that each row has. Whoever leaves a search goes to what it has found. */
  function nextInRows(all: Stops, from: HTMLElement, isBackwards: boolean): HTMLElement | undefined {
    const way = isBackwards ? all.toReversed() : all
    const place = way.indexOf(from)
    const next = way[place + 1]
    if (place < 0 || !next?.matches(fields)) return undefined
    return way.slice(0, place + 1).some((one) => lookOf(one) === lookOf(next)) ? next : undefined
  }

  page.addEventListener('input', ({ target }) => {
    // The answer may bring a field.
    if ((target as Element).matches('select, [type=checkbox], [type=radio]')) press()
    else isTypingOn = true
  })
  page.addEventListener('click', ({ target }) => (target as Element).matches(fields) || press(), true)
  page.addEventListener('keydown', (event) => {
    const { key, shiftKey, altKey, ctrlKey, metaKey, isComposing, defaultPrevented } = event
    if (key === 'Enter') press()
    if (key !== 'Tab' || altKey || ctrlKey || metaKey || isComposing || defaultPrevented) return
    const from = page.activeElement as HTMLElement
    const seen = formerSeen().find(({ all }) => all.includes(from))
    const next = seen && nextInRows(seen.all, from, shiftKey)
    const now = seen && stopsNow()
    if (!next || next === now?.[now.indexOf(from) + (shiftKey ? -1 : 1)]) return
    event.preventDefault()
    next.focus()
    // It has gone, or takes nothing by now.
    if (page.activeElement === from) from.blur()
    else if (next.localName === 'input') (next as HTMLInputElement).select()
  })

  return () => {
    const latest = former.at(-1)
    const isKnown = latest?.all.includes(page.activeElement as HTMLElement) === true
    // An answer that arrives word by word would else have a long list measured at each.
    if (!isTypingOn || (isKnown && performance.now() - latest.at < seldomMs)) return
    // From the only field, as below a long chat, none is next.
    if (page.querySelectorAll(fields).length < 2) return
    former = [...formerSeen(), { all: stopsNow(), at: performance.now() }]
  }
}

/**
 * What comes by itself, such as a colleague's row, may move what somebody is about to press. A press that then meets another
 * thing than stood there does nothing, until the person can have seen it. A double press means one thing too: its first half may
 * have taken a row away, and brought another one there. Returns what is to be called before the page hears of news. Most pages
 * draw everything anew, so only what they say tells whether a button is still the same.
 */
export function holdMovedPlaces(page: Document): () => void {
  type Place = ReturnType<typeof placesNow>[number]
  const seenAfterMs = 400
  /** What comes so soon after a press is its own doing. */
  const ownDoingMs = 500
  /** An answer that is being written brings news with each word. */
  const pictureEveryMs = 100
  const things = 'a, button, input, label, select, summary, textarea, li, tr, [data-id], [onclick], [role=button]'
  /** Boxes and switches that are on. Whoever presses one of them means to turn it off. */
  const on = ':checked, [aria-checked=true], [aria-pressed=true]'
  const passing = /^(aria-(?!label$).*|checked|class|disabled|style|title)$/
  let pictures: { readonly places: readonly Place[]; seenAt: number }[] = []
  let actedAt = Number.NEGATIVE_INFINITY
  let isRefusing = false
  let atFirstHalf: readonly Place[] = []

  /** A page may count, or tell the time, all the while. */
  const withoutNumbers = (words: string) => words.replaceAll(/\p{Nd}+/gu, '')

  function placesNow() {
    const seen = [...page.querySelectorAll(things)].flatMap((element) => {
      const box = element.getBoundingClientRect()
      if (box.bottom <= 0 || box.right <= 0 || box.top > innerHeight || box.left > innerWidth) return []
      const own = [...element.attributes].filter(({ name }) => !passing.test(name)).map(({ value }) => value)
      const words = element.matches('a, button') ? element.textContent : ''
      const isOn = ((element as HTMLLabelElement).control ?? element).matches(on)
      return [{ element, box, isOn, look: withoutNumbers([element.localName, ...own, words].join(' ')) }]
    })
    /** The rows of most single buttons are one and the same. */
    const texts = new Map<Element, string>()
    const textIn = (row: Element) => texts.get(row) ?? texts.set(row, row.textContent).get(row)
    /** How many that look alike are in each element. To compare each with all others would take long in a full roster. */
    const alike = new Map<string, Map<Node, number>>()
    for (const { element, look } of seen) {
      const counts = alike.get(look) ?? new Map<Node, number>()
      alike.set(look, counts)
      for (let around: Element | null = element; around; around = around.parentElement) {
        counts.set(around, (counts.get(around) ?? 0) + 1)
      }
    }
    return seen.map(({ element, box, isOn, look }) => {
      const counts = alike.get(look)
      // Around a button that is the only one of its kind, the row is the whole page.
      let row = element
      for (let around: Element | null = row; around && around !== page.documentElement; around = around.parentElement) {
        if (counts?.get(around) !== 1) break
        row = around
      }
      let words = textIn(row) ?? ''
      // In a grid, rows may have no element of their own. What tells them apart stands ahead.
      let ahead = row !== page.body && words === element.textContent ? row.previousSibling : null
      for (; ahead && !counts?.has(ahead); ahead = ahead.previousSibling) words = `${ahead.textContent} ${words}`
      return { element, box, isOn, look, row: words }
    })
  }

  function isForOther({ clientX: x, clientY: y, type, detail }: MouseEvent): boolean {
    const isThere = ({ box }: Place) => box.left <= x && x < box.right && box.top <= y && y < box.bottom
    const isUnseen = ({ seenAt }: { readonly seenAt: number }) => performance.now() - seenAt < seenAfterMs
    const isSecondHalf = type === 'click' && detail === 2
    // The person means what stood there first, also if it has been away in the meantime.
    const picture = pictures.find((picture) => isUnseen(picture) && picture.places.some(isThere))
    const before = isSecondHalf ? atFirstHalf : (picture?.places ?? [])
    const now = isSecondHalf || picture ? placesNow() : []
    const [meant, pressed] = [before.findLast(isThere), now.findLast(isThere)]
    if (!meant || !pressed) return isSecondHalf && pressed !== undefined
    // What one has pressed oneself may say something new.
    if (meant.look !== pressed.look) return !isSecondHalf || meant.element !== pressed.element
    if (!isSecondHalf && meant.isOn !== pressed.isOn) return true
    // Neither is enough: some rows differ only in numbers, and others tell the time.
    return [String, withoutNumbers].some((read) => {
      const isSame = (one: Place, other: Place) => {
        const [its, others] = [read(one.row), read(other.row)]
        return one.look === other.look && (its.includes(others) || others.includes(its))
      }
      // What has neither come from elsewhere nor gone there only says something new.
      const isNewIn = (places: readonly Place[], one: Place) =>
        !places.some((other) => other.box.x === one.box.x && other.box.y === one.box.y && isSame(other, one))
      const hasMoved = () =>
        now.some((one) => isSame(one, meant) && isNewIn(before, one)) ||
        before.some((one) => isSame(one, pressed) && isNewIn(now, one))
      return !isSame(meant, pressed) && hasMoved()
    })
  }

  const forget = () => {
    pictures = []
  }
  const act = () => {
    forget()
    actedAt = performance.now()
  }
  const hear = (event: MouseEvent) => {
    const { type, detail } = event
    // The click of a key has no count. It goes where the keyboard is.
    if (detail === 0 && !type.startsWith('pointer')) return
    if (type === 'pointerdown') isRefusing = false
    // A release also ends what has begun elsewhere, such as a drag.
    if (!type.endsWith('up')) isRefusing ||= isForOther(event)
    if (type === 'click' && detail === 1) atFirstHalf = placesNow()
    if (isRefusing) {
      event.preventDefault()
      event.stopImmediatePropagation()
    } else if (type === 'pointerdown') forget()
    else if (type === 'click') act()
    if (type === 'click') isRefusing = false
  }
  for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click'] as const) {
    addEventListener(type, hear, true)
  }
  // Whoever scrolls or types knows what moves by that.
  addEventListener('wheel', forget, { capture: true, passive: true })
  for (const type of ['keyup', 'change']) addEventListener(type, act, true)

  return () => {
    const now = performance.now()
    const isPictured = pictures.some(({ places, seenAt }) => places.length > 0 && now - seenAt < pictureEveryMs)
    if (!page.body || now - actedAt < ownDoingMs || isPictured) return
    const picture = { places: placesNow(), seenAt: Number.POSITIVE_INFINITY }
    pictures = [...pictures.filter(({ seenAt }) => now - seenAt < seenAfterMs), picture]
    requestAnimationFrame(() => setTimeout(() => Object.assign(picture, { seenAt: performance.now() })))
  }
}

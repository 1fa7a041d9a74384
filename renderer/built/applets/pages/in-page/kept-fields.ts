import type { wordsBefore } from '@quendal/kit/words-before'
import type { ownChanges } from './own-changes'

/**
 * Most pages draw all of their fields anew when news comes. What somebody has typed or chosen in a form, and not sent yet, goes on in
 * the fields that stand there then. These are known by the row's id, which most pages write beside its fields or into a handler, or
 * by what stands ahead.
 */
export function keepTypedFields(
  page: Document,
  saidAhead: typeof wordsBefore,
  { isRow, isRowNumber }: Pick<ReturnType<typeof ownChanges>, 'isRow' | 'isRowNumber'>,
  handOn: (field: Element, heir: Element) => void,
) {
  type Part = 'value' | 'checked' | 'innerHTML'
  type Content = string | boolean
  type Field = HTMLElement & Record<Part, Content> & { readonly type?: string; readonly defaultValue?: string }
  type Used = ReturnType<typeof placeOf> & { readonly before: Content; readonly typed?: Content }
  const fields = 'input:not([type=file], [type=password]), select, textarea, [contenteditable]'
  const choices = /^(date|month|radio|select-one|week)$/
  const mostSaid = 100
  const longestMarkup = 100_000
  const used = new Map<Field, Used>()
  let focused: Element | undefined
  let caret = 0
  /** Whether somebody has just chosen or pressed something, at which the page may go on to another row. */
  let isOwnStep = false
  /** Whether news has come for which the page has not asked yet. */
  let isNews = false

  function partOf(field: Field): Part {
    if (field.matches('[contenteditable]')) return 'innerHTML'
    return /^(checkbox|radio)$/.test(field.type ?? '') ? 'checked' : 'value'
  }
  const contentOf = (field: Field) => field[partOf(field)]
  function isTyped(field: Field): boolean {
    const typed = used.get(field)?.typed
    return typed !== undefined && typed === contentOf(field)
  }
  const fieldsIn = (place: ParentNode) => [...place.querySelectorAll<Field>(fields)]
  const lookOf = (field: Field) =>
    [field.localName, ...Array.from(field.attributes, ({ name, value }) => (name === 'value' ? '' : value))].join()

  /** The nearest place around that says which row it is for. */
  function rowAround(field: Element) {
    for (let place: Element | null = field; place && place !== page.body; place = place.parentElement) {
      const markup = place.outerHTML
      if (markup.length > longestMarkup) return undefined
      const [id, ...others] = new Set(markup.match(/[\w-]+/g)?.filter(isRow))
      if (id) return others.length === 0 ? { place, id } : undefined
    }
    return undefined
  }
  /** The names that the page has put into the fields beside it. */
  function namesBeside(field: Element): string {
    let place = field.parentElement
    while (place && fieldsIn(place).length < 2) place = place.parentElement
    const texts = place ? fieldsIn(place).map(({ defaultValue = '' }) => defaultValue) : []
    return texts.join(' ').replaceAll(/[^\p{L}]+/gu, ' ')
  }
  function placeOf(field: Field) {
    const [look, row] = [lookOf(field), rowAround(field)]
    if (!row) return { look, said: saidAhead(field, undefined, mostSaid), beside: namesBeside(field) }
    const alike = fieldsIn(row.place).filter((one) => lookOf(one) === look)
    return { look, row: [row.id, alike.indexOf(field), alike.length].join() }
  }
  /** A list ahead may have grown, and may count. */
  function isStillSaid(before: string, field: Field): boolean {
    const now = saidAhead(field, undefined, 2 * mostSaid).split(/\s+/)
    // The first of many words may be a part of one.
    const words = before.split(/\s+/).slice(before.length < mostSaid ? 0 : 1)
    let at = 0
    return words.every((word) => {
      if (!/\p{L}/u.test(word) && !isRowNumber(word)) return true
      at = now.indexOf(word, at) + 1
      return at > 0
    })
  }
  function heirOf(field: Element): Field | undefined {
    const { look, row, said = '', beside } = used.get(field as Field) ?? {}
    const alike = look ? fieldsIn(page).filter((one) => lookOf(one) === look) : []
    if (row) return alike.find((one) => placeOf(one).row === row)
    const [heir, ...others] = alike
    return heir && others.length === 0 && namesBeside(heir) === beside && isStillSaid(said, heir) ? heir : undefined
  }

  function follow(): void {
    const left = [...used].filter(([field]) => !field.isConnected)
    // What a page draws in answer to somebody's own press or word is what its author has seen there.
    if (isOwnStep || (window.event && window.event.type !== 'message')) forget(left)
    for (const [field, one] of left) {
      const isFocused = field === focused
      // Whoever types in a field of texts goes on there by themselves.
      if (isFocused && partOf(field) !== 'innerHTML') continue
      const isUnsent = isTyped(field)
      const heir = isUnsent || isFocused ? heirOf(field) : undefined
      if (heir || !isUnsent) used.delete(field)
      if (!heir || contentOf(heir) !== one.before) continue
      used.set(heir, one)
      if (isUnsent) {
        Object.assign(heir, { [partOf(heir)]: one.typed })
        handOn(field, heir)
      }
      if (!isFocused || page.activeElement !== page.body || !page.hasFocus()) continue
      heir.focus({ preventScroll: true })
      const text = heir.firstChild ?? heir
      page.getSelection()?.collapse(text, Math.min(caret, text.textContent?.length ?? 0))
    }
  }
  /** What stands in the fields now is sent, or dropped. */
  function forget(those: Iterable<readonly [Field, Used]> = used): void {
    for (const [field, { typed: _, ...one }] of those) used.set(field, one)
  }

  function begin({ target }: Event): void {
    const field = target as Field
    if (!field.matches(fields)) return
    if (!isTyped(field)) used.set(field, { ...placeOf(field), before: contentOf(field) })
  }
  const listeners: Readonly<Record<string, (event: Event) => void>> = {
    focusin(event) {
      focused = event.target as Element
      begin(event)
    },
    beforeinput: begin,
    input({ target }) {
      isOwnStep = choices.test((target as Field).type ?? '')
      const one = used.get(target as Field)
      if (one) used.set(target as Field, { ...one, typed: contentOf(target as Field) })
    },
    click({ target }) {
      const pressed = target as Element
      if (pressed.closest(fields)) return
      isOwnStep = true
      const acts = pressed.closest('a, button, summary, [onclick], [role=button]')
      if (acts || getComputedStyle(pressed).cursor === 'pointer') forget()
    },
    keydown(event) {
      const { key, target } = event as KeyboardEvent
      const takesLines = (target as Element).matches('textarea, [contenteditable]')
      if (key === 'Escape' || (key === 'Enter' && !takesLines)) forget()
    },
    selectionchange() {
      const { anchorNode = null, anchorOffset = 0 } = page.getSelection() ?? {}
      if (focused?.contains(anchorNode)) caret = anchorOffset
    },
  }
  for (const [type, listener] of Object.entries(listeners)) page.addEventListener(type, listener, true)
  new MutationObserver(follow).observe(page, { childList: true, subtree: true })

  return {
    heirOf,
    isTyped: (field: Element) => isTyped(field as Field),
    /** A field is taken by itself, and a form or button takes all of them. */
    forget(taken?: EventTarget | null): void {
      const isField = taken instanceof Element && taken.matches(fields)
      forget([...used].filter(([field]) => !isField || field === taken))
    },
    noteNews(): void {
      isOwnStep = false
      isNews = true
    },
    /** What the page asks for by itself may be another row's, unless it does so for news. */
    noteAsked(): void {
      const { type } = window.event ?? {}
      const isForNews = type === 'message' || (!type && isNews)
      isNews = false
      // Whoever is typing goes on.
      const isTyping = !type || type === 'input'
      if (!isForNews) forget([...used].filter(([field]) => !isTyping || field !== focused))
    },
    namesBeside,
    handOn(field: Element, heir: Element): void {
      used.delete(field as Field)
      handOn(field, heir)
    },
  }
}

import type { wordsBefore } from '@quendal/kit/words-before'

/** What was typed in one field of a page. */
export interface TypedWord {
  /** Names the field, as far as the page does. */
  readonly field: string
  /** Which of the fields that are named so, and how many there are. */
  readonly nth: number
  readonly of: number
  /** What the page itself had said before the field, and put into it. */
  readonly before: string
  readonly text: string
  /** After a reload the page had no such field any more, and nobody sees the text now. */
  readonly isLost?: boolean
}

interface TypedWords {
  /** Types it again, as soon as the page has the field and has put there what it had before. */
  bringBack(words: readonly TypedWord[]): void
  end(): void
}

/**
 * Tells `keep` of all that is typed in the page, until the page changes the field or takes it away, as when it was sent. The
 * built page calls this too, for applets that are no page of their own.
 */
export function typedWords(
  page: Document,
  keep: (words: readonly TypedWord[]) => void,
  saidAhead: typeof wordsBefore,
): TypedWords {
  type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement
  // No passwords among them.
  const types = /^(text|search|email|url|tel|number|date|time|datetime-local|month|week|textarea|select-one)$/
  const touched = new Map<Field, { said: string; before: string; text: string }>()
  const listening = new AbortController()
  let missing: readonly TypedWord[] = []
  /** All that were typed before the reload. */
  let given: readonly TypedWord[] = []
  let told = '[]'

  const isTyped = (field: Field) => {
    const { before, text } = touched.get(field) ?? {}
    return text !== before
  }
  /**
   * The fields as they are now. The page is asked for them once at each letter and each change, and not once for each field: a form may
   * have hundreds. For the same reason, nobody asks for the `labels` of a field, for which the engine looks through the whole page.
   */
  function fieldsNow() {
    const labels = new Map([...page.querySelectorAll('label')].toReversed().map((label) => [label.control, label]))
    const nameOf = (field: Field) => {
      const name = field.name || field.ariaLabel || field.getAttribute('placeholder') || labels.get(field)?.textContent
      return `${field.type} ${field.inputMode} ${name ?? ''}`
    }
    const all = [...page.querySelectorAll<Field>('input, textarea, select')]
    const byName = Map.groupBy(all, nameOf)
    const named = (name: string): readonly Field[] => byName.get(name) ?? []
    const toComeBack = new Set(missing.length > 0 ? given.map(({ field: name, nth }) => named(name)[nth]) : [])
    const filled = all.flatMap((field, place) =>
      /^(text|email|url|tel)$/.test(field.type) && !isTyped(field) && !toComeBack.has(field)
        ? { place, beginning: field.value.replaceAll(/\p{Nd}+/gu, '').slice(0, 20) }
        : [],
    )
    return {
      all,
      nameOf,
      named,
      /** That tells rows apart, whose fields have the same name. After a reload another one may stand in their place. */
      saidBefore(field: Field): string {
        const alike = named(nameOf(field))
        return saidAhead(field, alike[alike.indexOf(field) - 1])
      },
      /**
       * A form may have nothing but fields. Then only what the page has put into those ahead tells one record from the next, without
       * numbers, which may be the time.
       */
      filledAhead(field: Field, previous: Field | undefined): string {
        const [start, end] = [previous ? all.indexOf(previous) : -1, all.indexOf(field)]
        const ahead = filled.filter(({ place }) => place > start && place < end)
        return ahead
          .map(({ beginning }) => beginning)
          .join(' ')
          .slice(0, 500)
      },
    }
  }

  function wordsNow(): readonly TypedWord[] {
    for (const [field, { text }] of touched) if (!field.isConnected || field.value !== text) touched.delete(field)
    const typed = [...touched].filter(([field]) => isTyped(field))
    if (typed.length === 0) return []
    const { nameOf, named, filledAhead } = fieldsNow()
    return typed.map(([field, { said, before, text }]) => {
      const name = nameOf(field)
      const all = named(name)
      const nth = all.indexOf(field)
      return { field: name, nth, of: all.length, before: said + filledAhead(field, all[nth - 1]) + before, text }
    })
  }
  function tell(): void {
    const kept = [...wordsNow(), ...missing]
    const now = JSON.stringify(kept)
    if (now === told) return
    told = now
    keep(kept)
  }
  function typeMissing(): void {
    let fields = fieldsNow()
    missing = missing.filter(({ field: name, nth, of, before, text }) => {
      const all = fields.named(name)
      const field = all.length === of ? all[nth] : undefined
      if (!field) return true
      const [said, own] = [fields.saidBefore(field), field.value]
      if (said + fields.filledAhead(field, all[nth - 1]) + own !== before) return true
      // Frameworks watch the element's own property, and would take the text for one that they know already.
      Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value')?.set?.call(field, text)
      touched.set(field, { said, before: own, text })
      for (const type of ['input', 'change']) field.dispatchEvent(new Event(type, { bubbles: true }))
      // The page may have others by now.
      fields = fieldsNow()
      return false
    })
  }
  const fieldOf = ({ target }: Event) => (types.test((target as Field).type) ? (target as Field) : undefined)
  function look(event: Event): void {
    const field = fieldOf(event)
    if (field && touched.get(field)?.text !== field.value) {
      touched.set(field, { said: fieldsNow().saidBefore(field), before: field.value, text: field.value })
    }
  }
  function noteTyped(event: Event): void {
    const field = fieldOf(event)
    if (!field) return
    const { said, before } = touched.get(field) ?? { said: fieldsNow().saidBefore(field), before: '' }
    touched.set(field, { said, before, text: field.value })
    tell()
  }
  /** Whoever goes on from here may come to the same fields of something else. */
  function giveUp(): void {
    if (missing.length === 0) return
    // What was saved may stand in the page's text by now.
    const shown = [page.body.textContent, ...fieldsNow().all.map(({ value }) => value)].join('\n')
    const isShown = ({ field, text }: TypedWord) => /^(select-one|search) /.test(field) || shown.includes(text)
    missing = missing.flatMap((word) => (isShown(word) ? [] : { ...word, isLost: true }))
    tell()
    missing = []
    tell()
  }

  const how = { capture: true, signal: listening.signal }
  for (const type of ['focusin', 'beforeinput']) page.addEventListener(type, look, how)
  for (const type of ['input', 'change']) page.addEventListener(type, noteTyped, how)
  for (const type of ['pointerdown', 'keydown']) page.addEventListener(type, giveUp, how)
  const observer = new MutationObserver(() => {
    if (missing.length > 0) typeMissing()
    if (touched.size > 0) tell()
  })
  observer.observe(page, { childList: true, characterData: true, subtree: true })
  return {
    bringBack(words) {
      given = words
      missing = words
      typeMissing()
      tell()
    },
    end() {
      listening.abort()
      observer.disconnect()
    },
  }
}

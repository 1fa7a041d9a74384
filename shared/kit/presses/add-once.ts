/**
 * Adds what was typed into a form once, where somebody presses again while that is still on its way. Rows that they have only
 * chosen, or typed anew, may be meant twice, and so may equal ones that come of one press. It travels into framed pages as text,
 * and so uses nothing around it.
 */
export function addOnce<Given extends readonly unknown[], Result>(
  add: (...given: Given) => Promise<Result>,
): (...given: Given) => Promise<Result> {
  const underWay = new Map<string, { readonly press: Event; readonly result: Promise<Result> }>()

  function standsInField(given: readonly unknown[]): boolean {
    const fields = [...document.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>('input, textarea')]
    const texts = fields.flatMap(({ type, value }) => (/^text/.test(type) ? [value, value.trim()] : []))
    const values = given.flatMap((one) => (typeof one === 'object' ? Object.values(one ?? {}) : []))
    return values.some((value) => value !== '' && texts.includes(value))
  }
  return (...given) => {
    const press = globalThis.window?.event
    if (!press || !standsInField(given)) return add(...given)
    let key = ''
    try {
      key = JSON.stringify(given)
    } catch {
      // The call says what is wrong with it.
      return add(...given)
    }
    const before = underWay.get(key)
    if (before && before.press !== press) return before.result
    const adding = { press, result: add(...given) }
    underWay.set(key, adding)
    const typing = new AbortController()
    const forget = () => {
      typing.abort()
      if (underWay.get(key) === adding) underWay.delete(key)
    }
    addEventListener('input', forget, { capture: true, signal: typing.signal })
    adding.result.then(forget, forget)
    return adding.result
  }
}

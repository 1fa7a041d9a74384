/**
 * Adds what was typed into a form once, where somebody presses again while that is still on its way. Rows that they have only
 * chosen, or typed anew, may be meant twice, and so may equal ones that come of one press. It travels into framed pages as text,
 * and so uses nothing around it.
 */
export function addOnce() {
  let lastInput: Event | undefined
  let typedIn: EventTarget | null = null
  function noteInput(input: Event): void {
    lastInput = input
    if (!/^(checkbox|radio)$/.test((input.target as HTMLInputElement).type)) typedIn = input.target
  }
  globalThis.document?.addEventListener('input', noteInput, true)

  /** Many applets add the moment of the press. */
  function isNow(value: unknown): boolean {
    if (!/^(\d{4}-\d\d-\d\dT.*|\d{13})$/.test(String(value))) return false
    return Math.abs(Date.now() - new Date(value as string | number).getTime()) < 1000
  }
  function textsOf(field: unknown): readonly string[] {
    const { value = '' } = (field ?? {}) as HTMLInputElement
    // An amount is added without its currency and thousands.
    return [value, value.trim(), value.trim().replace(',', '.'), value.replaceAll(/[,\s\p{Sc}]/gu, '')]
  }
  function isTyped(given: readonly unknown[], press: Event): boolean {
    const values = given
      .flatMap((one) => (typeof one === 'object' ? Object.values(one ?? {}) : []))
      .filter((value) => /^(string|number)$/.test(typeof value) && value !== '')
      .map(String)
    const typed = textsOf(typedIn)
    if (!values.some((value) => typed.includes(value))) return false
    // A button may add something of its own to it, such as one more coffee for the name that was typed.
    const texts = [...document.querySelectorAll('input, textarea, select')].flatMap(textsOf)
    return press.type === 'submit' || press.target === typedIn || values.every((value) => texts.includes(value))
  }
  return <Given extends readonly unknown[], Result>(
    add: (...given: Given) => Promise<Result>,
  ): ((...given: Given) => Promise<Result>) => {
    type Adding = { readonly press: Event; readonly input: Event | undefined; readonly result: Promise<Result> }
    const underWay = new Map<string, Adding>()
    return (...given) => {
      const press = globalThis.window?.event
      if (!press || !isTyped(given, press)) return add(...given)
      let key = ''
      try {
        key = JSON.stringify(given, (_, value) => (isNow(value) ? 'now' : value))
      } catch {
        // The call says what is wrong with it.
        return add(...given)
      }
      const before = underWay.get(key)
      if (before && before.press !== press && before.input === lastInput) return before.result
      const adding = { press, input: lastInput, result: add(...given) }
      underWay.set(key, adding)
      const forget = () => void (underWay.get(key) === adding && underWay.delete(key))
      adding.result.then(forget, forget)
      return adding.result
    }
  }
}

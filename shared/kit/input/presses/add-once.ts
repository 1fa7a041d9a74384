/**
 * A form that is sent again while the first is still on its way adds once, and both get the same answer. Equal rows of one sending
 * are all meant. It travels into framed pages as text, and so uses nothing around it.
 */
export function addOnce<Given extends readonly unknown[], Result>(
  add: (...given: Given) => Promise<Result>,
): (...given: Given) => Promise<Result> {
  const underWay = new Map<string, { readonly sending: Event; readonly result: Promise<Result> }>()
  return (...given) => {
    const sending = globalThis.window?.event
    if (sending?.type !== 'submit') return add(...given)
    const values = JSON.stringify(given)
    const before = underWay.get(values)
    if (before && before.sending !== sending) return before.result
    const result = add(...given)
    underWay.set(values, { sending, result })
    const forget = () => void underWay.delete(values)
    result.then(forget, forget)
    return result
  }
}

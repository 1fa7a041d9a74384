import { doubleKeyBeganAt, doublePressBeganAt } from '@quendal/kit/presses/double-press'
import { DOUBLE_PRESS_MS } from '@quendal/kit/presses/times'
import { jsonOf } from '@quendal/kit/unknown-value'

/** Whether a double press that is just over has begun before that time. */
function isOfDoublePress(time: number): boolean {
  const isOver = (beganAt = Number.NEGATIVE_INFINITY) =>
    time >= beganAt && performance.now() - beganAt < 2 * DOUBLE_PRESS_MS
  return isOver(doublePressBeganAt()) || isOver(doubleKeyBeganAt())
}

/**
 * Answers a call like one that is still under way with that one's result. A second press, or a held key, then does nothing
 * twice. Nor does a double press whose first half was answered before the second came.
 */
export function joinEqualCalls<Input extends readonly unknown[], Result>(
  call: (...input: Input) => Promise<Result>,
): (...input: Input) => Promise<Result> {
  const underWay = new Map<string, Promise<Result>>()
  let latest: { readonly key: string; readonly at: number; readonly result: Promise<Result> } | undefined
  return (...input) => {
    const key = jsonOf(input)
    // Input that can't be written as JSON can't be compared.
    if (key === undefined) return call(...input)
    const known = latest?.key === key && isOfDoublePress(latest.at) ? latest.result : underWay.get(key)
    if (known) return known
    const result = call(...input)
    latest = { key, at: performance.now(), result }
    underWay.set(key, result)
    const forget = () => underWay.delete(key)
    result.then(forget, forget)
    return result
  }
}

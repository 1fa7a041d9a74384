import { jsonOf } from '@quendal/kit/unknown-value'

/**
 * Answers a call like one that is still under way with that one's result. A second press, or a held key, then does nothing
 * twice.
 */
export function joinEqualCalls<Input extends readonly unknown[], Result>(
  call: (...input: Input) => Promise<Result>,
): (...input: Input) => Promise<Result> {
  const underWay = new Map<string, Promise<Result>>()
  return (...input) => {
    const key = jsonOf(input)
    // Input that can't be written as JSON can't be compared.
    if (key === undefined) return call(...input)
    const result = underWay.get(key) ?? call(...input)
    underWay.set(key, result)
    const forget = () => underWay.delete(key)
    result.then(forget, forget)
    return result
  }
}

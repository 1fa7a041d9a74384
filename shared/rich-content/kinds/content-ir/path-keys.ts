// An envelope names the places in its value by their paths, joined by dots. Names may hold dots too, so not every key
// leads back to its place.

export const pathKeyOf = (path: readonly (string | number)[]): string => path.join('.')

/** What the key leads to, from the value on. Each step takes the shortest name that there is. */
export function memberAt(value: unknown, pathKey: string): unknown {
  let member = value
  let rest: string | undefined = pathKey
  while (rest !== undefined) {
    if (typeof member !== 'object' || member === null) return undefined
    const step = firstStep(member, rest)
    if (step === undefined) return undefined
    member = (member as Record<string, unknown>)[step]
    rest = step.length === rest.length ? undefined : rest.slice(step.length + 1)
  }
  return member
}

function firstStep(container: object, key: string): string | undefined {
  for (let dot = key.indexOf('.'); dot !== -1; dot = key.indexOf('.', dot + 1)) {
    if (Object.hasOwn(container, key.slice(0, dot))) return key.slice(0, dot)
  }
  return Object.hasOwn(container, key) ? key : undefined
}

const LONGEST = 36
const LONGEST_NUMBERED = 33

/** Gives each place of a document a name that Word takes, always the same one for the same place. */
export function bookmarkNames(): (key: string) => string {
  const names = new Map<string, string>()
  const taken = new Set<string>()
  return (key) => {
    const known = names.get(key)
    if (known !== undefined) return known
    const whole = `m_${key.replace(/\W/g, '_')}`
    let name = whole.slice(0, LONGEST)
    for (let number = 2; taken.has(name); number++) name = `${whole.slice(0, LONGEST_NUMBERED)}_${number}`
    names.set(key, name)
    taken.add(name)
    return name
  }
}

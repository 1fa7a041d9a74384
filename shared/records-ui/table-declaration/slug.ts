const LONGEST = 48

/** FNV-1a with 32 bits, in hex. */
function hashOf(text: string): string {
  let hash = 0x811c9dc5
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 0x01000193)
  return (hash >>> 0).toString(16).padStart(8, '0')
}

/**
 * The name in the letters that the store takes. A name in another script would lose all its letters and be like every
 * other one, so it gets a number made from it, behind the word.
 */
function slugOf(name: string, word: string): string {
  const text = name.normalize('NFC').trim().toLowerCase()
  const slug = text
    .replace(/[^a-z\d]+/g, '_')
    .replace(/^_|_$/g, '')
    .slice(0, LONGEST)
  if (!text || /[a-z]/.test(slug) || (slug && !/\p{L}/u.test(text))) return slug || word
  return `${word}_${hashOf(text)}`
}

export const tableSlug = (name: string): string => slugOf(name, 'table')

/** The slug of the name with a number behind it, which stays also where the name is cut. */
export function numberedTableSlug(name: string, number: number): string {
  const slug = tableSlug(`${name} ${number}`)
  const end = `_${number}`
  return slug.length < LONGEST ? slug : `${slug.slice(0, LONGEST - end.length)}${end}`
}

/** A key for each name, none of them twice. The same names always get the same keys. */
export function fieldKeysOf(names: readonly string[], taken: Iterable<string> = []): string[] {
  const used = new Set(taken)
  return names.map((name) => {
    const wanted = slugOf(name, 'column')
    let key = wanted
    for (let number = 2; used.has(key); number++) key = `${wanted}_${number}`
    used.add(key)
    return key
  })
}

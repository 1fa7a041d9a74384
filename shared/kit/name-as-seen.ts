import { displayId, isUuid } from './format/ids'

/** Signs that fonts draw alike, in one of their cases at least. The first stands for all of them. */
const ALIKE = [
  'aаαɑꓮ bвβꓐ cсςᴄꓚ dԁꓓ eеεꓰ fꓝ gɡꓖ hһнηհꓧ iіιꓲ jјꓙ kкκꓗ lӏꓡ mмμꓟ nνոꓠ oоοօᴏꓳ pрρꓑ qԛ rꓣ sѕꜱꓢ tтτꓔ uսꓴ vᴠꓦ wԝᴡꓪ xхχꓫ',
  "yуυүꓬ zζᴢꓜ 3з يیى كک '’‘ʼʻʹ′ꞌ -‐‑‒–—− /∕⁄／ :꞉： .․ꓸ．",
]
const STANDS_FOR = new Map(
  ALIKE.flatMap((line) => line.split(' ')).flatMap(([first = '', ...others]) =>
    others.map((other) => [other, first] as const),
  ),
)

/** Most names have nothing but these. */
const PLAIN = /^[ -~]*$/

/** With accents apart from their letters, which may look like those of another script, and two letters for one that is drawn so. */
const inPlainLetters = (name: string) =>
  name
    .replace(/[\p{L}\p{Nl}]+/gu, (letters) => letters.normalize('NFKD'))
    .normalize('NFD')
    .replace(/\p{Default_Ignorable_Code_Point}/gu, '')

/**
 * What people can tell names apart by. Anybody can give a thing the name of another one, with a letter more that can't be seen,
 * or one of another script: two names of which this is the same are one name to whoever chooses between them.
 */
export function nameAsSeen(name: string): string {
  const line = (PLAIN.test(name) ? name : inPlainLetters(name))
    .replace(/[\s\u2800]+/g, ' ')
    .trim()
    .toLowerCase()
  return PLAIN.test(line) ? line : line.replace(/[^ -~]/gu, (sign) => STANDS_FOR.get(sign) ?? sign)
}

/** The same where it harms nobody that a few more names count as one: a capital I looks like an l. */
export const nameAtAGlance = (name: string): string => nameAsSeen(name).replaceAll('i', 'l')

/** An id that people have chosen is known by the whole of it. */
const shortId = (id: string) => (isUuid(id) ? displayId(id, 'short') : id)

/**
 * Words by the ids of what they tell of. Where several look the same, each has its id before it: a long line is cut at its end.
 */
export function withIdsWhereAlike(words: ReadonlyMap<string, string>): ReadonlyMap<string, string> {
  // A list of thousands, each of a name of its own, comes here once for each.
  if (words.size < 2) return words
  const told = new Map(words)
  for (const alike of Map.groupBy(words, ([, said]) => nameAtAGlance(said)).values()) {
    if (alike.length < 2) continue
    // Ids that were made at one moment can begin alike.
    const isShort = new Set(alike.map(([id]) => shortId(id))).size === alike.length
    for (const [id, said] of alike) told.set(id, [`#${isShort ? shortId(id) : id}`, said].filter(Boolean).join(' · '))
  }
  return told
}

/** The lines below the names of things, by their ids. Where two have the same name and line, their ids tell them apart. */
export const linesBelowNames = (
  things: readonly { readonly id: string; readonly name: string; readonly line: string }[],
): ReadonlyMap<string, string> =>
  new Map(
    [...Map.groupBy(things, ({ name }) => nameAtAGlance(name)).values()].flatMap((alike) => [
      ...withIdsWhereAlike(new Map(alike.map(({ id, line }) => [id, line]))),
    ]),
  )

/** Related rows to bring along, by the key they are to stand under: `{ tags: 'note_tags(id,label)' }`. */
export type Embed<Key extends string = string> = Readonly<Record<Key, string>>

/** `key:relation!hint(columns)`, with up to two more levels of embeds inside and nothing behind. */
const EMBED_SHAPE = /^[A-Za-z_]\w*:[A-Za-z_][\w.!]*\((?:[^()]|\((?:[^()]|\([^()]*\))*\))*\)$/

/** `*`, a column (under another key, by a path, cast or totalled), or what an inner list belongs to. */
const ITEM = /^\s*(?:\.{3})?(?:[A-Za-z_]\w*:)?(?:\*|[A-Za-z_][\w.!]*(?:->>?[\w -]+)*(?:::\w+)?)\s*$/
const INNER_LIST = /\(([^()]*)\)/

/** Whether all that the embed lists, at every level, are names. */
function listsNames(part: string): boolean {
  let rest = part
  for (let inner = INNER_LIST.exec(rest); inner; inner = INNER_LIST.exec(rest)) {
    const [list, items = ''] = inner
    if (items !== '' && !items.split(',').every((item) => ITEM.test(item))) return false
    rest = rest.replace(list, '')
  }
  return ITEM.test(rest)
}

/** The embeds as parts of a select list. `refuse` is called for a malformed one. */
export function embedParts(embed: Embed | undefined, refuse: (part: string) => never): string[] {
  return Object.entries(embed ?? {}).map(([key, expression]) => {
    const part = `${key}:${expression.trim()}`
    return EMBED_SHAPE.test(part) && listsNames(part) ? part : refuse(part)
  })
}

export function embedRelation(expression: string): string | null {
  return /^\s*(?:[A-Za-z_]\w*:)?([A-Za-z_]\w*)[!(]/.exec(expression)?.[1] ?? null
}

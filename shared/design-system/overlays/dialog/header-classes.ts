const LAYOUT =
  /^(?:(?:inline-)?(?:flex|grid)$|flex-(?:row|col|wrap|nowrap)|grid-|(?:items|justify|content|place|gap|space)-|text-(?:left|center|right|start|end|justify)$)/
/** Room that callers keep for a button floating over the text, which this one does not. */
const ROOM_FOR_BUTTON = /^pr-(?:8|9|10|11|12|14|16)$/

const utilityOf = (name: string) => name.slice(name.lastIndexOf(':') + 1)

export const isHiddenHeader = (classes: string): boolean => /(?:^|\s)(?:sr-only|hidden)(?:\s|$)/.test(classes)

/** A header that holds the close button is a row around a body: its layout classes are the body's, the rest the row's. */
export function splitHeaderClasses(classes: string) {
  const names = classes.split(/\s+/).filter((name) => name && !ROOM_FOR_BUTTON.test(utilityOf(name)))
  const body = names.filter((name) => LAYOUT.test(utilityOf(name)))
  const direction = body.findLast((name) => /^flex-(?:row|col)/.test(name)) ?? 'flex-row'
  return {
    body: body.join(' '),
    row: names.filter((name) => !body.includes(name)).join(' '),
    isHorizontal: body.some((name) => /^(?:inline-)?flex$/.test(name)) && direction.startsWith('flex-row'),
  }
}

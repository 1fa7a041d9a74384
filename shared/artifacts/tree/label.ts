// Cuts a label into the parts that are drawn differently: arrows are fainter, a folded branch says how much it hides,
// and a remark in a second column stays in that column.

export interface LabelPart {
  readonly text: string
  readonly face: 'plain' | 'arrow' | 'highlight' | 'count'
}

const plain = (text: string): LabelPart[] => (text === '' ? [] : [{ text, face: 'plain' }])

const GAP = / {2,}/

/** Where the label's second column begins, if it has one. */
export function columnGap(label: string): { readonly at: number; readonly length: number } | undefined {
  const gap = GAP.exec(label)
  return gap ? { at: gap.index, length: gap[0].length } : undefined
}

/** A hyphen alone may belong to a name. It is an arrow only with a blank on both sides. */
function arrowIn(text: string): { readonly from: number; readonly to: number } | undefined {
  for (const { 0: run, index } of text.matchAll(/[→➜➔>-]+/g)) {
    const end = index + run.length
    const standsAlone = /\s/.test(text[index - 1] ?? '') && /\s/.test(text[end] ?? '')
    if (!standsAlone && !/[^-]/.test(run)) continue
    const before = text.slice(0, index).trimEnd().length
    return { from: before, to: text.length - text.slice(end).trimStart().length }
  }
  return undefined
}

function withArrow(text: string): LabelPart[] {
  const arrow = arrowIn(text)
  if (!arrow) return plain(text)
  const rest = text.slice(arrow.to)
  const said = rest.trim()
  const highlight = said.startsWith('**') && said.endsWith('**') ? said.slice(2, -2) : ''
  return [
    ...plain(text.slice(0, arrow.from)),
    { text: text.slice(arrow.from, arrow.to), face: 'arrow' },
    ...(highlight ? [{ text: highlight, face: 'highlight' } as const] : plain(rest)),
  ]
}

/** The pieces of a label. `hidden` is the number of items that its folded branch hides. */
export function labelParts(label: string, hidden?: number): LabelPart[] {
  if (hidden === undefined) return withArrow(label)
  const count = ` ${hidden} ${hidden === 1 ? 'item' : 'items'} `
  const gap = columnGap(label)
  if (!gap || gap.length < count.length + 3) return [...withArrow(`${label} `), { text: count, face: 'count' }]
  return [
    ...withArrow(`${label.slice(0, gap.at)} `),
    { text: count, face: 'count' },
    ...withArrow(' '.repeat(gap.length - count.length - 1) + label.slice(gap.at + gap.length)),
  ]
}

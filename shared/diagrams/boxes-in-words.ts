import { textDirection } from '@quendal/kit/text-direction'
import { inOneLine, listOf, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'

export interface WordedBox {
  readonly id: string
  readonly label: string
  /** What else is written about it. */
  readonly notes?: readonly string[]
  /** The box that this one lies in. */
  readonly parentId?: string | undefined
}

export interface WordedLink {
  readonly from: string
  readonly to: string
  readonly label?: string
  /** At which of its ends there is an arrowhead. */
  readonly marker: keyof typeof ARROWS
}

const ARROWS = { end: '→', start: '←', both: '↔', none: '–' } as const
/** Of names that run from right to left, the first one stands on the right. */
const TURNED_ARROWS = { ...ARROWS, end: '←', start: '→' } as const

/** As in "Order → Packed". */
export const arrowBetween = (from: string, marker: keyof typeof ARROWS, to: string): string =>
  `${from} ${(textDirection(from + to) === 'rtl' ? TURNED_ARROWS : ARROWS)[marker]} ${to}`

export interface WordedFigure {
  readonly title?: string | undefined
  readonly description?: string
  readonly boxes: readonly WordedBox[]
  readonly links: readonly WordedLink[]
}

/** What a drawing of boxes and arrows says, as lines such as "Order → Packed: by noon". */
export function boxesInWords({ title = '', description = '', boxes, links }: WordedFigure): string {
  const labels = new Map(boxes.map(({ id, label }) => [id, inOneLine(label)]))
  const labelOf = (id: string) => labels.get(id) ?? id
  const linked = new Set(links.flatMap(({ from, to }) => [from, to]))
  const inside = Map.groupBy(
    boxes.filter(({ parentId }) => parentId !== undefined),
    ({ parentId }) => parentId,
  )
  const told = boxes.flatMap(({ id, notes = [], parentId }) => {
    const said = [...notes, (inside.get(id) ?? []).map((box) => labelOf(box.id)).join(', ')].filter(Boolean)
    if (said.length > 0) return [`**${labelOf(id)}**: ${said.join(' · ')}`]
    return linked.has(id) || parentId !== undefined ? [] : [labelOf(id)]
  })
  const arrows = links.map(({ from, to, label = '', marker }) => {
    const words = inOneLine(label)
    return `${arrowBetween(labelOf(from), marker, labelOf(to))}${words && `: ${words}`}`
  })
  return paragraphs([title && `**${inOneLine(title)}**`, description, listOf([...told, ...arrows])])
}

import { type Box, heightOf, isEmptyBox, type Span, widthOf } from './boxes'
import { areRelated, type BoxOf, measure, PRESSABLE_TARGETS } from './page-targets'

const RUN_GAP_PX = 24
const RUN_SEARCH_LEVELS = 8
const RUN_SEARCH_LIMIT = 80

/** How far like targets reach above and below (a menu), and left and right (a toolbar). */
export interface TargetRuns {
  readonly column?: Span
  readonly row?: Span
}

export function alignedTargetRuns(element: Element, boxOf: BoxOf = measure): TargetRuns {
  const targets = new Set<Element>()
  let around = element.parentElement
  for (let level = 0; around?.parentElement && level < RUN_SEARCH_LEVELS; level++, around = around.parentElement) {
    const inside = around.querySelectorAll(PRESSABLE_TARGETS)
    if (inside.length > RUN_SEARCH_LIMIT) break
    for (const target of inside) if (!areRelated(target, element)) targets.add(target)
  }
  return runsAmong(boxOf(element), [...targets].map(boxOf))
}

export function runsAmong(own: Box, others: readonly Box[]): TargetRuns {
  const alike = (a: number, b: number) => Math.abs(a - b) <= 2
  const drawn = others.filter((box) => !isEmptyBox(box))
  const column = drawn.filter((box) => alike(box.left, own.left) && alike(widthOf(box), widthOf(own)))
  const row = drawn.filter((box) => alike(box.top, own.top) && alike(heightOf(box), heightOf(own)))
  const down = (box: Box) => ({ start: box.top, end: box.bottom })
  const across = (box: Box) => ({ start: box.left, end: box.right })
  return { column: extended(down(own), column.map(down)), row: extended(across(own), row.map(across)) }
}

/** The span grown by every neighbour that follows on; nothing when none does. */
function extended(own: Span, neighbours: readonly Span[]): Span | undefined {
  const followsOn = (gap: number) => gap >= -1 && gap <= RUN_GAP_PX
  let { start, end } = own
  for (let grew = true; grew; ) {
    const before = neighbours.find((next) => followsOn(start - next.end) && next.start < start)
    const after = neighbours.find((next) => followsOn(next.start - end) && next.end > end)
    start = before?.start ?? start
    end = after?.end ?? end
    grew = Boolean(before ?? after)
  }
  return start === own.start && end === own.end ? undefined : { start, end }
}

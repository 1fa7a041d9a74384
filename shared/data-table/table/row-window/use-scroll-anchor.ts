import type { RowEntry } from '@quendal/data-table/rules/grouping/row-entries'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { bodyView, rowScroller } from './body-view'
import { type RowHeights, rowAtHeight, topOfRow } from './row-heights'

interface AnchorOptions<Row> {
  scrollBox: RefObject<HTMLElement | null>
  body: RefObject<HTMLElement | null>
  entries: readonly RowEntry<Row>[]
  /** Absent where rows have heights of their own, and all of them are drawn. */
  heights: RowHeights | undefined
  /** What was asked of the rows. The answer to another question may bring any, and moves nothing back. */
  question: string
  /** The rows still answer the question before. */
  isSettling: boolean
}

/** The first row in view, and how far it lies below the first one of all. */
interface Anchor {
  readonly key: string
  readonly top: number
}

const rowElements = (body: HTMLElement) => [...body.querySelectorAll<HTMLElement>(':scope > [data-orvek-row-key]')]

function findAnchor<Row>({ scrollBox, body, entries, heights }: AnchorOptions<Row>): Anchor | undefined {
  const [box, rows] = [scrollBox.current, body.current]
  const { offset } = box && rows ? bodyView(box, rows) : { offset: 0 }
  if (!rows || offset <= 0) return undefined
  if (heights) {
    const place = rowAtHeight(heights, offset)
    const key = entries[place]?.key
    return key === undefined ? undefined : { key, top: topOfRow(heights, place) }
  }
  const first = rowElements(rows).find((row) => row.offsetTop - rows.offsetTop + row.offsetHeight > offset)
  return first && { key: first.dataset.orvekRowKey ?? '', top: first.offsetTop - rows.offsetTop }
}

function topNow<Row>({ body, entries, heights }: AnchorOptions<Row>, key: string): number | undefined {
  if (heights) {
    const place = entries.findIndex((entry) => entry.key === key)
    return place === -1 ? undefined : topOfRow(heights, place)
  }
  const row = body.current && rowElements(body.current).find(({ dataset }) => dataset.orvekRowKey === key)
  return row && body.current ? row.offsetTop - body.current.offsetTop : undefined
}

/** Rows that come or go above the view leave what is in view where it is. The engine doesn't see to that. */
export function useScrollAnchor<Row>(options: AnchorOptions<Row>): void {
  const { scrollBox, entries, question, isSettling } = options
  const latest = useLatestRef(options)
  const known = useRef<{ anchor: Anchor | undefined; question: string }>({ anchor: undefined, question })
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows move when there are others.
  useLayoutEffect(() => {
    const { anchor, question: asked } = known.current
    const answered = isSettling ? asked : question
    const top = anchor && asked === answered ? topNow(latest.current, anchor.key) : undefined
    const scroller = scrollBox.current && rowScroller(scrollBox.current)
    if (anchor && scroller && top !== undefined) scroller.scrollTop += top - anchor.top
    known.current = { anchor: findAnchor(latest.current), question: answered }
  }, [entries, question, isSettling, scrollBox, latest])
  useEffect(() => {
    const note = ({ target }: Event) => {
      if (target instanceof Node && target.contains(scrollBox.current)) {
        known.current = { anchor: findAnchor(latest.current), question: known.current.question }
      }
    }
    window.addEventListener('scroll', note, true)
    return () => window.removeEventListener('scroll', note, true)
  }, [scrollBox, latest])
}

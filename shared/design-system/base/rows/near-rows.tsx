import { nearestScrollContainer } from '@quendal/design-system/nearest-scroll-container'
import { type ReactNode, useEffect, useRef, useState } from 'react'

/** Shorter lists are drawn whole, unless their rows have so many cells that these would hold up the page. */
const LONG_LIST = 500
const MANY_CELLS = 10_000
const ROWS_OF_STRETCH = 100
const CELLS_OF_STRETCH = 2000
const NEAR = '600px 0px'

interface NearRowsProps<Row> {
  rows: readonly Row[]
  /** Rows of a table stand in bodies of their own. */
  as: 'tbody' | 'div'
  /** The usual height of a row, in pixels. */
  rowHeight: number
  /** How many columns a table has. */
  columns?: number
  /** A row that is drawn wherever the list is scrolled to, since the keyboard or the eye is to reach it. */
  isWanted(row: Row): boolean
  children(row: Row, index: number): ReactNode
}

/** Draws a long list in stretches, of which only those near the view have their rows. */
export function NearRows<Row>({ rows, as, rowHeight, columns = 4, isWanted, children }: NearRowsProps<Row>) {
  if (rows.length < LONG_LIST && rows.length * columns < MANY_CELLS) {
    const Box = as
    return <Box>{rows.map(children)}</Box>
  }
  const length = Math.min(ROWS_OF_STRETCH, Math.ceil(CELLS_OF_STRETCH / columns))
  const starts = Array.from({ length: Math.ceil(rows.length / length) }, (_, k) => k * length)
  return starts.map((start) => {
    const own = rows.slice(start, start + length)
    return (
      <Stretch
        key={start}
        {...{ as, columns }}
        isFirst={start === 0}
        isWanted={own.some(isWanted)}
        height={own.length * rowHeight}
      >
        {() => own.map((row, index) => children(row, start + index))}
      </Stretch>
    )
  })
}

interface StretchProps extends Pick<NearRowsProps<never>, 'as'> {
  isFirst: boolean
  isWanted: boolean
  height: number
  columns: number
  children(): ReactNode
}

function Stretch({ as: Box, isFirst, isWanted, height, columns, children }: StretchProps) {
  const box = useRef<HTMLTableSectionElement & HTMLDivElement>(null)
  const [isNear, setNear] = useState(isFirst)
  const [lastHeight, setLastHeight] = useState<number>()
  useEffect(() => {
    const element = box.current
    if (!element) return
    const observer = new IntersectionObserver(
      (changes) => {
        const isSeen = changes.at(-1)?.isIntersecting ?? false
        // The keyboard, or a selection that is being drawn, would lose its place.
        if (!isSeen && element.contains(document.activeElement)) return
        if (!isSeen) setLastHeight(element.offsetHeight)
        setNear(isSeen)
      },
      { root: nearestScrollContainer(element), rootMargin: NEAR },
    )
    observer.observe(element)
    return () => observer.disconnect()
  }, [])

  if (isNear || isWanted) return <Box ref={box}>{children()}</Box>
  const style = { height: lastHeight ?? height }
  return (
    <Box ref={box} aria-hidden>
      {Box === 'tbody' ? (
        <tr style={style}>
          <td colSpan={columns} />
        </tr>
      ) : (
        <div style={style} />
      )}
    </Box>
  )
}

/*
 * Draws whatever a slide's layout has left over, so that a layout may pick the parts it cares
 * about without losing text. The layout passes the names of the parts it has drawn, and the rest
 * follow in a fixed order, with chart, table and further lines at the end. Parts without content
 * draw nothing.
 */
import { clientLazy } from '@quendal/kit/lazy'
import { useMemo } from 'react'
import { shownText } from '../shown-text'
import { chartOf, columnsOf, extraOf, figuresOf, type Slide, slideText, tableOf } from './deck-data'
import { useSlideLook } from './slide-look'
import { Bullets, Columns, Figures, SlideLine } from './slide-parts'

/**
 * Loaded apart from the slides, since few may need it. While it loads it draws nothing, but the
 * box around it already holds its height.
 */
const ChartCanvas = clientLazy(() => import('@quendal/diagrams/chart-canvas'), { loading: () => null })

/**
 * A chart, a table and the further lines have no name here, so a layout can't claim them: they are
 * drawn here whenever the slide has them.
 */
type Part = 'subtitle' | 'description' | 'quote' | 'author' | 'bullets' | 'stats' | 'columns'

/** What the slide says besides the parts that its layout has drawn. No word of a slide is left out. */
export function Others({ slide, drawn }: { slide: Slide; drawn: readonly Part[] }) {
  const isLeft = (part: Part) => !drawn.includes(part)
  // Keeps the same spec object while the slide is the same, so the chart doesn't get a new one at
  // each render.
  const chart = useMemo(() => chartOf(slide), [slide])
  const line = (text: string) => <SlideLine text={text} size="description" className="text-muted-foreground" />
  return (
    <>
      {isLeft('subtitle') && line(slideText(slide, 'subtitle'))}
      {isLeft('description') && line(slideText(slide, 'description'))}
      {isLeft('quote') && line(slideText(slide, 'quote'))}
      {isLeft('author') && line(slideText(slide, 'author', 'attribution'))}
      {isLeft('bullets') && <Bullets bullets={slide.bullets} />}
      {isLeft('stats') && <Figures figures={figuresOf(slide)} />}
      {isLeft('columns') && Array.isArray(extraOf(slide, 'columns')) && <Columns columns={columnsOf(slide)} />}
      {chart && (
        <div className="min-h-40 w-full flex-1">
          <ChartCanvas spec={chart} />
        </div>
      )}
      <SlideTable rows={tableOf(slide)} />
      {shownText(extraOf(slide, 'more'))
        .split('\n')
        .filter(Boolean)
        .map((text) => (
          <SlideLine key={text} text={text} size="description" className="text-muted-foreground" />
        ))}
    </>
  )
}

/**
 * The first row is the head: [['Year', 'Sum'], ['1', '20']] gives two heads and one row below.
 */
function SlideTable({ rows: [heads, ...rows] }: { rows: readonly (readonly string[])[] }) {
  const { primary, size } = useSlideLook()
  // Without any rows there is no first one either, and so no table.
  if (!heads) return null
  return (
    <table className="my-auto w-full border-collapse text-start" style={size('bullet')}>
      <thead>
        <tr style={{ color: primary }}>
          {heads.map((head, column) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two columns may have one name, and none has a state.
            <th key={column} scope="col" className="border-b px-2 py-1.5 text-start font-semibold">
              {head}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((cells, row) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two rows may be the same.
          <tr key={row}>
            {cells.map((cell, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a cell is known by its place.
              <td key={column} className="wrap-anywhere border-b px-2 py-1.5 tabular-nums">
                {cell}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  )
}

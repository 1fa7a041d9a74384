/*
 * Draws choices as a grid of tiles, each with a small diagram of two boxes and a joining line. The
 * geometry comes from one of two constant layouts, while the start offset and the delay reach the
 * style sheet as custom properties. Pressing a tile runs that choice's own `onSelect`.
 */
import { Tile } from '@quendal/design-system/tile'
import type { CSSProperties } from 'react'
import type { PeekChoice } from './record'

const MOST_COLUMNS = 4
const FIRST_DELAY_MS = 60
const DELAY_STEP_MS = 70

/**
 * In the 80 by 64 view box the first box ends at y 4 + 16 = 20, and the line runs 24 down to the
 * second at 44.
 */
const UNDER = {
  width: 36,
  first: { x: 22, y: 4 },
  second: { x: 22, y: 44 },
  line: 'M40 20v24',
  head: undefined,
  from: '0 -10px',
}
/**
 * The first box ends at x 2 + 28 = 30 and the second starts at 50, so the line from 31 to 47 stays
 * in the gap.
 */
const BESIDE = {
  width: 28,
  first: { x: 2, y: 24 },
  second: { x: 50, y: 24 },
  line: 'M31 32h16',
  head: 'm42 27 6 5-6 5',
  from: '-10px 0',
}

/** Two boxes and how the choice would join them. The style sheet moves the second one in. */
function ChoiceDiagram({ layout, color, dashed, delayMs }: PeekChoice['diagram'] & { delayMs: number }) {
  // Any layout but `under`, a missing one included, sets the boxes side by side.
  const { width, first, second, line, head, from } = layout === 'under' ? UNDER : BESIDE
  const style = { color, '--diagram-from': from, '--diagram-delay': `${delayMs}ms` } as CSSProperties
  return (
    <svg
      viewBox="0 0 80 64"
      width={112}
      height={80}
      aria-hidden="true"
      className="orvek-peek-diagram h-auto max-h-20 w-28 max-w-full"
      style={style}
    >
      <rect {...first} width={width} height={16} rx={4} />
      <rect {...second} width={width} height={16} rx={4} />
      <g>
        <path d={line} strokeDasharray={dashed ? '4 3' : undefined} />
        {head && <path d={head} />}
      </g>
    </svg>
  )
}

export function PeekChoices({ choices }: { choices: readonly PeekChoice[] }) {
  const columns = Math.min(choices.length, MOST_COLUMNS)
  // Three choices ask for a third of the width each, less 0.5rem to leave room for the gaps; six
  // are held to four columns of 25%. On a narrow card the 4rem floor wins and `auto-fit` makes
  // fewer columns. The list must not be empty, or this divides by zero.
  const leastWidth = `max(4rem, ${100 / columns}% - 0.5rem)`
  return (
    <div
      data-peek-choices=""
      className="grid gap-2"
      style={{ gridTemplateColumns: `repeat(auto-fit, minmax(${leastWidth}, 1fr))` }}
    >
      {choices.map(({ id, label, hint, diagram, onSelect }, index) => (
        <Tile
          key={id}
          layout="stack"
          data-clickable=""
          title={label}
          tooltip={hint}
          icon={<ChoiceDiagram {...diagram} delayMs={FIRST_DELAY_MS + DELAY_STEP_MS * index} />}
          onClick={(event) => {
            event.stopPropagation()
            return onSelect()
          }}
        />
      ))}
    </div>
  )
}

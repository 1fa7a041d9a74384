/*
 * Shows inputs for lists of numbers, for pairs of numbers and for page ranges, each with state
 * that the examples can change. Both pair lists are fed by the same props and the same points, so
 * an edit in one appears in the other.
 */
import { NumberListInput, NumberPairListInput } from '@quendal/design-system/number-lists'
import { PageRangeInput } from '@quendal/design-system/page-range-input'
import { useState } from 'react'
import { Example } from '../../example'

export const title = 'Lists of numbers and pages'

/**
 * `start` is both the first value and part of the label, so the label stays when the value
 * changes. With 12 pages, "8-20" reaches past the end and "8-" leaves it open.
 */
function Pages({ start }: { start: string }) {
  const [pages, setPages] = useState(start)
  return <PageRangeInput value={pages} onChange={setPages} pageCount={12} aria-label={`Pages ${start}`} />
}

export default function ListsOfNumbers() {
  // Out of order on purpose of the example: 15 follows 20 in a list marked `rising`.
  const [levels, setLevels] = useState([10, 20, 15])
  // The third pair steps back from 2.5 to 2 hours, again against the rising order.
  const [points, setPoints] = useState<readonly (readonly [number, number])[]>([
    [0, 1],
    [2.5, 4],
    [2, 4],
  ])
  const curve = {
    xLabel: 'Hours',
    yLabel: 'Price',
    xRange: { min: 0, max: 24 },
    yRange: { min: 0, max: 100 },
    value: points,
    onChange: setPoints,
  }
  return (
    <>
      <Example title="Numbers that should rise" className="flex flex-wrap items-start gap-8">
        <NumberListInput
          aria-label="Level"
          rising
          min={0}
          max={100}
          headers={['Level', 'From']}
          footer="Points that a client has"
          value={levels}
          onChange={setLevels}
        />
        <NumberPairListInput aria-label="Price by hours" {...curve} />
        <NumberPairListInput aria-label="The same, as typed" {...curve} clamp={false} />
      </Example>
      <Example title="Pages of a file" className="grid max-w-xs gap-2">
        <Pages start="" />
        <Pages start="1-3, 5, 8-" />
        <Pages start="8-20" />
      </Example>
    </>
  )
}

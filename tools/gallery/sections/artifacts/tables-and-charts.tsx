/*
 * Shows artifact samples through the block renderer and three fixed tables through the chart
 * panel. Nothing is drawn until the page's effect has registered the artifacts host, because React
 * runs the effects of children before those of their parent, and samples drawn at once could look
 * for a host too early. Each sample then keeps its own content, which the renderer may replace.
 */
import { TableChartPanel } from '@quendal/artifacts/table-chart'
import { SafeBlockRenderer } from '@quendal/rich-content/renderer/block-frame/safe-block-renderer'
import { useEffect, useState } from 'react'
import { Example } from '../../example'
import { registerArtifactsHost } from './host'
import { type ArtifactSample, blockOf } from './sample'
import SAMPLES from './samples/tables-and-charts'

export const title = 'Tables and charts'

/**
 * 37 and 90 share no factor, so the values scatter over 0 to 89 and repeat after 90 rows: index 3,
 * named Berth 4, gives 111 % 90 = 21.
 */
const MANY_NAMES = {
  headers: ['Berth', 'Boats'],
  rows: Array.from({ length: 500 }, (_, berth) => [`Berth ${berth + 1}`, (berth * 37) % 90]),
}

/**
 * Two columns share the header Guests, and the cells mix 1,200 with 1.4k, a lone minus sign and
 * n/a, so headers do not identify a column here.
 */
const GROWTH = {
  headers: ['Year', 'Guests', 'Guests'],
  rows: [
    ['2022', '1,200', '900'],
    ['2023', '1.4k', '1,050'],
    ['2024', '−', 'n/a'],
    ['2025', '1,900', '1,400'],
  ],
}

const LOSSES = {
  headers: ['Part', 'Share'],
  rows: [
    ['Rooms', '70%'],
    ['Boats', '−$5'],
    ['Café', '30%'],
  ],
}

function Sample({ sample }: { sample: ArtifactSample }) {
  // The prop gives only the first value; later replacements live here.
  const [content, setContent] = useState(sample.content)
  return (
    <Example title={sample.title} className="block">
      <SafeBlockRenderer
        index={0}
        block={blockOf({ ...sample, content })}
        onContentChange={() => {}}
        replaceBlockContent={(_, next) => setContent(next)}
      />
    </Example>
  )
}

export default function TablesAndCharts() {
  const [isReady, setReady] = useState(false)
  useEffect(() => {
    const takeBack = registerArtifactsHost(() => {})
    setReady(true)
    return takeBack
  }, [])
  if (!isReady) return null
  return (
    <>
      {SAMPLES.map((sample) => (
        <Sample key={sample.title} sample={sample} />
      ))}
      <Example
        title="Tables as charts"
        note="Choose other forms. What one leaves out is said above it."
        className="block"
      >
        <TableChartPanel table={GROWTH} title="Guests by year" />
        <TableChartPanel table={LOSSES} />
        <TableChartPanel table={MANY_NAMES} title="Five hundred berths" />
      </Example>
    </>
  )
}

import { SummaryCard } from '@quendal/design-system/summary-card'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { PropertyRow } from './property-row'

test('no term and no description is a flex box, of which screen readers hear nothing', async () => {
  const { container } = await render(
    <>
      {['inline', 'columns', 'stacked'].map((layout) => (
        <PropertyRow key={layout} layout={layout} label="Berth" value="C 3" help="Where it lies" source="Harbor" />
      ))}
      <SummaryCard
        title="Boat"
        empty={{}}
        body={{
          kind: 'list',
          items: [{ key: 'berth', label: 'Berth', value: 'C 3', help: 'Where it lies' }],
          missing: [{ key: 'mast', label: 'Mast', onAdd() {} }],
        }}
      />
    </>,
  )
  const parts = [...container.querySelectorAll('dt, dd')]
  expect(parts.length).toBeGreaterThanOrEqual(8)
  expect(parts.filter((part) => getComputedStyle(part).display.includes('flex'))).toEqual([])
})

/*
 * Counts how 50 cards mix measuring cells with writing their titles. A reading of scrollWidth
 * after a write can force the browser to lay out the page again, so all readings should come
 * before the first write. Two spies on Element.prototype record the order in one log.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { SummaryCard } from '.'

benchmark('50 summary cards whose cells are cut', async (row) => {
  const log: ('read' | 'write')[] = []
  // The real getter has to be taken before the spy replaces it, or the call below would end in
  // itself.
  const read = Object.getOwnPropertyDescriptor(Element.prototype, 'scrollWidth')?.get
  vi.spyOn(Element.prototype, 'scrollWidth', 'get').mockImplementation(function (this: Element) {
    log.push('read')
    return read?.call(this)
  })
  const { setAttribute } = Element.prototype
  vi.spyOn(Element.prototype, 'setAttribute').mockImplementation(function (this: Element, name, value) {
    if (name === 'title' && this.matches('[data-summary-card-cut]')) log.push('write')
    setAttribute.call(this, name, value)
  })
  await render(
    <div style={{ width: 200 }}>
      {[...Array(50).keys()].map((number) => (
        <SummaryCard
          key={number}
          title={`Card ${number}`}
          empty={{}}
          body={{
            kind: 'table',
            columns: [{ key: 'name', label: 'Name' }],
            rows: [{ key: '1', cells: { name: 'Much longer than its cell '.repeat(9) } }],
          }}
        />
      ))}
    </div>,
  )
  row('titles written', log.filter((step) => step === 'write').length, 'at least 50')
  // With 50 readings and then 50 writes, the 50 steps from the first write on hold no reading.
  // Taking turns would give about 25.
  row(
    'readings that follow a write, in the first drawing',
    log.slice(log.indexOf('write'), log.indexOf('write') + 50).filter((step) => step === 'read').length,
    0,
  )
  vi.restoreAllMocks()
})

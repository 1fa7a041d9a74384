import { TableIconActions } from '@quendal/design-system/row-actions'
import { PlusGlyph } from '@quendal/icons/glyphs'
import { benchmark } from '@quendal/testing/benchmark'
import { expect } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RecordsProvider } from '../reads'
import { pretendStore } from '../testing/pretend-store'
import { RelationFieldPick } from '.'

const numbers = (count: number) => Array.from({ length: count }, (_, index) => String(index))

benchmark('A form with 50 closed relation fields', async (row) => {
  const store = pretendStore()
  const [acme] = store.customers.rows
  await render(
    <RecordsProvider config={store.config}>
      {numbers(50).map((id) => (
        <RelationFieldPick
          key={id}
          field={{ id, key: id, label: `Customer ${id}`, relation_target: store.customers.id }}
          value={acme?.id}
          onChange={() => {}}
        />
      ))}
    </RecordsProvider>,
  )
  await expect.poll(() => page.getByText('Acme', { exact: true }).elements().length).toBe(50)
  row('reads of candidates or tables', store.doors().filter((door) => !door.startsWith('relation_words')).length, 0)
})

benchmark('500 rows with actions', async (row) => {
  const { container } = await render(
    numbers(500).map((id) => (
      <TableIconActions key={id} actions={[{ id, label: id, icon: PlusGlyph, onClick() {} }]} />
    )),
  )
  const idle = container.querySelectorAll('[data-item-menu-trigger=idle]').length
  row('menus mounted before one is approached', 500 - idle, 0)
})

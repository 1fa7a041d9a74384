import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { LiteTable } from '.'

const COLUMNS = ['client', 'city'].map((accessorKey) => ({ accessorKey, header: accessorKey }))

async function timesWith(count: number) {
  const data = Array.from({ length: count }, (_, index) => ({
    id: String(index),
    client: `Client ${index}`,
    city: 'Porto',
  }))
  const opened: string[] = []
  const table = (selectedKey: string) => (
    <LiteTable
      data={data}
      columns={COLUMNS}
      getRowId={({ id }) => id}
      onRowOpen={({ id }) => opened.push(id)}
      selectedKey={selectedKey}
      maxHeight={300}
    />
  )
  const { container, rerender, unmount } = await render(table('0'))
  container.querySelector<HTMLElement>('[data-lite-row]')?.focus()
  await userEvent.keyboard('{ArrowDown}')
  const step = await timeOf(() => userEvent.keyboard('{ArrowDown}'))
  const selection = await timeOf(() => rerender(table(String(opened.push('')))))
  await unmount()
  return { step, selection }
}

benchmark('A light table of 5,000 rows, against one of 50', async (row) => {
  const [small, large] = [await timesWith(50), await timesWith(5000)]
  row('a step of the keyboard to the next row', ratio(large.step, small.step), 'about 1×')
  row('another row is the selected one', ratio(large.selection, small.selection), 'at most 30×')
})

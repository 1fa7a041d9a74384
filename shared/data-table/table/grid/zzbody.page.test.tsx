import { OrvekDataTable } from '@quendal/data-table'
import { Dialog, DialogContent, DialogTitle } from '@quendal/design-system/dialog'
import { test } from 'vitest'
import { render } from 'vitest-browser-react'

test('x', async () => {
  const out: unknown[] = []
  await render(<Dialog open><DialogContent><DialogTitle>Orders</DialogTitle><OrvekDataTable data={[{ id: 'a', name: 'Returned' }]} columns={[{ accessorKey: 'name', header: 'Name', editable: 'string' }]} getRowId={({ id }) => id} spreadsheet showToolbar={false} editing={{ enabled: true }} /></DialogContent></Dialog>)
  await new Promise((r) => setTimeout(r, 600))
  const root = document.querySelector('[data-orvek-table]') as HTMLElement
  const box = document.createElement('div'); box.style.height='40px'; document.body.append(box)
  const home = root.parentElement as HTMLElement
  for (const m of ['none', '100%', '-webkit-fill-available', 'stretch', 'calc(100% + 0px)', 'min(100%, 100vh)']) {
    root.className = 'flex min-h-0 w-full min-w-0 flex-col'; root.style.maxHeight = m
    const one = root.offsetHeight
    box.append(root); const two = root.offsetHeight; home.append(root)
    out.push(m + ' dialog ' + one + ' box ' + two + ' ' + root.style.maxHeight)
  }
  for (let el = document.querySelector('[data-orvek-table-grid]') as HTMLElement | null; el && el !== document.body; el = el.parentElement) out.push(`${el.tagName} h=${el.offsetHeight} ${el.className} ${el.getAttribute('style')} ${getComputedStyle(el).display} ${getComputedStyle(el).maxHeight}`)
  throw new Error(out.join('\n'))
})

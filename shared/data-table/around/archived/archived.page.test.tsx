/*
 * Runs `useArchivedRows` in a browser with a bare list in place of the real table. `People` plays
 * the host: it owns the archived names and draws the facet, rows and actions that the hook
 * returns. One test then walks through hiding, a failed restore and a successful one.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { useArchivedRows } from './use-archived-rows'

const ROWS = ['ada', 'ben', 'cy']

function People({ onRestore }: { onRestore(row: string): unknown }) {
  const [archived, setArchived] = useState(['ben'])
  const settings = useArchivedRows<string>({
    data: ROWS,
    columns: [],
    getRowId: String,
    archived: {
      isArchived: (row) => archived.includes(row),
      async onRestore(row) {
        // When this rejects, the line below is not reached, so `ben` stays archived and the hook
        // shows the failure.
        await onRestore(row)
        setArchived([])
      },
    },
  })
  const [facet] = settings.toolbar?.facets ?? []
  return (
    <>
      {facet?.type === 'custom' && facet.render()}
      <ul>
        {settings.data?.map((row) => (
          <li key={row}>
            {row}
            {settings.rowActions?.(row, {} as never).map(({ id, label, disabled, onClick }) => (
              <button key={id} type="button" aria-disabled={disabled} onClick={() => onClick()}>
                {label}
              </button>
            ))}
          </li>
        ))}
      </ul>
    </>
  )
}

/**
 * The text of an item includes its buttons, hence `benRestore` for `ben` with its action.
 */
const people = () =>
  page
    .getByRole('listitem')
    .elements()
    .map(({ textContent }) => textContent)

test('archived rows are left out until they are asked for, and can come back', async () => {
  // Only the first call rejects. Later ones return undefined, so the second click succeeds.
  const onRestore = vi.fn().mockRejectedValueOnce(new Error('Only editors may do this'))
  await render(<People onRestore={onRestore} />)
  expect(people()).toEqual(['ada', 'cy'])
  await page.getByRole('tab', { name: 'Archived 1' }).click()
  await expect.poll(people).toEqual(['benRestore'])
  await page.getByRole('button', { name: 'Restore' }).click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Restore failed: Only editors may do this')
  await page.getByRole('button', { name: 'Restore' }).click()
  await expect.poll(people).toEqual([])
  // With nothing archived any more, all three rows count as active.
  await page.getByRole('tab', { name: 'Active 3' }).click()
  await expect.poll(people).toEqual(ROWS)
  expect(onRestore).toHaveBeenCalledTimes(2)
})

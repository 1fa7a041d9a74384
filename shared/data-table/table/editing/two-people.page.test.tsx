/*
 * Plays two people who change the same order, each through an own client on one pretend store. The
 * first works in a real table that saves by itself; the second writes directly, after which the
 * table's rows are read again while its editor is still open. Changes to different values must
 * both survive, and a clash over one value must be told and left to the later person.
 */
import { OrvekDataTable } from '@quendal/data-table'
import type { TableColumn } from '@quendal/data-table/rules/columns/column'
import { button, named } from '@quendal/design-system/layers/testing/hands'
import { NoticeHost } from '@quendal/design-system/notice-cards'
import { createRecordsClient } from '@quendal/records'
import { pretendStore } from '@quendal/records-ui/testing/pretend-store'
import { updateWithRebase } from '@quendal/records-ui/versioned-writes'
import { useEffect, useState } from 'react'
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

interface Order {
  readonly id: string
  readonly version: number | null
  readonly name?: unknown
  readonly amount?: unknown
}
const COLUMNS: readonly TableColumn<Order>[] = [
  { accessorKey: 'name', header: 'Name', editable: 'string' },
  { accessorKey: 'amount', header: 'Amount', editable: 'number' },
]

/** A window with the store's one order, and another person who writes into the same store. */
async function openWindow() {
  // `reread` does nothing until the effect of `Orders` replaces it. Saves and the other person's
  // writes then share it, so both bring the store's present rows into the table.
  const { config, orders } = pretendStore()
  const [client, other] = [createRecordsClient(config), createRecordsClient(config)]
  const table_id = orders.id
  let reread = async () => {}
  function Orders() {
    const [rows, setRows] = useState<readonly Order[]>([])
    useEffect(() => {
      reread = async () => {
        const read = await client.listPage({ table_id })
        // `id` and `version` come after the document, so a field of the same name in it can't take
        // their place.
        if (read.ok) setRows(read.data.rows.map(({ id, version, document }) => ({ ...document, id, version })))
      }
      void reread()
    }, [])
    return (
      <OrvekDataTable
        data={rows}
        columns={COLUMNS}
        getRowId={({ id }) => id}
        selection={false}
        showToolbar={false}
        editing={{
          enabled: true,
          autoSave: true,
          async onSave(changes, all) {
            for (const [id, patch] of Object.entries(changes)) {
              // The row as the table has it gives the version and the values that the change was
              // based on. Both go along with the patch, so that a change made by somebody else in
              // between can be noticed.
              const seen = all.find((row) => row.id === id)
              const saved = await updateWithRebase(client, id, patch, seen?.version ?? undefined, { ...seen })
              // Throwing is how the table learns that a save failed, and the message is what the
              // second test finds on the page. It also ends the loop, so later rows aren't written
              // and nothing is read again.
              if (!saved.ok) throw new Error(saved.error.message, { cause: saved.error })
            }
            await reread()
          },
        }}
      />
    )
  }
  await render(
    <>
      <Orders />
      <NoticeHost />
    </>,
  )
  // A function and not a value, so that `expect.poll` looks into the store afresh each time.
  const stored = () => orders.rows[0]?.document
  return {
    stored,
    /** The other person's change has been saved, and has come here. */
    async otherWrites(patch: Record<string, unknown>) {
      const written = await other.recordUpdate({ record_id: orders.rows[0]?.id ?? '', patch })
      expect(written.ok).toBe(true)
      await reread()
    },
  }
}

const shown = (text: string) => page.getByRole('table').getByText(text, { exact: true })
/**
 * Waiting for the old name makes sure that the row is loaded and the field is open before a test
 * types.
 */
const openName = async () => {
  await button('Edit Name').click()
  await expect.element(page.getByRole('textbox')).toHaveValue('Order 1')
}

test('changes of two values of a row are both kept', async () => {
  const { stored, otherWrites } = await openWindow()
  await openName()
  await otherWrites({ amount: 70 })
  // Only once the 70 is on show has the new row arrived under the open editor.
  await expect.element(shown('70')).toBeVisible()
  // The editor opens with the caret at the end, so the old name is selected first; otherwise
  // "Mine" would be added to it.
  await userEvent.keyboard('{Control>}a{/Control}Mine')
  await userEvent.keyboard('{Enter}')
  await expect.poll(stored).toMatchObject({ name: 'Mine', amount: 70 })
})

test('of one value, the later person is told, keeps what she wrote, and decides', async () => {
  const { stored, otherWrites } = await openWindow()
  await openName()
  await userEvent.keyboard('{Control>}a{/Control}Mine')
  await otherWrites({ name: 'Theirs' })
  // The row now says "Theirs", but the open field must keep what was typed.
  await expect.element(page.getByRole('textbox')).toHaveValue('Mine')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Not saved')).toBeVisible()
  await expect.element(page.getByText('This record was changed by somebody else since it was read.')).toBeVisible()
  await expect.element(shown('Mine')).toBeVisible()
  // The refused save has left the store alone, although the table still shows "Mine".
  expect(stored()).toMatchObject({ name: 'Theirs' })

  // The page says something at its lower edge.
  const { style } = document.documentElement
  style.setProperty('--covered-bottom', '100px')
  // Registered before the checks, so the property is removed even when one of them fails and
  // doesn't reach another test.
  onTestFinished(() => void style.removeProperty('--covered-bottom'))
  const save = button('Save').element().getBoundingClientRect()
  // In a window 800 pixels high, the button has to end above 700.
  expect(save.bottom).toBeLessThan(window.innerHeight - 100)
  // Saving again after the notice is the decision to overwrite, and this time it goes through.
  await button('Save').click()
  await expect.poll(stored).toMatchObject({ name: 'Mine' })
  await expect.element(named('button', 'Save')).not.toBeInTheDocument()
})
